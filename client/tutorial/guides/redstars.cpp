/*
 * Leads through a red star mission, from the scanner at home to the artifact and back.
 * ExploreRedStar() divides by place: at home the mission is prepared, in the star the enemy is
 * dealt with first and the artifact fetched after. What has been sent, searched and found is read
 * from the star manager of the player, the rest from docking places and open dialogs. Nothing is
 * remembered between calls, so a player who strays from the path is picked up again at the first
 * step that isn't done.
 */
#include "client/dialogs/missions/redstar.h"
#include "client/dialogs/trade/trade.h"
#include "client/hud/topbar.h"
#include "client/tutorial/guides/find.h"
#include "client/tutorial/guides/guides.h"
#include "client/view/touch/selection.h"

static const LogicStarManager& Mission() { return LocalPlayer()->RedStarManager; }

// Null if the player has no such building, which the callers check.
static const ClientSpaceBuilding* FindScanner() {
  return FindOwnBuilding([](const LogicSpaceBuilding& b) { return b.GetBuildingData().StarScannerType == 0; });
}

// Relics don't count, and a ship without jobs carries none.
static bool CarriesArtifact(const LogicCapitalShip& ship) {
  return std::ranges::any_of(ship.m_lstCarriedJobs, [](const auto& item) { return item->IsArtifactButNotRelic(); });
}

// At home

static std::string Search(ClientTutorialHelper& guide, const ClientSpaceBuilding& scanner) {
  // An open dialog is enough, whatever is selected; the building and its button matter only for
  // opening it.
  const RedStarDialog* const dialog = GetOpen<RedStarDialog>();
  if (!dialog && !scanner.IsSelected()) return guide.PointAt(&scanner, "TID_TUT_SELECT_MISSION_BUILDING");
  if (!dialog) return guide.PointAt(Bar().ButtonLeft(), "TID_TUT_SELECT_SCANNER_BUTTON");
  // The button for dismissing is pointed at only if there is none for searching. With neither, the
  // player waits.
  if (const Widget search = dialog->GetSearchButton()) return guide.PointAt(search, "TID_TUT_SELECT_MISSION_SEARCH");
  if (const Widget dismiss = dialog->GetDismissButton()) return guide.PointAt(dismiss, "TID_TUT_CLOSE_WINDOW_GENERIC");
  return "";
}

std::string SearchForMission(ClientTutorialHelper& guide) {
  const ClientSpaceBuilding* const scanner = FindScanner();
  return scanner ? Search(guide, *scanner) : "";
}

// Needs a scanner that exists. Selecting it comes first, since the button at the bottom belongs to
// what is selected.
static std::string VisitStar(ClientTutorialHelper& guide, const ClientSpaceBuilding& scanner) {
  if (!scanner.IsSelected()) return guide.PointAt(&scanner, "TID_TUT_SELECT_MISSION_BUILDING");
  return guide.PointAt(Bar().ButtonBottom(), "TID_TUT_VIEW_MISSION_STAR");
}

namespace {
// One kind of ship that the mission needs. NumSent is 0 as long as none of that kind has gone;
// Kind must not be null, as SendTo() dereferences it.
struct ShipForMission {
  const LogicCapitalShipData* Kind;
  std::string_view SelectTID;
  int NumSent;
};
}  // namespace

// Called for a ship that is neither at the scanner nor on its way there, so one that travels here
// is flying elsewhere, and its arrival is awaited before it gets a new order.
static std::string SendTo(ClientTutorialHelper& guide, const ShipForMission& sent, const LogicSpaceBuilding& scanner) {
  const ClientCapitalShip* const ship = FindOwnShip(sent.Kind);
  if (!ship) return guide.BuildShip(*sent.Kind);
  return ship->IsTravelling() ? "" : guide.MoveShip(*ship, scanner, sent.SelectTID, "TID_TUT_MOVE_TO_STARGATE");
}

/// A transport and a battleship wait at the scanner for the star, and jump together.
static std::string PrepareMission(ClientTutorialHelper& guide) {
  const ClientSpaceBuilding* const scanner = FindScanner();
  // A scanner with a level below zero is treated like a missing one, and Build() takes care of
  // both.
  if (!scanner || scanner->Building.m_upgradeLevel < 0) return guide.Build(*Tables().GetRedStarScanner());
  const LogicStarManager& mission = Mission();
  const ShipForMission ships[] = {
      {Tables().GetTransportShip(), "TID_TUT_SELECT_TRANSPORT_SHIP", mission.NumTransportsSent},
      {Tables().GetBattleship(), "TID_TUT_SELECT_BATTLESHIP", mission.NumBattleshipsSent}};
  // Gathers both kinds before a search or a jump. A kind that has gone already is skipped, or it
  // would be asked for again as soon as it is missing at home. The transport is first in the list
  // and so gets its order first.
  for (const ShipForMission& sent : ships) {
    const ClientCapitalShip* const ship = FindOwnShip(sent.Kind);
    if (sent.NumSent == 0 && !(ship && IsAtOrOnTheWay(*ship, scanner->Building)))
      return SendTo(guide, sent, scanner->Building);
  }
  // The order matters: while a search is running there is no star to ask for, and without a star
  // there is nowhere to jump.
  if (mission.Searching) return "";
  if (mission.CurrentStarId == 0) return Search(guide, *scanner);
  for (const ShipForMission& sent : ships)
    if (sent.NumSent == 0) {
      // Not null, since the first loop returns for a kind that is neither sent nor here. The ship
      // may still be on its way, though, and Jump() needs it docked. With the transport sent and
      // the battleship docked, the loop passes over the transport and has the battleship jump.
      const ClientCapitalShip* const ship = FindOwnShip(sent.Kind);
      return ship->Ship.DockedObjectID() == scanner->Building.ObjectID ? guide.Jump(*ship) : "";
    }
  // Looks through all ships of the player, not just those in the system shown, and offers the
  // visit once one of them is in the star.
  const auto isThere = [&](const auto& ship) { return ship.ShipSystemId == mission.CurrentStarId; };
  return std::ranges::any_of(LocalPlayer()->ShipInventory.AllShips, isThere) ? VisitStar(guide, *scanner) : "";
}

std::string JumpTransport(ClientTutorialHelper& guide) {
  if (!IsAtHome()) return guide.ReturnHome();
  const ClientSpaceBuilding* const scanner = FindScanner();
  const ClientCapitalShip* const transport = FindOwnShip(Tables().GetTransportShip());
  // A transport that flies or is having a module installed can't be given an order, so the player
  // waits.
  if (!scanner || !transport || transport->IsTravelling() || transport->Ship.IsInstallingModule()) return "";
  return transport->Ship.DockedObjectID() == scanner->Building.ObjectID
             ? guide.Jump(*transport)
             : guide.MoveShip(*transport, scanner->Building, "TID_TUT_SELECT_TRANSPORT_SHIP",
                              "TID_TUT_MOVE_TO_STARGATE");
}

// In the red star

/// All ships of the player meet at the gate, and jump together.
static std::string LeaveStar(ClientTutorialHelper& guide, const ClientCapitalShip& transport,
                             const ClientCapitalShip* battleship) {
  // Either ship may have to be brought back first. The battleship may be null, and then the
  // transport leaves alone.
  const ClientSpaceBuilding* const gate = FindOwnBuilding(Tables().GetStargate());
  if (!gate) return "";
  const std::pair<const ClientCapitalShip*, std::string_view> ships[] = {{&transport, "TID_TUT_SELECT_TRANSPORT_SHIP"},
                                                                         {battleship, "TID_TUT_SELECT_BATTLESHIP"}};
  // A travelling ship only delays the jump and doesn't end the loop, so the other one can get its
  // order meanwhile. With the transport flying and the battleship idle elsewhere, the battleship
  // is sent to the gate; with both docked, the jump follows.
  bool isComplete = true;
  for (const auto& [ship, selectTID] : ships) {
    if (!ship || ship->Ship.DockedObjectID() == gate->Building.ObjectID) continue;
    if (!ship->IsTravelling()) return guide.MoveShip(*ship, gate->Building, selectTID, "TID_TUT_MOVE_BACK_TO_STARGATE");
    isComplete = false;
  }
  // A battleship that is already selected is used for the jump, which spares the player another
  // selection.
  return isComplete ? guide.Jump(IsSelected(battleship) ? *battleship : transport) : "";
}

// Goes from the nearest planet that still has jobs to the loading button: fly there, select the
// transport, open the shipments, load. When no planet has jobs left, it is time to leave.
static std::string LoadArtifact(ClientTutorialHelper& guide, const ClientCapitalShip& transport) {
  const auto* const planet =
      FindNearest<LogicPlanet>(transport.Ship, [](const auto& p) { return !p.m_lstTradeJobs.empty(); });
  if (!planet) return LeaveStar(guide, transport, FindOwnShip(Tables().GetBattleship()));
  if (transport.IsTravelling()) return guide.ShowHint(ViewOf<ClientPlanet>(planet), "TID_TUT_PLANETS_WITH_ARTIFACTS");
  if (transport.Ship.DockedObjectID() != planet->ObjectID)
    return guide.MoveShip(transport, *planet, "TID_TUT_SELECT_TRANSPORT_SHIP", "TID_TUT_MOVE_TO_PLANET");
  // Reached only when the transport is docked at the planet. The dialog is checked before the
  // selection, so that an open one is used right away.
  if (const TradeDialog* const dialog = GetOpen<TradeDialog>())
    return guide.PointAt(dialog->GetFirstLoadButton(), "TID_TUT_SELECT_LOAD_ARTIFACT");
  if (!transport.IsSelected()) return guide.PointAt(&transport, "TID_TUT_SELECT_TRANSPORT_SHIP");
  return guide.PointAt(Bar().ButtonBottom(), "TID_TUT_SELECT_SHIPMENTS");
}

static std::string FetchArtifact(ClientTutorialHelper& guide) {
  const ClientCapitalShip* const transport = FindOwnShip(Tables().GetTransportShip());
  // Without a transport nothing can be fetched, so the visit is over.
  if (!transport) return guide.ReturnHome();
  if (!CarriesArtifact(transport->Ship)) return LoadArtifact(guide, *transport);
  // The artifact is already among the jobs while it is still being loaded, so carrying it isn't
  // enough for departure.
  if (transport->Ship.IsLoadingShipment()) return "";
  const TradeDialog* const dialog = GetOpen<TradeDialog>();
  // The dialog has to go before the way to the gate is shown, but not while the transport is just
  // being sent.
  if (dialog && !IsBeingSent(*transport)) return guide.Close(*dialog);
  return LeaveStar(guide, *transport, FindOwnShip(Tables().GetBattleship()));
}

/// The transport waits until the battleship has cleared the way.
static std::string ClearStar(ClientTutorialHelper& guide, const LogicCapitalShip& enemy) {
  const ClientCapitalShip* const battleship = FindOwnShip(Tables().GetBattleship());
  const auto* const dock = FindObject<LogicStaticObject>(enemy.DockedObjectID());
  // Without a battleship, or if the enemy is docked at nothing that can be found, the star can't
  // be cleared and the player is led home.
  if (!battleship || !dock) return guide.ReturnHome();
  if (battleship->IsTravelling())
    return guide.ShowHint(TutorialTarget{TopBar::Instance->StarInfo, nullptr}, "TID_TUT_HINT_RS_SUPERNOVA");
  // The battleship has arrived, and the player waits until FindEnemy() no longer finds this enemy.
  if (battleship->Ship.DockedObjectID() == dock->ObjectID) return "";
  return guide.MoveShip(*battleship, *dock, "TID_TUT_SELECT_BATTLESHIP", "TID_TUT_MOVE_BATTLESHIP_TO_ENEMY_FLEET");
}

std::string BringArtifact(ClientTutorialHelper& guide) {
  // A system with owner 0 is taken for the star. In any other one the player is led to the star
  // through the scanner.
  if (CurrentSolarSystem()->OwnerPlayerId == 0) return FetchArtifact(guide);
  const ClientSpaceBuilding* const scanner = FindScanner();
  return scanner ? VisitStar(guide, *scanner) : "";
}

std::string ExploreRedStar(ClientTutorialHelper& guide) {
  if (IsAtHome()) return PrepareMission(guide);
  // Neither at home nor in a red star there is nothing to instruct.
  if (!CurrentSolarSystem()->IsRedStar()) return "";
  const LogicCapitalShip* const enemy = FindEnemy();
  return enemy ? ClearStar(guide, *enemy) : FetchArtifact(guide);
}
