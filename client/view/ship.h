#pragma once

#include "client/view/motion.h"
#include "client/view/object.h"
#include "logic/ships/capitalship.h"

/// The view of a ship: it glides between ticks and into its dock, and shows whose it is and how it fares.
class ClientCapitalShip : public ClientObject {
 public:
  ClientCapitalShip(StarScene& scene, LogicCapitalShip& ship);
  LogicCapitalShip& Ship;

  static inline int NextTransportLayer = 0;  // later transports lie over earlier ones
  bool IsJumping = false;                    // it leaves, and does not explode
  vec2 SeparationVector;                     // keeps it apart from others on the same spot

  void Update() override;
  void Draw(Canvas& canvas, const Xf& toScreen) const override;

  // Motion
  void OnTickComplete();
  void ResetPosition();
  bool IsTravelling() const;
  void SetHidden(bool hidden) { m_hidden = hidden; }
  vec2 GetSelectionPosition() const override;
  vec2 GetBeamOriginPosition() const;
  vec2 GetTargetedByBeamPosition() const;
  /// For a hostile bomber: marks the sector it aims at, and those around.
  void ShowBomberCoverage();

  // Selection
  std::string GetSelectionAreaDisplayName() const override;
  Status GetSelectionAreaDescription() override;
  bool CanBeMultiSelected() const override;
  Rect GetUnscaledBounds() const override;

  void OnTakenDamage(int amount, LogicGameObject* damageDealer) override;
  void OnRepairedThisTick() override;
  void OnShipModuleSlotLevelUpgraded() override;
  void OnStartedTravellingOnWarpLane() override;
  void OnTeleportedTo(LogicVector2 targetPos) override;
  void SetRushEffectLevel(int level) override;

 private:
  GrowFactors GetBoundsGrowFactors() const override { return {2, 1}; }
  float GetSelectionScaleFactor() const override { return 1.5f; }
  float GetSelectionCircleSize() const override { return 3; }

  TickMotion m_motion;
  bool m_hidden = false;
};
