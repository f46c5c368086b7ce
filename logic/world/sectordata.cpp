#include "logic/world/sectordata.h"

#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/random.h"
#include "logic/ships/groupdata.h"

void LogicYellowStarSectorData::Load(const CsvRow& row) {
  LogicData::Load(row);
  COLUMNS(row, MinScannerLevel, Weight, PlanetTypes, MinPlanetDistanceFromCenter, MaxPlanetDistanceFromCenter, NumMoons,
          MoonDistance, MoonSize, AsteroidsMin, AsteroidsMax, AsteroidBeltAxis1Size, AsteroidBeltAxis2Size,
          HydrogenPerDay, KorvGroup, NumBases, TutorialUse, BSAnomaly);
  for (const auto& [column, size] :
       {std::pair("AsteroidBeltAxis1Size", AsteroidBeltAxis1Size), {"AsteroidBeltAxis2Size", AsteroidBeltAxis2Size}})
    if (std::max(AsteroidsMin, AsteroidsMax) > 0 &&
        (size < 33 || size > 15311))  // beyond, the integers of an ellipse fail
      row.Refuse(column, "has to be from 33 to 15311");
  BaseType = LogicDataTables::Instance->GetKorvathStationByName(row.GetText("BaseType"));
  if (NumBases > 0 && !BaseType) row.Refuse("BaseType", "there is no such station");
  for (const std::string& planet : PlanetTypes)
    if (!LogicDataTables::Instance->GetPlanetByName(planet)) row.Refuse("PlanetTypes", "there is no such planet");
}

const LogicYellowStarSectorData* LogicYellowStarSectorData::GetRandomYellowStarSectorAtLowestUnusedLevel(
    LogicRandom& rng, const std::set<int>& ExistingSectors) {
  std::vector<const LogicYellowStarSectorData*> candidates;
  for (const LogicYellowStarSectorData& sector : LogicDataTables::Instance->m_lstYellowStarSectors) {
    if (ExistingSectors.contains(sector.m_dataIndex)) continue;
    if (sector.Weight > 99) return &sector;
    if (candidates.empty() || sector.MinScannerLevel == candidates[0]->MinScannerLevel) candidates.push_back(&sector);
  }
  if (!candidates.empty()) return GetRandomSector(rng, candidates);
  LogicCallbacks::Instance->debug_error("GetRandomYellowStarSectorAtLowestUnusedLevel: Cannot find sector ");
  return nullptr;
}

const LogicYellowStarSectorData* LogicYellowStarSectorData::GetRandomSector(
    LogicRandom& rng, const std::vector<const LogicYellowStarSectorData*>& candidates) {
  if (candidates.size() == 1) return candidates[0];
  int sum = 0;
  for (const LogicYellowStarSectorData* sector : candidates) {
    if (sector->MinScannerLevel > candidates[0]->MinScannerLevel) break;
    sum += sector->Weight;
  }
  if (sum < 1) return nullptr;
  int left = rng.Next(std::min(sum, 100));
  for (const LogicYellowStarSectorData* sector : candidates)
    if ((left -= sector->Weight) <= 0) return sector;
  return nullptr;
}

const LogicKorvathGroupData* LogicYellowStarSectorData::GetKorvathGroup(std::string_view korvGroup, int numRSplayers,
                                                                        LogicRandom& rng, bool allowPrefixMatch,
                                                                        int maxBombers) {
  if (korvGroup.empty()) return nullptr;
  std::vector<const LogicKorvathGroupData*> candidates;
  for (const LogicKorvathGroupData& group : LogicDataTables::Instance->m_lstKorvathGroups)
    if (allowPrefixMatch ? group.m_name.starts_with(korvGroup) : group.m_name == korvGroup)
      candidates.push_back(&group);
  if (candidates.size() == 1) return candidates[0];

  std::erase_if(candidates, [&](const auto* group) { return group->CanSpawnMoreThanXBombers(maxBombers); });
  int sum = 0;
  for (const LogicKorvathGroupData* group : candidates) sum += group->GetWeight(numRSplayers);
  if (sum < 1) return nullptr;
  int left = rng.Next(sum);
  for (const LogicKorvathGroupData* group : candidates)
    if ((left -= group->GetWeight(numRSplayers)) < 0) return group;
  LogicCallbacks::Instance->debug_error("Wrong logic in LogicKorvathGroupData.GetKorvathGroup");
  return nullptr;
}

void LogicRedStarSectorData::Load(const CsvRow& row) {
  LogicYellowStarSectorData::Load(row);
  COLUMNS(row, MineRisk, IsArtifactPlanetSector, MinArtifacts, MaxArtifacts, ArtifactGroupName, SpawnPctPerGateDistance,
          DisableMoveOutsideSector);
}

bool LogicRedStarSectorData::TestSpawn(int distance, LogicRandom& rng) const {
  if (SpawnPctPerGateDistance.empty()) return true;
  const int last = int(SpawnPctPerGateDistance.size()) - 1;
  return rng.Next(100) < SpawnPctPerGateDistance[std::clamp(distance - 1, 0, last)];
}

void LogicBlueStarSectorData::Load(const CsvRow& row) {
  m_name = row.Name;
  m_levels = row.NumLevels;
  COLUMNS(row, AsteroidsMin, AsteroidsMax);
  for (int level = 3; level <= 8; ++level) KorvGroupsPerRSLevel.push_back(row.GetText(Text("KorvGroup_RS", level)));
}

const LogicKorvathGroupData* LogicBlueStarSectorData::GetKorvathGroup_BS(int numPlayers, LogicRandom& rng,
                                                                         bool allowPrefixMatch, int maxBombers,
                                                                         int rsLevel) const {
  return GetKorvathGroup(KorvGroupsPerRSLevel[std::clamp(rsLevel, 3, 8) - 3], numPlayers, rng, allowPrefixMatch,
                         maxBombers);
}
