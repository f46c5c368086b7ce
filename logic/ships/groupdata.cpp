/*
 * Reads the rows of ship groups and gives their weights: a single count is doubled to serve as
 * least and most, and more players than weights get the last weight.
 */
#include "logic/ships/groupdata.h"

void LogicKorvathGroupData::Load(const CsvRow& row) {
  m_name = row.Name;
  COLUMNS(row, NumSentinels, NumGuardians, NumInterceptors, NumColossus, NumPhoenix, NumBomber, WeightPerPlayers);
  for (auto* count : {&NumSentinels, &NumGuardians, &NumInterceptors, &NumColossus, &NumPhoenix, &NumBomber})
    if (count->size() == 1) count->push_back(count->front());
}

int LogicKorvathGroupData::GetWeight(int numPlayers) const {
  if (WeightPerPlayers.empty()) return 100;
  return WeightPerPlayers[std::clamp(numPlayers, 1, int(WeightPerPlayers.size())) - 1];
}
