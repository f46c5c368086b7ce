#pragma once

#include "client/ui/motion.h"
#include "client/view/shiplimits.h"
#include "client/view/staticobject.h"
#include "logic/world/spacebuilding.h"

/// What players built in space: what it does, how long that takes, and whether it has something to offer.
class ClientSpaceBuilding : public ClientStaticObject {
 public:
  ClientSpaceBuilding(StarScene& scene, const LogicSpaceBuilding& building);
  const LogicSpaceBuilding& Building;

  static inline bool GlowTradeStations = false;  // while one is picked as a target
  bool GlowEnabled = false;                      // it has something to offer

  void Update() override;
  void DrawPaths(Canvas& canvas, const Xf& toScreen) const override;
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
  void FillInfoItems(InfoRows& rows) const override;
  Rect GetUnscaledBounds() const override { return GetBoundsOf(1); }
  bool SupportsPlacementIndicators() const override { return true; }

  /// A relay sends shipments on, one beam at a time.
  void ShowShipmentTeleportBeam(const ClientObject& target);

 private:
  GrowFactors GetBoundsGrowFactors() const override { return {1.5f, 2}; }
  float GetSelectionCircleSize() const override { return 1.25f; }

  /// What the bar over it shows.
  struct Operation {
    int Seconds = 0;
    float Fill = 0;
    bool IsRunning = false;
  };
  Operation GetOperation();
  Operation GetScan() const;
  Operation GetLane() const;
  Operation GetShipDesign() const;
  std::optional<Status> DescribeTimeModulator() const;
  bool IsBuilding() const { return Building.IsUnderConstruction() && !Building.IsUnderUpgrade(); }
  bool IsWorking() const;
  bool IsPickTarget() const;
  void UpdateGlow();
  bool CanRelay();
  void UpdateText();
  void UpdateDiplomacyName();
  Colour GetGateColour() const;
  void DrawLane(Canvas& canvas, const Xf& toScreen) const;
  const LogicStarManager* GetStarManager() const;

  const Look *m_picture, *m_gate = nullptr;
  Colour m_gateColour;
  Operation m_operation;
  SmoothProgressBarHelper m_construction;
  Label m_text, m_battleshipLimit;
  WhiteStarShipLimitsIndicator m_shipLimits;
  Ref<Effect> m_shipmentBeam;
  float m_gateAngle = 0;
  float m_laneAge = 10;                       // seconds since it was linked: a new lane flashes
  int m_numSectorsWithShipmentTeleport = -1;  // counted once a second
  float m_refreshSectorsWithST = 0;
};
