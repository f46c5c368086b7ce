#include "client/dialogs/missions/bluestar.h"
#include "client/dialogs/missions/redstar.h"
#include "client/dialogs/missions/whitestar.h"
#include "client/dialogs/objectinfo.h"
#include "client/dialogs/players/diplomacy.h"
#include "client/dialogs/players/otherplayer.h"
#include "client/dialogs/production.h"
#include "client/dialogs/research/research.h"
#include "client/dialogs/trade/relay.h"
#include "client/hud/actions/buttonmanager.h"
#include "client/hud/selectionbar.h"
#include "client/player/analytics.h"
#include "client/player/orders.h"
#include "client/player/queries.h"
#include "client/ui/commondialogs.h"
#include "client/ui/messages.h"
#include "client/view/planet.h"
#include "client/view/ship.h"
#include "client/view/spacebuilding.h"
#include "client/view/star.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/pickmode.h"
#include "client/view/touch/placement.h"
#include "client/view/touch/selection.h"
#include "client/view/transitions.h"
#include "logic/commands/world/buildings.h"
#include "logic/commands/world/planets.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/lanes/warplanecomponent.h"
#include "logic/world/moon.h"
#include "logic/world/spacebuildingdata.h"

template <class View> static View* GetSelected() { return Selected().GetSingle<View>(); }

// Planets

/// With its first moon, to which the first shipments go.
static void LookAtHome(const LogicPlanet& home) {
  constexpr float time = 0.25f, margin = 0.8f;
  const vec2 planet = ToWorld(home.GetPosition());
  vec2 moon = planet;
  for (const LogicStaticObject& object : CurrentSolarSystem()->SortedStaticObjects)
    if (const auto* const found = dynamic_cast<const LogicMoon*>(&object);
        found && found->m_orbitingPlanetId == home.ObjectID && found->m_moonIndex == 0)
      moon = ToWorld(found->GetPosition());
  SolarSystemCamera& camera = *SolarSystemCamera::Instance.Get();
  const float zoom = camera.FindZoomFor(Length(moon - planet) + 2 * margin);
  camera.InterpolateTo(camera.FindViewOf(Mix(planet, moon, 0.5f), zoom), time);
  camera.ZoomInterpolateTo(zoom, time, false);
}

static void OnColonizationStarting(const LogicPlanet& planet) {
  auto* const view = ViewOf<ClientPlanet>(&planet);
  if (!view) return;
  AddHUDMessage(Loc("TID_COLONIZATION_STARTING", view->GetObjectName()));
  view->OnColonize();
  if (CurrentSolarSystem()->GetHomePlanet() == &planet) LookAtHome(planet);
}

void HUDButtonManager::OnColonizeClicked() {
  const auto* const selected = GetSelected<ClientPlanet>();
  if (!selected) return;
  const auto make = [id = selected->Planet.ObjectID]() -> CommandRef {
    const auto* const planet = FindObject<LogicPlanet>(id);
    return planet ? std::make_shared<LogicColonizePlanetCommand>(*planet, *LocalPlayer()) : nullptr;
  };
  PlaceOrder({.Make = make, .Item = "colonize", .CheckFirst = true, .Sent = [id = selected->Planet.ObjectID] {
                OnColonizationStarting(*FindObject<LogicPlanet>(id));
              }});
}

void HUDButtonManager::OnUpgradeClicked() {
  if (ClientObject* const selected = Selected().GetSingle()) ToggleObjectInfo(*selected, true);
}

void HUDButtonManager::OnProductionClicked() {
  const ClientObject* const selected = Selected().GetSingle();
  if (selected && selected->Object) Toggle<ProductionDialog>(*selected->Object);
}

void HUDButtonManager::OnFinishPlanetUpgrade() {
  const auto* const selected = GetSelected<ClientPlanet>();
  if (!selected) return;
  PlaceOrder({.Make = MakeFor<LogicSpeedUpPlanetUpgradeCommand>(selected->Planet),
              .CheckFirst = true,
              .Question = Loc("TID_PLANET_UPG_SPEED_UP_CONFIRM")});
}

// Buildings

void HUDButtonManager::OnSpeedUpBuildingConstruction() {
  const auto* const selected = GetSelected<ClientSpaceBuilding>();
  const int seconds = selected ? selected->Building.GetRemainingConstructionOrUpgradeTimeInSeconds() : 0;
  if (seconds < 1) return;
  const int price = Globals().GetNumPremiumCurrencyForTime(seconds);
  const std::string item = "su_" + selected->Building.m_data->m_name;
  PlaceOrder({.Make = MakeFor<LogicSpeedUpConstructionCommand>(selected->Building, price),
              .CheckFirst = true,
              .Question = Loc("TID_PRODUCTION_SPEED_UP_CONFIRM"),
              .Sent = [item, price] { GameAnalytics::OnCrystalsSpent(item, price); }});
}

void HUDButtonManager::OnCancelBuildClicked() {
  const auto* const selected = GetSelected<ClientSpaceBuilding>();
  if (!selected) return;
  const Order order{.Make = MakeFor<LogicCancelBuildingConstructionCommand>(selected->Building)};
  ShowConfirmDialog(Loc("TID_OBJ_CANCEL_BUILD_CONFIRM", selected->Building.GetBuildingData().CancelBuildRefundPct),
                    [order](std::string_view) { PlaceOrder(order); });
}

void HUDButtonManager::OnModulationClicked() {
  RadialSelectionBar::Instance->RestTimeModulation();
  const auto* const selected = GetSelected<ClientSpaceBuilding>();
  if (!selected) return;
  const bool active = !CurrentSolarSystem()->IsTimeModulationActive();
  SendOrder(std::make_shared<LogicCommandSetTimeModulatorActive>(selected->Building, active));
  SetCurrentStarTimeModulationTarget(active);
}

void HUDButtonManager::OnMoveBuilding() {
  const auto* const selected = GetSelected<ClientSpaceBuilding>();
  if (!selected) return;
  const auto* const lane = selected->Building.GetLogicComponent<LogicWarpLaneComponent>();
  if (lane && lane->m_activationTicksRemaining > 0) return Refuse("TID_CANNOT_MOVE_ACTIVE_WARP_HUB");
  PickMode::Instance->EnterPlacementMode(selected->Building);
}

void HUDButtonManager::OnResearchClicked() {
  if (const auto* const selected = GetSelected<ClientSpaceBuilding>()) Toggle<ResearchDialog>(selected->Building);
}

void HUDButtonManager::OnShipmentTeleportStatusClicked() {
  if (const auto* const selected = GetSelected<ClientSpaceBuilding>()) Toggle<ShipmentRelayDialog>(selected->Building);
}

void HUDButtonManager::OnViewDiplomacyLink() {
  if (const auto* const selected = GetSelected<ClientSpaceBuilding>()) Toggle<DiplomacyLinkDialog>(selected->Building);
}

/// Of the selected scanner, or of the one where the selected ship is docked.
void HUDButtonManager::OnViewStarStatus() {
  const auto* const ship = GetSelected<ClientCapitalShip>();
  const auto* const selected =
      ship ? ViewOf<ClientSpaceBuilding>(FindObject<LogicStaticObject>(ship->Ship.DockedObjectID()))
           : GetSelected<ClientSpaceBuilding>();
  if (!selected) return;
  const LogicSpaceBuilding& scanner = selected->Building;
  if (selected->IsRedStarScanner()) Toggle<RedStarDialog>(scanner);
  else if (scanner.m_data == LogicDataTables::Instance->GetBlueStarScanner()) Toggle<BlueStarDialog>(scanner);
  else Toggle<WhiteStarDialog>(scanner);
}

// Warp lanes

static bool OnWarpLaneTargetPicked(int sourceId, const ClientObject& picked) {
  constexpr std::string_view noHub = "TID_HUD_CANNOT_LINK_WARP_LANE_TO_THIS_OBJECT";
  const auto* const source = FindObject<LogicSpaceBuilding>(sourceId);
  const auto* const target = dynamic_cast<const LogicSpaceBuilding*>(picked.Object);
  if (!source) return true;
  if (!target || !target->IsWarpLane()) return Refuse(noHub), false;
  LogicCommandLinkWarpGateHubs link(*source, *target);
  if (!link.IsValidCommandForSolarSystem(*CurrentSolarSystem(), LocalPlayer()->Id))
    return Refuse(link.ErrorTID.empty() ? "TID_CMD_FAILED_SS" : link.ErrorTID), false;

  const auto make = [sourceId, targetId = target->ObjectID]() -> CommandRef {
    const auto* const from = FindObject<LogicSpaceBuilding>(sourceId);
    const auto* const to = FindObject<LogicSpaceBuilding>(targetId);
    return from && to ? std::make_shared<LogicCommandLinkWarpGateHubs>(*from, *to) : nullptr;
  };
  PlaceOrder({.Make = make,
              .Item = "lnk_warp",
              .Question = Loc("TID_HUD_CONFIRM_WARP_LANE_LINK", Duration(Globals().WarpLaneActivationTimeHrs * 3600))});
  return true;
}

static int CountOwnHubs() {
  int count = 0;
  for (const LogicStaticObject& object : CurrentSolarSystem()->SortedStaticObjects) {
    const auto* const building = dynamic_cast<const LogicSpaceBuilding*>(&object);
    count += building && building->OwnerPlayerId == LocalPlayer()->Id && building->IsWarpLane();
  }
  return count;
}

void HUDButtonManager::OnLinkWarpGateClicked() {
  const auto* const selected = GetSelected<ClientSpaceBuilding>();
  if (!selected) return;
  if (CountOwnHubs() < 2) return Refuse("TID_CANNOT_LINK_WARP_LANE_NEED_TWO_ENDPOINTS");
  PickMode::Instance->EnterPickGameObjectMode(
      Loc("TID_HUD_PICK_WARP_LANE_TARGET"),
      [id = selected->Building.ObjectID](const ClientObject& picked) { return OnWarpLaneTargetPicked(id, picked); },
      PickMode::WarpLane);
}

void HUDButtonManager::OnPlayerInfoClicked() {
  const ClientObject* const selected = Selected().GetSingle();
  if (selected && selected->Object) Open<OtherPlayerInfoDialog>(selected->Object->OwnerPlayerId);
}

// Stars

void HUDButtonManager::OnVisitStarClicked() {
  const auto* const selected = GetSelected<ClientSpaceBuilding>();
  if (selected && selected->GetJumpSystemId() != 0) StartTransitionToSolarSystem(selected->GetJumpSystemId());
}

/// The most advanced planet of the star's owner. Of equal ones, the youngest.
static const LogicPlanet* FindBuilder(const LogicSolarSystem& system) {
  const LogicPlanet* builder = nullptr;
  for (const LogicStaticObject& object : system.SortedStaticObjects)
    if (const auto* const planet = dynamic_cast<const LogicPlanet*>(&object))
      if (planet->OwnerPlayerId == system.OwnerPlayerId &&
          (!builder || planet->m_upgradeLevel >= builder->m_upgradeLevel))
        builder = planet;
  return builder;
}

void HUDButtonManager::OnUpgradeBlueStarAnomalyClicked() {
  const LogicSolarSystem& system = *CurrentSolarSystem();
  const LogicPlanet* const builder = FindBuilder(system);
  if (!system.BSAnomaly || !builder) return;
  const LogicVector2 place = system.BSAnomaly->GetPosition();
  const LogicSpaceBuildingData& scanner = *LogicDataTables::Instance->GetBlueStarScanner();
  const int64_t player = LocalPlayer()->Id;
  const Order order{
      .Make = MakeFor<LogicBuySpaceBuildingCommand>(*builder, place.x, place.y, std::cref(scanner)),
      .Item = "anomaly",
      .Question = Loc("TID_HUD_CONFIRM_ANOMALY_UPGRADE"),
      .AsksAlways = true,
      .Seconds = LogicBuySpaceBuildingCommand::GetBuildingConstructionTime(scanner, system, player, false),
      .Sent = [place] { PlayPlacementEffect(place); }};
  PlaceOrder(order);
}
