#pragma once

#include <cstdint>
#include <map>

/// How fast somebody may speak: of each kind of message some at once, then one after another. That is generous for a
/// player's hands, and hopeless for a program.
class Pace {
 public:
  /// Counts a message. One that has to wait counts when it is asked for again.
  bool Allows(int messageType);

 private:
  std::map<int, int64_t> m_usedUntil;  // milliseconds, by kind: what it has used up is free again by then
};
