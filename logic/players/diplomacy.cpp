#include "logic/players/diplomacy.h"

#include "logic/core/time.h"
#include "logic/savedata/savefields.h"

void DiplomacyContact::Fields(SaveFields& f, DiplomacyContactSaveDataT& data) {
  f(playerId, data.PlayerId);
  f(tsContactEstablished, data.ContactEstablishedTimestamp);
  f(totalTaxCollected, data.TotalTaxCollected);
  f(HomeSolarSystemId, data.HomeSolarSystemId);
  f(diplomacyBuildingIndex, data.DiplomacyBuildingIndex);
  if (f.Has(true, data.IncomeHistory)) f.Table(IncomeHistory, data.IncomeHistory);
  else IncomeHistory.Initialize();
}

void LogicDiplomacyManager::MergePlayerInfos(const std::map<int64_t, LogicPlayerInfo>& updatedOrNewValues) {
  for (const auto& [id, info] : updatedOrNewValues) PlayerInfos.insert_or_assign(id, info);
}

const DiplomacyContact* LogicDiplomacyManager::GetContact(int64_t playerId) const {
  const auto contact = std::ranges::find(m_diplomacyContacts, playerId, &DiplomacyContact::playerId);
  return contact == m_diplomacyContacts.end() ? nullptr : &*contact;
}

int LogicDiplomacyManager::GetMaxNumberOfDaysInDiplomacyWithAnyone() const {
  int days = 0;
  for (const DiplomacyContact& contact : m_diplomacyContacts)
    days = std::max(days, LogicTime::GetSecondsSinceTimestamp(contact.tsContactEstablished) / 86400);
  return days;
}

int64_t LogicDiplomacyManager::GetPlayerIdAtBuilding(uint8_t index) const {
  const auto contact = std::ranges::find(m_diplomacyContacts, index, &DiplomacyContact::diplomacyBuildingIndex);
  return contact == m_diplomacyContacts.end() ? 0 : contact->playerId;
}

bool LogicDiplomacyManager::HasOutgoingRequestForBuilding(uint8_t index) const {
  return std::ranges::find(m_outgoingRequestBuildings, index) != m_outgoingRequestBuildings.end();
}

const LogicPlayerInfo* LogicDiplomacyManager::GetOutgoingRequestForBuilding(uint8_t index) const {
  const size_t request = std::ranges::find(m_outgoingRequestBuildings, index) - m_outgoingRequestBuildings.begin();
  if (request >= m_outgoingRequestBuildings.size() || request >= m_outgoingRequests.size()) return nullptr;
  const auto info = PlayerInfos.find(m_outgoingRequests[request]);
  return info == PlayerInfos.end() || info->first == 0 ? nullptr : &info->second;
}

void LogicDiplomacyManager::OnDiplomacyBuildingGone(uint8_t index) {
  for (DiplomacyContact& contact : m_diplomacyContacts)
    if (contact.diplomacyBuildingIndex > index) --contact.diplomacyBuildingIndex;
  for (uint8_t& building : m_outgoingRequestBuildings)
    if (building > index) --building;
}

void LogicDiplomacyManager::Fields(SaveFields& f, LogicDiplomacyManagerSaveDataT& data) {
  f.List(m_diplomacyContacts, data.DiplomacyContacts);
  if (!f.IsLoading()) std::ranges::reverse(data.DiplomacyContacts);  // as it has always been
  f(m_incomingRequests, data.IncomingRequests);
  f(m_outgoingRequests, data.OutgoingRequests);
  f(m_outgoingRequestBuildings, data.OutgoingRequestBuildingIndices);
  f(m_numDiplomacySlots, data.NumDiplomacySlots);
}
