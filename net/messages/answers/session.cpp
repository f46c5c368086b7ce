#include "net/messages/answers/session.h"

void LogicMessageSolarSystemData::Io(Wire& a) {
  a(m_solarSystemId, CallInitFunction, m_solarSystemBinaryCompressed, m_startingSubtick, m_serverTime,
    OverrideInitialHydrogenAmount, m_numSecondsToFastForward, m_lstInitialCommandsToSchedule, ScheduledFutureCommands,
    StartingTickForConfig, FirstTickSubtick);
}

void LogicMessageLoginResult::Io(Wire& a) {
  a(m_resultCode);
  if (m_resultCode == Accepted) a(m_account ? *m_account : m_account.emplace(), m_newAccount);
  a(FilenameHashToMD5Map, SteamCountry, SteamCurrency);
}

std::string_view LogicMessageLoginResult::DEBUG_GetErrorReason(int resultCode) {
  switch (resultCode) {
    case UnknownAccount: return "Unknown Account";
    case ClientTooOld: return "Version Mismatch (Client Too Old)";
    case ServerError: return "Internal Server Error";
    case Banned: return "Account Banned";
    case CsvMismatch: return "CSV Mismatch";
    case ClientTooNew: return "Version Mismatch (Client Too New)";
  }
  return "";
}
