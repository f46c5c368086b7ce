#pragma once

#include "logic/core/datatables.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/moon.h"
#include "logic/world/planet.h"
#include "logic/world/planetdata.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "logic/world/star.h"
#include "logic/world/stardata.h"

/// A home in the middle of its life: 37 sectors, 12 planets, 20 moons, 180 asteroid fields, 30 buildings, and 40 ships,
/// half of them on their way. 10 belong to nobody.
inline void MakeBusyHome(LogicSolarSystem& system) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  system.OwnerPlayerId = 1;
  system.Version = LogicSolarSystem::MaxSolarSystemVersion;
  system.GenerateHexGrid(3, 3, 3, 4000);
  system.CreateStar(tables.m_lstStarData[0]);
  for (LogicSector& sector : system.HexGrid.Sectors) sector.SectorDataIndex = 0;
  int placed = 0;
  const auto place = [&](auto object) -> auto& {
    object->OwnerPlayerId = 1;
    object->m_position = LogicMath::VectorFromPolarCoords(placed * 67 % 360, 1500 + placed * 71 % 17000);
    ++placed;
    return system.AddStaticObject(std::move(object));
  };
  std::vector<LogicStaticObject*> targets;
  for (int i = 0; i < 12; ++i) targets.push_back(&place(std::make_unique<LogicPlanet>(tables.m_lstPlanetData[0])));
  for (int i = 0; i < 20; ++i) {
    LogicMoon& moon = place(std::make_unique<LogicMoon>(true));
    LogicOrbitComponent& orbit = *moon.GetOrbitComponent();
    orbit.m_orbitCenter = targets[i % 12]->m_position;
    orbit.m_distanceFromOrbitCenter = 500;
    orbit.m_periodInSeconds = 3000000;
  }
  for (int i = 0; i < 180; ++i) place(std::make_unique<LogicAsteroidField>()).SetIntegerHydrogenAmount(100);
  for (int i = 0; i < 30; ++i) {
    const auto& rows = tables.m_lstSpaceBuildingData;
    place(std::make_unique<LogicSpaceBuilding>(rows[i % rows.size()], true)).SetUpgradeLevel(0);
  }
  const LogicCapitalShipData* kinds[] = {tables.GetTransportShip(), tables.GetMinerShip(), tables.GetBattleship(),
                                         tables.GetKorvathGuardian()};
  for (int i = 0; i < 40; ++i) {
    auto ship = std::make_unique<LogicCapitalShip>(kinds[i % 4], true);
    ship->OwnerPlayerId = i % 4 != 3;
    LogicStaticObject& dock = *targets[i % 4 == 3 ? 11 : i % 11];
    LogicCapitalShip& added = system.AddFleet(std::move(ship), false, &dock);
    if (i % 2) added.TravelTo(*targets[(i + 5) % 11]);
  }
}
