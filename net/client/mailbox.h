#pragma once

#include <deque>
#include <mutex>
#include <optional>
#include <utility>

/// Hands things from one thread to another, in order.
template <class Thing> class Mailbox {
 public:
  void Put(Thing thing) {
    const std::lock_guard guard(m_lock);
    m_things.push_back(std::move(thing));
  }
  std::optional<Thing> TakeOne() {
    const std::lock_guard guard(m_lock);
    if (m_things.empty()) return {};
    std::optional<Thing> first = std::move(m_things.front());
    m_things.pop_front();
    return first;
  }
  bool IsEmpty() {
    const std::lock_guard guard(m_lock);
    return m_things.empty();
  }
  std::deque<Thing> TakeAll() {
    const std::lock_guard guard(m_lock);
    return std::exchange(m_things, {});
  }

 private:
  std::mutex m_lock;
  std::deque<Thing> m_things;
};
