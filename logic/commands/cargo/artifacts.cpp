#include "logic/commands/cargo/artifacts.h"

#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/artifactdata.h"
#include "logic/players/humanplayer.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/capitalship.h"
#include "logic/world/components/researchcomponent.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"

using ResearchItem = LogicResearchComponent::ResearchItem;

/// The research of a player's own station, or none.
static LogicResearchComponent* GetResearch(const LogicStaticObject* station) {
  return dynamic_cast<const LogicSpaceBuilding*>(station) ? station->GetLogicComponent<LogicResearchComponent>()
                                                          : nullptr;
}

/// An occupied slot of it, or none.
static ResearchItem* GetItem(const LogicStaticObject* station, int slot) {
  LogicResearchComponent* research = GetResearch(station);
  ResearchItem* item = research ? research->GetItemAtSlot(slot) : nullptr;
  return item && item->Artifact ? item : nullptr;
}

LogicCommandFinishArtifactResearchNow::LogicCommandFinishArtifactResearchNow(const LogicSpaceBuilding& researchStation,
                                                                             int slot)
    : m_researchStationId(researchStation.ObjectID), m_slot(slot) {
  if (const LogicResearchComponent* research = GetResearch(&researchStation))
    m_premiumCurrencyCost = GetPremiumCurrencyCost(*research, slot);
}

int LogicCommandFinishArtifactResearchNow::GetPremiumCurrencyCost(const LogicResearchComponent& rc, int slot) {
  if (slot < 0 || slot >= int(rc.m_lstResearchItems.size())) return 0;
  const ResearchItem& item = rc.m_lstResearchItems[size_t(slot)];
  if (item.readyToCollect || !item.Artifact || !item.Artifact->Artifact) return 0;
  const LogicArtifactData& row = *item.Artifact->Artifact;
  const int seconds = item.isUnderResearch ? item.ticksLeft / LogicTime::TicksPerSecond : row.TimeToResearch;
  return Globals().GetNumPremiumCurrencyForTime(seconds) * row.RushCostModifier;
}

bool LogicCommandFinishArtifactResearchNow::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicStaticObject* station = GetOwnObject(ss, m_researchStationId, playerId);
  const ResearchItem* item = GetItem(station, m_slot);
  return (item && !item->readyToCollect && item->Artifact->Artifact &&
          m_premiumCurrencyCost >= GetPremiumCurrencyCost(*GetResearch(station), m_slot)) ||
         Refuse();
}

void LogicCommandFinishArtifactResearchNow::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  const LogicStaticObject* station = ss.GetStaticObjectByObjectId(m_researchStationId);
  GetResearch(station)->OnItemResearched(*GetItem(station, m_slot));
}

LogicCommandClaimResearchedArtifactRewards::LogicCommandClaimResearchedArtifactRewards(
    const LogicSpaceBuilding& researchStation, int slot)
    : m_researchStationId(researchStation.ObjectID), m_slot(slot) {}

bool LogicCommandClaimResearchedArtifactRewards::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const ResearchItem* item = GetItem(GetOwnObject(ss, m_researchStationId, playerId), m_slot);
  return (item && item->readyToCollect) || Refuse();
}

void LogicCommandClaimResearchedArtifactRewards::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  const LogicStaticObject* station = ss.GetStaticObjectByObjectId(m_researchStationId);
  ResearchItem& item = *GetItem(station, m_slot);
  LogicTransportItem artifact = *item.Artifact;
  GetResearch(station)->RemoveResearchItem(item);
  if (ss.Listener) ss.Listener->GiveArtifactRewardsToPlayer(artifact, station->OwnerPlayerId);
}

LogicCommandBuyArtifact::LogicCommandBuyArtifact(const LogicArtifactData& artifact)
    : m_artifactIdx(artifact.m_dataIndex) {
  m_premiumCurrencyCost = artifact.PriceInCrystals;
}

LogicResearchComponent* LogicCommandBuyArtifact::GetResearchComponentForPlayer(const LogicSolarSystem& ss,
                                                                               int64_t playerId) {
  for (const LogicStaticObject& object : ss.SortedStaticObjects)
    if (LogicResearchComponent* research = object.OwnerPlayerId == playerId ? GetResearch(&object) : nullptr)
      return research;
  return nullptr;
}

bool LogicCommandBuyArtifact::CanBuyForSolarSystem(const LogicSolarSystem& ss, const LogicArtifactData& artifact) {
  for (const LogicStaticObject& object : ss.SortedStaticObjects)
    if (const auto* building = dynamic_cast<const LogicSpaceBuilding*>(&object);
        building && building->m_data == LogicDataTables::Instance->GetRedStarScanner() &&
        building->OwnerPlayerId == ss.OwnerPlayerId)
      return building->m_upgradeLevel >= artifact.RSLevelRequired;
  return artifact.RSLevelRequired < 0;
}

bool LogicCommandBuyArtifact::IsValidCommandForPlayer(LogicHumanPlayer& player) {
  const auto& rows = LogicDataTables::Instance->m_lstArtifactData;
  if (m_artifactIdx < 0 || m_artifactIdx >= int(rows.size())) return Refuse();
  const int price = rows[size_t(m_artifactIdx)].PriceInCrystals;
  if (price <= 0 || price != m_premiumCurrencyCost) return Refuse();
  return LogicPremiumCurrencyCostCommand::IsValidCommandForPlayer(player);
}

bool LogicCommandBuyArtifact::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const auto& rows = LogicDataTables::Instance->m_lstArtifactData;
  if (m_artifactIdx < 0 || m_artifactIdx >= int(rows.size())) return Refuse();
  const LogicResearchComponent* research = GetResearchComponentForPlayer(ss, playerId);
  if (!research || ss.OwnerPlayerId != playerId) return Refuse();
  if (!research->HasFreeSlot()) return Refuse("TID_BUY_ARTIFACT_FAILED_NO_FREE_SLOTS");
  const LogicArtifactData& row = rows[size_t(m_artifactIdx)];
  return CanBuyForSolarSystem(ss, row) || Refuse("TID_BUY_ARTIFACT_FAILED_RS_LEVEL", Text(row.RSLevelRequired + 1));
}

void LogicCommandBuyArtifact::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  LogicTransportItem artifact;
  artifact.Artifact = &LogicDataTables::Instance->m_lstArtifactData[size_t(m_artifactIdx)];
  artifact.ArtifactYieldBonus = Globals().StoreArtifactBonusYield;
  GetResearchComponentForPlayer(ss, ss.OwnerPlayerId)->AddResearchItem(artifact);
}

LogicCommandSalvageArtifact::LogicCommandSalvageArtifact(const LogicSpaceBuilding& researchStation, int slot)
    : m_researchStationId(researchStation.ObjectID), m_slot(slot) {}

static void ForEachDockedShip(const LogicSpaceBuilding& station, const auto& visit) {
  const LogicSector* sector = station.m_solarSystem->HexGrid.GetSectorAtPosition(station.GetDockPosition(0));
  if (!sector) return;
  for (LogicCapitalShip& ship : sector->SortedShips)
    if (ship.OwnerPlayerId == station.OwnerPlayerId && ship.DockedObjectID() == station.ObjectID) visit(ship);
}

void LogicCommandSalvageArtifact::GetSalvageAllDockedShipRewards(const LogicSpaceBuilding& researchStation,
                                                                 int& credits, int& hydrogen,
                                                                 std::vector<const LogicArtifactData*>* artifacts) {
  credits = hydrogen = 0;
  ForEachDockedShip(researchStation, [&](const LogicCapitalShip& ship) {
    for (const auto& item : ship.m_lstCarriedJobs) {
      if (!item->IsSalvageableArtifact()) continue;
      credits += item->Artifact->SalvageCRReward;
      hydrogen += item->Artifact->SalvageHydroReward;
      if (artifacts) artifacts->push_back(item->Artifact);
    }
  });
}

void LogicCommandSalvageArtifact::RemoveAllSalvageableArtifactsFromDockedShips(
    const LogicSpaceBuilding& researchStation) {
  ForEachDockedShip(researchStation, [](LogicCapitalShip& ship) {
    std::erase_if(ship.m_lstCarriedJobs, [](const auto& item) { return item->IsSalvageableArtifact(); });
  });
}

bool LogicCommandSalvageArtifact::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicStaticObject* station = GetOwnObject(ss, m_researchStationId, playerId);
  if (!GetResearch(station)) return Refuse();
  const ResearchItem* item = GetItem(station, m_slot);
  return m_slot == -1 || (item && item->Artifact->IsSalvageableArtifact()) || Refuse();
}

void LogicCommandSalvageArtifact::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  const auto& station = static_cast<const LogicSpaceBuilding&>(*ss.GetStaticObjectByObjectId(m_researchStationId));
  server_artifacts.clear();
  if (m_slot == -1) {
    GetSalvageAllDockedShipRewards(station, m_crystalReward, m_hydrogenReward, &server_artifacts);
    return RemoveAllSalvageableArtifactsFromDockedShips(station);
  }
  ResearchItem& item = *GetItem(&station, m_slot);
  const LogicArtifactData* row = item.Artifact->Artifact;
  server_artifacts = {row};
  m_crystalReward = row->SalvageCRReward;
  m_hydrogenReward = row->SalvageHydroReward;
  GetResearch(&station)->RemoveResearchItem(item);
}

void LogicCommandSalvageArtifact::PostProcessForPlayer(LogicHumanPlayer& player, bool commandSucceeded) {
  if (!commandSucceeded) return;
  player.EconomyManager.AddBC(m_crystalReward, true, true, false);
  player.EconomyManager.AddFuel(m_hydrogenReward, true, true, false);
  for (const LogicArtifactData* row : server_artifacts)
    player.GoalManager.UpdateGoal(PlayerGoalType::SalvageArtifacts, row, 0, 0);
}
