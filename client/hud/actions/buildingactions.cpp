#include "base/clock.h"
#include "client/dialogs/missions/bluestar.h"
#include "client/dialogs/missions/redstar.h"
#include "client/dialogs/missions/whitestar.h"
#include "client/dialogs/players/diplomacy.h"
#include "client/dialogs/research/research.h"
#include "client/dialogs/trade/relay.h"
#include "client/hud/actions/actions.h"
#include "client/player/analytics.h"
#include "client/player/orders.h"
#include "client/player/queries.h"
#include "client/ui/commondialogs.h"
#include "client/ui/messages.h"
#include "client/view/anomaly.h"
#include "client/view/ship.h"
#include "client/view/spacebuilding.h"
#include "client/view/star.h"
#include "client/view/touch/pickmode.h"
#include "client/view/touch/placement.h"
#include "client/view/touch/selection.h"
#include "client/view/transitions.h"
#include "logic/commands/world/buildings.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/lanes/warplanecomponent.h"
#include "logic/world/components/researchcomponent.h"
#include "logic/world/components/shipmentteleportcomponent.h"
#include "logic/world/components/shipproductioncomponent.h"
#include "logic/world/components/timemodulatorcomponent.h"
#include "logic/world/planet.h"
#include "logic/world/spacebuildingdata.h"

template <class View> static View* GetSelected() { return Selected().GetSingle<View>(); }

// Building

static void OnSpeedUpBuildingConstruction() {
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
static constexpr Action c_finish{"RadialIcon_FinishNow", "TID_OBJ_ACTION_FINISH_NOW", OnSpeedUpBuildingConstruction,
                                 nullptr, true};

static void OnCancelBuildClicked() {
  const auto* const selected = GetSelected<ClientSpaceBuilding>();
  if (!selected) return;
  const Order order{.Make = MakeFor<LogicCancelBuildingConstructionCommand>(selected->Building)};
  ShowConfirmDialog(Loc("TID_OBJ_CANCEL_BUILD_CONFIRM", selected->Building.GetBuildingData().CancelBuildRefundPct),
                    [order](std::string_view) { PlaceOrder(order); });
}
static constexpr Action c_cancelBuild{"RadialIcon_CancelMove", "TID_OBJ_ACTION_CANCEL_BUILD", OnCancelBuildClicked};

static void OnMoveBuilding() {
  const auto* const selected = GetSelected<ClientSpaceBuilding>();
  if (!selected) return;
  const auto* const lane = selected->Building.GetLogicComponent<LogicWarpLaneComponent>();
  if (lane && lane->m_activationTicksRemaining > 0) return Refuse("TID_CANNOT_MOVE_ACTIVE_WARP_HUB");
  PickMode::Instance->EnterPlacementMode(selected->Building);
}
static constexpr Action c_move{"RadialIcon_Move", "TID_OBJECT_ACTION_MOVE", OnMoveBuilding};

// What buildings are for

static double s_modulationRestsUntil = 0;  // the switch of a time modulator rests after each use

static void OnModulationClicked() {
  s_modulationRestsUntil = Clock::The().Now + 5;
  const auto* const selected = GetSelected<ClientSpaceBuilding>();
  if (!selected) return;
  const bool active = !CurrentSolarSystem()->IsTimeModulationActive();
  SendOrder(std::make_shared<LogicCommandSetTimeModulatorActive>(selected->Building, active));
  SetCurrentStarTimeModulationTarget(active);
}
static constexpr Action c_modulatorOn{"RadialIcon_ActivateTimeModulator", "TID_OBJECT_ACTION_ACTIVATE",
                                      OnModulationClicked};
static constexpr Action c_modulatorOff{"RadialIcon_DeactivateTimeModulator", "TID_OBJECT_ACTION_DEACTIVATE",
                                       OnModulationClicked};

static void OnResearchClicked() {
  if (const auto* const selected = GetSelected<ClientSpaceBuilding>()) Toggle<ResearchDialog>(selected->Building);
}
static constexpr Action c_research{"RadialIcon_BuildingSkill", "TID_OBJ_ACTION_VIEW_RESEARCH", OnResearchClicked,
                                   FindOwn<ResearchDialog>};

static void OnShipmentTeleportStatusClicked() {
  if (const auto* const selected = GetSelected<ClientSpaceBuilding>()) Toggle<ShipmentRelayDialog>(selected->Building);
}
static constexpr Action c_relay{"RadialIcon_Production", "TID_OBJECT_ACTION_RELAY_STATUS",
                                OnShipmentTeleportStatusClicked, FindOwn<ShipmentRelayDialog>};

static void OnViewDiplomacyLink() {
  if (const auto* const selected = GetSelected<ClientSpaceBuilding>())
    ToggleOwn<DiplomacyLinkDialog>(selected->Building);
}
static constexpr Action c_diplomacy{"RadialIcon_BuildingSkill", "TID_OBJECT_ACTION_VIEW_DIPLOMACY_LINK",
                                    OnViewDiplomacyLink, FindOwn<DiplomacyLinkDialog>};

static void OnVisitStarClicked() {
  const auto* const selected = GetSelected<ClientSpaceBuilding>();
  if (selected && selected->GetJumpSystemId() != 0) StartTransitionToSolarSystem(selected->GetJumpSystemId());
}
static constexpr Action c_visitStar{"RadialIcon_VisitStar", "TID_OBJECT_ACTION_VISIT_STAR", OnVisitStarClicked};

/// Of the selected scanner, or of the one where the selected ship is docked.
static void OnViewStarStatus() {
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
template <class Dialog> static constexpr Action c_mission{
    "RadialIcon_BuildingSkill", "TID_OBJECT_ACTION_VIEW_RED_STAR_STATUS", OnViewStarStatus, FindOwn<Dialog>};

/// That of the stars for which it scans.
Offer OfferMission(const LogicSpaceBuilding& scanner) {
  if (scanner.m_data == LogicDataTables::Instance->GetWhiteStarScanner()) return {&c_mission<WhiteStarDialog>};
  const int type = scanner.GetBuildingData().StarScannerType;
  return {type == -1 ? nullptr : type == 0 ? &c_mission<RedStarDialog> : &c_mission<BlueStarDialog>};
}

// Warp lanes

static bool OnWarpLaneTargetPicked(int sourceId, const ClientObject& picked) {
  constexpr std::string_view noHub = "TID_HUD_CANNOT_LINK_WARP_LANE_TO_THIS_OBJECT";
  const auto* const source = FindObject<LogicSpaceBuilding>(sourceId);
  const auto* const target = dynamic_cast<const LogicSpaceBuilding*>(picked.Object);
  if (!source) return true;
  if (!target || !target->IsWarpLane()) return Fail(noHub);
  LogicCommandLinkWarpGateHubs link(*source, *target);
  if (!link.IsValidCommandForSolarSystem(*CurrentSolarSystem(), LocalPlayer()->Id))
    return Fail(link.ErrorTID.empty() ? "TID_CMD_FAILED_SS" : link.ErrorTID);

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

static void OnLinkWarpGateClicked() {
  const auto* const selected = GetSelected<ClientSpaceBuilding>();
  if (!selected) return;
  if (CountOwnHubs() < 2) return Refuse("TID_CANNOT_LINK_WARP_LANE_NEED_TWO_ENDPOINTS");
  PickMode::Instance->EnterPickGameObjectMode(
      Loc("TID_HUD_PICK_WARP_LANE_TARGET"),
      [id = selected->Building.ObjectID](const ClientObject& picked) { return OnWarpLaneTargetPicked(id, picked); },
      PickMode::WarpLane);
}
static constexpr Action c_linkLane{"RadialIcon_Jump", "TID_OBJECT_ACTION_LINK", OnLinkWarpGateClicked};

// The rules

static Offer OfferLeft(const LogicSpaceBuilding& building) {
  if (const Offer mission = OfferMission(building)) return mission;
  if (building.m_data == LogicDataTables::Instance->GetDiplomacyCenter()) return {&c_diplomacy};
  if (building.GetLogicComponent<LogicShipmentTeleportComponent>()) return {&c_relay};
  if (building.GetLogicComponent<LogicResearchComponent>()) return {&c_research};
  if (building.IsWarpLane()) return {&c_linkLane};
  if (building.GetLogicComponent<LogicShipProductionComponent>()) return {&c_production};
  if (!building.GetLogicComponent<LogicTimeModulatorComponent>()) return {};
  return {.What = CurrentSolarSystem()->IsTimeModulationActive() ? &c_modulatorOff : &c_modulatorOn,
          .IsResting = Clock::The().Now < s_modulationRestsUntil};
}

static Offer OfferRight(const LogicSpaceBuilding& building) {
  const int secondsLeft = building.GetRemainingConstructionOrUpgradeTimeInSeconds();
  if (building.CanBeUpgraded()) return {&c_upgrade, Credits, building.GetUpgradeCost()};
  if (!building.IsUnderConstruction() || secondsLeft < 1) return {};
  return {&c_finish, Crystals, Globals().GetNumPremiumCurrencyForTime(secondsLeft)};
}

static Offer OfferBottom(const ClientSpaceBuilding& view, bool isFirstBuild) {
  const LogicSpaceBuilding& building = view.Building;
  if (view.IsOwn()) {
    if (LogicCancelBuildingConstructionCommand::IsValidCommandForBuilding(&building, LocalPlayer()->Id))
      return {&c_cancelBuild};
    if (const Offer scan = OfferScan(building)) return scan;
    if (!isFirstBuild && view.GetJumpSystemId() != 0) return {&c_visitStar};
  }
  return {building.SupportsShipments() && !isFirstBuild ? &c_shipments : nullptr};
}

/// On the first button that is free.
static void OfferMove(const LogicSpaceBuilding& building, Offers& offers) {
  const int price = building.GetBuildingData().MoveHydrogenCostPerSector;
  if (building.IsUnderConstruction() || price <= 0) return;
  for (Offer* const offer : {&offers.Bottom, &offers.Left, &offers.Right})
    if (!*offer) {
      *offer = {&c_move, Hydrogen, price, Offer::From};
      return;
    }
}

Offers OffersFor(const ClientSpaceBuilding& view) {
  const LogicSpaceBuilding& building = view.Building;
  const bool isFirstBuild = building.IsUnderConstruction() && !building.IsUnderUpgrade();
  Offers offers{.Bottom = OfferBottom(view, isFirstBuild)};
  if (!view.IsOwn()) return offers;
  if (!isFirstBuild) offers.Left = OfferLeft(building);
  if (view.GlowEnabled) offers.Left.Tint = "gold";
  offers.Right = OfferRight(building);
  OfferMove(building, offers);
  return offers;
}

// The anomaly, of which a scanner for blue stars can be made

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

static void OnUpgradeBlueStarAnomalyClicked() {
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
static constexpr Action c_upgradeAnomaly{"RadialIcon_Upgrade", "TID_OBJECT_ACTION_UPGRADE",
                                         OnUpgradeBlueStarAnomalyClicked, nullptr, true};

Offers OffersFor(const ClientBSAnomaly&) {
  if (CurrentSolarSystem()->OwnerPlayerId != LocalPlayer()->Id) return {};
  return {.Right = {&c_upgradeAnomaly, Credits, LogicDataTables::Instance->GetBlueStarScanner()->m_costs[0]}};
}
