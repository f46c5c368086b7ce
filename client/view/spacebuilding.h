#pragma once

#include "client/view/staticobject.h"
#include "logic/world/spacebuilding.h"

/// What players built in space: what it does, how long that takes, and whether it has something to offer.
class ClientSpaceBuilding : public ClientStaticObject {
 public:
  ClientSpaceBuilding(StarScene& scene, LogicSpaceBuilding& building);
  LogicSpaceBuilding& Building;

  static inline bool GlowTradeStations = false;  // while one is picked as a target
  bool GlowEnabled = false;                      // it has something to offer

  void Update() override;
  void Draw(Canvas& canvas, const Xf& toScreen) const override;

  // Its gate, if it has one
  bool IsStargate() const;
  bool IsStargateActive() const;
  bool IsRedStarScanner() const;
  bool IsScanningForStar() const;
  int GetTimeForSupernova() const;  // a timestamp, or -1
  int64_t GetJumpSystemId() const;  // 0 = it leads nowhere

  std::string GetObjectName() const override;
  std::string GetSelectionAreaDisplayName() const override;
  Status GetSelectionAreaDescription() override;
  Rect GetUnscaledBounds() const override;
  bool SupportsPlacementIndicators() const override { return true; }

 private:
  GrowFactors GetBoundsGrowFactors() const override { return {1.5f, 2}; }
  float GetSelectionCircleSize() const override { return 1.25f; }
};
