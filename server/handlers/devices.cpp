#include <random>

#include "logic/core/time.h"
#include "net/messages/answers/account.h"
#include "net/messages/answers/session.h"
#include "server/gameserver.h"
#include "server/handlers.h"

// The devices that a player plays on, and how he takes his game to another one.

static constexpr size_t MaxIdLength = 200, MaxTokenLength = 4096;
static constexpr int SecondsOfCode = 600, MaxWrongCodes = 5;

using Info = LogicMessageSimpleInfo;

static void Handle(Player& player, LogicMessageUpdateDevicePushNotificationToken& m) {
  if (m.token.size() <= MaxTokenLength) player.Devices.PushToken = m.token;
}

/// Ids of services for games. Anybody can claim one, so it never opens the account of another player.
static bool Bind(Player& player, std::string DeviceLinks::*service, const std::string& id) {
  if (id.size() > MaxIdLength) return false;
  for (const Player* other : player.Server.GetPlayers())
    if (other != &player && other->Devices.*service == id) {
      player.Notify(Info::AccountAlreadyLinked, true);
      return false;
    }
  player.Devices.*service = id;
  return true;
}

static void Handle(Player& player, LogicMessageBindGameCenterId& m) {
  if (!Bind(player, &DeviceLinks::GameCenterId, m.GameCenterId)) return;
  LogicMessageGameCenterIdBoundSuccessfully answer;
  answer.GameCenterId = m.GameCenterId;
  player.Send(std::move(answer));
}

static void Handle(Player& player, LogicMessageBindGooglePlayId& m) {
  if (!Bind(player, &DeviceLinks::GooglePlayId, m.GooglePlayId)) return;
  LogicMessageGooglePlayIdBoundSuccessfully answer;
  answer.GooglePlayId = m.GooglePlayId;
  player.Send(std::move(answer));
}

/// Without the letters and digits that look alike.
static std::string NewCode() {
  constexpr std::string_view characters = "abcdefghijkmnpqrstuvwxyz23456789";
  std::random_device chance;
  std::string code(12, ' ');
  for (char& c : code) c = characters[chance() % characters.size()];
  return code;
}

static void Handle(Player& player, LogicMessageRequestNewLinkCode&) {
  LogicMessageNotifyClientOfLinkCode answer;
  answer.Code = NewCode();
  answer.NumSecondsRemaining = SecondsOfCode;
  player.Devices.CodeDigest = Accounts::GetDigest(answer.Code);
  player.Devices.CodeEndsAt = LogicTime::GetFutureTimestamp(SecondsOfCode);
  player.Send(std::move(answer));
}

static Player* FindOwner(const GameServer& server, const std::string& code) {
  const std::string digest = Accounts::GetDigest(code);
  for (Player* player : server.GetPlayers())
    if (player->Devices.CodeDigest == digest && player->Devices.CodeEndsAt > LogicTime::GetCurrentTimestamp())
      return player;
  return nullptr;
}

/// The other device gets a password of its own, and the code is used up.
static void Handle(Player& player, LogicMessageLinkToDeviceWithCode& m) {
  Player* owner = FindOwner(player.Server, m.Code);
  if (owner == &player) return player.Notify(Info::AccountAlreadyLinked, true);
  if (!owner) {
    player.Notify(Info::DeviceLinkCodeNotFound, true);
    if (++player.Line->WrongCodes == MaxWrongCodes) player.Line->Disconnect(LogicMessageDisconnectForReason::HeavyLoad);
    return;
  }
  LogicMessageFoundOtherBoundAccount answer;
  answer.OtherAccountInfo.m_Id = owner->Data.Id;
  answer.OtherAccountInfo.m_password = player.Server.m_accounts.AddPassword(owner->Data.Id);
  answer.OtherAccountName = owner->Data.Name;
  answer.OtherAccountXP = owner->Data.XPManager.XP;
  owner->Devices.CodeDigest.clear();
  player.Send(std::move(answer));
}

static const Topic s_topic(HandleMessage<Player>);
