#pragma once

#include <cstdint>
#include <map>

/// Some at once, then one after another.
struct Limit {
  int AtOnce, MillisecondsEach;
};

/// What somebody has used up of a limit. With time it is free again.
class Usage {
 public:
  explicit Usage(Limit limit) : m_limit(limit) {}
  /// Milliseconds until there is room for one more.
  int64_t GetWait() const;
  void Count();
  bool IsOver() const;

 private:
  Limit m_limit;
  int64_t m_until = 0;  // milliseconds
};

/// How fast somebody may speak, for each kind of message. That is generous for a player's hands, and hopeless for a
/// program.
class Pace {
 public:
  /// Counts a message. One that has to wait counts when it is asked for again.
  bool Allows(int messageType);

 private:
  std::map<int, Usage> m_usages;  // by kind
};
