#include "logic/world/components/researchcomponent.h"

#include "logic/core/state.h"
#include "logic/core/time.h"
#include "logic/missions/artifactdata.h"
#include "logic/players/goals/goaltypes.h"
#include "logic/savedata/savefields.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"

using ResearchItem = LogicResearchComponent::ResearchItem;

LogicResearchComponent::LogicResearchComponent(LogicGameObject& owner) : LogicComponent(owner) { ResetSlots(); }

/// Drops the slots beyond those that the row gives now.
void LogicResearchComponent::ResetSlots() {
  m_lstResearchItems.resize(static_cast<const LogicSpaceBuilding&>(m_owner).GetBuildingData().ResearchSlots);
}

int LogicResearchComponent::FindSlot(const std::function<bool(const ResearchItem&)>& matches) const {
  const auto slot = std::ranges::find_if(m_lstResearchItems, matches);
  return slot == m_lstResearchItems.end() ? -1 : int(slot - m_lstResearchItems.begin());
}

int LogicResearchComponent::GetFreeSlot() const {
  const int slot = FindSlot([](const ResearchItem& item) { return !item.Artifact; });
  return slot < MaxQueueSize ? slot : -1;
}

ResearchItem* LogicResearchComponent::GetItemAtSlot(int slot) {
  return slot >= 0 && slot < int(m_lstResearchItems.size()) ? &m_lstResearchItems[slot] : nullptr;
}

ResearchItem* LogicResearchComponent::GetItemUnderResearch() {
  return GetItemAtSlot(FindSlot(&ResearchItem::isUnderResearch));
}

bool LogicResearchComponent::CanCollectAnyItem() const { return FindSlot(&ResearchItem::readyToCollect) != -1; }

int LogicResearchComponent::GetRemainingTimeForResearch() const {
  const int slot = FindSlot(&ResearchItem::isUnderResearch);
  return slot == -1 ? 0 : m_lstResearchItems[slot].ticksLeft / LogicTime::TicksPerSecond;
}

bool LogicResearchComponent::AddResearchItem(const LogicTransportItem& artifact) {
  ResearchItem* slot = GetItemAtSlot(GetFreeSlot());
  if (!slot) return false;
  slot->Artifact = artifact;
  StartNextResearch();
  const LogicSolarSystem& system = *m_owner.m_solarSystem;
  if (system.Listener && !HasFreeSlot())
    system.Listener->UpdatePlayerGoal(system.OwnerPlayerId, PlayerGoalType::FillResearchStation, nullptr, 1, 0);
  return true;
}

void LogicResearchComponent::RemoveResearchItem(ResearchItem& item) {
  item = {};
  StartNextResearch();
}

void LogicResearchComponent::OnItemResearched(ResearchItem& ri) {
  ri.isUnderResearch = false;
  ri.readyToCollect = true;
  ri.ticksLeft = 0;
  if (!StartNextResearch())
    m_owner.m_solarSystem->SendSolarSystemNotification(m_owner.OwnerPlayerId,
                                                       LogicNotification::ArtifactResearchComplete);
}

/// Goes on with the lowest slot that waits, unless one is under research. False when there is nothing to do.
bool LogicResearchComponent::StartNextResearch() {
  if (GetItemUnderResearch()) return true;
  ResearchItem* next =
      GetItemAtSlot(FindSlot([](const ResearchItem& item) { return item.Artifact && !item.readyToCollect; }));
  if (!next) return false;
  next->isUnderResearch = true;
  next->ticksLeft = next->Artifact->Artifact->TimeToResearch * LogicTime::TicksPerSecond;
  return true;
}

void LogicResearchComponent::Tick() {
  ResearchItem* item = GetItemUnderResearch();
  if (item && --item->ticksLeft <= 0) OnItemResearched(*item);
}

/// The next artifact begins where this one ends.
int LogicResearchComponent::GetMaxFastforwardTime() const {
  const int slot = FindSlot(&ResearchItem::isUnderResearch);
  return slot == -1 ? INT_MAX : GetSecondsToEnd(m_lstResearchItems[slot].ticksLeft);
}

void LogicResearchComponent::FastForwardTime(int numSeconds) {
  ResearchItem* item = GetItemUnderResearch();
  if (item && (item->ticksLeft -= numSeconds * LogicTime::TicksPerSecond) < 0) OnItemResearched(*item);
}

void LogicResearchComponent::AddState(StateSink& s) const {
  s.Add(MaxQueueSize, "RES_QUEUE_MAX", m_owner.ObjectID);
  s.Add(int(m_lstResearchItems.size()), "RES_QUEUE_CRT", m_owner.ObjectID);
}

void LogicResearchComponent::Fields(SaveFields& f, LogicResearchComponentSaveDataT& data) {
  f(MaxQueueSize, data.MaxQueueSize);
  f.List(m_lstResearchItems, data.StoredItems);
  if (f.IsLoading()) ResetSlots();
}

void ResearchItem::Fields(SaveFields& f, LogicResearchItemSaveDataT& data) {
  f.Table(Artifact, data.Artifact);
  f(ticksLeft, data.TicksLeft);
  f(isUnderResearch, data.IsunderResearch);
  f(readyToCollect, data.ReadyToCollect);
  if (f.IsLoading() && !Artifact) *this = {};
  f.Demand(!Artifact || Artifact->Artifact, "a research station holds no artifact");
}
