/*
 * Puts the Korvath ships of a group into a sector. PlaceGroupInSector draws a number for each kind
 * of ship, and PlaceShips then finds each ship a static object to dock at and adds it to the
 * system. A ship that finds no dock is logged and skipped, so a sector may end up with fewer ships
 * than were drawn.
 */
#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/random.h"
#include "logic/ships/ai/aihandler.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/groupdata.h"
#include "logic/ships/shipdata.h"
#include "logic/world/solarsystem.h"

void LogicKorvathGroupData::PlaceGroupInSector(LogicSector& sector, LogicRandom& rng, LogicSolarSystem& system,
                                               const std::string& sectorName) const {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  // The order of the kinds is the order of the draws, so moving a line changes what a given seed
  // produces.
  const std::pair<const std::vector<int>&, const LogicCapitalShipData*> kinds[] = {
      {NumSentinels, tables.GetKorvathSentinel()},       {NumGuardians, tables.GetKorvathGuardian()},
      {NumInterceptors, tables.GetKorvathInterceptor()}, {NumColossus, tables.GetKorvathColossus()},
      {NumPhoenix, tables.GetKorvathPhoenix()},          {NumBomber, tables.GetKorvathBomber()}};
  // Each list holds a least and a greatest number, both reachable: 2 and 4 draw 2, 3 or 4 ships.
  // An empty list means none of that kind, and takes no draw.
  for (const auto& [number, ship] : kinds)
    if (!number.empty()) PlaceShips(rng.Next(number[0], number[1] + 1), *ship, sector, rng, system, sectorName);
}

/// Each ship docks at an object near a random point, on a side that lies in the sector too.
void LogicKorvathGroupData::PlaceShips(int numShips, const LogicCapitalShipData& shipData, LogicSector& sector,
                                       LogicRandom& rng, LogicSolarSystem& system,
                                       const std::string& sectorName) const {
  const LogicHexGridMap& grid = system.HexGrid;
  const LogicVector2 center = sector.GetCenterPosition(grid);
  // Draws a point and then a side, and hands the side back through dockAngle. The dock position is
  // tested as well as the object, because an object near the border may have sides in the next
  // sector.
  const auto findDock = [&](uint8_t& dockAngle) {
    const LogicVector2 position = sector.GetRandomPositionInSector(center, grid, rng, 300);
    dockAngle = uint8_t(rng.Next(Globals().MaxDockAngleIndex));
    return system.GetClosestStaticObject<LogicStaticObject>(
        position, LogicSolarSystem::AnyOwner, -1, false, nullptr, [&](LogicStaticObject& object) {
          return grid.GetSectorAtPosition(object.m_position) == &sector &&
                 grid.GetSectorAtPosition(object.GetDockPosition(dockAngle)) == &sector;
        });
  };

  for (int i = 0; i < numShips; ++i) {
    uint8_t dockAngle = 0;
    LogicStaticObject* dock = nullptr;
    // Each attempt draws a new point and a new side, so a later one can succeed where the first
    // found nothing.
    for (int attempt = 0; attempt < 5 && !dock; ++attempt) {
      dock = findDock(dockAngle);
      if (!dock)
        LogicCallbacks::Instance->debug_logMessage(
            "LogicRedStarSystemGenerator.CreateKorvathShips Failed to find close static object.");
    }
    if (!dock) {
      LogicCallbacks::Instance->LogDebugFormat("Cannot place korvath ship {0} in sector {1}, group {2}",
                                               shipData.m_name, sectorName, m_name);
      // Gives up on this ship alone; the rest of the group still gets its attempts.
      continue;
    }
    LogicCapitalShip& ship =
        system.AddFleet(std::make_unique<LogicCapitalShip>(&shipData, true), false, dock, dockAngle);
    // Waits until AddFleet has docked the ship in its sector. A ship without an AI handler has
    // nothing to bind.
    if (ship.AIHandler) ship.AIHandler->UpdateBindSector();
  }
}
