#pragma once

#include "net/messages/answers/social.h"

/// What is written in one place: the newest entries, as many as clients show, so that each can still be answered. Their
/// ids always rise, so a client knows by one which it has seen.
class Stream {
 public:
  /// Dates an entry and keeps it. One with an id takes the place and the date of the entry that had it.
  LogicStreamEntry Add(LogicStreamEntry entry, int secondsAgo = 0);
  const std::vector<LogicStreamEntry>& GetEntries() const { return m_entries; }
  int64_t GetLastId() const { return m_lastId; }
  void Io(Wire& a) { a(m_entries, m_lastId); }

 private:
  static constexpr size_t MaxBytes = 50000;  // all of them fit into one message, whatever their writers become

  bool IsTooLong();

  std::vector<LogicStreamEntry> m_entries;
  int64_t m_lastId = 0;
};
