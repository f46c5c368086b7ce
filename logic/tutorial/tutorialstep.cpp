/*
 * Decides whether a tutorial step is done by looking at the present state of the game, with the
 * mission types split between two checks. The constructor notes in TestCompletionOnPlayer which
 * types depend on the player alone, so that a caller knows which CheckComplete to ask. The other
 * check examines a single star system. Asking the wrong one is no error, it simply answers false.
 */
#include "logic/tutorial/tutorialstep.h"

#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/world/planet.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"

LogicTutorialStep LogicTutorialStepData::ConstructMissionFromStep() const { return LogicTutorialStep(*this); }

// The types listed here must match the cases in the player's CheckComplete; one listed in only one
// of the two places would be sent to a check that answers false for it. The data is kept by
// pointer and must outlive this object.
LogicTutorialStep::LogicTutorialStep(const LogicTutorialStepData& data)
    : m_data(&data),
      TestCompletionOnPlayer(data.MissionType == MissionType::WaitForResources ||
                             data.MissionType == MissionType::SearchForRedStar ||
                             data.MissionType == MissionType::ResearchArtifact) {}

bool LogicTutorialStep::CheckComplete(const LogicHumanPlayer& player) const {
  switch (m_data->MissionType) {
    case MissionType::WaitForResources:
      return player.EconomyManager.m_StoredBC >= m_data->IntParam &&
             player.EconomyManager.m_storedFuel >= m_data->IntParam2;
    case MissionType::SearchForRedStar: return player.RedStarManager.CurrentStarId != 0;
    case MissionType::ResearchArtifact: return player.AchievementManager.NumArtifactsResearched > 0;
    default: return false;
  }
}

static int CountShips(const LogicSolarSystem& system, int64_t playerId, auto isWanted) {
  return int(std::ranges::count_if(system.SortedShips.All(), [&](const LogicCapitalShip* ship) {
    // std::invoke lets callers pass a lambda or a pointer to a member function such as
    // IsTransportFleet.
    return ship->OwnerPlayerId == playerId && std::invoke(isWanted, *ship);
  }));
}

template <class Object> static int CountObjects(const LogicSolarSystem& system, int64_t playerId, auto isWanted) {
  return int(std::ranges::count_if(system.SortedStaticObjects.All(), [&](const LogicStaticObject* object) {
    // Objects of another type give null here and are not counted.
    const auto* candidate = dynamic_cast<const Object*>(object);
    return candidate && candidate->OwnerPlayerId == playerId && isWanted(*candidate);
  }));
}

static bool CarriesArtifact(const LogicCapitalShip& ship) {
  return std::ranges::any_of(ship.m_lstCarriedJobs, &LogicTransportItem::IsArtifactButNotRelic);
}

bool LogicTutorialStep::CheckComplete(const LogicSolarSystem& system, int64_t playerId) const {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  // Its meaning depends on the mission type: a module to find, a level to reach or a number to
  // own.
  const int param = m_data->IntParam;
  const bool isOwnSystem = system.OwnerPlayerId == playerId;
  switch (m_data->MissionType) {  // these may happen anywhere
    case MissionType::InstallModule:
      return CountShips(system, playerId, [&](const LogicCapitalShip& s) { return s.FindModule(param); }) > 0;
    case MissionType::ViewObjectives: return system.ViewObjectivesTutorialStepComplete;
    case MissionType::JumpScout:
      // In a system without an owner, a transport of the player being there is enough. In the
      // player's own system the recorded jump counts, and in anyone else's the answer is false.
      if (system.OwnerPlayerId == 0) return CountShips(system, playerId, &LogicCapitalShip::IsTransportFleet) > 0;
      return isOwnSystem && system.HasJumpedTransportShip;
    default: break;
  }
  // From here on, only the player's own system can complete a step.
  if (!isOwnSystem) return false;
  switch (m_data->MissionType) {
    case MissionType::ConstructBuilding: {
      const LogicData* wanted = tables.GetSpaceBuildingByName(m_data->NameParam);
      // A name that is not in the table leaves the step incomplete.
      return wanted && CountObjects<LogicSpaceBuilding>(system, playerId, [&](const LogicSpaceBuilding& b) {
                         return b.m_data == wanted && !b.IsUnderConstruction();
                       }) > 0;
    }
    case MissionType::UpgradeBuilding: {
      const LogicData* wanted = tables.GetSpaceBuildingByName(m_data->NameParam);
      return wanted && CountObjects<LogicSpaceBuilding>(system, playerId, [&](const LogicSpaceBuilding& b) {
                         return b.m_data == wanted && b.m_upgradeLevel >= param;
                       }) > 0;
    }
    case MissionType::ConstructFleet: {
      const LogicData* wanted = tables.GetShipByName(m_data->NameParam);
      return wanted &&
             CountShips(system, playerId, [&](const LogicCapitalShip& s) { return s.m_data == wanted; }) >= param;
    }
    case MissionType::UpgradePlanet:
      return CountObjects<LogicPlanet>(system, playerId,
                                       [&](const LogicPlanet& p) { return p.m_upgradeLevel >= param; }) > 0;
    case MissionType::ColonizePlanet:
      // At least one planet is required even if the parameter is 0.
      return CountObjects<LogicPlanet>(system, playerId, [](const LogicPlanet&) { return true; }) >= std::max(1, param);
    case MissionType::RevealSector:
      return std::ranges::count_if(system.HexGrid.Sectors, [&](const LogicSector& sector) {
               return sector.IsVisibleByPlayer(playerId);
             }) >= param;
    case MissionType::DefeatAINearStartingPlanet: return !system.HasKorvathPresence();
    case MissionType::DoMining: return system.MiningTutorialStepComplete;
    case MissionType::BringArtifactHome: return CountShips(system, playerId, CarriesArtifact) > 0;
    default: return false;
  }
}
