#include "logic/commands/world/planets.h"

#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/goals/goaltypes.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "logic/world/components/scoutcomponent.h"
#include "logic/world/planet.h"
#include "logic/world/sectordata.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"

static LogicPlanet* GetPlanet(const LogicSolarSystem& ss, int id) {
  return dynamic_cast<LogicPlanet*>(ss.GetStaticObjectByObjectId(id));
}

LogicColonizePlanetCommand::LogicColonizePlanetCommand(const LogicPlanet& planet, const LogicHumanPlayer& player)
    : m_planetId(planet.ObjectID) {
  m_creditCost = player.EconomyManager.GetNextPlanetColonizeCost();
}

/// The first planet may be taken at any step.
bool LogicColonizePlanetCommand::IsValidCommandForTutorialStep(const LogicTutorialStepData& step,
                                                               LogicSolarSystem& ss) {
  return step.MissionType == MissionType::ColonizePlanet ||
         (ss.IsYellowStar() && std::ranges::none_of(ss.SortedStaticObjects.All(), [](LogicStaticObject* object) {
            return dynamic_cast<LogicPlanet*>(object) && object->OwnerPlayerId != 0;
          }));
}

bool LogicColonizePlanetCommand::IsValidCommandForPlayer(LogicHumanPlayer& player) {
  if (m_creditCost != player.EconomyManager.GetNextPlanetColonizeCost()) return Refuse();
  return LogicCreditsCostCommand::IsValidCommandForPlayer(player);
}

bool LogicColonizePlanetCommand::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicPlanet* planet = GetPlanet(ss, m_planetId);
  if (!planet || ss.OwnerPlayerId != playerId || planet->m_colonizingPlayerId == playerId) return Refuse();
  if (std::ranges::none_of(ss.SortedShips.All(), [&](const LogicCapitalShip* ship) {
        return ship->OwnerPlayerId == playerId && ship->DockedObjectID() == m_planetId;
      }))
    return Refuse("TID_HUD_CANNOT_COLONIZE_NEED_SHIP");
  return (planet->m_ticksLeftToColonizeOrUpgrade < 0 && planet->OwnerPlayerId == 0) || Refuse();
}

void LogicColonizePlanetCommand::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  LogicPlanet& planet = *GetPlanet(ss, m_planetId);
  planet.ColonizePlanet(m_playerId);
  const LogicSector* sector = ss.HexGrid.GetSectorAtPosition(planet.m_position);
  if (!ss.IsYellowStar() || !ss.Listener || !sector || sector->SectorDataIndex == -1) return;
  if (LogicDataTables::Instance->m_lstYellowStarSectors[size_t(sector->SectorDataIndex)].TutorialUse)
    ss.Listener->UpdatePlayerGoal(ss.OwnerPlayerId, PlayerGoalType::Tut_ExpandToNewSector, nullptr, 1, 0);
}

LogicUpgradePlanetCommand::LogicUpgradePlanetCommand(const LogicPlanet& planet, int bcCost)
    : m_planetId(planet.ObjectID) {
  m_creditCost = bcCost;
}

bool LogicUpgradePlanetCommand::IsValidCommandForTutorialStep(const LogicTutorialStepData& step, LogicSolarSystem& ss) {
  const LogicPlanet* planet = GetPlanet(ss, m_planetId);
  return planet && step.MissionType == MissionType::UpgradePlanet && step.IntParam == planet->m_upgradeLevel + 1;
}

bool LogicUpgradePlanetCommand::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicPlanet* planet = GetPlanet(ss, m_planetId);
  if (!planet || planet->OwnerPlayerId != playerId || m_creditCost != planet->GetNextUpgradeCost()) return Refuse();
  if (planet->m_ticksLeftToColonizeOrUpgrade >= 0) return Refuse("TIC_CMD_ALREADY_UPGRADING_PLANET");
  return planet->CanUpgrade() || Refuse("TID_CMD_CANT_UPGRADE_PLANET");
}

void LogicUpgradePlanetCommand::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  GetPlanet(ss, m_planetId)->UpgradePlanet();
}

LogicSpeedUpPlanetUpgradeCommand::LogicSpeedUpPlanetUpgradeCommand(const LogicPlanet& p) : m_planetId(p.ObjectID) {
  m_premiumCurrencyCost = GetSpeedUpPlanetCost(p);
}

int LogicSpeedUpPlanetUpgradeCommand::GetSpeedUpPlanetCost(const LogicPlanet& p) {
  return Globals().GetNumPremiumCurrencyForTime(p.m_ticksLeftToColonizeOrUpgrade / LogicTime::TicksPerSecond);
}

bool LogicSpeedUpPlanetUpgradeCommand::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicPlanet* planet = GetPlanet(ss, m_planetId);
  return (planet && planet->m_ticksLeftToColonizeOrUpgrade != -1 && planet->OwnerPlayerId == playerId &&
          m_premiumCurrencyCost >= GetSpeedUpPlanetCost(*planet)) ||
         Refuse();
}

void LogicSpeedUpPlanetUpgradeCommand::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  GetPlanet(ss, m_planetId)->FinishUpgrade();
}

// Scanners

LogicUnlockSectorCommand::LogicUnlockSectorCommand(const LogicSector& sector, const LogicSpaceBuilding& scanner)
    : SectorQ(sector.q), SectorR(sector.r), buildingId(scanner.ObjectID) {
  m_creditCost = GetCost(sector, *scanner.m_solarSystem);
}

bool LogicUnlockSectorCommand::IsValidCommandForTutorialStep(const LogicTutorialStepData& step, LogicSolarSystem&) {
  return step.MissionType == MissionType::RevealSector;
}

bool LogicUnlockSectorCommand::IsTutorial(const LogicSector& /*sector*/, const LogicSolarSystem& ss) {
  return ss.OwnerPlayerId != 0 && !ss.HexGrid.HasMoreThanOneSectorUnlocked();
}

static const LogicScoutComponent* GetScout(const LogicSpaceBuilding& building) {
  return building.GetLogicComponent<LogicScoutComponent>();
}

LogicSpaceBuilding* LogicUnlockSectorCommand::GetAvailableScannerToRevealSector(const LogicSolarSystem& ss,
                                                                                int64_t playerId,
                                                                                const LogicSector& sector) {
  LogicSpaceBuilding* cheapest = nullptr;
  for (const LogicSector* neighbour : ss.HexGrid.GetNeighbours(sector))
    for (LogicSpaceBuilding& building : neighbour->SortedBuildings) {
      const LogicScoutComponent* scout = GetScout(building);
      if (building.OwnerPlayerId == playerId && !building.IsUnderConstruction() &&
          building.GetBuildingData().CanScanSectors && scout && scout->m_ticksRemainingForScout < 0 &&
          (!cheapest || building.m_upgradeLevel < cheapest->m_upgradeLevel))
        cheapest = &building;
    }
  return cheapest;
}

int LogicUnlockSectorCommand::GetCost(const LogicSector& sector, const LogicSolarSystem& ss) {
  if (IsTutorial(sector, ss)) return Globals().TutorialSectorCRCost;
  const LogicSpaceBuilding* scanner = GetAvailableScannerToRevealSector(ss, ss.OwnerPlayerId, sector);
  return scanner ? scanner->GetBuildingData().SectorUnlockCost[scanner->m_upgradeLevel] : 0;
}

int LogicUnlockSectorCommand::GetUnlockTime(const LogicSector& sector, const LogicSolarSystem& ss) {
  if (IsTutorial(sector, ss)) return Globals().TutorialSectorUnlockTime;
  const LogicSpaceBuilding* scanner = GetAvailableScannerToRevealSector(ss, ss.OwnerPlayerId, sector);
  return scanner ? scanner->GetBuildingData().SectorUnlockTime[scanner->m_upgradeLevel] : 0;
}

bool LogicUnlockSectorCommand::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicSector* sector = ss.HexGrid.GetSector(SectorQ, SectorR);
  if (!sector || sector->IsVisibleByPlayer(playerId) || ss.OwnerPlayerId != playerId) return Refuse();
  const LogicSpaceBuilding* scanner = GetAvailableScannerToRevealSector(ss, playerId, *sector);
  return (scanner && scanner->ObjectID == buildingId && m_creditCost == GetCost(*sector, ss)) || Refuse();
}

void LogicUnlockSectorCommand::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  const LogicStaticObject& scanner = *ss.GetStaticObjectByObjectId(buildingId);
  LogicSector& sector = *ss.HexGrid.GetSector(SectorQ, SectorR);
  scanner.GetLogicComponent<LogicScoutComponent>()->StartScoutingSector(sector);
  if (sector.Listener) sector.Listener->OnExplorationStatusChanged(true, scanner.OwnerPlayerId);
}

LogicCommandSpeedUpSectorUnlock::LogicCommandSpeedUpSectorUnlock(const LogicSpaceBuilding& scanner)
    : buildingId(scanner.ObjectID) {
  m_premiumCurrencyCost = GetPremiumCurrencyCost(scanner);
}

int LogicCommandSpeedUpSectorUnlock::GetPremiumCurrencyCost(const LogicSpaceBuilding& scanner) {
  const LogicScoutComponent* scout = GetScout(scanner);
  return scout && scout->m_ticksRemainingForScout >= 1
             ? Globals().GetNumPremiumCurrencyForTime(scout->m_ticksRemainingForScout / LogicTime::TicksPerSecond)
             : 0;
}

/// A scan that ended while the order travelled is not paid for again.
bool LogicCommandSpeedUpSectorUnlock::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const auto* scanner = dynamic_cast<LogicSpaceBuilding*>(GetOwnObject(ss, buildingId, playerId));
  const LogicScoutComponent* scout = scanner && scanner->m_upgradeLevel >= 0 ? GetScout(*scanner) : nullptr;
  return (scout && scout->m_ticksRemainingForScout >= 0 && m_premiumCurrencyCost >= GetPremiumCurrencyCost(*scanner)) ||
         Refuse();
}

void LogicCommandSpeedUpSectorUnlock::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  ss.GetStaticObjectByObjectId(buildingId)->GetLogicComponent<LogicScoutComponent>()->FinishSectorReveal();
}
