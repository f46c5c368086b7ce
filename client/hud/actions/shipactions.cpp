#include "client/app/game.h"
#include "client/dialogs/trade/jump.h"
#include "client/hud/actions/buttonmanager.h"
#include "client/player/orders.h"
#include "client/view/moves/movehelper.h"
#include "client/view/projectile.h"
#include "client/view/ship.h"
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
  HUD::Instance->EnterPickGameObjectMode(Loc("TID_HUD_PLACEMENT_PROMPT_SELECT_FLEET_DEST"), OnFleetDestinationPicked,
                                         HUD::StaticObject);
}

void HUDButtonManager::OnAddWaypointClicked() {
  HUD::Instance->EnterPickGameObjectMode(Loc("TID_HUD_PLACEMENT_WAYPOINT"), OnFleetDestinationPicked,
                                         HUD::StaticObject);
}

void HUDButtonManager::OnClearWaypointsClicked() { ForEachMoveHelper(&ShipMoveHelper2::RemoveLastWaypoint); }
void HUDButtonManager::OnForceFleetDepartureClicked() { ForEachMoveHelper(&ShipMoveHelper2::DepartNow); }
void HUDButtonManager::OnCancelFleetDepartureClicked() { ForEachMoveHelper(&ShipMoveHelper2::CancelPendingDepart); }

static bool OnProjectileDestinationPicked(const ClientObject& picked) {
  const auto* const selected = Game::Instance->Selected.GetSingle<ClientProjectile>();
  const auto* const destination = dynamic_cast<const LogicStaticObject*>(picked.Object);
  if (selected && destination)
    HUD::Instance->SendOrder(std::make_shared<LogicSetProjectileWaypointCommand>(selected->Projectile, *destination));
  return true;
}

void HUDButtonManager::OnAddProjectileWaypointClicked() {
  HUD::Instance->EnterPickGameObjectMode(Loc("TID_HUD_PLACEMENT_WAYPOINT"), OnProjectileDestinationPicked,
                                         HUD::StaticObject);
}

void HUDButtonManager::OnHealNowClicked() {
  const auto* const selected = Game::Instance->Selected.GetSingle<ClientCapitalShip>();
  const int price = selected ? LogicCommandRepairShipNow::GetCost(selected->Ship) : 0;
  if (price < 1) return;
  PlaceOrder({.Make = MakeFor<LogicCommandRepairShipNow>(selected->Ship),
              .Currency = HUD::Crystals,
              .Price = price,
              .Question = Loc("TID_FINISH_REPAIR_CONFIRM")});
}

void HUDButtonManager::OnUpgradeShipClicked() {
  if (const auto* const selected = Game::Instance->Selected.GetSingle<ClientCapitalShip>())
    HUD::Instance->ShowShipModulesDialog(selected->Ship);
}

/// The shipments where a ship is docked, or those of the selected place with the transport that is there.
void HUDButtonManager::OnTradeJobsClicked() {
  const Selection& selected = Game::Instance->Selected;
  if (const auto* const place = selected.GetSingle<ClientStaticObject>())
    return HUD::Instance->ShowTradeJobsDialog(place->GetStaticObject(), nullptr);
  const auto* const ship = selected.GetSingle<ClientCapitalShip>();
  const auto* const dock = ship ? FindObject<LogicStaticObject>(ship->Ship.DockedObjectID()) : nullptr;
  if (!dock) return;
  const LogicHumanPlayer& player = *LocalPlayer();
  if (dock->OwnerPlayerId != 0 && dock->OwnerPlayerId != player.Id &&
      !player.DiplomacyManager.HasEstablishedDiplomaticRelationsWith(dock->OwnerPlayerId))
    return HUD::Instance->MessageManager.AddHUDMessage(Loc("TID_TRADE_DLG_CANNOT_PICK_SHIPMENTS"), true);
  HUD::Instance->ShowTradeJobsDialog(*dock, &ship->Ship);
}

void HUDButtonManager::OnUseStargateClicked() {
  const auto* const selected = Game::Instance->Selected.GetSingle<ClientCapitalShip>();
  if (!selected) return;
  const auto jump = MakeJump({&selected->Ship});
  if (jump && HUD::Instance->CheckCommandValidity(*jump)) HUD::Instance->ShowJumpDialog(selected->Ship);
}
