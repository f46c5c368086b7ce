#include "server/stream.h"

#include "logic/core/datatables.h"

LogicStreamEntry Stream::Add(LogicStreamEntry entry, int secondsAgo) {
  std::erase_if(m_entries, [&](const LogicStreamEntry& earlier) { return earlier.ID == entry.ID; });
  if (entry.ID == 0) {
    entry.ID = ++m_lastId;
    entry.dateSent = DateTime::Now();
    entry.dateSent.Ticks -= secondsAgo * DateTime::TicksPerSecond;
  }
  m_entries.push_back(entry);
  std::ranges::sort(m_entries, {}, &LogicStreamEntry::ID);
  while (IsTooLong()) m_entries.erase(m_entries.begin());
  return entry;
}

bool Stream::IsTooLong() {
  Writer writer;
  writer(m_entries);
  return std::ssize(m_entries) > Globals().MaxChatMessages || writer.m_bytes.size() > MaxBytes;
}
