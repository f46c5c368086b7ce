#include "logic/core/callbacks.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/missions/bluestar.h"
#include "logic/missions/redstar.h"
#include "logic/missions/whitestar.h"
#include "logic/players/records.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/mining/miningcomponent.h"
#include "logic/ships/shipdata.h"
#include "logic/world/components/shipproductioncomponent.h"
#include "logic/world/moon.h"
#include "logic/world/planet.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"

// Who may be here, and who is

bool LogicSolarSystem::PlayerHasAccess(int64_t playerId) const {
  return std::ranges::find(PlayersWithAccess, playerId) != PlayersWithAccess.end();
}

void LogicSolarSystem::AddAccessToPlayer(int64_t playerId, int64_t originSystem) {
  const auto place = std::ranges::find(PlayersWithAccess, 0);
  if (place == PlayersWithAccess.end()) return;
  *place = playerId;
  // The first player comes with a gate of his own. Each other one gets the next gate of the system.
  auto gatesBefore = place - PlayersWithAccess.begin();
  if (gatesBefore == 0) return;
  for (LogicStaticObject& object : SortedStaticObjects) {
    if (object.m_data != LogicDataTables::Instance->GetStargate() || gatesBefore-- != 0) continue;
    object.OwnerPlayerId = playerId;
    static_cast<LogicSpaceBuilding&>(object).StargateSystemTarget = originSystem;
    return;
  }
}

std::vector<int64_t> LogicSolarSystem::GetAllPlayersWithPresenceInThisSystem() const {
  std::vector<int64_t> players;
  const auto add = [&](int64_t player) {
    if (std::ranges::find(players, player) == players.end()) players.push_back(player);
  };
  const auto addOwner = [&](int64_t owner) {
    if (owner != 0) add(owner);
  };
  for (const LogicStaticObject& object : SortedStaticObjects) {
    addOwner(object.OwnerPlayerId);
    if (auto* building = dynamic_cast<const LogicSpaceBuilding*>(&object)) addOwner(building->LinkedDiplomacyPlayerId);
  }
  for (const LogicCapitalShip& ship : SortedShips) addOwner(ship.OwnerPlayerId);
  for (const int64_t player : PlayersWithAccess) add(player);
  return players;
}

bool LogicSolarSystem::IsSpectator(int64_t playerId, int64_t allianceId) const {
  if (playerId == OwnerPlayerId || m_lstAllPlayersInThisSystem.contains(playerId)) return false;
  return !WhiteStarStats ||
         (allianceId != WhiteStarStats->Alliance1.m_allianceId && allianceId != WhiteStarStats->Alliance2.m_allianceId);
}

// What a player has here

/// Adds up what the player's objects of one class give.
template <class Object> static int Sum(const LogicSolarSystem& system, int64_t playerId, auto getValue) {
  int sum = 0;
  for (const LogicStaticObject& object : system.SortedStaticObjects)
    if (object.OwnerPlayerId == playerId)
      if (auto* match = dynamic_cast<const Object*>(&object)) sum += std::invoke(getValue, *match);
  return sum;
}

/// The owner's first building that passes, or none.
static LogicSpaceBuilding* FindOwnersBuilding(const LogicSolarSystem& system, auto passes) {
  for (LogicStaticObject& object : system.SortedStaticObjects)
    if (object.OwnerPlayerId == system.OwnerPlayerId)
      if (auto* building = dynamic_cast<LogicSpaceBuilding*>(&object); building && passes(*building)) return building;
  return nullptr;
}

int LogicSolarSystem::GetBCChangeRateForPlayer(int64_t playerId) const {
  return Sum<LogicPlanet>(*this, playerId, &LogicPlanet::GetBCIncomePerHr);
}
int LogicSolarSystem::GetMaxBCStorageForPlayer(int64_t playerId) const {
  return Sum<LogicPlanet>(*this, playerId, &LogicPlanet::GetBCStorage);
}
int LogicSolarSystem::GetFuelChangeRateForPlayer(int64_t playerId) const {
  return Sum<LogicPlanet>(*this, playerId, &LogicPlanet::GetFuelIncomePerHr);
}
int LogicSolarSystem::GetMaxFuelStorageForPlayer(int64_t playerId) const {
  return Sum<LogicPlanet>(*this, playerId, &LogicPlanet::GetFuelStorage);
}

int LogicSolarSystem::GetPlanetsColonizedForPlayer(int64_t playerId) const {
  return int(std::ranges::count_if(SortedStaticObjects.All(), [=](const LogicStaticObject* object) {
    auto* planet = dynamic_cast<const LogicPlanet*>(object);
    return planet && (planet->OwnerPlayerId == playerId || planet->m_colonizingPlayerId == playerId);
  }));
}

int LogicSolarSystem::GetNumShipsSupportedForPlayer(int64_t playerId) const {
  return Sum<LogicSpaceBuilding>(*this, playerId, [](const LogicSpaceBuilding& b) {
    return b.m_upgradeLevel < 0 ? 0 : b.GetBuildingData().ShipyardCapacity[b.m_upgradeLevel];
  });
}

int LogicSolarSystem::GetNumDiplomacySlotsForPlayer(int64_t playerId, bool& hasBuiltWhiteStarScanner,
                                                    bool& hasBuiltBlueStarScanner) const {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  return Sum<LogicSpaceBuilding>(*this, playerId, [&](const LogicSpaceBuilding& b) {
    if (b.IsUnderConstruction()) return 0;
    if (playerId == OwnerPlayerId) {
      hasBuiltWhiteStarScanner |= b.m_data == tables.GetWhiteStarScanner();
      hasBuiltBlueStarScanner |= b.m_data == tables.GetBlueStarScanner();
    }
    return int(b.m_data == tables.GetDiplomacyCenter());
  });
}

int LogicSolarSystem::server_GetNumberOfShipsForPlayer(int64_t playerId) const {
  return int(std::ranges::count_if(SortedShips.All(), [=](const LogicCapitalShip* ship) {
    return ship->OwnerPlayerId == playerId && !ship->GetCapitalShipData()->IsDrone;
  }));
}

LogicShipProductionComponent* LogicSolarSystem::GetOwnerPlayerShipyard() const {
  const LogicSpaceBuilding* shipyard = FindOwnersBuilding(*this, [](const LogicSpaceBuilding& b) {
    return b.GetLogicComponent<LogicShipProductionComponent>() != nullptr;
  });
  return shipyard ? shipyard->GetLogicComponent<LogicShipProductionComponent>() : nullptr;
}

LogicSpaceBuilding* LogicSolarSystem::GetOwnerPlayerBuilding(const LogicSpaceBuildingData& sbData) const {
  return FindOwnersBuilding(*this, [&](const LogicSpaceBuilding& b) { return b.m_data == &sbData; });
}

int LogicSolarSystem::GetNumBuildingsBuiltForPlayer(const LogicSpaceBuildingData& building, int64_t playerId) const {
  return Sum<LogicSpaceBuilding>(
      *this, playerId, [&](const LogicSpaceBuilding& b) { return b.m_data == &building && !b.IsStargateReturnPoint; });
}

bool LogicSolarSystem::CanBuildBuildingForPlayer(const LogicSpaceBuildingData& building, int64_t playerId,
                                                 std::string& errorId) const {
  if (OwnerPlayerId == 0 || playerId != OwnerPlayerId) return false;
  if (building.MaxOnOwnSolarSystem < 1) return true;
  if (GetNumBuildingsBuiltForPlayer(building, playerId) < building.MaxOnOwnSolarSystem) return true;
  errorId = "TID_CMD_BUILDING_LIMIT_REACHED";
  return false;
}

bool LogicSolarSystem::HasFreeShipmentCapacityOnAnyPlanets() const {
  for (const LogicSector& sector : HexGrid.Sectors) {
    if (!sector.IsVisibleByPlayer(OwnerPlayerId)) continue;
    for (const LogicStaticObject& object : sector.SortedPlanetsAndMoons)
      if (int(object.m_lstTradeJobs.size()) < object.GetMaxShipments()) return true;
  }
  return false;
}

bool LogicSolarSystem::CanPlayerContinueMining(int64_t playerId) {
  if (OwnerPlayerId == 0 || playerId != OwnerPlayerId) return true;
  if (CurrentOwnerPlayerHydrogenAmount < GetMaxFuelStorageForPlayer(playerId)) return true;
  if (!m_sentHydroFullNotification) SendSolarSystemNotification(playerId, LogicNotification::HydrogenFull);
  m_sentHydroFullNotification = true;
  return false;
}

void LogicSolarSystem::SetOwnerPlayerHydrogenStatus(bool isHydrogenFull) {
  for (LogicCapitalShip& ship : SortedShips)
    if (ship.OwnerPlayerId == OwnerPlayerId && ship.IsMiningFleet())
      if (auto* miner = ship.GetLogicComponent<LogicMiningComponent>())
        miner->NotifyPlayerHydrogenStatus(isHydrogenFull);
}

// What players get and pay

void LogicSolarSystem::RefreshSolarSystemDependentPlayerParameters() {
  if (!IsSimulatingForReal() || OwnerPlayerId == 0) return;
  const int64_t owner = OwnerPlayerId;
  LogicShipProductionComponent* shipyard = GetOwnerPlayerShipyard();
  if (Listener) {
    bool hasBuiltWhiteStarScanner = false, hasBuiltBlueStarScanner = false;
    const int diplomacySlots = GetNumDiplomacySlotsForPlayer(owner, hasBuiltWhiteStarScanner, hasBuiltBlueStarScanner);
    Listener->RefreshSolarSystemDependentPlayerParameters(
        owner, SolarSystemID, GetBCChangeRateForPlayer(owner), GetMaxBCStorageForPlayer(owner),
        GetFuelChangeRateForPlayer(owner), GetMaxFuelStorageForPlayer(owner), diplomacySlots,
        GetPlanetsColonizedForPlayer(owner), GetNumShipsSupportedForPlayer(owner), HexGrid.GetNumberOfUnlockedSectors(),
        hasBuiltWhiteStarScanner, hasBuiltBlueStarScanner);
    if (shipyard) Listener->SetPlayerFleetSize(owner, shipyard->GetTotalNumShipsBuilt());
  }
  const int ships = server_GetNumberOfShipsForPlayer(owner);
  if (LogicConfig::IsServer && shipyard && shipyard->GetTotalNumShipsBuilt() < ships)
    LogicCallbacks::Instance->LogErrorFormat(
        "Solarsystem ship count overflow [ssid={0}, pid={1}, ships in system={2}, shipyard count={3}", SolarSystemID,
        owner, ships, shipyard->GetTotalNumShipsBuilt());
}

void LogicSolarSystem::RefreshHomePlayerRedStarLevel() {
  if (!IsSimulatingForReal() || OwnerPlayerId == 0) return;
  int level = -1;
  for (const LogicStaticObject& object : SortedStaticObjects)
    if (auto* b = dynamic_cast<const LogicSpaceBuilding*>(&object))
      if (b->OwnerPlayerId == OwnerPlayerId && b->m_upgradeLevel >= 0 && b->GetBuildingData().StarScannerType == 0)
        level = b->m_upgradeLevel;
  if (level >= 0 && Listener) Listener->RefreshPlayerRedStarLevel(OwnerPlayerId, level);
}

void LogicSolarSystem::AddXPToPlayer(int64_t playerId, int amount) {
  if (Listener && IsSimulatingForReal()) Listener->AddXPForPlayer(playerId, amount);
}

void LogicSolarSystem::AddResourceFromShipmentToPlayer(int resourceType, int64_t playerId, int amount,
                                                       bool respectMax) {
  if (Listener && IsSimulatingForReal())
    Listener->AddResourceFromShipmentForPlayer(resourceType, playerId, amount, respectMax);
}

void LogicSolarSystem::AddHydrogenFromMiningToPlayer(int64_t playerId, int amount) {
  if (playerId == OwnerPlayerId) CurrentOwnerPlayerHydrogenAmount += amount;
  if (Listener && IsSimulatingForReal())
    Listener->AddHydrogenFromMiningToPlayer(playerId, amount, IsInFastForward() ? 0 : SolarSystemID);
}

void LogicSolarSystem::RemoveHydrogen(int64_t playerId, int amount) {
  if (Listener && IsSimulatingForReal()) Listener->RemoveHydrogenFromPlayer(playerId, amount);
}

void LogicSolarSystem::AddResourceFromTaxToPlayer(int resourceType, int64_t playerToAddBCTo,
                                                  int64_t playerWhoPayedTheTax, int amount) {
  if (Listener && IsSimulatingForReal())
    Listener->AddResourceFromTaxForPlayer(resourceType, playerToAddBCTo, playerWhoPayedTheTax, amount);
}

void LogicSolarSystem::RefreshAchievementProgressForPlayer(int64_t playerId, UnlockType achievementType,
                                                           int refreshAmount) {
  if (Listener && IsSimulatingForReal())
    Listener->RefreshAchievementProgressForPlayer(playerId, achievementType, refreshAmount);
}

void LogicSolarSystem::OnDamageApplied(const LogicGameObject& damageDealer,
                                       const LogicGameObject& objectThatTookDamage) {
  if (RedStarStats && objectThatTookDamage.OwnerPlayerId == 0 && damageDealer.OwnerPlayerId != 0)
    RedStarStats->AddPlayerWhoContributed(damageDealer.OwnerPlayerId);
}

void LogicSolarSystem::OnArtifactLoaded(const LogicCapitalShip& ship) {
  if (RedStarStats && ship.OwnerPlayerId != 0) RedStarStats->AddPlayerWhoContributed(ship.OwnerPlayerId);
}

int LogicSolarSystem::GetComission(const LogicTransportItem& item) const {
  if (item.ShipmentResourceType == 0) return Globals().CreditsComissionRatePct * item.ShipmentReward / 100;
  if (item.ShipmentResourceType == 1) return Globals().HydrogenComissionRatePct * item.ShipmentReward / 100;
  return 0;
}
