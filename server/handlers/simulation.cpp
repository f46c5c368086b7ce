#include "logic/commands/server/server.h"
#include "logic/core/datatables.h"
#include "server/gameserver.h"
#include "server/handlers.h"

// What a player does in the star system that he sees, and which one that is.

static void Handle(Player& player, LogicMessageAddCommand& m) {
  if (player.Shown) player.Shown->TakeOrder(player, m.RequestedCommand);
}

static void Handle(Player& player, LogicMessageValidateClientTurn& m) {
  if (player.Shown && player.Shown->Id == m.SolarSystemID) player.Shown->CompareTurn(player, std::move(m));
}

static void Handle(Player& player, LogicMessageReturnHome&) {
  player.Server.Show(player, player.Data.HomeSolarSystemId);
}

/// 0 is no system: the player watches a replay.
static void Handle(Player& player, LogicMessageVisitSolarSystem& m) {
  if (m.id == 0) {
    if (player.Shown) player.Shown->HideFrom(player);
    return;
  }
  const Player* host = m.isSolarSystemId ? nullptr : player.Server.FindPlayer(m.id);
  player.Server.Show(player, host ? host->Data.HomeSolarSystemId : m.isSolarSystemId ? m.id : 0);
}

static const Topic s_topic(HandleMessage<Player>);
