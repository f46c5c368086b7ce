#include "client/dialogs/modules/shipmodules.h"
#include "client/dialogs/objectinfo.h"
#include "client/dialogs/trade/jump.h"
#include "client/dialogs/trade/trade.h"
#include "client/hud/actions/buttonmanager.h"
#include "client/player/orders.h"
#include "client/player/queries.h"
#include "client/ui/layer.h"
#include "client/ui/messages.h"
#include "client/view/moves/movehelper.h"
#include "client/view/projectile.h"
#include "client/view/ship.h"
#include "client/view/staticobject.h"
#include "client/view/touch/pickmode.h"
#include "client/view/touch/selection.h"
#include "logic/commands/modules/ships.h"
#include "logic/commands/world/ships.h"
#include "logic/players/humanplayer.h"

// Each selected ship of the player goes by its own plan.

static void ForEachMoveHelper(const std::function<void(ShipMoveHelper2&)>& give) {
  for (const ClientCapitalShip* const ship : FindSelectedShips()) give(*ship->m_moveHelper);
}

static bool OnFleetDestinationPicked(const ClientObject& picked) {
  if (const auto* const destination = dynamic_cast<const LogicStaticObject*>(picked.Object))
    ForEachMoveHelper([&](ShipMoveHelper2& plan) { plan.AddWaypoint(*destination); });
  return true;
}

void HUDButtonManager::OnSetDestinationClicked() {
  PickMode::Instance->EnterPickGameObjectMode(Loc("TID_HUD_PLACEMENT_PROMPT_SELECT_FLEET_DEST"),
                                              OnFleetDestinationPicked, PickMode::StaticObject);
}

void HUDButtonManager::OnAddWaypointClicked() {
  PickMode::Instance->EnterPickGameObjectMode(Loc("TID_HUD_PLACEMENT_WAYPOINT"), OnFleetDestinationPicked,
                                              PickMode::StaticObject);
}

void HUDButtonManager::OnClearWaypointsClicked() { ForEachMoveHelper(&ShipMoveHelper2::RemoveLastWaypoint); }
void HUDButtonManager::OnForceFleetDepartureClicked() { ForEachMoveHelper(&ShipMoveHelper2::DepartNow); }
void HUDButtonManager::OnCancelFleetDepartureClicked() { ForEachMoveHelper(&ShipMoveHelper2::CancelPendingDepart); }

static bool OnProjectileDestinationPicked(const ClientObject& picked) {
  const auto* const selected = Selected().GetSingle<ClientProjectile>();
  const auto* const destination = dynamic_cast<const LogicStaticObject*>(picked.Object);
  if (selected && destination)
    SendOrder(std::make_shared<LogicSetProjectileWaypointCommand>(selected->Projectile, *destination));
  return true;
}

void HUDButtonManager::OnAddProjectileWaypointClicked() {
  PickMode::Instance->EnterPickGameObjectMode(Loc("TID_HUD_PLACEMENT_WAYPOINT"), OnProjectileDestinationPicked,
                                              PickMode::StaticObject);
}

void HUDButtonManager::OnHealNowClicked() {
  if (const auto* const selected = Selected().GetSingle<ClientCapitalShip>()) RepairNow(selected->Ship);
}

void HUDButtonManager::OnUpgradeShipClicked() {
  if (const auto* const selected = Selected().GetSingle<ClientCapitalShip>()) Toggle<ShipUpgradeDialog>(selected->Ship);
}

/// The shipments where a ship is docked, or those of the selected place with the transport that is there.
void HUDButtonManager::OnTradeJobsClicked() {
  const Selection& selected = Selected();
  if (const auto* const place = selected.GetSingle<ClientStaticObject>())
    return Toggle<TradeDialog>(place->GetStaticObject(), nullptr);
  const auto* const ship = selected.GetSingle<ClientCapitalShip>();
  const auto* const dock = ship ? FindObject<LogicStaticObject>(ship->Ship.DockedObjectID()) : nullptr;
  if (!dock) return;
  const LogicHumanPlayer& player = *LocalPlayer();
  if (dock->OwnerPlayerId != 0 && dock->OwnerPlayerId != player.Id &&
      !player.DiplomacyManager.HasEstablishedDiplomaticRelationsWith(dock->OwnerPlayerId))
    return Refuse("TID_TRADE_DLG_CANNOT_PICK_SHIPMENTS");
  Toggle<TradeDialog>(*dock, &ship->Ship);
}

void HUDButtonManager::OnUseStargateClicked() {
  const auto* const selected = Selected().GetSingle<ClientCapitalShip>();
  if (!selected || IsBrowsingPast()) return;
  const auto jump = MakeJump({FindObject<LogicCapitalShip>(selected->Ship.ObjectID)});
  if (jump && CheckCommandValidity(*jump))
    UILayers::Instance->GetDialogLayer().AddObject<JumpDialog>()->Show(selected->Ship);
}
