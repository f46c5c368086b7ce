#pragma once

#include <optional>

#include "client/view/label.h"
#include "client/view/object.h"
#include "logic/world/sector.h"

/// One hexagon of the grid: fog over what the player has not explored, and what goes on there.
class ClientSector : public ClientObject, public LogicSectorListener {
 public:
  ClientSector(StarScene& scene, const LogicSector& sector);
  ~ClientSector() override;
  const LogicSector& Sector;

  void Update() override;
  void Draw(Canvas& canvas, const Xf& toScreen) const override;

  void OnExplorationStatusChanged(bool underExploration, int64_t exploringPlayerId) override;
  LogicSpaceBuilding* GetScanner() const;  // the player's that is looking here

  // Marks
  void SetBuildAllowVisualizationEnabled(bool enabled, bool isBuildAllowed, bool allowOnUnexploredSectors);
  void SetSectorAttackIndicatorVisible(bool visible) { m_isUnderAttack = visible; }

  bool ShowDefaultSelectIndicatorEffect() const override { return false; }
  std::string GetSelectionAreaDisplayName() const override;
  void FillInfoItems(InfoRows& rows) const override;
  Rect GetUnscaledBounds() const override;

 private:
  enum Highlight { None, Allowed, Refused };
  GrowFactors GetBoundsGrowFactors() const override { return {1, 1}; }
  float GetSelectionScaleFactor() const override { return 0.75f; }

  void UpdateEffects();

  bool m_isVisible = false;         // to the player
  std::optional<float> m_darkness;  // of what he has not explored. It clears up
  bool m_canBeUnlocked = false, m_isUnderExploration = false, m_isUnderAttack = false;
  Highlight m_highlight = None;
  float m_refreshTimer = 0;  // seconds until it is asked again whether it can be unlocked
  Label m_exploringTime;
  Ref<Effect> m_exploration, m_enrichment, m_genesis, m_shipmentTeleport, m_attack, m_coverage, m_starDamage,
      m_selection;
};
