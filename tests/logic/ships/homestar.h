/*
 * Builds a small star with a hex grid and a sun, to which tests add docks, planets and ships. What
 * the star pays out goes through its listener to Paid, an Account that sums it up to be checked.
 * Changed sets data values for the length of a scope, so that expected numbers do not hang on the
 * game's tables.
 */
#pragma once

#include <doctest/doctest.h>

#include "logic/missions/bluestar.h"
#include "logic/missions/redstar.h"
#include "logic/missions/whitestar.h"
#include "logic/players/achievementdata.h"
#include "logic/players/goals/goaltypes.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/planet.h"
#include "logic/world/planetdata.h"
#include "logic/world/star.h"
#include "logic/world/stardata.h"
#include "tests/logic/world/systems.h"

/// Gives a constant or a value of a data row another value while it lives.
template <class T> struct Changed {
  // Place has to be declared before Old, since members are set up in that order and Old is read
  // through Place. T is deduced from both arguments, so their types must agree.
  Changed(const T& place, T value) : Place(const_cast<T&>(place)), Old(std::exchange(Place, std::move(value))) {}
  ~Changed() { Place = std::move(Old); }
  // A copy would put the old value back a second time.
  Changed(const Changed&) = delete;

  T& Place;
  T Old;
};

/// What players get from a star.
struct Account : LogicSolarSystemListener {
  std::map<PlayerGoalType, int> Goals;
  std::map<UnlockType, int> Achievements;
  std::map<int64_t, int> Credits, Hydrogen, XP;

  // Players are not told apart here: amounts are summed by type alone.
  void UpdatePlayerGoal(int64_t, PlayerGoalType type, const LogicData*, int i1, int) override { Goals[type] += i1; }
  void RefreshAchievementProgressForPlayer(int64_t, UnlockType type, int amount) override {
    Achievements[type] += amount;
  }
  void AddXPForPlayer(int64_t player, int amount) override { XP[player] += amount; }
  // Type 0 is credits, and other types count as hydrogen. Even an amount of 0 makes an entry,
  // which matters where whole maps are compared.
  void AddResourceFromShipmentForPlayer(int type, int64_t player, int amount, bool) override {
    (type == 0 ? Credits : Hydrogen)[player] += amount;
  }
  void AddResourceFromTaxForPlayer(int type, int64_t player, int64_t, int amount) override {
    (type == 0 ? Credits : Hydrogen)[player] += amount;
  }
  void AddHydrogenFromMiningToPlayer(int64_t player, int amount, int64_t) override { Hydrogen[player] += amount; }
};

/// Lights a star of a kind: 0 yellow, which is the owner's home, 1 red, 2 white, 3 blue.
inline void LightStar(LogicSolarSystem& system, int type, int64_t owner) {
  constexpr const char* c_stars[] = {"YellowStar", "RedStar", "WhiteStar", "BlueStar"};
  system.OwnerPlayerId = type == 0 ? owner : 0;
  // Red has 0 here like yellow, and differs by its row and its RedStarStats. The type is also the
  // index into c_stars, so it must be from 0 to 3.
  system.CustomStarType = uint8_t(type == 1 ? 0 : type);
  system.SolarSystemGenLevel = 10;
  LogicStar& star = system.CreateStar(*LogicDataTables::Instance->GetStarByName(c_stars[type]));
  if (type != 0) star.m_supernovaTimer.emplace(36000);
  if (type == 1) system.RedStarStats = std::make_unique<LogicRedStarMissionStats>();
  if (type == 2) {
    system.WhiteStarStats = std::make_unique<LogicWhiteStarMissionStats>();
    // The preparation ends at once, so tests need not run through it.
    system.m_tickConfig->PreparationEndTick = 0;
  }
  if (type == 3) {
    system.BlueStarStats = std::make_unique<LogicBlueStarMissionStats>();
    system.BlueStarStats->Initialize(25000, {1}, {1000}, {});
    system.BlueStarStats->NumParticipants = 5;
  }
}

/// An empty home of player 1, or a mission's star.
struct HomeStar : LogicSolarSystem {
  static constexpr int64_t Owner = 1;
  Account Paid;

  explicit HomeStar(int starType = 0) : LogicSolarSystem(7) {
    // Points into this very object, so a HomeStar must stay where it was made.
    Listener = &Paid;
    // Tests count the jobs at a planet, so none may come by themselves.
    EnableJobRefresh = false;
    GenerateHexGrid(5, 5, 2, 8000);
    LightStar(*this, starType, Owner);
  }
  static const LogicDataTables& Tables() { return *LogicDataTables::Instance; }

  LogicStaticObject& AddDock(LogicVector2 position) {
    auto dock = std::make_unique<LogicStaticObject>();
    dock->m_position = position;
    dock->m_dockOffsetDistance = 400;
    return AddStaticObject(std::move(dock));
  }
  LogicPlanet& AddPlanet(LogicVector2 position, int64_t owner = Owner) {
    auto planet = std::make_unique<LogicPlanet>(Tables().m_lstPlanetData[0]);
    planet->m_position = position;
    planet->OwnerPlayerId = owner;
    return AddStaticObject(std::move(planet));
  }
  LogicCapitalShip& AddShip(const char* kind, LogicStaticObject& dock, int64_t owner = Owner) {
    auto ship = std::make_unique<LogicCapitalShip>(Tables().GetShipByName(kind), true);
    // The owner is set before the ship joins the star; 0 makes it nobody's.
    ship->OwnerPlayerId = owner;
    return AddFleet(std::move(ship), false, &dock);
  }
};
