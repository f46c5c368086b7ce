/*
 * Runs drones on whole update intervals, also when time is fast-forwarded. A mining drone moves
 * through three states, from new to mining to delivering, and then ends its own life; a shipment
 * drone leaves each decision to the transport automation.
 */
#include "logic/ships/ai/drones.h"

#include "logic/core/datatables.h"
#include "logic/core/state.h"
#include "logic/core/time.h"
#include "logic/players/trade/transportautomation.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/mining/miningcomponent.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/planet.h"
#include "logic/world/solarsystem.h"

// However long the jump, at most one update runs, so callers should keep to GetMaxFastForwardTime.
void LogicDroneAIHandler::FastForwardTime(int seconds) {
  m_ticksRemainingForNextUpdate -= seconds * LogicTime::TicksPerSecond;
  if (m_ticksRemainingForNextUpdate > 0) return;
  StartNextInterval();
  Update();
}

int LogicDroneAIHandler::GetMaxFastForwardTime() const {
  if (m_fleet.GetWaypointTravelComponent()->IsTravelling()) return INT_MAX;
  // At least 1, so that time can still move on when the next update is already due.
  return LogicMath::Max(GetSecondsToEnd(m_ticksRemainingForNextUpdate), 1);
}

void LogicMiningDroneAIHandler::Update() {
  LogicWaypointTravelComponent& travel = *m_fleet.GetWaypointTravelComponent();
  auto* mining = m_fleet.GetLogicComponent<LogicMiningComponent>();
  if (travel.IsTravelling() || !mining) return;
  // The first update only changes the state, which leaves mining a whole interval before m_mining
  // is looked at.
  if (m_miningStatus == New) {
    m_miningStatus = Mining;
  } else if (m_miningStatus == Mining && !mining->m_mining) {
    const LogicPlanet* planet = GetPlanetToDepositHydrogen();
    if (!planet) return DestroyDrone();
    // A drone already docked at the right planet skips the trip but still waits for the next
    // update to deliver.
    if (planet->ObjectID != m_fleet.DockedObjectID()) {
      travel.AddWaypoint(planet);
      travel.StartTravel();
    }
    m_miningStatus = Delivering;
  } else if (m_miningStatus == Delivering) {
    // The upload of the whole load happens only in a red star; elsewhere the drone just expires.
    if (m_fleet.m_solarSystem->IsRedStar()) mining->UploadHydrogenPercentage(100, false);
    DestroyDrone();
  }
}

/// At home one of the owner's, elsewhere any.
LogicPlanet* LogicMiningDroneAIHandler::GetPlanetToDepositHydrogen() const {
  const LogicSolarSystem& system = *m_fleet.m_solarSystem;
  const int64_t owner = system.IsYellowStar() ? m_fleet.OwnerPlayerId : LogicSolarSystem::AnyOwner;
  return system.GetClosestStaticObject<LogicPlanet>(m_fleet.m_position, owner);
}

/// Its lifetime ends it.
void LogicMiningDroneAIHandler::DestroyDrone() { m_fleet.m_droneLifetimeTicks = 1; }

void LogicMiningDroneAIHandler::AddState(StateSink& s) const {
  LogicDroneAIHandler::AddState(s);
  s.Add({m_miningStatus, 163}, "LAISDAI_MST_", m_fleet.ObjectID);
}

void LogicMiningDroneAIHandler::Fields(SaveFields& f, LogicShipAIHandlerSaveDataT& data) {
  LogicDroneAIHandler::Fields(f, data);
  f(m_miningStatus, data.IntParam2);
}

void LogicShipmentDroneAIHandler::Update() {
  // A global setting chooses between the two automations, and the state that comes back is kept
  // for the client.
  client_AutomationState = Globals().UseNewAutoShipmentLogic ? LogicTransportAutomation::UpdateDrone(m_fleet)
                                                             : LogicTransportAutomation::UpdateTransport(m_fleet);
}
