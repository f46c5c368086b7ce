#pragma once

#include "client/ui/motion.h"
#include "client/view/effects/fire.h"
#include "client/view/effects/moduleeffects.h"
#include "client/view/motion.h"
#include "client/view/moves/fleetclickhandler.h"
#include "client/view/object.h"
#include "client/view/routes.h"
#include "logic/ships/capitalship.h"

/// The view of a ship: it glides between ticks and into its dock, and shows whose it is and how it fares.
class ClientCapitalShip : public ClientObject {
 public:
  ClientCapitalShip(StarScene& scene, const LogicCapitalShip& ship);
  ~ClientCapitalShip() override;
  const LogicCapitalShip& Ship;

  static inline int NextTransportLayer = 0;  // later transports lie over earlier ones
  bool IsJumping = false;                    // it leaves, and does not explode
  vec2 SeparationVector;                     // keeps it apart from others on the same spot

  void Update() override;
  void DrawPaths(Canvas& canvas, const Xf& toScreen) const override;
  void Draw(Canvas& canvas, const Xf& toScreen) const override;

  // Motion
  void OnTickComplete();
  void ResetPosition();
  void SetHidden(bool hidden) { m_hidden = hidden; }
  vec2 GetSelectionPosition() const override { return Ship.DockedObjectID() != -1 ? m_position : GetWorldPosition(); }
  vec2 GetBeamOriginPosition() const override { return Picture.at({0, 0.75f}); }
  vec2 GetTargetedByBeamPosition() const override { return Picture.at({0, -0.75f}); }

  // Its route, as the player's orders will have it
  const std::unique_ptr<ShipMoveHelper2> m_moveHelper;  // takes them. Others' ships, and all that are past, have none
  const std::vector<LogicWaypoint>& GetWaypoints() const;
  bool IsTravelling() const;
  bool IsPreparingToDepart() const;
  bool HasAdditionalWaypoints() const { return GetWaypoints().size() > 1; }
  bool HasRoomForMoreWaypoints() const;
  int GetRemainingTicksToDepart() const;
  std::vector<RouteLines::Stop> GetStops() const;
  int GetFirstWaypointObjectId() const;  // -1: it goes nowhere
  std::string GetDestinationName() const;
  bool CanBeMovedByCurrentPlayer() const;
  bool ApplyRightClickAction(vec2 pixel) override;
  FleetClickHandler Drag{*this};
  bool CanStartDrag() const;
  bool IsBeingDraggedToMove() const { return IsSelected() && Drag.IsDragging(); }
  IClientObjectDragHandler* GetDragHandler() override { return CanStartDrag() ? &Drag : nullptr; }

  // Selection
  std::string GetSelectionAreaDisplayName() const override;
  Status GetSelectionAreaDescription() override;
  bool CanBeMultiSelected() const override { return IsOwn(); }
  void FillInfoItems(InfoRows& rows) const override;
  Rect GetUnscaledBounds() const override { return GetBoundsOf(1.5f); }

  // What a module that the player aims would reach. It goes when the ship is no longer selected.
  void ShowAbilityRangeIndicator(int rangeInLogicUnits) { m_aim.Range = rangeInLogicUnits; }
  void HideAbilityRangeIndicator() { m_aim.Range = 0; }
  void ShowLeapIndicator(ClientObject& target) { m_aim.LeapTarget = &target; }
  void HideLeapIndicator() { m_aim.LeapTarget = nullptr; }
  void ShowDispatchIndicator(const LogicStaticObject& planet, std::string_view dispatchTimeDisplay);
  void HideDispatchIndicator() { m_aim.DispatchPlanetId = -1; }
  void OnSelectionChanged() override;

  void OnTakenDamage(int amount, LogicGameObject* damageDealer) override;
  void OnDestroyedOtherShip(LogicGameObject& target) override;
  void PlaySunDamageFx() override;
  void OnModuleActivated(LogicModule& module) override { m_moduleEffects.PlayActivation(module); }
  void OnRepairedThisTick() override;
  void OnShipModuleSlotLevelUpgraded() override;
  void OnStartedTravellingOnWarpLane() override;
  void OnTeleportedTo(LogicVector2 targetPos) override { m_dockSlide = ToWorld(targetPos), m_leavesDock = false; }
  void SetRushEffectLevel(int level) override { m_rushLevel = level; }

  Seat Picture;  // moves, zooms and turns with its looks

 private:
  GrowFactors GetBoundsGrowFactors() const override { return {2, 1}; }
  float GetSelectionScaleFactor() const override { return 1.5f; }
  float GetSelectionCircleSize() const override { return 3; }

  vec2 GetPlace();
  float GetHeading() const;

  // Its route
  const std::vector<LogicWaypoint>& GetShownWaypoints() const;
  void UpdateRoute();
  std::string GetTimeToStop(const LogicWaypoint& way, int stop) const;
  void UpdateRanges();
  void DrawAims(Canvas& canvas, const Xf& toScreen) const;
  void MarkAttackedSectors(bool marked) const;

  // How it looks
  struct Bar {
    float Fill = 0;  // 0: there is none
    Colour Tint;
  };
  void LoadPicture();
  void UpdateLook();
  void UpdateEffects();
  void UpdateThreat();
  void UpdatePivot();
  bool IsOnWarpLane() const;
  Bar GetHullBar() const;
  Bar GetShieldBar() const;
  Bar GetProgressBar();
  void LightMinedFields() const;
  Bar GetMiningBar() const;
  Bar GetLoadingBar() const;
  Bar GetChargeBar();
  bool WantsOrders() const;
  bool IsUnderRepair() const;
  void DrawStatus(Canvas& canvas, const Xf& toScreen) const;

  // Whom it fires at, and with what
  const char* ChooseBeam() const;
  Fire::Weapon GetWeapon(const LogicModule& module) const;
  void UpdateFire();
  void UpdateDestroyerFire();
  void UpdateMiningBeams();

  // What the action bar tells of it
  int GetSeconds(int ticks) const;
  const LogicTransportItem* GetItemBeingLoaded() const;
  Status DescribeLifetime() const;
  Status DescribePreparation(const LogicModule& module) const;
  std::string DescribeMining(int sectorsToClear) const;
  Status DescribeDock() const;

  TickMotion m_motion;
  vec2 m_position;                  // as simulated
  vec2 m_apart;                     // from others on the same spot, for now
  std::optional<vec2> m_dockSlide;  // where it is on its way into the dock
  bool m_leavesDock = false;
  Spring m_dockX, m_dockY;
  float m_heading = 0;  // degrees
  RouteLines m_route;
  bool m_isRouteKnown = false;
  struct {
    int Range = 0, DispatchPlanetId = -1;
    Ref<ClientObject> LeapTarget;
    Label DispatchTime;
  } m_aim;
  std::optional<vec2> m_rocketTarget;           // of a hostile ship, when the player's would go there
  std::vector<LogicSector*> m_attackedSectors;  // that show it
  bool m_hidden = false;

  const Look* m_look = nullptr;
  int16_t m_order = 0;
  std::optional<Colour> m_colour;
  Bar m_hull, m_shield, m_progress;
  int m_rushLevel = 0, m_showRepairUntilSubtick = -1, m_warpLaneEndId = -1;
  float m_damageTimer = 0, m_warpTimer = 0, m_pulse = 0, m_pivotPulse = 0;
  Ref<Effect> m_damage, m_smoke, m_heavySmoke, m_glow, m_rush, m_onWarpLane, m_trail, m_threat, m_interceptor, m_pivot,
      m_attackRange, m_abilityRange;
  Fire m_fire{*this}, m_miningBeams{*this};
  ModuleEffects m_moduleEffects{*this};
  SmoothProgressBarHelper m_moveBar, m_departBar;
};
