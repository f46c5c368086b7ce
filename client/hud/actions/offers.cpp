#include "client/hud/actions/offers.h"

#include "client/dialogs/missions/bluestar.h"
#include "client/dialogs/missions/redstar.h"
#include "client/dialogs/missions/whitestar.h"
#include "client/dialogs/modules/shipmodules.h"
#include "client/dialogs/objectinfo.h"
#include "client/dialogs/players/diplomacy.h"
#include "client/dialogs/players/otherplayer.h"
#include "client/dialogs/production.h"
#include "client/dialogs/research/research.h"
#include "client/dialogs/trade/jump.h"
#include "client/dialogs/trade/relay.h"
#include "client/dialogs/trade/trade.h"
#include "client/hud/actions/buttonmanager.h"
#include "client/hud/selectionbar.h"
#include "client/player/queries.h"
#include "client/view/anomaly.h"
#include "client/view/moon.h"
#include "client/view/moves/movehelper.h"
#include "client/view/planet.h"
#include "client/view/projectile.h"
#include "client/view/sector.h"
#include "client/view/ship.h"
#include "client/view/spacebuilding.h"
#include "client/view/touch/selection.h"
#include "logic/commands/jumps/stargate.h"
#include "logic/commands/modules/ships.h"
#include "logic/commands/world/buildings.h"
#include "logic/commands/world/planets.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/modules/moduleslot.h"
#include "logic/ships/shipdata.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "logic/world/components/researchcomponent.h"
#include "logic/world/components/scoutcomponent.h"
#include "logic/world/components/shipmentteleportcomponent.h"
#include "logic/world/components/shipproductioncomponent.h"
#include "logic/world/components/timemodulatorcomponent.h"
#include "logic/world/projectile.h"
#include "logic/world/projectiledata.h"
#include "logic/world/spacebuildingdata.h"
#include "net/client/clientapplication.h"

using Do = HUDButtonManager;

template <class T> static bool IsOpen() { return GetOpen<T>(); }

static bool IsUpgradeOpen() {
  const ClientObjectInfoDialog* const info = GetOpen<ClientObjectInfoDialog>();
  return info && info->UpgradeMode;
}

// Ships
static constexpr Action c_move{"RadialIcon_Move", "TID_OBJECT_ACTION_MOVE", Do::OnSetDestinationClicked},
    c_addWaypoint{"RadialIcon_AddWaypoint", "TID_OBJECT_ACTION_ADD_WAYPOINT", Do::OnAddWaypointClicked},
    c_clearWaypoints{"RadialIcon_ClearRoute", "TID_OBJECT_ACTION_CLEAR_WAYPOINTS", Do::OnClearWaypointsClicked},
    c_departNow{"RadialIcon_ConfirmMove", "TID_OBJECT_ACTION_FORCE_DEPARTURE", Do::OnForceFleetDepartureClicked},
    c_cancelDeparture{"RadialIcon_CancelMove", "TID_OBJECT_ACTION_CANCEL_DEPARTURE", Do::OnCancelFleetDepartureClicked},
    c_healNow{"RadialIcon_FinishNow", "TID_OBJ_ACTION_FINISH_NOW", Do::OnHealNowClicked, nullptr, true},
    c_shipModules{"RadialIcon_ShipModules", "TID_OBJECT_ACTION_SHIP_UPGRADE", Do::OnUpgradeShipClicked,
                  IsOpen<ShipUpgradeDialog>},
    c_tradeJobs{"RadialIcon_Shipments", "TID_OBJECT_ACTION_TRADE_JOBS", Do::OnTradeJobsClicked, IsOpen<TradeDialog>},
    c_jump{"RadialIcon_Jump", "TID_OBJECT_ACTION_USE_STARGATE", Do::OnUseStargateClicked, IsOpen<JumpDialog>},
    c_redirect{"RadialIcon_AddWaypoint", "TID_OBJECT_ACTION_ADD_WAYPOINT", Do::OnAddProjectileWaypointClicked},
    c_playerInfo{"RadialIcon_PlayerInfo", "TID_OBJECT_ACTION_PLAYER_INFO", Do::OnPlayerInfoClicked,
                 IsOpen<OtherPlayerInfoDialog>};

// Planets and buildings
static constexpr Action c_colonize{"RadialIcon_Colonize", "TID_OBJECT_ACTION_COLONIZE", Do::OnColonizeClicked, nullptr,
                                   true},
    c_production{"RadialIcon_Production", "TID_OBJECT_ACTION_PRODUCTION", Do::OnProductionClicked,
                 IsOpen<ProductionDialog>},
    c_upgrade{"RadialIcon_Upgrade", "TID_OBJECT_ACTION_UPGRADE", Do::OnUpgradeClicked, IsUpgradeOpen},
    c_finishPlanet{"RadialIcon_FinishNow", "TID_OBJ_ACTION_FINISH_NOW", Do::OnFinishPlanetUpgrade, nullptr, true},
    c_finishBuilding{"RadialIcon_FinishNow", "TID_OBJ_ACTION_FINISH_NOW", Do::OnSpeedUpBuildingConstruction, nullptr,
                     true},
    c_modulatorOn{"RadialIcon_ActivateTimeModulator", "TID_OBJECT_ACTION_ACTIVATE", Do::OnModulationClicked},
    c_modulatorOff{"RadialIcon_DeactivateTimeModulator", "TID_OBJECT_ACTION_DEACTIVATE", Do::OnModulationClicked},
    c_linkLane{"RadialIcon_Jump", "TID_OBJECT_ACTION_LINK", Do::OnLinkWarpGateClicked},
    c_research{"RadialIcon_BuildingSkill", "TID_OBJ_ACTION_VIEW_RESEARCH", Do::OnResearchClicked,
               IsOpen<ResearchDialog>},
    c_relay{"RadialIcon_Production", "TID_OBJECT_ACTION_RELAY_STATUS", Do::OnShipmentTeleportStatusClicked,
            IsOpen<ShipmentRelayDialog>},
    c_diplomacy{"RadialIcon_BuildingSkill", "TID_OBJECT_ACTION_VIEW_DIPLOMACY_LINK", Do::OnViewDiplomacyLink,
                IsOpen<DiplomacyLinkDialog>},
    c_visitStar{"RadialIcon_VisitStar", "TID_OBJECT_ACTION_VISIT_STAR", Do::OnVisitStarClicked},
    c_cancelBuild{"RadialIcon_CancelMove", "TID_OBJ_ACTION_CANCEL_BUILD", Do::OnCancelBuildClicked},
    c_moveBuilding{"RadialIcon_Move", "TID_OBJECT_ACTION_MOVE", Do::OnMoveBuilding},
    c_upgradeAnomaly{"RadialIcon_Upgrade", "TID_OBJECT_ACTION_UPGRADE", Do::OnUpgradeBlueStarAnomalyClicked, nullptr,
                     true};

template <class Dialog> static constexpr Action c_mission{
    "RadialIcon_BuildingSkill", "TID_OBJECT_ACTION_VIEW_RED_STAR_STATUS", Do::OnViewStarStatus, IsOpen<Dialog>};

// Sectors
static constexpr Action c_pickSector{"RadialIcon_RevealSector", "TID_OBJ_ACTION_EXPLORE_SECTOR",
                                     Do::PickSectorToExplore},
    c_explore{"RadialIcon_RevealSector", "TID_OBJ_ACTION_EXPLORE_SECTOR", Do::OnExploreSector, nullptr, true},
    c_finishScan{"RadialIcon_FinishNow", "TID_OBJ_ACTION_FINISH_NOW", Do::OnFinishSectorExploreNow, nullptr, true};

static bool IsInOwnSystem() { return CurrentSolarSystem()->OwnerPlayerId == LocalPlayer()->Id; }

// Of each button, the last rule that fits counts.

static Offer OfferCancelDeparture(const ClientCapitalShip& view) {
  const auto& route = view.m_moveHelper->EvaluatedPredictedWaypoints();
  return {&c_cancelDeparture, Hydrogen, route.empty() ? 0 : route[0].FuelCost(), Offer::Refund};
}

static bool HasShipments(const LogicStaticObject& object) {
  return object.m_jobRefreshEnabled || !object.m_lstTradeJobs.empty();
}

/// Shipments, or a jump where a gate is open. To a blue star ships go by themselves.
static Offer OfferDock(const LogicCapitalShip& ship) {
  const auto* const dock = FindObject<LogicStaticObject>(ship.DockedObjectID());
  const auto* const building = ViewOf<ClientSpaceBuilding>(dock);
  if (building && building->GetJumpSystemId() != 0) {
    if (dock->m_data == LogicDataTables::Instance->GetBlueStarScanner()) return {};
    return {&c_jump, Hydrogen, LogicCommandActivateStargate::GetFuelCost(ship)};
  }
  const bool isOpen = building ? dock->m_jobRefreshEnabled : dock && HasShipments(*dock) && ship.IsTransportFleet();
  return {isOpen ? &c_tradeJobs : nullptr};
}

/// From there a battleship goes into a match.
static bool IsAtBlueStarScanner(const LogicCapitalShip& ship) {
  const auto* const dock = FindObject<LogicStaticObject>(ship.DockedObjectID());
  return dock && dock->m_data == LogicDataTables::Instance->GetBlueStarScanner() &&
         dock->OwnerPlayerId == ship.OwnerPlayerId && ship.IsCombatShip();
}

static Offers OffersFor(const ClientCapitalShip& view) {
  const LogicCapitalShip& ship = view.Ship;
  const bool isWaiting = view.IsPreparingToDepart(), isTravelling = view.IsTravelling();
  const bool isPreparation = CurrentSolarSystem()->IsInPreparationMode();
  Offers offers;
  if (!view.IsOwn() || ship.GetCapitalShipData()->IsDrone) return offers;
  if (!isTravelling && !isWaiting) offers.Bottom = OfferDock(ship);
  if (!offers.Bottom && !isTravelling && !isWaiting && !IsPlanning() && ship.CurrentHP() < ship.MaxHP() &&
      ship.IsDockedOnHealingObject())
    offers.Bottom = {&c_healNow, Crystals, LogicCommandRepairShipNow::GetCost(ship)};
  if (!offers.Bottom && !isTravelling && !isWaiting && IsAtBlueStarScanner(ship))
    offers.Bottom = {&c_mission<BlueStarDialog>};
  if ((isTravelling || isWaiting) && view.HasRoomForMoreWaypoints() && !isPreparation) offers.Left = {&c_addWaypoint};
  if (view.HasAdditionalWaypoints() && !IsPlanning()) offers.Right = {&c_clearWaypoints};
  else if (!isWaiting && !ship.PendingJump && !ship.ModuleSlots.empty() &&
           LocalPlayer()->TutorialManager.TutorialStep >=
               LogicTutorialStepData::GetTutorialStepForShowingModulesButton())
    offers.Right = {&c_shipModules};
  if (!view.CanBeMovedByCurrentPlayer() || isTravelling) return offers;
  if (!isWaiting) offers.Left = {&c_move};
  else if (!isPreparation && !IsPlanning()) offers.Left = {&c_departNow};
  if (isWaiting && !IsPlanning()) offers.Right = OfferCancelDeparture(view);
  return offers;
}

/// All selected ships of the player follow.
static Offers OffersForShips(const std::vector<ClientObject*>& selected) {
  const bool isPreparation = CurrentSolarSystem()->IsInPreparationMode();
  bool canMove = false, canDepart = false, canAdd = false, canCancel = false, canClear = false;
  for (const ClientObject* const object : selected) {
    const auto* const view = dynamic_cast<const ClientCapitalShip*>(object);
    if (!view || !view->CanBeMovedByCurrentPlayer() || view->Ship.GetCapitalShipData()->IsDrone) continue;
    const bool isWaiting = view->IsPreparingToDepart(), isTravelling = view->IsTravelling();
    canMove |= !isTravelling && !isWaiting;
    canDepart |= isWaiting && !isPreparation && !IsPlanning();
    canAdd |= (isTravelling || isWaiting) && view->HasRoomForMoreWaypoints() && !isPreparation;
    canCancel |= isWaiting && !isTravelling && !IsPlanning();
    canClear |= view->HasAdditionalWaypoints() && !IsPlanning();
  }
  return {.Left = {canMove     ? &c_move
                   : canDepart ? &c_departNow
                   : canAdd    ? &c_addWaypoint
                               : nullptr},
          .Right = {canCancel  ? &c_cancelDeparture
                    : canClear ? &c_clearWaypoints
                               : nullptr}};
}

static Offers OffersFor(const ClientPlanet& view) {
  const LogicPlanet& planet = view.Planet;
  const int countdown = planet.m_ticksLeftToColonizeOrUpgrade;
  Offers offers;
  const auto isCrystals = [](const auto& item) { return item->ShipmentResourceType == Crystals; };
  if (HasShipments(planet) || CurrentSolarSystem()->IsRedStar())
    offers.Bottom = {.What = &c_tradeJobs,
                     .Tint = std::ranges::any_of(planet.m_lstTradeJobs, isCrystals) ? "green" : "own"};
  if (planet.OwnerPlayerId == 0 && IsInOwnSystem() && countdown == -1 && !view.IsColonizeOrdered())
    offers.Bottom = {&c_colonize, Credits, LocalPlayer()->EconomyManager.GetNextPlanetColonizeCost()};
  if (view.IsOwn()) offers.Left = {&c_production};
  if (view.IsOwn() && countdown < 1 && planet.CanUpgrade())
    offers.Right = {&c_upgrade, Credits, planet.GetNextUpgradeCost()};
  if (view.IsOwn() && countdown >= 1)
    offers.Right = {&c_finishPlanet, Crystals, LogicSpeedUpPlanetUpgradeCommand::GetSpeedUpPlanetCost(planet)};
  return offers;
}

static Offers OffersFor(const ClientMoon& view) {
  return {.Bottom = {HasShipments(view.Moon) ? &c_tradeJobs : nullptr}};
}

static Offer OfferScan(const LogicSpaceBuilding& building) {
  const LogicSpaceBuildingData& row = building.GetBuildingData();
  const auto* const scan = building.GetLogicComponent<LogicScoutComponent>();
  if (!scan || row.SectorUnlockCost[0] <= 0) return {};
  if (scan->m_ticksRemainingForScout > 0)
    return {&c_finishScan, Crystals, LogicCommandSpeedUpSectorUnlock::GetPremiumCurrencyCost(building)};
  if (building.IsUnderConstruction()) return {};
  return {&c_pickSector, Credits, row.SectorUnlockCost[building.m_upgradeLevel]};
}

/// That of the stars for which it scans.
static const Action* FindMission(const LogicSpaceBuilding& building) {
  if (building.m_data == LogicDataTables::Instance->GetWhiteStarScanner()) return &c_mission<WhiteStarDialog>;
  const int type = building.GetBuildingData().StarScannerType;
  return type == -1 ? nullptr : type == 0 ? &c_mission<RedStarDialog> : &c_mission<BlueStarDialog>;
}

/// On the first button that is free.
static void OfferMove(const LogicSpaceBuilding& building, Offers& offers) {
  const int price = building.GetBuildingData().MoveHydrogenCostPerSector;
  if (building.IsUnderConstruction() || price <= 0) return;
  for (Offer* const offer : {&offers.Bottom, &offers.Left, &offers.Right})
    if (!*offer) {
      *offer = {&c_moveBuilding, Hydrogen, price, Offer::From};
      return;
    }
}

static Offers OffersFor(const ClientSpaceBuilding& view) {
  const LogicSpaceBuilding& building = view.Building;
  const bool isFirstBuild = building.IsUnderConstruction() && !building.IsUnderUpgrade();
  const int secondsLeft = building.GetRemainingConstructionOrUpgradeTimeInSeconds();
  Offers offers;
  if (building.SupportsShipments() && !isFirstBuild) offers.Bottom = {&c_tradeJobs};
  if (!view.IsOwn()) return offers;
  if (building.IsUnderConstruction() && secondsLeft >= 1)
    offers.Right = {&c_finishBuilding, Crystals, Globals().GetNumPremiumCurrencyForTime(secondsLeft)};
  if (!isFirstBuild) {
    if (building.GetLogicComponent<LogicTimeModulatorComponent>() &&
        !RadialSelectionBar::Instance->IsTimeModulationResting())
      offers.Left = {CurrentSolarSystem()->IsTimeModulationActive() ? &c_modulatorOff : &c_modulatorOn};
    if (building.GetLogicComponent<LogicShipProductionComponent>()) offers.Left = {&c_production};
    if (building.IsWarpLane()) offers.Left = {&c_linkLane};
    if (building.GetLogicComponent<LogicResearchComponent>()) offers.Left = {&c_research};
    if (building.GetLogicComponent<LogicShipmentTeleportComponent>()) offers.Left = {&c_relay};
    if (building.m_data == LogicDataTables::Instance->GetDiplomacyCenter()) offers.Left = {&c_diplomacy};
    if (const Action* const mission = FindMission(building)) offers.Left = {mission};
    if (view.GlowEnabled) offers.Left.Tint = "gold";
    if (view.GetJumpSystemId() != 0) offers.Bottom = {&c_visitStar};
  }
  if (building.CanBeUpgraded()) offers.Right = {&c_upgrade, Credits, building.GetUpgradeCost()};
  if (const Offer scan = OfferScan(building)) offers.Bottom = scan;
  if (LogicCancelBuildingConstructionCommand::IsValidCommandForBuilding(&building, LocalPlayer()->Id))
    offers.Bottom = {&c_cancelBuild};
  OfferMove(building, offers);
  return offers;
}

static Offers OffersFor(const ClientSector& view) {
  LogicSolarSystem& system = *CurrentSolarSystem();
  const int64_t player = LocalPlayer()->Id;
  if (const LogicSpaceBuilding* const scanner = view.GetScanner())
    return {.Bottom = {&c_finishScan, Crystals, LogicCommandSpeedUpSectorUnlock::GetPremiumCurrencyCost(*scanner)}};
  if (!IsInOwnSystem() || view.Sector.IsVisibleByPlayer(player) || !view.Sector.CanBeUnlocked(system, player))
    return {};
  return {.Bottom = {&c_explore, Credits, LogicUnlockSectorCommand::GetCost(view.Sector, system)}};
}

static Offers OffersFor(const ClientProjectile& view) {
  const bool canBeRedirected =
      view.IsOwn() && view.Projectile.GetProjectileData().AdditionalWaypoint && !view.Projectile.AdditionalWaypointSet;
  return {.Left = {canBeRedirected ? &c_redirect : nullptr}};
}

static Offers OffersFor(const ClientBSAnomaly&) {
  if (!IsInOwnSystem()) return {};
  return {.Right = {&c_upgradeAnomaly, Credits, LogicDataTables::Instance->GetBlueStarScanner()->m_costs[0]}};
}

static bool BelongsToSomebodyElse(const LogicGameObject* object) {
  return object && object->OwnerPlayerId != 0 && object->OwnerPlayerId != LocalPlayer()->Id;
}

/// What belongs to others leads to them: ships and shots, and of what is past all there is.
Offers GetOffers() {
  const std::vector<ClientObject*> selected = Selected().GetObjects();
  if (selected.empty() || !LocalPlayer() || !CurrentSolarSystem()) return {};
  const bool isPast = ClientApplication::Instance->CurrentReplay || IsBrowsingPast();
  const LogicGameObject* const object = selected[0]->Object;
  if (selected.size() == 1 && BelongsToSomebodyElse(object) &&
      (isPast || dynamic_cast<const LogicCapitalShip*>(object) || dynamic_cast<const LogicProjectile*>(object)))
    return {.Bottom = {&c_playerInfo}};
  if (isPast) return {};
  if (selected.size() > 1) return OffersForShips(selected);
  Offers offers;
  VisitView<ClientCapitalShip, ClientPlanet, ClientMoon, ClientSpaceBuilding, ClientSector, ClientProjectile,
            ClientBSAnomaly>(*selected[0], [&](const auto& view) { offers = OffersFor(view); });
  return offers;
}

bool OffersUpgrade() { return GetOffers().Right.What == &c_upgrade; }
