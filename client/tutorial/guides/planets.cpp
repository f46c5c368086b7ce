/*
 * Works out the next instruction for the tutorial steps about colonizing planets, upgrading the
 * home planet and opening new sectors. Each guide reads the state of the game anew and returns at
 * the first condition that isn't met yet, so the order of the checks is the order in which the
 * player is led. Progress isn't stored here: it shows in owners, docking places and tick counters.
 * The later guides build on the earlier parts: expansion falls back on revealing a sector while no
 * planet qualifies, and then colonizes with a battleship like the third colony does.
 */
#include "logic/commands/world/planets.h"

#include "client/tutorial/guides/find.h"
#include "client/tutorial/guides/guides.h"
#include "client/view/sector.h"
#include "client/view/touch/selection.h"
#include "logic/ships/combat/combatcomponent.h"
#include "logic/world/sectordata.h"

// Null when the position lies in no sector, so a caller has to check the result or know that
// IsExplored() has held for the object.
static const LogicSector* GetSectorOf(const LogicGameObject& object) {
  return CurrentSolarSystem()->HexGrid.GetSectorAtPosition(object.GetPosition());
}

// A planet in no sector counts as unexplored. True therefore also means that GetSectorOf() gives a
// sector for it, on which IsForExpansion() relies.
static bool IsExplored(const LogicPlanet& planet) {
  const LogicSector* const sector = GetSectorOf(planet);
  return sector && sector->IsVisibleByPlayer(LocalPlayer()->Id);
}

// Stays silent for most of a long flight: with 13 seconds left to the next waypoint the result is
// empty, from 12 seconds on the hint appears. Once the ship no longer travels, the hint is
// dismissed and colonizing begins.
std::string FirstColonize(ClientTutorialHelper& guide) {
  const int almostThere = 12 * LogicTime::TicksPerSecond;
  const LogicSolarSystem& system = *CurrentSolarSystem();
  const auto* const ship = ViewOf<ClientCapitalShip>(FindShip([](const auto&) { return true; }));
  if (!system.IsSimulating || !ship) return "";
  if (!ship->IsTravelling()) {
    TutorialHint::Dismiss();  // it has told that the ship is arriving
    return guide.Colonize(ViewOf<ClientPlanet>(system.GetHomePlanet()));
  }
  const auto* const travel = ship->Ship.GetLogicComponent<LogicWaypointTravelComponent>();
  return travel->GetRemainingTicksToReachNextWaypoint() > almostThere ? "" : guide.ShowHint(ship);
}

/// With a ship that is there, or flies there first.
static std::string ColonizeWith(ClientTutorialHelper& guide, const ClientCapitalShip& ship, const LogicPlanet& planet,
                                std::string_view selectShipTID, std::string_view selectPlanetTID) {
  // Being docked at the planet decides first; only a ship that is neither there nor flying gets an
  // order to move.
  if (ship.Ship.DockedObjectID() == planet.ObjectID) return guide.Colonize(ViewOf<ClientPlanet>(&planet));
  if (ship.IsTravelling()) return guide.ShowHint(&ship);
  return guide.MoveShip(ship, planet, selectShipTID, selectPlanetTID);
}

/// One that is there or on its way already, or else one that is free.
static const ClientCapitalShip* FindTransportFor(const LogicPlanet& planet) {
  // A ship already bound for the planet ends the search at once, so that no second one is sent
  // after it. Otherwise the last match of each sort wins: with A free, B travelling and C free,
  // the result is C. A travelling ship is taken only if none is free, and null means that there is
  // no transport at all.
  const ClientCapitalShip *free = nullptr, *busy = nullptr;
  for (const LogicCapitalShip& ship : CurrentSolarSystem()->SortedShips) {
    const auto* const view = IsOwn(ship) && ship.IsTransportFleet() ? ViewOf<ClientCapitalShip>(&ship) : nullptr;
    if (view && IsAtOrOnTheWay(*view, planet)) return view;
    if (view) (view->IsTravelling() ? busy : free) = view;
  }
  return free ? free : busy;
}

// Takes a planet other than the home planet, and only in a visible sector. A missing transport is
// built first; after that ColonizeWith() brings it there.
std::string SecondColonize(ClientTutorialHelper& guide) {
  const LogicPlanet* const home = CurrentSolarSystem()->GetHomePlanet();
  const auto* const planet = FindPlace<LogicPlanet>([&](const auto& p) { return &p != home && IsExplored(p); });
  if (!planet) return "";
  // Zero still counts as running; only a negative counter means that nothing is under way and that
  // the player has something to do.
  if (planet->m_ticksLeftToColonizeOrUpgrade >= 0) return guide.Hide();
  const ClientCapitalShip* const transport = FindTransportFor(*planet);
  if (!transport) return guide.BuildShip(*Tables().GetTransportShip());
  return ColonizeWith(guide, *transport, *planet, "TID_TUT_SELECT_TRANSPORT_SHIP", "TID_TUT_SELECT_SECOND_PLANET");
}

static std::string ColonizeWithBattleship(ClientTutorialHelper& guide, const ClientCapitalShip& battleship,
                                          const LogicPlanet& planet) {
  if (planet.m_ticksLeftToColonizeOrUpgrade >= 0) {
    // The returned text is dropped, but the call is still needed: it makes the battleship the
    // awaited object of the guide. What the player is told comes from Hide().
    guide.ShowHint(&battleship, "TID_TUT_HINT_REPAIR");
    return guide.Hide();
  }
  // Has to come before ColonizeWith(), which would show a hint for a travelling ship instead of
  // hiding.
  if (battleship.IsTravelling()) return guide.Hide();
  return ColonizeWith(guide, battleship, planet, "TID_TUT_SELECT_BATTLESHIP",
                      "TID_TUT_MOVE_BATTLESHIP_TO_THIRD_PLANET");
}

// Unlike the second colony, this one is chosen by its owner: 0 stands for a planet that belongs to
// nobody. Without such a planet or without a battleship there is no instruction.
std::string ThirdColonize(ClientTutorialHelper& guide) {
  const auto* const planet = FindPlace<LogicPlanet>([](const auto& p) { return p.OwnerPlayerId == 0; });
  const auto* const battleship = FindOwnShip(Tables().GetBattleship());
  return planet && battleship ? ColonizeWithBattleship(guide, *battleship, *planet) : "";
}

std::string UpgradeHome(ClientTutorialHelper& guide) {
  // Has to come first, as the home planet is looked up in the system that is shown at the moment.
  if (!IsAtHome()) return guide.ReturnHome();
  const auto* const planet = ViewOf<ClientPlanet>(CurrentSolarSystem()->GetHomePlanet());
  return planet ? guide.UpgradePlanet(*planet) : "";
}

// New sectors

std::string RevealSector(ClientTutorialHelper& guide) {
  // A sector that already has a scanner at work takes precedence: the first one found decides the
  // result, and no other sector is proposed meanwhile. Finishing it early is suggested only if the
  // player can pay for it now; otherwise the guide hides.
  LogicSolarSystem& system = *CurrentSolarSystem();
  for (const LogicSector& sector : system.HexGrid.Sectors)
    if (const auto* const view = ViewOf<ClientSector>(&sector); view && view->GetScanner())
      return !CanFinishNow(LogicCommandSpeedUpSectorUnlock::GetPremiumCurrencyCost(*view->GetScanner())) ? guide.Hide()
             : view->IsSelected() ? guide.PointAt(Bar().ButtonBottom(), "TID_SELECT_EXPLORATION_SPEEDUP")
                                  : guide.PointAt(view, "TID_TUT_SELECT_SCOUT_SECTOR");
  const int64_t player = LocalPlayer()->Id;
  const bool isPicking = PickMode::Instance->IsPicking(PickMode::Sector);  // from a scanner
  // Stays null outside of the pick mode, and then canBeExplored() accepts a sector whichever
  // scanner would reveal it. While picking, only sectors that fall to the selected scanner count,
  // so the mark never lies on one that another scanner would have to reveal.
  const auto* const picking = isPicking ? Selected().GetSingle<ClientSpaceBuilding>() : nullptr;
  const auto canBeExplored = [&](const LogicSector& sector) {
    const auto* const scanner = LogicUnlockSectorCommand::GetAvailableScannerToRevealSector(system, player, sector);
    return !sector.IsVisibleByPlayer(player) && sector.CanBeUnlocked(system, player) &&
           (!picking || scanner == &picking->Building);
  };
  const auto sector = std::ranges::find_if(system.HexGrid.Sectors, canBeExplored);
  // ExpandToNewSector() takes an empty result as the sign to have a short range scanner built.
  if (sector == system.HexGrid.Sectors.end()) return "";
  // The pick mode needs just the tap on a sector, so the sector is marked directly, without the
  // steps of selecting it and pressing the button.
  if (isPicking) {
    guide.HighlightObject = {{}, ViewOf<ClientSector>(&*sector), true};
    return Loc("TID_TUT_SELECT_NEARBY_SECTOR");
  }
  const int price = LogicUnlockSectorCommand::GetCost(*sector, system);
  // Earn() gets the whole price, not the gap: with 300 credits and a price of 500 it is called
  // with 500.
  if (GetMissingCredits(price) > 0) return guide.Earn(price);
  const auto* const selected = Selected().GetSingle<ClientSector>();
  // Any sector that qualifies will do, not just the one found above, so the player's own choice
  // isn't overruled.
  if (selected && canBeExplored(selected->Sector)) return guide.PointAt(Bar().ButtonBottom(), "TID_SELECT_EXPLORE");
  return guide.PointAt(ViewOf<ClientSector>(&*sector), "TID_TUT_SELECT_NEARBY_SECTOR");
}

/// One that counts for the objective.
static bool IsForExpansion(const LogicPlanet& planet) {
  // May be null, but it is read only after IsExplored() has held. The index is tested before the
  // cast, since a negative one would become a huge size_t.
  const LogicSector* const sector = GetSectorOf(planet);
  return planet.OwnerPlayerId == 0 && IsExplored(planet) && sector->SectorDataIndex >= 0 &&
         Tables().m_lstYellowStarSectors.at(size_t(sector->SectorDataIndex)).TutorialUse;
}

// An engaged battleship comes before a travelling one. When it is docked where the enemy is but
// has no target yet, or when the place of the enemy isn't found, the result is empty and the
// player waits.
static std::string Fight(ClientTutorialHelper& guide, const ClientCapitalShip& battleship,
                         const LogicCapitalShip& enemy) {
  const auto* const combat = battleship.Ship.GetCombatComponent();
  const LogicStaticObject* const place = FindPlaceOf(enemy);
  if (combat && combat->HasAnyTargetId()) return guide.ShowHint(&battleship, "TID_TUT_HINT_COMBAT");
  if (battleship.IsTravelling())
    return guide.ShowHint(TutorialTarget{{}, FindOwnShip(Tables().GetTransportShip())}, "TID_TUT_HINT_KEEPSHIPPING");
  if (!place || battleship.Ship.DockedObjectID() == place->ObjectID) return "";
  return guide.MoveShip(battleship, *place, "TID_TUT_SELECT_BATTLESHIP", "TID_TUT_MOVE_BATTLESHIP_TO_ENEMY_FLEET");
}

/// A battleship goes first: where nobody lives yet, the Korvath do.
std::string ExpandToNewSector(ClientTutorialHelper& guide) {
  if (!IsAtHome()) return guide.ReturnHome();
  // Null until a suitable sector has been revealed; until then the guide works on exploration
  // instead.
  const LogicPlanet* const planet = FindPlace<LogicPlanet>(IsForExpansion);
  if (!planet) {
    const std::string way = RevealSector(guide);
    return way.empty() ? guide.Build(*Tables().GetShortRangeScanner(), "TID_TUT_HINT_SHORT_RANGE_SCANNER") : way;
  }
  const ClientCapitalShip* const battleship = FindOwnShip(Tables().GetBattleship());
  if (!battleship) return guide.BuildShip(*Tables().GetBattleship());
  // Ships with owner 0 are the enemies. The sector of the planet can't be null here, because
  // IsForExpansion() has held, so a ship outside of all sectors never matches.
  const LogicCapitalShip* const enemy =
      FindShip([&](const auto& ship) { return ship.OwnerPlayerId == 0 && GetSectorOf(ship) == GetSectorOf(*planet); });
  return enemy ? Fight(guide, *battleship, *enemy) : ColonizeWithBattleship(guide, *battleship, *planet);
}
