/*
 * Sends destroyers from sector to sector and counts down to the end of whatever they are docked
 * at. The handler picks a sector and adds a waypoint to a planet there; once the ship is docked,
 * the component runs its countdown by ticks or by fast-forwarded seconds and destroys the object.
 * The handler then picks again when it is told of the loss.
 */
#include "logic/ships/ai/destroyer.h"

#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/state.h"
#include "logic/core/time.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/ai/destroyercomponent.h"
#include "logic/ships/ai/guardsector.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/planet.h"
#include "logic/world/solarsystem.h"

/// The richest sector that no other destroyer has chosen. It sets out after the usual countdown.
void LogicDestroyerAIHandler::PickNextDestination() {
  const LogicSector* best = nullptr;
  // The sector index stands for the richness. The comparison starts from 0, so a sector with index
  // 0 is never chosen, and of two equal ones the first is kept.
  for (const LogicSector& sector : m_fleet.m_solarSystem->HexGrid.Sectors)
    if (&sector != m_fleet.m_sector && sector.SortedPlanetsAndMoons.size() != 0 &&
        sector.SectorDataIndex > (best ? best->SectorDataIndex : 0) && !IsOtherDestroyerTargetingSector(sector))
      best = &sector;
  if (!best) return;
  // Only the first entry of the sector is tried. If it is no LogicPlanet, the cast gives null and
  // no waypoint is added.
  if (const auto* planet = dynamic_cast<const LogicPlanet*>(best->SortedPlanetsAndMoons.All()[0]))
    m_fleet.GetWaypointTravelComponent()->AddWaypoint(
        planet, LogicAIHandlerGuardSector::GetDockPoint(*planet, m_fleet.GetCapitalShipData()->AggressiveAI));
}

// A sector is taken if another destroyer's first waypoint ends there or if one is docked there, so
// a docked destroyer about to leave can hold two. An object that no longer exists matches no
// sector.
bool LogicDestroyerAIHandler::IsOtherDestroyerTargetingSector(const LogicSector& sector) const {
  const LogicSolarSystem& system = *m_fleet.m_solarSystem;
  const auto isInSector = [&](int objectId) {
    const LogicStaticObject* object = system.GetStaticObjectByObjectId(objectId);
    return object && system.HexGrid.GetSectorAtPosition(object->m_position) == &sector;
  };
  for (const LogicCapitalShip& ship : system.SortedShips) {
    if (&ship == &m_fleet || ship.m_data != LogicDataTables::Instance->GetKorvathDestroyer()) continue;
    const auto& waypoints = ship.GetWaypointTravelComponent()->m_waypoints;
    if (!waypoints.empty() && isInSector(waypoints[0].FinalWaypointObjectId())) return true;
    if (isInSector(ship.DockedObjectID())) return true;
  }
  return false;
}

LogicDestroyerComponent::LogicDestroyerComponent(LogicGameObject& owner)
    : LogicComponent(owner), m_ownerShip(static_cast<LogicCapitalShip&>(owner)) {}

// Limits a jump in time to the end of a running countdown, so that the destruction is not skipped
// over. INT_MAX means no limit.
int LogicDestroyerComponent::GetMaxFastforwardTime() const {
  return m_ownerShip.DockedObjectID() == -1 || TicksRemainingForDestruction <= 0
             ? INT_MAX
             : GetSecondsToEnd(TicksRemainingForDestruction);
}

void LogicDestroyerComponent::FastForwardTime(int numSeconds) {
  UpdateCountdown(numSeconds * LogicTime::TicksPerSecond);
}

void LogicDestroyerComponent::UpdateCountdown(int numTicks) {
  // A disabled or suppressed ship pauses: the remaining ticks are kept and go on later.
  if (m_ownerShip.IsDisabled() || m_ownerShip.SupressTicks >= 0) return;
  if (m_ownerShip.DockedObjectID() == -1) {
    // Undocking discards the progress, so the next stay begins with the full time.
    TicksRemainingForDestruction = -1;
    return;
  }
  // The ticks of this same call are taken off the fresh countdown at once.
  if (TicksRemainingForDestruction == -1)
    TicksRemainingForDestruction =
        m_ownerShip.GetCapitalShipData()->DockedObjectDestroyTime * LogicTime::TicksPerSecond;
  if (!CountDown(TicksRemainingForDestruction, numTicks)) return;
  DestroyDockedObject();
  TicksRemainingForDestruction = -1;
}

void LogicDestroyerComponent::DestroyDockedObject() {
  // Objects in a yellow star are never destroyed here; the attempt is only logged, before anything
  // is touched.
  if (const LogicSolarSystem& system = *m_ownerShip.m_solarSystem; system.IsYellowStar())
    return LogicCallbacks::Instance->debug_error(
        Text("Destroyer component attempting to destroy objects in yellow star, ssid=", system.SolarSystemID));
  if (LogicStaticObject* docked = m_ownerShip.GetDockedObject()) docked->DestroyObject();
  if (m_ownerShip.GetCapitalShipData()->ApplyModuleOnDockedObjectDestroy) m_ownerShip.ApplyOnDestroyAOEDamage();
}

void LogicDestroyerComponent::AddState(StateSink& s) const {
  s.Add({TicksRemainingForDestruction, 47}, "destcmp_tfd_", m_owner.ObjectID);
}

void LogicDestroyerComponent::Fields(SaveFields& f, LogicDestroyerComponentSaveDataT& data) {
  f(TicksRemainingForDestruction, data.TicksRemainingForDestruction);
}
