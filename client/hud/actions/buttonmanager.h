#pragma once

/// What the buttons of the action bar do. Each reads the selection when it is pressed.
struct HUDButtonManager {
  // Ships and rockets
  static void OnSetDestinationClicked();
  static void OnAddWaypointClicked();
  static void OnClearWaypointsClicked();
  static void OnForceFleetDepartureClicked();
  static void OnCancelFleetDepartureClicked();
  static void OnAddProjectileWaypointClicked();
  static void OnHealNowClicked();

  static void OnUpgradeShipClicked();
  static void OnTradeJobsClicked();
  static void OnUseStargateClicked();

  // Planets and buildings
  static void OnColonizeClicked();
  static void OnUpgradeClicked();
  static void OnProductionClicked();
  static void OnFinishPlanetUpgrade();
  static void OnSpeedUpBuildingConstruction();
  static void OnCancelBuildClicked();
  static void OnModulationClicked();
  static void OnLinkWarpGateClicked();
  static void OnMoveBuilding();
  static void OnResearchClicked();
  static void OnShipmentTeleportStatusClicked();
  static void OnViewDiplomacyLink();
  static void OnViewStarStatus();
  static void OnVisitStarClicked();
  static void OnPlayerInfoClicked();
  static void OnUpgradeBlueStarAnomalyClicked();

  // Sectors
  static void PickSectorToExplore();
  static void OnExploreSector();
  static void OnFinishSectorExploreNow();
};
