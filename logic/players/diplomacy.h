#pragma once

#include "logic/players/economy.h"
#include "logic/players/records.h"

/// A link to another player, held by one of the diplomacy buildings.
struct DiplomacyContact {
  int64_t playerId = 0;
  int tsContactEstablished = 0;
  int64_t HomeSolarSystemId = 0;
  int totalTaxCollected = 0;
  uint8_t diplomacyBuildingIndex = 0;
  LogicDailyNumbersReport IncomeHistory;

  void Io(auto& a) { a(playerId, diplomacyBuildingIndex); }
  void Fields(SaveFields& f, struct DiplomacyContactSaveDataT& data);
};

/// A player's links to others, and the requests for more. Linked players trade in each other's systems.
class LogicDiplomacyManager {
 public:
  std::vector<DiplomacyContact> m_diplomacyContacts;
  std::vector<int64_t> m_incomingRequests, m_outgoingRequests;
  std::vector<uint8_t> m_outgoingRequestBuildings;  // one for each outgoing request
  int m_numDiplomacySlots = 0;
  std::map<int64_t, LogicPlayerInfo> PlayerInfos;  // of the others, to show them. Not saved

  void MergePlayerInfos(const std::map<int64_t, LogicPlayerInfo>& updatedOrNewValues);
  bool HasFreeDiplomacySlots() const { return int(m_diplomacyContacts.size()) < m_numDiplomacySlots; }
  const DiplomacyContact* GetContact(int64_t playerId) const;
  bool HasEstablishedDiplomaticRelationsWith(int64_t playerId) const { return GetContact(playerId); }
  int GetMaxNumberOfDaysInDiplomacyWithAnyone() const;

  // By the place of a building among the diplomacy buildings
  bool IsDiplomacyBuildingFree(uint8_t index) const { return !GetPlayerIdAtBuilding(index); }
  int64_t GetPlayerIdAtBuilding(uint8_t index) const;  // 0 = nobody
  bool HasOutgoingRequestForBuilding(uint8_t index) const;
  const LogicPlayerInfo* GetOutgoingRequestForBuilding(uint8_t index) const;
  /// Those behind it move up.
  void OnDiplomacyBuildingGone(uint8_t index);

  void Fields(SaveFields& f, struct LogicDiplomacyManagerSaveDataT& data);
};
