#include "client/dialogs/modules/shipmodules.h"
#include "client/dialogs/objectinfo.h"
#include "client/dialogs/trade/jump.h"
#include "client/dialogs/trade/trade.h"
#include "client/hud/actions/actions.h"
#include "client/player/orders.h"
#include "client/player/queries.h"
#include "client/ui/layer.h"
#include "client/ui/messages.h"
#include "client/view/moves/movehelper.h"
#include "client/view/projectile.h"
#include "client/view/ship.h"
#include "client/view/spacebuilding.h"
#include "client/view/staticobject.h"
#include "client/view/touch/pickmode.h"
#include "client/view/touch/selection.h"
#include "logic/commands/jumps/stargate.h"
#include "logic/commands/modules/ships.h"
#include "logic/commands/world/ships.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/modules/moduleslot.h"
#include "logic/ships/shipdata.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "logic/world/projectiledata.h"
#include "logic/world/spacebuildingdata.h"

// Moves. Each selected ship of the player goes by its own plan.

static void ForEachMoveHelper(const std::function<void(ShipMoveHelper2&)>& give) {
  for (const ClientCapitalShip* const ship : FindSelectedShips()) give(*ship->m_moveHelper);
}

/// Where all of them end anyway is no choice yet.
static bool OnFleetDestinationPicked(const ClientObject& picked) {
  const auto* const destination = dynamic_cast<const LogicStaticObject*>(picked.Object);
  if (!destination) return true;
  const auto staysThere = [&](const ClientCapitalShip* ship) {
    return ship->m_moveHelper->GetEndOfRoute() == destination;
  };
  const std::vector<ClientCapitalShip*> ships = FindSelectedShips();
  if (!ships.empty() && std::ranges::all_of(ships, staysThere)) return false;
  ForEachMoveHelper([&](ShipMoveHelper2& plan) { plan.AddWaypoint(*destination); });
  return true;
}

static void OnSetDestinationClicked() {
  PickMode::Instance->EnterPickGameObjectMode(Loc("TID_HUD_PLACEMENT_PROMPT_SELECT_FLEET_DEST"),
                                              OnFleetDestinationPicked, PickMode::StaticObject);
}
static constexpr Action c_move{"RadialIcon_Move", "TID_OBJECT_ACTION_MOVE", OnSetDestinationClicked};

static void OnAddWaypointClicked() {
  PickMode::Instance->EnterPickGameObjectMode(Loc("TID_HUD_PLACEMENT_WAYPOINT"), OnFleetDestinationPicked,
                                              PickMode::StaticObject);
}
static constexpr Action c_addWaypoint{"RadialIcon_AddWaypoint", "TID_OBJECT_ACTION_ADD_WAYPOINT", OnAddWaypointClicked};

static void OnClearWaypointsClicked() { ForEachMoveHelper(&ShipMoveHelper2::RemoveLastWaypoint); }
static constexpr Action c_clearWaypoints{.Icon = "RadialIcon_ClearRoute",
                                         .TextId = "TID_OBJECT_ACTION_CLEAR_WAYPOINTS",
                                         .Run = OnClearWaypointsClicked,
                                         .TakesSteps = true};

static void OnForceFleetDepartureClicked() { ForEachMoveHelper(&ShipMoveHelper2::DepartNow); }
static constexpr Action c_departNow{"RadialIcon_ConfirmMove", "TID_OBJECT_ACTION_FORCE_DEPARTURE",
                                    OnForceFleetDepartureClicked};

static void OnCancelFleetDepartureClicked() { ForEachMoveHelper(&ShipMoveHelper2::CancelPendingDepart); }
static constexpr Action c_cancelDeparture{"RadialIcon_CancelMove", "TID_OBJECT_ACTION_CANCEL_DEPARTURE",
                                          OnCancelFleetDepartureClicked};

// What a ship does where it is docked

static void OnHealNowClicked() {
  if (const auto* const selected = Selected().GetSingle<ClientCapitalShip>()) RepairNow(selected->Ship);
}
static constexpr Action c_healNow{"RadialIcon_FinishNow", "TID_OBJ_ACTION_FINISH_NOW", OnHealNowClicked, nullptr, true};

static void OnUpgradeShipClicked() {
  if (const auto* const selected = Selected().GetSingle<ClientCapitalShip>()) Toggle<ShipUpgradeDialog>(selected->Ship);
}
static constexpr Action c_shipModules{"RadialIcon_ShipModules", "TID_OBJECT_ACTION_SHIP_UPGRADE", OnUpgradeShipClicked,
                                      FindOwn<ShipUpgradeDialog>};

/// The shipments where a ship is docked, or those of the selected place with the transport that is there.
void ToggleShipments() {
  const Selection& selected = Selected();
  if (const auto* const place = selected.GetSingle<ClientStaticObject>())
    return ToggleOwn<TradeDialog>(place->GetStaticObject(), nullptr);
  const auto* const ship = selected.GetSingle<ClientCapitalShip>();
  const auto* const dock = ship ? FindObject<LogicStaticObject>(ship->Ship.DockedObjectID()) : nullptr;
  if (!dock) return;
  const LogicHumanPlayer& player = *LocalPlayer();
  if (dock->OwnerPlayerId != 0 && dock->OwnerPlayerId != player.Id &&
      !player.DiplomacyManager.HasEstablishedDiplomaticRelationsWith(dock->OwnerPlayerId))
    return Refuse("TID_TRADE_DLG_CANNOT_PICK_SHIPMENTS");
  ToggleOwn<TradeDialog>(*dock, &ship->Ship);
}
constinit const Action c_shipments{"RadialIcon_Shipments", "TID_OBJECT_ACTION_TRADE_JOBS", ToggleShipments,
                                   FindOwn<TradeDialog>};

static void OnUseStargateClicked() {
  const auto* const selected = Selected().GetSingle<ClientCapitalShip>();
  if (!selected || IsBrowsingPast()) return;
  const auto jump = MakeJump({FindObject<LogicCapitalShip>(selected->Ship.ObjectID)});
  if (jump && CheckCommandValidity(*jump))
    UILayers::Instance->GetDialogLayer().AddObject<JumpDialog>()->Show(selected->Ship);
}
static constexpr Action c_jump{"RadialIcon_Jump", "TID_OBJECT_ACTION_USE_STARGATE", OnUseStargateClicked,
                               FindOwn<JumpDialog>};

/// Shipments, or a jump where a gate is open. To a blue star ships go by themselves.
static Offer OfferDock(const LogicCapitalShip& ship) {
  const auto* const dock = FindObject<LogicStaticObject>(ship.DockedObjectID());
  const auto* const building = ViewOf<ClientSpaceBuilding>(dock);
  if (building && building->GetJumpSystemId() != 0) {
    if (dock->m_data == LogicDataTables::Instance->GetBlueStarScanner()) return {};
    return {&c_jump, Hydrogen, LogicCommandActivateStargate::GetFuelCost(ship)};
  }
  const bool isOpen = building ? dock->m_jobRefreshEnabled : dock && HasShipments(*dock) && ship.IsTransportFleet();
  return {isOpen ? &c_shipments : nullptr};
}

/// From there a battleship goes into a match.
static bool IsAtBlueStarScanner(const LogicCapitalShip& ship) {
  const auto* const dock = FindObject<LogicStaticObject>(ship.DockedObjectID());
  return dock && dock->m_data == LogicDataTables::Instance->GetBlueStarScanner() &&
         dock->OwnerPlayerId == ship.OwnerPlayerId && ship.IsCombatShip();
}

static Offer OfferBottom(const ClientCapitalShip& view) {
  const LogicCapitalShip& ship = view.Ship;
  if (view.IsTravelling() || view.IsPreparingToDepart()) return {};
  if (const Offer dock = OfferDock(ship)) return dock;
  if (!IsPlanning() && ship.CurrentHP() < ship.MaxHP() && ship.IsDockedOnHealingObject())
    return {&c_healNow, Crystals, LogicCommandRepairShipNow::GetCost(ship)};
  if (IsAtBlueStarScanner(ship)) return OfferMission(*FindObject<LogicSpaceBuilding>(ship.DockedObjectID()));
  return {};
}

static Offer OfferLeft(const ClientCapitalShip& view) {
  const bool isWaiting = view.IsPreparingToDepart(), isPreparation = CurrentSolarSystem()->IsInPreparationMode();
  const bool canDepart = view.CanBeMovedByCurrentPlayer() && !view.IsTravelling();
  if (canDepart && !isWaiting) return {&c_move};
  if (canDepart && !isPreparation && !IsPlanning()) return {&c_departNow};
  const bool isUnderWay = isWaiting || view.IsTravelling();
  return {isUnderWay && view.HasRoomForMoreWaypoints() && !isPreparation ? &c_addWaypoint : nullptr};
}

static Offer OfferCancelDeparture(const ClientCapitalShip& view) {
  const auto& route = view.m_moveHelper->EvaluatedPredictedWaypoints();
  return {&c_cancelDeparture, Hydrogen, route.empty() ? 0 : route[0].FuelCost(), Offer::Refund};
}

static Offer OfferRight(const ClientCapitalShip& view) {
  const bool isWaiting = view.IsPreparingToDepart();
  if (isWaiting && view.CanBeMovedByCurrentPlayer() && !view.IsTravelling() && !IsPlanning())
    return OfferCancelDeparture(view);
  if (view.HasAdditionalWaypoints() && !IsPlanning()) return {&c_clearWaypoints};
  const bool knowsModules =
      LocalPlayer()->TutorialManager.TutorialStep >= LogicTutorialStepData::GetTutorialStepForShowingModulesButton();
  const bool hasModules = !isWaiting && !view.Ship.PendingJump && !view.Ship.ModuleSlots.empty();
  return {hasModules && knowsModules ? &c_shipModules : nullptr};
}

Offers OffersFor(const ClientCapitalShip& view) {
  if (!view.IsOwn() || view.Ship.GetCapitalShipData()->IsDrone) return {};
  return {OfferLeft(view), OfferRight(view), OfferBottom(view)};
}

Offers OffersForShips(const std::vector<ClientObject*>& selected) {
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

// Rockets

static bool OnProjectileDestinationPicked(const ClientObject& picked) {
  const auto* const selected = Selected().GetSingle<ClientProjectile>();
  const auto* const destination = dynamic_cast<const LogicStaticObject*>(picked.Object);
  if (selected && destination)
    SendOrder(std::make_shared<LogicSetProjectileWaypointCommand>(selected->Projectile, *destination));
  return true;
}

static void OnAddProjectileWaypointClicked() {
  PickMode::Instance->EnterPickGameObjectMode(Loc("TID_HUD_PLACEMENT_WAYPOINT"), OnProjectileDestinationPicked,
                                              PickMode::StaticObject);
}
static constexpr Action c_redirect{"RadialIcon_AddWaypoint", "TID_OBJECT_ACTION_ADD_WAYPOINT",
                                   OnAddProjectileWaypointClicked};

Offers OffersFor(const ClientProjectile& view) {
  const bool canBeRedirected =
      view.IsOwn() && view.Projectile.GetProjectileData().AdditionalWaypoint && !view.Projectile.AdditionalWaypointSet;
  return {.Left = {canBeRedirected ? &c_redirect : nullptr}};
}
