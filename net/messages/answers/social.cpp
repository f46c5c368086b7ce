#include "net/messages/answers/social.h"

void LogicStreamEntry::Io(Wire& a) {
  bool hasText = !entryLine.empty();
  a(sender, hasText);
  if (hasText) a(entryLine);
  a(dateSent, EntryType, IntParam, StringParam, LongParam, ID, Channel);
}
