#include "logic/core/datatables.h"
#include "logic/world/serverfields.h"
#include "server/gameserver.h"
#include "server/handlers.h"

// Orders for a tick that is still to come, in the time machine of a white star. All allies see them.

namespace {

/// The orders for the star of the player's alliance.
struct Plans {
  HostedSystem& Star;
  LogicSolarSystemServerFields& Orders;
  CommandsByTick& Shared;  // those of his alliance
};

}  // namespace

static std::optional<Plans> FindPlans(const Player& player, int64_t systemId) {
  const auto& info = player.Data.WhiteStarInfo;
  HostedSystem* star = player.Server.FindSystem(systemId);
  if (!star || !info || info->StarID != systemId || star->IsOver()) return {};
  LogicSolarSystemServerFields& orders = *star->Wake().Listener->GetServerFields();
  return Plans{*star, orders, orders.FutureCommandsByAlliance[info->AllianceID]};
}

/// Always answers: the time machine waits for it.
static void SendPlans(Player& player, int64_t systemId) {
  LogicMessageFutureCommandsForAllianceResponse answer;
  if (const auto plans = FindPlans(player, systemId)) answer.FutureCommands = plans->Shared;
  player.Send(std::move(answer));
}

static void SendPlansToAllies(Player& sender, const HostedSystem& star) {
  for (Player* player : sender.Server.GetPlayers()) {
    const bool isAlly =
        player->Data.GetAllianceIdForCurrentWhiteStar() == sender.Data.GetAllianceIdForCurrentWhiteStar();
    if (player == &sender || (isAlly && player->Shown == &star)) SendPlans(*player, star.Id);
  }
}

static int CountOwnOrders(const CommandsByTick& orders, int64_t playerId) {
  int count = 0;
  for (const auto& [tick, list] : orders) count += int(std::ranges::count(list, playerId, &LogicCommand::m_playerId));
  return count;
}

static std::vector<uint8_t> Pack(CommandRef order) {
  Writer writer;
  IoCommand(writer, order);
  return writer.m_bytes;
}

static void Handle(Player& player, LogicMessageAddFutureCommand& m) {
  constexpr size_t longest = 200;  // bytes: those of all allies travel in one message
  const auto plans = FindPlans(player, m.SolarSystemId);
  if (!plans || CountOwnOrders(plans->Shared, player.Data.Id) >= Globals().MaxScheduledOrders ||
      Pack(m.FutureCommand).size() > longest)
    return;
  int& tick = m.FutureCommand->ScheduledSubtickOrTick;
  tick = std::max(tick, plans->Star.Wake().m_tickConfig->LastSimulatedTick + 1);  // it may have run meanwhile
  plans->Star.CorrectOrder(player, *m.FutureCommand);
  plans->Shared[tick].push_back(m.FutureCommand);
  plans->Orders.FutureCommandsByTick[tick].push_back(m.FutureCommand);
  SendPlansToAllies(player, plans->Star);
}

/// Only his own: whose an order is stands in its bytes.
static void Handle(Player& player, LogicMessageRemoveFutureCommand& m) {
  const auto plans = FindPlans(player, m.SolarSystemId);
  if (!plans || m.FutureCommand->m_playerId != player.Data.Id) return;
  const std::vector<uint8_t> unwanted = Pack(m.FutureCommand);
  for (CommandsByTick* orders : {&plans->Shared, &plans->Orders.FutureCommandsByTick}) {
    const auto list = orders->find(m.FutureCommand->ScheduledSubtickOrTick);
    if (list == orders->end()) continue;
    const auto found = std::ranges::find(list->second, unwanted, Pack);
    if (found != list->second.end()) list->second.erase(found);
    if (list->second.empty()) orders->erase(list);
  }
  SendPlansToAllies(player, plans->Star);
}

static void Handle(Player& player, LogicMessageFutureCommandsForAllianceRequest& m) {
  SendPlans(player, m.StarSystemId);
}

static const Topic s_topic(HandleMessage<Player>);
