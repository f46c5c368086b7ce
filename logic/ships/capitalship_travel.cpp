/*
 * Keeps a capital ship's position, dock and sector in step while it sets out, passes waypoints and
 * arrives, and works out how long departure and travel take. The travel component holds the route;
 * this code reacts to its start and arrival events. The dock is stored as an object id, with -1
 * for none, and both position and sector are derived from it while it is set. For that reason the
 * handlers change the id first and call UpdateSector after it.
 */
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/ai/aihandler.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/mining/miningcomponent.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/solarsystem.h"

// --- Where it is ---

LogicStaticObject* LogicCapitalShip::GetDockedObject() const {
  return m_solarSystem ? m_solarSystem->GetStaticObjectByObjectId(m_dockedObjectId) : nullptr;
}

bool LogicCapitalShip::UpdatePosition() {
  // While the travel component controls the position, it overrides any dock. Otherwise a docked
  // ship is placed anew from its object on each call, and a ship with neither stays where it was.
  // The result tells only whether travel set the position.
  if (m_travelComponent->IsControllingPosition()) {
    m_position = m_travelComponent->GetPosition();
    return true;
  }
  if (const LogicStaticObject* docked = GetDockedObject())
    m_position = docked->GetDockPosition(m_dockAngleIdx) + m_dockOffset;
  return false;
}

void LogicCapitalShip::UpdateSector() {
  const LogicStaticObject* docked = GetDockedObject();
  // A docked ship belongs to the sector of its object's centre, even if its own place at the dock
  // lies across a sector border.
  EnterSector(m_solarSystem->HexGrid.GetSectorAtPosition(docked ? docked->m_position : m_position));
}

/// Outside the grid it stays with the sector it had.
void LogicCapitalShip::EnterSector(LogicSector* sector) {
  if (!sector || sector == m_sector) return;
  // Leaving the old list before joining the new one keeps the ship in one sector at a time, so
  // that loops over sectors don't meet it twice.
  if (m_sector) m_sector->RemoveShip(*this);
  m_sector = sector;
  m_sector->AddShip(*this);
  m_lastSectorQ = int8_t(m_sector->q);
  m_lastSectorR = int8_t(m_sector->r);
}

int LogicCapitalShip::GetClosestStaticObject(int objectToIgnore) const {
  const auto* object =
      m_solarSystem->GetClosestStaticObject(m_position, LogicSolarSystem::AnyOwner, objectToIgnore, true);
  return object ? object->ObjectID : -1;
}

// --- Setting out and arriving ---

bool LogicCapitalShip::TravelTo(LogicStaticObject& destination) {
  m_travelComponent->AddWaypoint(&destination);
  return true;
}

bool LogicCapitalShip::IsMoving() const {
  // Counts the wait before departure as moving, although the ship may still be docked then.
  return m_travelComponent->IsPreparingToDepart() || m_travelComponent->IsTravelling();
}

void LogicCapitalShip::OnTravelStarted() {
  if (auto* mining = GetLogicComponent<LogicMiningComponent>()) mining->OnTravelStarted();
  DumpShipmentsThatHaveNotFinishedLoading();
  LogicGameObject::OnTravelStarted();
  m_position = GetBasePosition();
  // The object must be fetched before the id is cleared, since GetDockedObject looks it up by that
  // id. It is needed further down to rearrange the ships left behind at this dock angle.
  LogicStaticObject* left = GetDockedObject();
  m_dockedObjectId = -1;
  DockColumnIndex = DockRowIndex = 0;
  UpdateSector();
  if (left) left->RefreshDockedShipsOffset(m_dockAngleIdx, nullptr);
  m_dockOffset = {};
}

void LogicCapitalShip::OnReachedStaticObject(LogicStaticObject* p, bool isFinalDestination, uint8_t dockAngle,
                                             bool wasTeleportTarget) {
  if (!p) return;
  LogicGameObject::OnReachedStaticObject(p, isFinalDestination, dockAngle, wasTeleportTarget);
  // The dock is set even at a waypoint that is only passed, so the deliveries and handlers below
  // see the ship as docked there. It is taken back after them if the journey goes on.
  m_dockedObjectId = p->ObjectID;
  m_dockAngleIdx = dockAngle;
  m_position = p->GetDockPosition(dockAngle);
  DeliverJobs(*p);
  DeliverArtifacts(p);
  // Picking up jobs on the way needs a module with the waypoint bonus, and it comes after the
  // deliveries.
  if (const int bonus = GetWaypointShipmentBonusReward(); bonus > 0 && !isFinalDestination)
    PickupJobsForNextWaypoints(*p, bonus);
  if (AIHandler) AIHandler->OnArrivedToStaticObject(*p);
  if (auto* mining = GetLogicComponent<LogicMiningComponent>()) mining->OnReachedStaticObject(*p, isFinalDestination);
  if (isFinalDestination) p->RefreshDockedShipsOffset(dockAngle, this);
  else m_dockedObjectId = -1;
  if (Listener) Listener->OnArrivedToStaticObject(*p, isFinalDestination);
  // By now the id is settled: at the final destination the object's centre decides the sector, at
  // a waypoint the dock position set above. The teleport notice below depends on this, as it goes
  // to the ships of the new sector.
  UpdateSector();
  if (!wasTeleportTarget || !m_sector) return;
  for (LogicCapitalShip& ship : m_sector->SortedShips)
    if (ship.AIHandler) ship.AIHandler->OnOtherShipTeleportedOnSector(*this);
}

/// The object moves on without the ships that are docked at it.
void LogicCapitalShip::OnStaticObjectMoving(const LogicStaticObject& obj) {
  if (m_dockedObjectId == obj.ObjectID) {
    // The place at the dock is written down before the id goes, because UpdatePosition can no
    // longer derive it afterwards.
    m_position = obj.GetDockPosition(m_dockAngleIdx) + m_dockOffset;
    m_dockedObjectId = -1;
  }
  if (IsMoving()) m_travelComponent->OnStaticObjectMoving(obj);
}

void LogicCapitalShip::OnDockedObjectDestroyed(LogicStaticObject& so) {
  if (AIHandler) AIHandler->OnDockedObjectDestroyed(so);
  m_dockedObjectId = -1;
  UpdateSector();
}

// --- What the way takes ---

int LogicCapitalShip::GetDepartTimeInTicks() const {
  // An AI handler decides alone, without tick period or time modulator. Next comes a tick
  // configuration, whose period converts seconds to ticks; only without both does the modulator
  // scale the default.
  if (AIHandler) return AIHandler->GetDepartTimeInTicks();
  if (m_solarSystem->m_tickConfig)
    return Globals().FleetDepartTimeInSeconds_WS / m_solarSystem->m_tickConfig->TickPeriodInSec;
  const int ticks = Globals().FleetDepartTimeInSeconds * LogicTime::TicksPerSecond;
  return ticks * m_solarSystem->TimeModulatorFactor / LogicSolarSystem::TimeModulatorTickUnit;
}

// Beyond returning the time, this records the rush effect and tells the listener, so use
// CalculateTimeToTravel for a mere estimate. The stored level is capped to fit 16 bits, while the
// listener gets the full value.
int LogicCapitalShip::GetTimeToTravelDistance(int distance, int finalDestinationObjectID) {
  int rush;
  const int seconds = CalculateTimeToTravel(distance, finalDestinationObjectID, rush);
  m_clientRushEffectLevel = uint16_t(LogicMath::Min(rush, UINT16_MAX));
  if (Listener) Listener->SetRushEffectLevel(rush);
  return seconds;
}

int LogicCapitalShip::CalculateTimeToTravel(int distance, int finalDestinationObjectID, int& rush) const {
  int factor = 100;
  rush = 0;
  for (const LogicModule& module : GetModules()) {
    if (module.IsUnderInstallation()) continue;
    // A module adds either its plain speed bonus or its bonus per shipment, not both. The latter
    // counts just the carried jobs bound for the given destination: three of them at 10 each make
    // a rush of 30.
    if (const int increase = module.GetSpeedIncreasePercentFactor(); increase > 0) {
      factor += increase;
    } else if (const auto& perShipment = module.m_data->SpeedIncreasePerShipment; perShipment[0] > 0) {
      const auto shipments = std::ranges::count_if(m_lstCarriedJobs, [=](const auto& item) {
        return item->ShipmentDestinationObjectId == finalDestinationObjectID;
      });
      rush = int(shipments) * perShipment[module.FixedUpgradeLevel];
      factor += rush;
    }
  }
  // The factor is a percentage. With speed 10 and a factor of 150, a distance of 3000 takes 300000
  // / 1500 = 200, against 300 at factor 100. The lower bound of 1 prevents a division by zero for
  // a ship without speed.
  return distance * 100 / LogicMath::Max(GetCapitalShipData()->m_speed * factor, 1);
}

void LogicCapitalShip::OnStartedTravellingOnWarpLane() {
  if (Listener) Listener->OnStartedTravellingOnWarpLane();
}
