#include "base/log.h"
#include "logic/core/datatables.h"
#include "logic/players/names.h"
#include "server/gameserver.h"
#include "server/handlers.h"

// Who a player is, to himself and to others, and who is best.

static void Handle(Player& player, LogicMessageChangePlayerName& m) {
  LogicHumanPlayer& data = player.Data;
  const std::string name(TrimName(m.RequestedName));
  if (name.empty() || GetUtf16Length(name) > Globals().MaxPlayerNameLength ||
      data.NumberOfTimesNameHasChanged >= Globals().MaxPlayerNameChangesAllowed)
    return;
  data.Name = name;
  ++data.NumberOfTimesNameHasChanged;
  data.HasDefaultName = false;
  player.Push();
  player.Server.RefreshPlayerInfo(player);
}

/// Nobody is answered too: who asks waits.
static void Handle(Player& player, LogicMessageAskForPlayerInfo& m) {
  LogicMessagePlayerInfoResponse answer;
  answer.PlayerInfoResponse.PlayerID = m.PlayerId;
  if (const Player* other = player.Server.FindPlayer(m.PlayerId)) {
    answer.PlayerInfoResponse = other->Data.CreateNewPlayerInfo();
    answer.AchievementStatus = other->Data.AchievementManager.m_lstUnlockedAchievementLevels;
  }
  player.Send(std::move(answer));
}

/// For the people who look after the game. What was written is in the chat.
static void Handle(Player& player, LogicReportPlayerMessage& m) {
  Warn("player ", player.Data.Id, " reports player ", m.PlayerToReport);
}

static void Handle(Player& player, LogicMessageAskForLeaderboards& m) {
  player.Server.m_boards.Send(player, m.IsAllianceLeaderboards, m.Mode);
}

static const Topic s_topic(HandleMessage<Player>);
