#include "logic/core/datatables.h"
#include "server/gameserver.h"
#include "server/handlers.h"

// Who a player is, to himself and to others.

static void Handle(Player& player, LogicMessageChangePlayerName& m) {
  LogicHumanPlayer& data = player.Data;
  if (GetUtf16Length(m.RequestedName) > Globals().MaxPlayerNameLength ||
      data.NumberOfTimesNameHasChanged >= Globals().MaxPlayerNameChangesAllowed)
    return;
  data.Name = m.RequestedName;
  ++data.NumberOfTimesNameHasChanged;
  data.HasDefaultName = false;
  player.Push();
  player.Server.RefreshPlayerInfo(player);
}

static void Handle(Player& player, LogicMessageAskForPlayerInfo& m) {
  const Player* other = player.Server.FindPlayer(m.PlayerId);
  if (!other) return;
  LogicMessagePlayerInfoResponse answer;
  answer.PlayerInfoResponse = other->Data.CreateNewPlayerInfo();
  answer.AchievementStatus = other->Data.AchievementManager.m_lstUnlockedAchievementLevels;
  player.Send(std::move(answer));
}

static const Topic s_topic(HandleMessage<Player>);
