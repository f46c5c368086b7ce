#include "client/view/listener.h"

#include "base/clock.h"
#include "client/player/pending.h"
#include "client/player/purchases.h"
#include "client/player/queries.h"
#include "client/ui/messages.h"
#include "client/ui/sounds.h"
#include "client/ui/texts.h"
#include "client/view/projectile.h"
#include "client/view/scene.h"
#include "client/view/ship.h"
#include "client/view/star.h"
#include "client/view/touch/camera.h"
#include "client/view/transitions.h"
#include "logic/commands/cargo/artifacts.h"
#include "logic/commands/cargo/shipments.h"
#include "logic/commands/jumps/stargate.h"
#include "logic/commands/modules/modules.h"
#include "logic/commands/modules/ships.h"
#include "logic/commands/server/server.h"
#include "logic/commands/world/buildings.h"
#include "logic/commands/world/planets.h"
#include "logic/commands/world/ships.h"
#include "logic/core/datatables.h"
#include "logic/missions/bluestar.h"
#include "logic/players/humanplayer.h"
#include "logic/world/planet.h"
#include "net/client/clientapplication.h"

void ClientSolarSystemListener::OnTickCompleted() {
  for (LogicCapitalShip& ship : CurrentSolarSystem()->SortedShips)
    if (auto* const view = ViewOf<ClientCapitalShip>(&ship)) view->OnTickComplete();
  for (LogicProjectile& projectile : CurrentSolarSystem()->SortedProjectiles)
    if (auto* const view = ViewOf<ClientProjectile>(&projectile)) view->OnTickComplete();
}

/// Looks at the planet that has got a shipment of crystals.
static void FocusOn(const LogicPlanet* planet) {
  constexpr float zoom = 0.1f, time = 0.25f;
  const auto* const view = ViewOf<ClientObject>(planet);
  SolarSystemCamera* const camera = SolarSystemCamera::Instance.Get();
  if (!view || !camera || !IsInLocalPlayersHome()) return;
  camera->ShowEvent(camera->FindViewOf(view->GetWorldPosition(), zoom), zoom, time);
}

/// Orders that pay crystals to end a wait at once.
using SpeedUps =
    TypeList<LogicSpeedUpConstructionCommand, LogicSpeedUpProductionCommand, LogicSpeedUpPlanetUpgradeCommand,
             LogicCommandFinishModuleNow, LogicCommandSpeedUpSectorUnlock, LogicCommandFinishArtifactResearchNow,
             LogicCommandRepairShipNow>;

/// Tells the planner of the ship, when the order is of that kind.
template <class Order> static void TellPlanner(const LogicCommand& cmd, auto type) {
  const auto* const order = dynamic_cast<const Order*>(&cmd);
  if (!order) return;
  const auto* const ship = ViewOf<ClientCapitalShip>(CurrentSolarSystem()->GetCapitalShipByObjectId(order->m_fleetId));
  if (ship && ship->m_moveHelper) ship->m_moveHelper->OnCommandProcessed(type);
}

static void TellPlanners(const LogicCommand& cmd) {
  using Action = ShipMoveHelper2::PendingAction;
  TellPlanner<LogicSetStaticObjectWaypointCommand>(cmd, Action::AddWaypoint);
  TellPlanner<LogicCancelWaypointsCommand>(cmd, Action::ClearLastWaypoint);
  TellPlanner<LogicCommandFleetDepartNow>(cmd, Action::DepartNow);
  TellPlanner<LogicCommandFleetCancelDepart>(cmd, Action::CancelDepart);
}

/// What was loaded or unloaded no longer has to be foreseen.
static void TellTrade(const LogicCommand& cmd) {
  TradeCommandManager& orders = TradeCommandManager::Instance;
  if (const auto* const load = dynamic_cast<const LogicLoadJobOnFleetCommand*>(&cmd)) {
    orders.OnCommandProcessed(load->m_fleetId, TradeCommandManager::AddShipment, load->m_jobUid);
    orders.OnCommandProcessed(load->m_outpostId, TradeCommandManager::RemoveShipment, load->m_jobUid);
  }
  if (const auto* const unload = dynamic_cast<const LogicUnloadJobFromFleetCommand*>(&cmd)) {
    orders.OnCommandProcessed(unload->m_fleetId, TradeCommandManager::RemoveShipment, unload->m_jobUID);
    orders.OnCommandProcessed(unload->m_outpostId, TradeCommandManager::AddShipment, unload->m_jobUID);
  }
}

/// At home ships dock where they had left, and not where the player last looked.
static void Follow(const LogicCommandActivateStargate& jump) {
  const LogicCapitalShip* const ship = FindObject<LogicCapitalShip>(jump.m_ships.front());
  StartTransitionToSolarSystem(jump.m_targetSolarSystemId);
  if (ship && ship->HomeSystemID == jump.m_targetSolarSystemId)
    SolarSystemCamera::Instance->FocusObjectId = ship->HomeSystemReturnObjectID;
}

void ClientSolarSystemListener::PostProcessCommand(LogicCommand& cmd, bool succeeded) {
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!player || ClientApplication::Instance->CurrentReplay) return;
  if (const auto* const crystals = dynamic_cast<LogicCommandSetCrystalShipments*>(&cmd))
    return FocusOn(crystals->client_planetToFocusOn);
  if (cmd.m_playerId != player->Id) return;
  TellPlanners(cmd);
  TellTrade(cmd);
  OnOrderAnswered(cmd);
  if (OnOwnOrderRan) OnOwnOrderRan(cmd);
  if (!succeeded) return;
  if (SpeedUps::Contains(cmd.GetCommandType())) SFXManager::OnSpeedUpProgress();
  const auto* const jump = dynamic_cast<LogicCommandActivateStargate*>(&cmd);
  if (jump && jump->m_follow && !ClientApplication::Instance->CurrentTimeMachine && jump->m_targetSolarSystemId != -1 &&
      !Globals().FollowJumpShipImmediately)
    Follow(*jump);
}

void ClientSolarSystemListener::OnTimeModulationChanged() {
  const bool isActive = CurrentSolarSystem()->IsTimeModulationActive();
  const int speedup = Globals().TimeModulationFxSpeedup;
  if (speedup != 100) Clock::The().Scale = isActive ? speedup / 100. : 1;
  SetCurrentStarTimeModulationTarget(isActive);
}

void ClientSolarSystemListener::OnBlueStarMatchEnded() {
  const LogicSolarSystem& system = *CurrentSolarSystem();
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!player || !system.BlueStarStats || ClientApplication::Instance->CurrentReplay ||
      !system.PlayerHasAccess(player->Id))
    return;
  const int standing = system.BlueStarStats->GetStandingForPlayer(player->Id);
  AddHUDMessage(standing == 0 ? Loc("TID_HUD_MSG_BS_WON") : Loc("TID_HUD_MSG_BS_END", standing + 1));
}

void ClientSolarSystemListener::OnBSAnomalyUpdated(LogicSolarSystem& ss) {
  const auto* const place = ViewOf<ClientObject>(ss.m_star);
  if (place && ss.BSAnomaly && !ss.BSAnomaly->Listener) place->Scene.Add(*ss.BSAnomaly);
}
