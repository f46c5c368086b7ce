/*
 * Gives the two login requests their versioned formats and repairs the name for a new account.
 */
#include "net/messages/requests/login.h"

#include "logic/core/datatables.h"
#include "logic/world/staticobjectnamesdata.h"

void LogicMessageRequestLogin::Io(Wire& a) {
  int version = 3;
  std::string password = Password.ToText();
  a(version, Id, password, VersionMajor, VersionMinor, overallMD5, locale);
  if (a.IsReading()) Password = Guid::FromText(password);
  // Reading replaces version by the sender's, so a message of version 1 ends before this field and
  // the default stays.
  if (version > 1) a(SteamID);
  if (version > 2) a(SteamTicket, SteamName);
}

void LogicMessageRequestNewAccount::Io(Wire& a) {
  int version = 2;
  a(version);
  a.Line(requestedName);
  a(VersionMajor, VersionMinor, GameCenterId, GooglePlayId, overallMD5, locale);
  if (version > 1) a(SteamID);
}

bool LogicMessageRequestNewAccount::ValidateParameters(const LogicHumanPlayer&) {
  requestedName = CutToUtf16Length(requestedName, Globals().MaxPlayerNameLength);
  // No characters that take two units: not every device can show them.
  std::string name;
  // High bits 1111 mark the first byte of a four-byte UTF-8 character. With the loop's own step
  // the skip is 4, so 41 F0 9F 98 80 42 becomes 41 42.
  for (size_t i = 0; i < requestedName.size(); ++i)
    if (uint8_t(requestedName[i]) >> 4 == 15) i += 3;
    else name += requestedName[i];
  requestedName = name.empty() ? LogicDataTables::Instance->m_lstPlayerDefaultNamesData[0].m_name : name;
  return true;
}
