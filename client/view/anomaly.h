#pragma once

#include "client/view/object.h"

/// A rift in space, on which a scanner for blue stars is built. Then the scanner stands for both.
class ClientBSAnomaly : public ClientObject {
 public:
  ClientBSAnomaly(StarScene& scene, LogicGameObject& anomaly) : ClientObject(scene, &anomaly) {}

  void Update() override;
  void Draw(Canvas& canvas, const Xf& toScreen) const override;
  void SetBuildingActive(ClientSpaceBuilding& scanner);
  void SetPlacementIndicatorVisible(bool placingBuilding) { m_isPlacing = placingBuilding; }

  std::string GetSelectionAreaDisplayName() const override;

 private:
  GrowFactors GetBoundsGrowFactors() const override { return {1, 4}; }
  float GetSelectionCircleSize() const override { return 0.75f; }

  bool m_hasBuilding = false, m_isPlacing = false;
  Ref<Effect> m_placementIndicator;
};
