#pragma once

#include "client/view/object.h"
#include "logic/world/sector.h"

/// One hexagon of the grid: fog over what the player has not explored, and what goes on there.
class ClientSector : public ClientObject, public LogicSectorListener {
 public:
  ClientSector(StarScene& scene, LogicSector& sector);
  ~ClientSector() override;
  LogicSector& Sector;

  void Update() override;
  void Draw(Canvas& canvas, const Xf& toScreen) const override;

  void OnVisibilityChanged() override;
  void OnExplorationStatusChanged(bool underExploration, int64_t exploringPlayerId) override;
  bool IsBeingExploredByCurrentPlayer() const;

  // Marks
  void SetBuildAllowVisualizationEnabled(bool enabled, bool isBuildAllowed, bool allowOnUnexploredSectors);
  void AddBomberCoverageIndicator() { ++m_coverageLevel; }
  void HideBomberCoverageIndicator() { m_coverageLevel = 0; }
  void SetSectorAttackIndicatorVisible(bool visible) { m_isUnderAttack = visible; }

  bool ShowDefaultSelectIndicatorEffect() const override { return false; }
  std::string GetSelectionAreaDisplayName() const override;
  Rect GetUnscaledBounds() const override;

 private:
  float GetSelectionScaleFactor() const override { return 0.75f; }

  int m_coverageLevel = 0;
  bool m_isUnderAttack = false;
};
