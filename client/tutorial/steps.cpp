#include <limits>

#include "client/dialogs/objectinfo.h"
#include "client/dialogs/players/playerinfo.h"
#include "client/dialogs/production.h"
#include "client/dialogs/trade/trade.h"
#include "client/hud/hud.h"
#include "client/hud/selectionbar.h"
#include "client/player/orders.h"
#include "client/player/queries.h"
#include "client/tutorial/helper.h"
#include "client/ui/texts.h"
#include "client/view/planet.h"
#include "client/view/sector.h"
#include "client/view/ship.h"
#include "client/view/spacebuilding.h"
#include "client/view/touch/pickmode.h"
#include "client/view/touch/selection.h"
#include "client/view/transitions.h"
#include "logic/commands/server/server.h"
#include "logic/core/datatables.h"
#include "logic/players/goals/goaldata.h"
#include "logic/players/humanplayer.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/shipdata.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/components/scoutcomponent.h"
#include "logic/world/sectordata.h"
#include "logic/world/spacebuildingdata.h"

// What is to be done in each step of the tutorial. The first rule that fits counts.

static bool IsAtHome() { return CurrentSolarSystem()->OwnerPlayerId == LocalPlayer()->Id; }
static const RadialSelectionBar& Bar() { return *RadialSelectionBar::Instance.Get(); }
static bool IsSelected(const ClientObject* view) { return view && view->IsSelected(); }

template <class Kind = LogicCapitalShip> static const Kind* FindShip(auto fits) {
  for (const LogicCapitalShip& ship : CurrentSolarSystem()->SortedShips)
    if (fits(ship)) return &ship;
  return nullptr;
}
template <class Kind> static const Kind* FindOwn(const LogicSpaceBuildingData& kind) {
  for (const LogicStaticObject& object : CurrentSolarSystem()->SortedStaticObjects)
    if (const auto* const found = dynamic_cast<const Kind*>(&object))
      if (found->OwnerPlayerId == LocalPlayer()->Id && found->m_data == &kind) return found;
  return nullptr;
}

// Planets

static std::string Colonize(ClientTutorialHelper& guide, const ClientPlanet* planet) {
  if (!IsSelected(planet)) return guide.PointAt(planet, "TID_TUT_SELECT_PLANET");
  return guide.PointAt(Bar().ButtonBottom(), "TID_TUT_SELECT_COLONIZE");
}

static std::string FirstColonize(ClientTutorialHelper& guide) {
  const LogicSolarSystem& system = *CurrentSolarSystem();
  const LogicCapitalShip* const ship = FindShip([](const auto&) { return true; });
  const auto* const view = ViewOf<ClientCapitalShip>(ship);
  if (!system.IsSimulating || !view) return "";
  if (view->IsTravelling()) return guide.ShowHint(view);
  return Colonize(guide, ViewOf<ClientPlanet>(system.GetHomePlanet()));
}

/// One that the player can see, beside his home.
static const LogicPlanet* FindSecondPlanet() {
  const LogicSolarSystem& system = *CurrentSolarSystem();
  for (const LogicStaticObject& object : system.SortedStaticObjects) {
    const auto* const planet = dynamic_cast<const LogicPlanet*>(&object);
    const LogicSector* const sector = planet ? system.HexGrid.GetSectorAtPosition(planet->GetPosition()) : nullptr;
    if (sector && planet != system.GetHomePlanet() && sector->IsVisibleByPlayer(LocalPlayer()->Id)) return planet;
  }
  return nullptr;
}

static std::string ColonizeWithTransport(ClientTutorialHelper& guide, const LogicPlanet& planet) {
  if (planet.m_ticksLeftToColonizeOrUpgrade >= 0) return guide.Hide();
  const auto isOwn = [](const LogicCapitalShip& ship) {
    return ship.IsTransportFleet() && ship.OwnerPlayerId == LocalPlayer()->Id;
  };
  const LogicCapitalShip* transport =
      FindShip([&](const LogicCapitalShip& ship) { return isOwn(ship) && ship.DockedObjectID() == planet.ObjectID; });
  if (!transport) transport = FindShip(isOwn);
  if (!transport) return guide.BuildShip(*LogicDataTables::Instance->GetTransportShip());
  const auto* const view = ViewOf<ClientCapitalShip>(transport);
  if (!view) return "";
  if (transport->DockedObjectID() == planet.ObjectID) return Colonize(guide, ViewOf<ClientPlanet>(&planet));
  if (view->IsTravelling()) return guide.ShowHint(view);
  return guide.MoveShip(*view, planet, "TID_TUT_SELECT_TRANSPORT_SHIP", "TID_TUT_SELECT_SECOND_PLANET");
}

static std::string SecondColonize(ClientTutorialHelper& guide) {
  const LogicPlanet* const planet = FindSecondPlanet();
  return planet ? ColonizeWithTransport(guide, *planet) : "";
}

static std::string UpgradeInDialog(ClientTutorialHelper& guide) {
  const ClientObjectInfoDialog* const dialog = ClientObjectInfoDialog::Instance.Get();
  if (dialog && dialog->UpgradeMode) return guide.PointAt(Find(dialog->Root, "spend"), "TID_TUT_DO_UPGRADE");
  return guide.PointAt(Bar().ButtonRight(), "TID_TUT_SELECT_UPGRADE");
}

static std::string UpgradeHome(ClientTutorialHelper& guide) {
  if (!IsAtHome()) return guide.ReturnHome();
  const auto* const planet = ViewOf<ClientPlanet>(CurrentSolarSystem()->GetHomePlanet());
  if (!planet) return "";
  const int countdown = planet->Planet.m_ticksLeftToColonizeOrUpgrade;
  if (!planet->IsSelected() && countdown < 0) return guide.PointAt(planet, "TID_TUT_SELECT_PLANET");
  if (countdown < 0) return UpgradeInDialog(guide);
  if (countdown <= 5 * LogicTime::TicksPerSecond || !planet->IsSelected()) return "";
  return guide.PointAt(Bar().ButtonRight(), "TID_TUT_WAIT_OR_SPEEDUP_PLANET_UPGRADE");
}

// Shipments

/// The nearest place that has some.
static const LogicStaticObject* FindShipments(const LogicCapitalShip& transport) {
  const LogicStaticObject* nearest = nullptr;
  int least = std::numeric_limits<int>::max();
  for (const LogicStaticObject& object : CurrentSolarSystem()->SortedStaticObjects) {
    if (object.m_lstTradeJobs.empty()) continue;
    const int distance = LogicVector2::distance(transport.GetPosition(), object.GetDockPosition(0));
    if (distance < least) nearest = &object, least = distance;
  }
  return nearest;
}

static std::string Load(ClientTutorialHelper& guide, const ClientCapitalShip& transport,
                        const LogicStaticObject& place) {
  if (!transport.IsSelected()) return guide.PointAt(&transport, "TID_TUT_SELECT_SHIP", Loc(transport.Ship.m_data->TID));
  if (transport.Ship.DockedObjectID() != place.ObjectID)
    return guide.MoveShip(transport, place, "TID_TUT_SELECT_TRANSPORT_SHIP",
                          dynamic_cast<const LogicPlanet*>(&place) ? "TID_TUT_MOVE_TO_PLANET_FOR_SHIPMENTS"
                                                                   : "TID_TUT_MOVE_TO_MOON_FOR_SHIPMENTS");
  const TradeDialog* const dialog = TradeDialog::Instance.Get();
  if (dialog) return guide.PointAt(dialog->GetFirstLoadButton(), "TID_TUT_SELECT_LOAD_SHIPMENT");
  return guide.PointAt(Bar().ButtonBottom(), "TID_TUT_SELECT_SHIPMENTS");
}

/// From loading to delivery, with a ship that has nothing else to do.
static std::string Trade(ClientTutorialHelper& guide, const ClientCapitalShip& transport) {
  const LogicCapitalShip& ship = transport.Ship;
  const LogicStaticObject* const place = FindShipments(ship);
  if (ship.m_lstCarriedJobs.empty()) return place ? Load(guide, transport, *place) : guide.Hide();
  if (TradeDialog::Instance && !TradeDialog::Instance->Closing)
    return guide.PointAt(Find(TradeDialog::Instance->Root, "close"), "TID_TUT_CLOSE_SHIPMENTS");
  const auto* const destination = FindObject<LogicStaticObject>(ship.m_lstCarriedJobs[0]->ShipmentDestinationObjectId);
  return destination
             ? guide.MoveShip(transport, *destination, "TID_TUT_SELECT_TRANSPORT_SHIP", "TID_TUT_SELECT_DESTINATION")
             : "";
}

static std::string TradeFirstItem(ClientTutorialHelper& guide) {
  const LogicData* const kind = LogicDataTables::Instance->GetTransportShip();
  const LogicCapitalShip* const ship = FindShip([&](const LogicCapitalShip& s) { return s.m_data == kind; });
  const auto* const transport = ViewOf<ClientCapitalShip>(ship);
  if (!transport) return guide.Hide();
  if (!transport->IsTravelling()) return Trade(guide, *transport);
  guide.ShowHint(transport);
  return guide.Hide();
}

// Buildings

/// The first planet that is high enough.
static const ClientPlanet* FindBuilder(int level) {
  const LogicSolarSystem& system = *CurrentSolarSystem();
  for (const LogicStaticObject& object : system.SortedStaticObjects) {
    const auto* const planet = dynamic_cast<const LogicPlanet*>(&object);
    if (planet && planet->OwnerPlayerId == system.OwnerPlayerId && planet->m_upgradeLevel + 1 >= level)
      return ViewOf<ClientPlanet>(planet);
  }
  return nullptr;
}

static std::string ConstructBuilding(ClientTutorialHelper& guide) {
  const auto* const wanted = LogicDataTables::Instance->GetSpaceBuildingByName(guide.Step.NameParam);
  if (!wanted) return "";
  const LogicSpaceBuildingData& kind = *wanted;
  if (!IsAtHome()) return guide.ReturnHome();
  if (const auto* const building = FindOwn<LogicSpaceBuilding>(kind))
    return guide.ShowHint(ViewOf<ClientSpaceBuilding>(building));
  const ClientPlanet* const builder = FindBuilder(kind.RequiredPlanetLevel);
  if (!builder) return "";
  if (PickMode::Instance->IsInPlacementOrMovementMode()) return Loc("TID_TUT_PLACE_BUILDING_PROMPT", Loc(kind.TID));
  if (!builder->IsSelected()) return guide.PointAt(builder, "TID_TUT_SELECT_PLANET");
  if (ProductionDialog* const dialog = ProductionDialog::Instance.Get())
    return guide.PointAt(dialog->ScrollToAndReturnButton(kind), "TID_TUT_TAP_ON_BUILDING_BUTTON", Loc(kind.TID));
  return guide.PointAt(Bar().ButtonLeft(), "TID_TUT_SELECT_PRODUCTION");
}

static std::string UpgradeBuilding(ClientTutorialHelper& guide) {
  const LogicSpaceBuildingData& kind = *LogicDataTables::Instance->GetSpaceBuildingByName(guide.Step.NameParam);
  if (!IsAtHome()) return guide.ReturnHome();
  const auto* const building = ViewOf<ClientSpaceBuilding>(FindOwn<LogicSpaceBuilding>(kind));
  if (!building) return "";
  if (building->IsSelected()) return building->Building.IsUnderUpgrade() ? "" : UpgradeInDialog(guide);
  return guide.PointAt(building, kind.TID_CUSTOM_TUT_SELECT.empty() ? "TID_TUT_SELECT_NEW_BUILDING"
                                                                    : std::string_view(kind.TID_CUSTOM_TUT_SELECT));
}

static std::string ConstructFleet(ClientTutorialHelper& guide) {
  return guide.BuildShip(*LogicDataTables::Instance->GetShipByName(guide.Step.NameParam));
}

// Exploring, fighting and mining

static const ClientSector* FindScoutedSector() {
  for (const LogicSector& sector : CurrentSolarSystem()->HexGrid.Sectors)
    if (const auto* const view = ViewOf<ClientSector>(&sector); view && view->GetScanner()) return view;
  return nullptr;
}

static std::string RevealSector(ClientTutorialHelper& guide) {
  LogicSolarSystem& system = *CurrentSolarSystem();
  const ClientSector* const scouted = FindScoutedSector();
  if (scouted && !scouted->IsSelected()) return guide.PointAt(scouted, "TID_TUT_SELECT_SCOUT_SECTOR");
  if (scouted) return guide.PointAt(Bar().ButtonBottom(), "TID_SELECT_EXPLORATION_SPEEDUP");
  const int64_t player = LocalPlayer()->Id;
  const auto canBeExplored = [&](const LogicSector& sector) {
    return !sector.IsVisibleByPlayer(player) && sector.CanBeUnlocked(system, player);
  };
  const auto* const selected = Selected().GetSingle<ClientSector>();
  if (selected && canBeExplored(selected->Sector)) return guide.PointAt(Bar().ButtonBottom(), "TID_SELECT_EXPLORE");
  for (const LogicSector& sector : system.HexGrid.Sectors)
    if (canBeExplored(sector)) return guide.PointAt(ViewOf<ClientSector>(&sector), "TID_TUT_SELECT_NEARBY_SECTOR");
  return "";
}

static std::string DefeatKorvath(ClientTutorialHelper& guide) {
  const LogicData* const kind = LogicDataTables::Instance->GetBattleship();
  const LogicCapitalShip* const enemy = FindShip([](const LogicCapitalShip& s) { return s.OwnerPlayerId == 0; });
  const auto* const battleship = ViewOf<ClientCapitalShip>(
      FindShip([&](const LogicCapitalShip& s) { return s.OwnerPlayerId == LocalPlayer()->Id && s.m_data == kind; }));
  const auto* const dock = enemy ? FindObject<LogicStaticObject>(enemy->DockedObjectID()) : nullptr;
  if (!enemy || !battleship) return "";
  if (battleship->IsTravelling()) return guide.ShowHint(battleship);
  if (!dock || battleship->Ship.DockedObjectID() == dock->ObjectID) return "";
  return guide.MoveShip(*battleship, *dock, "TID_TUT_SELECT_BATTLESHIP", "TID_TUT_MOVE_BATTLESHIP_TO_ENEMY_FLEET");
}

static std::string DoMining(ClientTutorialHelper& guide) {
  const auto* const miner = ViewOf<ClientCapitalShip>(
      FindShip([](const LogicCapitalShip& s) { return s.OwnerPlayerId == LocalPlayer()->Id && s.IsMiningFleet(); }));
  if (!miner) return "";
  const LogicAsteroidField* nearest = nullptr;
  int least = std::numeric_limits<int>::max();
  for (const LogicStaticObject& object : CurrentSolarSystem()->SortedStaticObjects)
    if (const auto* const field = dynamic_cast<const LogicAsteroidField*>(&object)) {
      const int distance = LogicVector2::distance(miner->Ship.GetPosition(), field->GetPosition());
      if (distance < least) nearest = field, least = distance;
    }
  if (!nearest) return guide.Hide();
  if (miner->IsTravelling() || miner->Ship.DockedObjectID() == nearest->ObjectID) return guide.ShowHint(miner);
  return guide.MoveShip(*miner, *nearest, "TID_TUT_SELECT_MINER_SHIP", "TID_TUT_MOVE_TO_ASTEROID");
}

/// Seeing them is all that the step asks for.
static std::string ViewObjectives(ClientTutorialHelper& guide) {
  if (!IsAtHome()) return guide.ReturnHome();
  if (!PlayerInfoDialog::Instance)
    return guide.PointAt(Find(HUD::Instance->Root, "player-info"), "TID_TUT_SELECT_PROFILE");
  if (!std::exchange(guide.HasReported, true))
    SendOrder(std::make_shared<LogicCommandFinishViewObjectivesTutorialStep>());
  return "";
}

// Objectives

/// With the selected transport, or else with any that is free.
static std::string DeliverShipments(ClientTutorialHelper& guide) {
  const LogicCapitalShipData& kind = *LogicDataTables::Instance->GetTransportShip();
  const ClientCapitalShip* free = nullptr;
  bool hasAny = false;
  for (const LogicCapitalShip& ship : CurrentSolarSystem()->SortedShips) {
    if (ship.m_data != &kind || ship.OwnerPlayerId != LocalPlayer()->Id) continue;
    hasAny = true;
    const auto* const view = ViewOf<ClientCapitalShip>(&ship);
    if (view && !view->IsTravelling() && !IsSelected(free)) free = view;
  }
  if (free) return Trade(guide, *free);
  return hasAny ? guide.Hide() : guide.BuildShip(kind);
}

/// One that counts, in a sector that is explored.
static const LogicPlanet* FindPlanetToExpandTo() {
  const LogicSolarSystem& system = *CurrentSolarSystem();
  const auto& rows = LogicDataTables::Instance->m_lstYellowStarSectors;
  for (const LogicStaticObject& object : system.SortedStaticObjects) {
    const auto* const planet = dynamic_cast<const LogicPlanet*>(&object);
    const LogicSector* const sector = planet ? system.HexGrid.GetSectorAtPosition(planet->GetPosition()) : nullptr;
    if (sector && planet->OwnerPlayerId == 0 && sector->IsVisibleByPlayer(LocalPlayer()->Id) &&
        sector->SectorDataIndex >= 0 && rows.at(size_t(sector->SectorDataIndex)).TutorialUse)
      return planet;
  }
  return nullptr;
}

static std::string ExpandToNewSector(ClientTutorialHelper& guide) {
  const LogicPlanet* const planet = FindPlanetToExpandTo();
  return planet ? ColonizeWithTransport(guide, *planet) : RevealSector(guide);
}

static std::string ClaimObjective(ClientTutorialHelper& guide) {
  const PlayerInfoDialog* const profile = PlayerInfoDialog::Instance.Get();
  if (!profile) return guide.PointAt(Find(HUD::Instance->Root, "player-info"), "TID_TUT_SELECT_PROFILE");
  if (profile->m_Tabs->CurrentTab != 0) return guide.PointAt(profile->m_Tabs->Tabs[0], "TID_TUT_SELECT_OBJECTIVES_TAB");
  return guide.PointAt(Find(profile->Root, "claim"), "TID_TUT_CLAIM_OBJECTIVE");
}

static constexpr struct {
  std::string_view Name;
  std::string (*GetAction)(ClientTutorialHelper&);
} c_objectives[] = {
    {"TUT_ExpandSector", ExpandToNewSector},
    {"TUT_DoShipments", DeliverShipments},
};

static std::string GetObjectiveAction(ClientTutorialHelper& guide, std::string (*getAction)(ClientTutorialHelper&)) {
  if (LocalPlayer()->GoalManager.CanClaimGoal(0)) return ClaimObjective(guide);
  if (PlayerInfoDialog::Instance)
    return guide.PointAt(Find(PlayerInfoDialog::Instance->Root, "close"), "TID_TUT_CLOSE_WINDOW_GENERIC");
  return IsAtHome() ? getAction(guide) : guide.ReturnHome();
}

// By the names that the rows of the tutorial use

static constexpr struct {
  std::string_view Name;
  std::string (*GetAction)(ClientTutorialHelper&);
} c_steps[] = {
    {"FirstColonize", FirstColonize},         {"SecondColonize", SecondColonize},
    {"BuildTradeOutpost", UpgradeHome},       {"TradeFirstItem", TradeFirstItem},
    {"ConstructBuilding", ConstructBuilding}, {"UpgradeBuilding", UpgradeBuilding},
    {"ConstructFleet", ConstructFleet},       {"RevealSector", RevealSector},
    {"DefeatKorvath", DefeatKorvath},         {"DoMining", DoMining},
    {"ViewObjectives", ViewObjectives},
};

std::string ClientTutorialHelper::GetCurrentAction() {
  HighlightObject = {};
  IsTextVisible = true;
  for (const auto& step : c_steps)
    if (step.Name == Step.ClientTutorialHelper) return step.GetAction(*this);
  for (const auto& objective : c_objectives)
    if (objective.Name == Step.m_name) return GetObjectiveAction(*this, objective.GetAction);
  return "";
}
