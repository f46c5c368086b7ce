#pragma once

#include <functional>
#include <optional>

#include "logic/players/trade/transportitem.h"
#include "logic/world/gameobject.h"

/// Of a research station: its slots hold artifacts, which are researched one at a time, the lowest slot first.
class LogicResearchComponent : public LogicComponent {
 public:
  explicit LogicResearchComponent(LogicGameObject& owner);

  /// One slot: free, waiting, under research or ready to collect.
  struct ResearchItem {
    std::optional<LogicTransportItem> Artifact;  // none = the slot is free
    int ticksLeft = 0;
    bool isUnderResearch = false;
    bool readyToCollect = false;

    void Fields(SaveFields& f, struct LogicResearchItemSaveDataT& data);
  };

  std::vector<ResearchItem> m_lstResearchItems;
  int MaxQueueSize = 1;  // how many of the slots may be filled; none while the station is being built

  void ResetSlots();
  void SetMaxQueueSize(int size) { MaxQueueSize = size; }
  bool HasFreeSlot() const { return GetFreeSlot() != -1; }
  ResearchItem* GetItemAtSlot(int slot);
  ResearchItem* GetItemUnderResearch();
  bool CanCollectAnyItem() const;
  int GetRemainingTimeForResearch() const;  // seconds

  /// False when no slot is free.
  bool AddResearchItem(const LogicTransportItem& artifact);
  void RemoveResearchItem(ResearchItem& item);
  void OnItemResearched(ResearchItem& ri);

  void Tick() override;
  int GetMaxFastforwardTime() const override;
  void FastForwardTime(int numSeconds) override;
  void AddState(StateSink& s) const override;
  void Fields(SaveFields& f, struct LogicResearchComponentSaveDataT& data);

 private:
  int FindSlot(const std::function<bool(const ResearchItem&)>& matches) const;  // -1 = none
  int GetFreeSlot() const;
  bool StartNextResearch();
};
