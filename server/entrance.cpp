#include "server/entrance.h"

#include "net/messages/answers/session.h"
#include "net/messages/requests/login.h"
#include "server/gameserver.h"
#include "server/steadytime.h"

int Entrance::CheckClient(int major, int minor, const Md5& dataFiles) const {
  using Result = LogicMessageLoginResult;
  const std::pair version(major, minor), ours(LogicVersion::MAJOR, LogicVersion::MINOR);
  if (m_server.RefusedWith) return m_server.RefusedWith;
  if (m_server.IsInMaintenance) return Result::Maintenance;
  if (version < ours) return Result::ClientTooOld;
  if (version > ours) return Result::ClientTooNew;
  return dataFiles == m_server.m_csvHashes.OverallMD5 ? Result::Accepted : Result::CsvMismatch;
}

/// A right password counts for its player, over all lines. A wrong one counts for its line, or strangers could lock him
/// out.
bool Entrance::Admits(ClientLine& line, const LogicMessageRequestLogin& login) {
  if (!m_server.m_accounts.IsPassword(login.Id, login.Password)) return line.StrangersPace.Allows(login.Type);
  Player* player = m_server.FindPlayer(login.Id);
  return (player ? player->SpeakingPace : line.StrangersPace).Allows(login.Type);
}

/// Whoever is refused comes back, perhaps with newer data: only who gets an account is counted.
bool Entrance::Admits(ClientLine& line, const LogicMessageRequestNewAccount& request) {
  if (line.PlayerId != 0 || CheckClient(request.VersionMajor, request.VersionMinor, request.overallMD5))
    return line.StrangersPace.Allows(request.Type);
  if (!line.EntersAt && !HasRoomFor(line)) {
    line.Disconnect(LogicMessageDisconnectForReason::HeavyLoad);
    return false;
  }
  return line.EntersAt <= GetSteadyTime();
}

/// Tells him when it is his turn, which he keeps.
bool Entrance::HasRoomFor(ClientLine& newcomer) {
  std::erase_if(m_addresses, [](const auto& address) { return address.second.IsOver(); });
  Usage& address = m_addresses.try_emplace(newcomer.GetRemoteAddress(), NewcomersFromOneAddress).first->second;
  const int64_t wait = std::max(m_newcomers.GetWait(), address.GetWait());
  if (wait > LongestWait) return false;
  m_newcomers.Count();
  address.Count();
  newcomer.EntersAt = GetSteadyTime() + wait;
  return true;
}
