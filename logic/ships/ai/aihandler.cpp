/*
 * Turns a handler number into the object that steers a ship, and supplies what such handlers
 * share: a bound sector, travel by waypoint and a countdown between decisions. For timed handlers,
 * OnObjectIDAssigned sets the first countdown, Tick runs it down, and each time it expires Tick
 * restarts it and calls the handler's own Update.
 */
#include "logic/ships/ai/aihandler.h"

#include "logic/core/datatables.h"
#include "logic/core/random.h"
#include "logic/core/state.h"
#include "logic/core/time.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/ai/bomber.h"
#include "logic/ships/ai/bot/bluestarbot.h"
#include "logic/ships/ai/bot/moduleai.h"
#include "logic/ships/ai/destroyer.h"
#include "logic/ships/ai/drones.h"
#include "logic/ships/ai/guardsector.h"
#include "logic/ships/ai/interceptor.h"
#include "logic/ships/ai/phoenix.h"
#include "logic/ships/ai/tutorialbattleship.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/solarsystem.h"

std::unique_ptr<LogicAIHandler> LogicAIHandler::CreateShipAIHandler(int handler, LogicCapitalShip& f) {
  switch (handler) {
    case 4: return std::make_unique<LogicAIHandlerGuardSector>(f);
    case 5: return std::make_unique<LogicInterceptorAIHandler>(f);
    case 6: return std::make_unique<LogicDestroyerAIHandler>(f);
    case 7: return std::make_unique<LogicPhoenixAIHandler>(f);
    case 8: return std::make_unique<LogicShipmentDroneAIHandler>(f);
    case 9: return std::make_unique<LogicTutorialBattleshipAIHandler>(f);
    case 10: return std::make_unique<LogicMiningDroneAIHandler>(f);
    case 11: return std::make_unique<LogicBomberAIHandler>(f);
    case 12: return std::make_unique<LogicBlueStarBotAIHandler>(f);
    // Callers must be ready for null here.
    default: return nullptr;
  }
}

/// To the sector where the ship is first placed. The sector in the middle binds nobody.
void LogicAIHandler::UpdateBindSector() {
  // A binding already held is kept, so a later call from another sector does not move it.
  if (BindToSector() && OwnerSector == 0 && m_fleet.m_sector)
    SetBoundSectorCoords(m_fleet.m_sector->q, m_fleet.m_sector->r);
}

void LogicAIHandler::ReturnToBoundSector() {
  if (OwnerSector == 0) return;
  const LogicVector2 bound = GetBoundSectorCoords();
  // Coordinates that are not on the grid leave the ship where it is.
  if (const LogicSector* sector = m_fleet.m_solarSystem->HexGrid.GetSector(bound.x, bound.y))
    MoveTo(sector->GetClosestMoveTarget(m_fleet.m_position));
}

void LogicAIHandler::MoveTo(const LogicStaticObject* destination) {
  // Null is accepted so that callers can pass on the result of a search that found nothing. A ship
  // already docked at the destination does not set out again.
  if (!destination || destination->ObjectID == m_fleet.DockedObjectID()) return;
  LogicWaypointTravelComponent& travel = *m_fleet.GetWaypointTravelComponent();
  travel.AddWaypoint(destination,
                     LogicAIHandlerGuardSector::GetDockPoint(*destination, m_fleet.GetCapitalShipData()->AggressiveAI));
  travel.StartTravel();
}

int LogicAIHandler::GetDepartTimeInTicks() const {
  // The setting is in seconds and the result in ticks: 600 seconds with a tick period of 60 give
  // 10 ticks.
  if (const auto& config = m_fleet.m_solarSystem->m_tickConfig)
    return Globals().FleetDepartTimeInSeconds_WS / config->TickPeriodInSec;
  return Globals().FleetDepartTimeInSeconds * LogicTime::TicksPerSecond;
}

void LogicAIHandler::AddState(StateSink& s) const {
  const int id = m_fleet.ObjectID;
  const LogicVector2 bound = GetBoundSectorCoords();
  s.Add(id, "AIH_", id);
  s.Add({bound.x, id}, "AIH_SCT_Q_", id);
  s.Add({bound.y, id}, "AIH_SCT_R_", id);
}

int LogicTimedAIHandler::GetUpdateInterval() const {
  // With an interval of 0 the countdown would expire on every tick.
  return LogicMath::Max(m_fleet.GetCapitalShipData()->AIUpdateIntervalSeconds, 1);
}

int LogicTimedAIHandler::GetSecondsToFirstUpdate(int objectId) const {
  // The object's id is the seed, so the same id and interval give the same first delay wherever
  // this is computed.
  return LogicRandom(objectId).Next(0, GetUpdateInterval());
}

void LogicTimedAIHandler::StartNextInterval() {
  m_ticksRemainingForNextUpdate = GetUpdateInterval() * LogicTime::TicksPerSecond;
}

void LogicTimedAIHandler::OnObjectIDAssigned(int objectId) {
  // -1 marks a countdown that was not set yet. Any other value, such as one from a save, is left
  // to run on.
  if (m_ticksRemainingForNextUpdate == -1)
    m_ticksRemainingForNextUpdate = GetSecondsToFirstUpdate(objectId) * LogicTime::TicksPerSecond;
}

void LogicTimedAIHandler::Tick() {
  // The decision falls on the tick that takes the counter below zero: from 2 it goes to 1, 0 and
  // -1, so the third tick decides.
  if (--m_ticksRemainingForNextUpdate >= 0) return;
  // Restarting before Update lets a value that Update itself writes to the countdown stand.
  StartNextInterval();
  Update();
}

void LogicTimedAIHandler::AddState(StateSink& s) const {
  LogicAIHandler::AddState(s);
  s.Add(m_ticksRemainingForNextUpdate, m_debugKey, m_fleet.ObjectID);
}

void LogicTimedAIHandler::Fields(SaveFields& f, LogicShipAIHandlerSaveDataT& data) {
  // OwnerSector is not stored here. A timed handler that needs its binding after loading must
  // store it itself, as the bomber does.
  f(m_ticksRemainingForNextUpdate, data.IntParam1);
}
