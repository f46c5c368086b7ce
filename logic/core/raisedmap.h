#pragma once

#include <algorithm>
#include <utility>
#include <vector>

/// Things in the order of a number, the lowest first. Whoever comes with a number that is taken gets the next free one.
template <class T> class RaisedMap {
 public:
  void Add(int key, T value) {
    auto place = std::ranges::lower_bound(m_entries, key, {}, &Entry::first);
    for (; place != m_entries.end() && place->first == key; ++place) ++key;
    m_entries.emplace(place, key, std::move(value));
  }

  /// Removes the entry at a place in the order.
  std::pair<int, T> Take(size_t index) {
    Entry entry = std::move(m_entries[index]);
    m_entries.erase(m_entries.begin() + int(index));
    return entry;
  }

  auto begin() const { return m_entries.begin(); }
  auto end() const { return m_entries.end(); }
  size_t size() const { return m_entries.size(); }
  bool empty() const { return m_entries.empty(); }
  void clear() { m_entries.clear(); }

 private:
  using Entry = std::pair<int, T>;
  std::vector<Entry> m_entries;
};
