#include "server/systemlistener.h"

#include "base/log.h"
#include "logic/commands/server/server.h"
#include "logic/commands/world/ships.h"
#include "logic/core/wire.h"
#include "logic/missions/bluestar.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/world/star.h"
#include "net/messages/answers/session.h"
#include "server/absence.h"
#include "server/gameserver.h"
#include "server/handlers.h"
#include "server/inbox.h"
#include "server/research.h"

static constexpr int VersionOfFirstReplays = 17;  // which did not tell it

/// Changes a player, wherever he is, and lets him know. Nobody is player 0.
static void Change(GameServer& server, int64_t playerId, auto change) {
  Player* player = server.FindPlayer(playerId);
  if (!player) return;
  change(*player);
  player->Push();
}

void SystemListener::PostProcessCommand(LogicCommand& cmd, bool succeeded) {
  if (const auto* scrapping = dynamic_cast<LogicDisbandFleetCommand*>(&cmd))
    std::erase_if(m_losses, [=](const Loss& loss) { return loss.ShipId == scrapping->m_fleetId; });
  const bool wasPlanned = std::erase_if(m_planned, [&](const CommandRef& order) { return order.get() == &cmd; }) > 0;
  Change(m_server, cmd.m_playerId, [&](Player& player) {
    if (cmd.NeedsPlayerPostProcess()) cmd.PostProcessForPlayer(player.Data, succeeded);
    if (wasPlanned && !succeeded) Inbox::SendNumbers(player, "TID_INBOX_ORDER_REFUSED", "");
  });
}

/// It may cost something else by now. Behind another one of this tick, a ship goes on from where that one leads.
static void TakeCurrentPrice(LogicCommand& order, LogicSolarSystem& star, const std::map<int, int>& shipsUnderWay) {
  auto* const move = dynamic_cast<LogicSetStaticObjectWaypointCommand*>(&order);
  const auto way = move ? shipsUnderWay.find(move->m_fleetId) : shipsUnderWay.end();
  if (way == shipsUnderWay.end()) return order.TakeCurrentPrice(star);
  const LogicCapitalShip* const ship = star.GetCapitalShipByObjectId(move->m_fleetId);
  const LogicStaticObject* const start = star.GetStaticObjectByObjectId(way->second);
  const LogicStaticObject* const target = star.GetStaticObjectByObjectId(move->m_staticObjectId);
  if (ship && start && target)
    LogicSetStaticObjectWaypointCommand::GetFuelCostFromCustomOrigin(*ship, start->GetDockPosition(0), start, *target,
                                                                     0, move->m_fuelCost, true);
}

/// Orders that were given for this tick run now: behind it, and before the next. Nobody is asked, so no crystals are
/// spent: what lacks hydrogen lapses.
void SystemListener::OnCustomTickComplete() {
  LogicSolarSystem& star = m_host.Wake();
  const int tick = star.m_tickConfig->LastSimulatedTick;
  const std::vector<CommandRef> due = m_serverFields.FutureCommandsByTick[tick];
  m_serverFields.RemoveAllCommandsAtTick(tick);
  std::map<int, int> shipsUnderWay;  // and where the last order of each leads
  for (const CommandRef& order : due) {
    Player* player = m_server.FindPlayer(order->m_playerId);
    if (!player) continue;
    TakeCurrentPrice(*order, star, shipsUnderWay);
    player->CollectIncome();  // most plan because they will be away
    const int missing = order->GetPrice().Amount - player->Data.EconomyManager.GetStoredFuel();
    if (missing > 0) {
      Inbox::SendNumbers(*player, "TID_INBOX_ORDER_LAPSED", Text(missing));
      LogicMessageRemoveFutureCommand farewell;  // he and his allies would go on foreseeing it
      farewell.FutureCommand = order;
      farewell.SolarSystemId = m_host.Id;
      HandleRequest(*player, farewell);
      continue;
    }
    m_planned.push_back(order);
    m_host.Charge(*player, order);
    if (const auto* const move = dynamic_cast<const LogicSetStaticObjectWaypointCommand*>(order.get()))
      shipsUnderWay[move->m_fleetId] = move->m_staticObjectId;
  }
}

// Rewards and prices

void SystemListener::AddXPForPlayer(int64_t playerId, int amount) {
  Change(m_server, playerId, [&](Player& player) { player.Data.XPManager.AddXP(amount); });
}

/// Also into the report of a player who is away, and into that of the day. Gives how much there was room for.
static int Pay(Player& player, int resourceType, int amount, bool respectMax, int LogicOfflinePlayerReport::*line,
               int timestamp) {
  LogicEconomyManager& economy = player.Data.EconomyManager;
  if (resourceType == 2) return player.Data.AddPremiumCurrency(amount), amount;
  const int& stored = resourceType == 0 ? economy.m_StoredBC : economy.m_storedFuel;
  const int storedBefore = stored;
  if (resourceType == 0) economy.AddBC(amount, respectMax, true, false, timestamp);
  else economy.AddFuel(amount, respectMax, true, false, timestamp);
  const int paid = std::max(stored - storedBefore, 0);
  Absence::OnEarned(player, line, paid);
  return paid;
}

void SystemListener::AddResourceFromShipmentForPlayer(int resourceType, int64_t playerId, int amount, bool respectMax) {
  using Report = LogicOfflinePlayerReport;
  Change(m_server, playerId, [&](Player& player) {
    Pay(player, resourceType, amount, respectMax,
        resourceType == 0 ? &Report::TotalCREarnedFromDeliveries : &Report::TotalFuelEarnedFromDeliveries,
        m_host.Wake().GetFastForwardAwareTimestamp());
  });
}

/// The miner waits at its base until it hears whether there is room for more. In a fast-forward nobody asks.
void SystemListener::AddHydrogenFromMiningToPlayer(int64_t playerId, int amount, int64_t solarSystemId) {
  Change(m_server, playerId, [&](Player& player) {
    Pay(player, 1, amount, true, &LogicOfflinePlayerReport::MineralsCollected,
        m_host.Wake().GetFastForwardAwareTimestamp());
    player.Data.AchievementManager.TotalMineralsCollected += amount;
    if (solarSystemId != 0) m_host.TellHydrogenStatus(player);
  });
}

void SystemListener::RemoveHydrogenFromPlayer(int64_t playerId, int amount) {
  Change(m_server, playerId, [&](Player& player) {
    LogicEconomyManager& economy = player.Data.EconomyManager;
    economy.SpendFuel(std::min(amount, economy.GetStoredFuel()));
  });
}

void SystemListener::AddResourceFromTaxForPlayer(int resourceType, int64_t playerToAddBCTo,
                                                 int64_t playerWhoPayedTheTax, int amount) {
  using Report = LogicOfflinePlayerReport;
  Change(m_server, playerToAddBCTo, [&](Player& player) {
    const int paid = Pay(player, resourceType, amount, true,
                         resourceType == 0 ? &Report::TotalCREarnedFromTax : &Report::TotalFuelEarnedFromDeliveries,
                         m_host.Wake().GetFastForwardAwareTimestamp());
    if (resourceType != 0) return;  // his page counts credits
    for (DiplomacyContact& contact : player.Data.DiplomacyManager.m_diplomacyContacts) {
      if (contact.playerId != playerWhoPayedTheTax) continue;
      contact.totalTaxCollected += paid;
      contact.IncomeHistory.AddNumber(paid);
    }
  });
  Change(m_server, playerWhoPayedTheTax,
         [&](Player& player) { player.Data.AchievementManager.TotalTaxGivenToOtherPlayers += amount; });
}

void SystemListener::GiveArtifactRewardsToPlayer(LogicTransportItem& artifact, int64_t playerId) {
  if (Player* player = m_server.FindPlayer(playerId)) Research::GiveArtifactRewards(*player, artifact);
}

void SystemListener::FillRelayWithPlayerFragments(int64_t playerId) {
  if (const Player* player = m_server.FindPlayer(playerId))
    m_server.FindHome(*player)->FillRelay(*player, player->Data.BlueStarFragments);
}

// Progress

void SystemListener::UpdatePlayerGoal(int64_t playerId, PlayerGoalType type, const LogicData* progressData, int i1,
                                      int i2) {
  Change(m_server, playerId, [&](Player& player) { player.Data.GoalManager.UpdateGoal(type, progressData, i1, i2); });
}

void SystemListener::RefreshAchievementProgressForPlayer(int64_t playerId, UnlockType achievementType,
                                                         int refreshAmount) {
  Change(m_server, playerId, [&](Player& player) {
    player.Data.AchievementManager.RefreshAchievementProgress(achievementType, refreshAmount);
  });
}

void SystemListener::RefreshSolarSystemDependentPlayerParameters(int64_t playerId, int64_t solarSystemId,
                                                                 int bcChangePerHr, int maxBCStorage, int fuelPerHr,
                                                                 int fuelStorage, int diplomacySlots,
                                                                 int planetsColonized, int numShipsSupported,
                                                                 int sectorsUnlocked, bool hasBuiltWhiteStarScanner,
                                                                 bool hasBuiltBlueStarScanner) {
  const LogicSolarSystem& home = m_host.Wake();
  Change(m_server, playerId, [&](Player& player) {
    player.PayIncome(home.GetFastForwardAwareTimestamp());  // as his home was until then
    LogicHumanPlayer& data = player.Data;
    data.EconomyManager.SetBCIncomeForSolarSystem(solarSystemId, bcChangePerHr, maxBCStorage, fuelPerHr, fuelStorage,
                                                  planetsColonized, numShipsSupported);
    data.DiplomacyManager.m_numDiplomacySlots = diplomacySlots;
    data.AchievementManager.TotalSectorsUnlocked = sectorsUnlocked;
    data.HasAccessToWhiteStars |= hasBuiltWhiteStarScanner;
    data.HasAccessToBlueStars |= hasBuiltBlueStarScanner;
  });
}

void SystemListener::OnPlanetUpgradeComplete(int64_t ownerPlayerId, const std::string& planetCustomName,
                                             int planetNameIdx, int newLevel, int, LogicSolarSystem&) {
  if (Player* player = m_server.FindPlayer(ownerPlayerId))
    Absence::OnPlanetUpgraded(*player, planetCustomName, planetNameIdx, newLevel);
}

void SystemListener::RefreshPlayerRedStarLevel(int64_t playerId, int redStarLevel) {
  Change(m_server, playerId, [&](Player& player) { player.Data.RedStarManager.MaxStarLevel = redStarLevel; });
}

// Fleets and their records

void SystemListener::SetPlayerFleetSize(int64_t playerId, int fleetsize) {
  Change(m_server, playerId, [&](Player& player) { player.Data.EconomyManager.ShipSlotsUsed = fleetsize; });
}

/// Also hears of ships that leave for another system, and of drones whose time is over: they are not lost. But who
/// escapes from a blue star is out of it.
void SystemListener::OnShipDestroyed(LogicCapitalShip& ship, bool addToOfflineReport) {
  if (ship.GetCapitalShipData()->IsDrone) return;
  const LogicBlueStarMissionStats* const match = ship.m_solarSystem->BlueStarStats.get();
  if (addToOfflineReport || (match && match->HasLost(ship.OwnerPlayerId))) m_server.m_missions.OnShipLost(m_host, ship);
  if (!addToOfflineReport) return;
  RemoveShipFromInventory(ship);  // a supernova says no more than this
  if (Player* owner = m_server.FindPlayer(ship.OwnerPlayerId)) {
    Absence::OnShipLost(*owner, ship);
    const LogicStar* const star = ship.m_solarSystem->m_star;
    if (owner->Line)
      m_losses.push_back({owner->Data.Id, ship.ObjectID, ship.FleetName.empty() ? ship.m_data->TID : ship.FleetName,
                          star ? star->m_customName : ""});
  }
  m_server.m_whiteStars.OnShipGone(m_host, ship, true);
}

/// Wherever he looks, a player hears what he has lost. After a supernova that is one message for all.
void SystemListener::OnTickCompleted() {
  while (!m_losses.empty()) {
    const Loss first = m_losses.front();
    const size_t count = std::erase_if(m_losses, [&](const Loss& loss) { return loss.PlayerId == first.PlayerId; });
    Player* const player = m_server.FindPlayer(first.PlayerId);
    if (!player) continue;
    LogicMessageSimpleInfo news;
    news.SimpleInfoType = LogicMessageSimpleInfo::PushNotification;
    news.TID = count == 1 ? "TID_MSG_SHIP_LOST" : "TID_MSG_SHIPS_LOST";
    news.Param = Text(first.Star, "!!!", count == 1 ? first.Ship : std::to_string(count));
    player->Send(std::move(news));
  }
}

void SystemListener::DeregisterShipFromSolarSystem(LogicSolarSystem&, int shipDataIndex, int64_t playerId, int cost) {
  const Player* player = m_server.FindPlayer(playerId);
  if (!player) return;
  auto lost = std::make_shared<LogicCommandUnregisterShip>();
  lost->m_playerId = playerId;
  lost->shipDataIdx = shipDataIndex;
  lost->cost = cost;
  m_server.FindHome(*player)->Schedule(lost);
}

void SystemListener::DeleteExtraShips(LogicShipProductionComponent&, LogicSolarSystem& ss) {
  Warn("system ", ss.SolarSystemID, " has more ships than its shipyard has built");
}

void SystemListener::AddShipToInventory(LogicCapitalShip& ship) {
  RemoveShipFromInventory(ship);
  Change(m_server, ship.OwnerPlayerId, [&](Player& player) {
    LogicPlayerShipInventory::PlayerShipInfo info;
    info.ShipSystemId = m_host.Id;
    info.ObjectID = ship.ObjectID;
    info.ShipType = uint8_t(ship.GetCapitalShipData()->m_dataIndex);
    info.ShipCustomName = ship.FleetName;
    player.Data.ShipInventory.AllShips.push_back(info);
  });
}

void SystemListener::RemoveShipFromInventory(LogicCapitalShip& ship) {
  Change(m_server, ship.OwnerPlayerId, [&](Player& player) {
    std::erase_if(player.Data.ShipInventory.AllShips,
                  [&](const auto& info) { return info.ShipSystemId == m_host.Id && info.ObjectID == ship.ObjectID; });
  });
}

void SystemListener::RefreshShipUpgradesForPlayer(int64_t playerId) {
  if (const Player* player = m_server.FindPlayer(playerId)) m_host.RaiseShips(*player);
}

// Missions

void SystemListener::RemovePlayer(int64_t playerToRemoveId) {
  Change(m_server, playerToRemoveId, [&](Player& player) {
    LogicStarManager& mission = player.Data.RedStarManager;
    if (mission.CurrentStarId == m_host.Id) mission.CurrentStarId = 0;
  });
}

void SystemListener::AbandonTutorialStarForPlayer(int64_t, int64_t ownerPlayerId) { RemovePlayer(ownerPlayerId); }

void SystemListener::OnRedStarLifeExtended(LogicSolarSystem& system, int seconds) {
  m_server.m_missions.OnRedStarLifeExtended(system, seconds);
}

void SystemListener::OnJoinExistingRedStarFailed(int64_t playerId) {
  if (Player* player = m_server.FindPlayer(playerId)) m_server.m_missions.OnJoinFailed(*player);
}

void SystemListener::AddRelicToAlliance(int64_t allianceId, LogicSolarSystem&) {
  m_server.m_whiteStars.OnRelicWon(allianceId);
}

void SystemListener::RefreshShipInfoOnWSLeaderboards(LogicCapitalShip& ship) {
  const Player* owner = m_server.FindPlayer(ship.OwnerPlayerId);
  if (!owner) return;
  LogicShipInfo info;
  info.dataIdx = ship.GetCapitalShipData()->m_dataIndex;
  info.upgradeLevel = ship.ShipUpgradeLevel;
  info.customName = ship.FleetName;
  info.ownerPlayer = owner->Data.CreateNewPlayerInfo();
  info.uid = ship.m_wsEventStats->m_uid;
  info.XP = ship.m_wsEventStats->XP;
  for (const LogicModule& module : ship.GetModules())
    info.installedModules.push_back({module.m_data->m_dataIndex, module.FixedUpgradeLevel});
  m_server.m_boards.ShowShip(info);
}

void SystemListener::RemoveShipFromWSLeaderboards(const Guid& uid) { m_server.m_boards.RemoveShip(uid); }

void SystemListener::OnStarWentSupernova(LogicSolarSystem& system) {
  if (system.WhiteStarStats) m_server.m_whiteStars.OnSupernova(m_host, system);
  m_server.m_missions.OnStarWentSupernova(m_host, system);
}

void SystemListener::OnJoinExistingRedStarSucceeded(int64_t playerId, int64_t, LogicStar&) {
  m_server.m_missions.OnJoinedRedStar(playerId, m_host);
}

// What only the server keeps with the system

void SystemListener::SaveServerFields(LogicSolarSystemServerFieldsSaveDataT& sd) {
  Writer orders;
  orders(m_serverFields.FutureCommandsByTick, m_serverFields.FutureCommandsByAlliance);
  sd.FutureCommandData = std::move(orders.m_bytes);
  if (!Recording) return;
  Writer replay;
  replay(Recording->SolarSystemInitialStatus, Recording->Commands, Recording->ReplayVersion);
  sd.OngoingReplayData = std::move(replay.m_bytes);
}

void SystemListener::LoadServerFields(const LogicSolarSystemServerFieldsSaveDataT& sd) {
  m_serverFields = {};
  Reader orders(sd.FutureCommandData);
  orders(m_serverFields.FutureCommandsByTick, m_serverFields.FutureCommandsByAlliance);
  if (sd.OngoingReplayData.empty()) return;
  Recording = std::make_shared<LogicReplay>();
  Recording->SolarSystemId = m_host.Id;
  Reader replay(sd.OngoingReplayData);
  replay(Recording->SolarSystemInitialStatus, Recording->Commands);
  Recording->ReplayVersion = VersionOfFirstReplays;
  if (replay.BytesLeft() > 0) replay(Recording->ReplayVersion);
}
