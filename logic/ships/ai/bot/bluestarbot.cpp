/*
 * Steers a bot ship through a blue star match and hands its modules to a separate brain chosen by
 * a config number. An update runs the brain first and then the movement: a ship threatened by the
 * next contraction or by other ships gathers asteroid fields, weighs them by the penalty on the
 * way there, and draws one at random by weight. The brain also gets each tick, ahead of the base
 * class. Of the brain only the config number is saved, and loading builds a new one from it.
 */
#include "logic/ships/ai/bot/bluestarbot.h"

#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/random.h"
#include "logic/core/state.h"
#include "logic/core/time.h"
#include "logic/missions/bluestar.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/ai/aiutils.h"
#include "logic/ships/ai/bot/moduleai.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/solarsystem.h"

LogicBlueStarBotAIHandler::LogicBlueStarBotAIHandler(LogicCapitalShip& fleet) : LogicTimedAIHandler(fleet, "LIA_TRU_") {
  IsBlueStarBot = true;
}

LogicBlueStarBotAIHandler::~LogicBlueStarBotAIHandler() = default;

// A new brain has null module pointers until its OnModulesAdded runs, so the config has to be set
// before OnObjectIDAssigned. On a handler with no brain yet, a number outside 0 to 2 logs an error
// and falls back to the EMP brain.
void LogicBlueStarBotAIHandler::SetModuleConfig(int config) {
  m_moduleConfig = config;
  if (config == 0) m_moduleAI = std::make_unique<LogicBlueStarModuleAI_VengeanceStealth>(m_fleet);
  if (config == 1) m_moduleAI = std::make_unique<LogicBlueStarModuleAI_TeleportBarrier>(m_fleet);
  if (config == 2) m_moduleAI = std::make_unique<LogicBlueStarModuleAI_EMP>(m_fleet);
  if (m_moduleAI) return;
  m_moduleAI = std::make_unique<LogicBlueStarModuleAI_EMP>(m_fleet);
  LogicCallbacks::Instance->debug_error(Text("no AI found, config = ", config));
}

// Seeding with the object id gives the same ship the same delay each time, while different ids
// spread the bots' updates. An interval of 10 draws from 5 upwards.
int LogicBlueStarBotAIHandler::GetSecondsToFirstUpdate(int objectId) const {
  return LogicRandom(objectId).Next(GetUpdateInterval() / 2, GetUpdateInterval());
}

void LogicBlueStarBotAIHandler::OnObjectIDAssigned(int objectId) {
  if (m_moduleAI) m_moduleAI->OnModulesAdded();
  LogicTimedAIHandler::OnObjectIDAssigned(objectId);
}

void LogicBlueStarBotAIHandler::Tick() {
  if (m_moduleAI) m_moduleAI->OnTick();
  LogicTimedAIHandler::Tick();
}

void LogicBlueStarBotAIHandler::Update() {
  if (m_moduleAI) m_moduleAI->OnUpdate();
  UpdateMovement();
}

// Movement

void LogicBlueStarBotAIHandler::UpdateMovement() {
  LogicWaypointTravelComponent& travel = *m_fleet.GetWaypointTravelComponent();
  LogicSolarSystem& system = *m_fleet.m_solarSystem;
  const LogicBlueStarMissionStats* match = system.BlueStarStats.get();
  if (!match || !m_fleet.m_sector || travel.IsTravelling()) return;
  // Judges the ship by the circle as it will be after the next contraction. With a radius of 5000,
  // a reduction of 800 and the ship 4500 from the centre, nextRadius is 4200 and the margin -300.
  const int nextRadius = LogicMath::Max(match->CurrentKillRadius - match->KillRadiusReductionPerCycle, 0);
  const int margin = nextRadius - m_fleet.m_position.getLength();
  // A waypoint is already set here. The countdown is cut short only if the present place will fall
  // outside, and the return keeps a second waypoint from being added.
  if (travel.IsPreparingToDepart()) {
    if (margin < 0) travel.StartTravel();
    return;
  }
  // Staying put needs both enough room to the next border and no penalty at all from other ships.
  if (margin >= Globals().BSAI_MinContrDistance && PenaltyAtPos(m_fleet.GetBasePosition(), m_fleet) < 1) return;

  LogicRandom rng = system.CreateNewRandom();
  const bool endgame = int(system.SortedStaticObjects.size()) <= Globals().BSAI_EndGameSOCount;
  const std::vector<WeightedDestination> destinations =
      GetDestinations(nextRadius, match->m_cycleTimer / LogicTime::TicksPerSecond, endgame);
  int total = 0;
  for (const WeightedDestination& d : destinations) total += d.Weight;
  // Weighted draw: weights 5, 3 and 2 make a total of 10, and a draw of 6 goes to 1 and then to
  // -2, which picks the second. With no destinations the loop adds no waypoint and the ship stays.
  int draw = rng.Next(total);
  for (const WeightedDestination& d : destinations)
    if ((draw -= d.Weight) < 0) {
      travel.AddWaypoint(d.Destination);
      return;
    }
}

/// The asteroid fields around, not further out than the ship; at the end of a match, all that are left.
std::vector<LogicBlueStarBotAIHandler::WeightedDestination> LogicBlueStarBotAIHandler::GetDestinations(
    int nextContractionRadius, int secToNextContraction, bool endgame) const {
  const LogicSolarSystem& system = *m_fleet.m_solarSystem;
  std::vector<WeightedDestination> found;
  const auto addFieldsOf = [&](const LogicSector& sector) {
    for (LogicAsteroidField& field : sector.SortedAsteroidFields) {
      // The field the ship is docked at is no move, so it never enters the draw.
      if (field.ObjectID == m_fleet.DockedObjectID()) continue;
      const int weight = CalculateWeightForDestination(field, nextContractionRadius, secToNextContraction,
                                                       m_fleet.GetCapitalShipData()->AIUpdateIntervalSeconds,
                                                       *system.BlueStarStats, endgame);
      if (weight > 0) found.push_back({&field, weight});
    }
  };
  if (endgame) {
    for (const LogicSector& sector : system.HexGrid.Sectors) addFieldsOf(sector);
    return found;
  }
  for (const LogicSector* neighbour : system.HexGrid.GetNeighbours(*m_fleet.m_sector))
    if (neighbour->DistanceFrom(0, 0) <= m_fleet.m_sector->DistanceFrom(0, 0)) addFieldsOf(*neighbour);
  return found;
}

int LogicBlueStarBotAIHandler::CalculateWeightForDestination(const LogicStaticObject& asteroid,
                                                             int nextContractionRadius, int secToNextContraction,
                                                             int updateFrequencePadding,
                                                             const LogicBlueStarMissionStats& bsStats,
                                                             bool endgame) const {
  const LogicVector2 dock = asteroid.GetDockPosition(0);
  const int travelTime = m_fleet.GetWaypointTravelComponent()->GetTravelTime(dock, asteroid.ObjectID);
  int margin = nextContractionRadius - asteroid.m_position.getLength();
  // Seconds by which the arrival misses the next contraction, at worst. Each further cycle begun
  // by then takes one more reduction off the margin: 30 seconds late with cycles of 20 goes to 10
  // and then to -10, so two reductions.
  int remaining = Globals().FleetDepartTimeInSeconds + updateFrequencePadding + travelTime - secToNextContraction;
  // The second condition keeps the whole-second cycle length at 1 or more. Without it the division
  // could give 0 and the loop would not end.
  while (remaining >= 1 && bsStats.CycleTicks > LogicTime::TicksPerSecond) {
    remaining -= bsStats.CycleTicks / LogicTime::TicksPerSecond;
    margin -= bsStats.KillRadiusReductionPerCycle;
  }
  // Weight 0 makes GetDestinations drop the field. In the endgame a field outside the circle stays
  // in, and its penalty lowers the weight instead.
  if (margin < Globals().BSAI_MinContrDistance && !endgame) return 0;
  const int penalty = TracePenalty(*m_fleet.m_solarSystem, m_fleet.GetBasePosition(), dock, m_fleet, endgame, bsStats);
  // The lower limit of 1 avoids a division by zero on a free path. With a maximum weight of 1000,
  // a penalty of 4 gives 250, and one above 1000 rounds down to 0 and rules the field out.
  return Globals().BSAI_MaxMoveWeight / LogicMath::Max(penalty, 1);
}

// Adds up the penalty at points one second of flight apart. A way of (300, 400) has length 500, so
// a speed of 100 gives steps of (60, 80) and six samples, the first of them one step out. The
// ship's speed must not be 0, as the loop divides by it.
int LogicBlueStarBotAIHandler::TracePenalty(const LogicSolarSystem& /*system*/, LogicVector2 origin,
                                            LogicVector2 destination, const LogicCapitalShip& ship, bool endgame,
                                            const LogicBlueStarMissionStats& bsStats) {
  const LogicVector2 way = destination - origin;
  const int length = way.getLength(), speed = ship.GetCapitalShipData()->m_speed;
  if (length <= 0) return 0;
  const LogicVector2 step{way.x * speed / length, way.y * speed / length};
  // Starts one contraction ahead, so even the samples before the next contraction are held against
  // the smaller circle.
  int radius = bsStats.CurrentKillRadius - bsStats.KillRadiusReductionPerCycle;
  int secToNextContraction = bsStats.m_cycleTimer / LogicTime::TicksPerSecond;
  int penalty = 0;
  for (int second = 0; second <= length / speed; ++second) {
    if (--secToNextContraction < 0) {
      radius -= bsStats.KillRadiusReductionPerCycle;
      secToNextContraction = bsStats.CycleTicks / LogicTime::TicksPerSecond;
    }
    origin = origin + step;
    penalty += endgame ? PenaltyAtPos_Endgame(origin, ship, radius * radius) : PenaltyAtPos(origin, ship);
  }
  return penalty;
}

// Counts other ships whatever side they are on. One that is in the same sector and also within
// 1200 adds both of its rates, so 3 for the sector and 5 for nearness make 8. A position outside
// the sectors costs nothing.
int LogicBlueStarBotAIHandler::PenaltyAtPos(LogicVector2 position, const LogicCapitalShip& ship) {
  const LogicSolarSystem& system = *ship.m_solarSystem;
  const LogicSector* sector = system.HexGrid.GetSectorAtPosition(position);
  int penalty = 0;
  if (sector)
    LogicAIUtils::ProcessAllNearbyShips(system, *sector, [&](LogicCapitalShip& other) {
      const LogicCapitalShipData& row = *other.GetCapitalShipData();
      if (&other == &ship) return false;
      if (other.m_sector == sector) penalty += row.BSPenaltyPerSecOnSector[other.ShipUpgradeLevel];
      if (LogicVector2::distance(other.GetBasePosition(), position) <= 1200)
        penalty += row.BSPenaltyPerSec[other.ShipUpgradeLevel];
      return false;
    });
  return penalty;
}

// Other ships no longer count here, only the central sector and the border. Both lengths are
// squared, which saves the root, and a position exactly on the border counts as outside.
int LogicBlueStarBotAIHandler::PenaltyAtPos_Endgame(LogicVector2 position, const LogicCapitalShip& ship,
                                                    int contractionRadiusSqAtThatPoint) {
  const LogicSector* sector = ship.m_solarSystem->HexGrid.GetSectorAtPosition(position);
  const int starPenalty = sector && sector->q == 0 && sector->r == 0 ? Globals().BSAI_EG_StarPenalty : 0;
  return starPenalty + (position.getLengthSquared() < contractionRadiusSqAtThatPoint ? 0 : Globals().BSAI_EG_KZPenalty);
}

void LogicBlueStarBotAIHandler::AddState(StateSink& s) const {
  LogicTimedAIHandler::AddState(s);
  s.Add({m_moduleConfig, 33}, "LIA_MCF_", m_fleet.ObjectID);
}

void LogicBlueStarBotAIHandler::Fields(SaveFields& f, LogicShipAIHandlerSaveDataT& data) {
  LogicTimedAIHandler::Fields(f, data);
  // The mining drone's handler keeps its status in the same IntParam2, so what the number means
  // depends on the handler class that wrote it.
  f(m_moduleConfig, data.IntParam2);
  if (f.IsLoading()) SetModuleConfig(m_moduleConfig);
}
