/*
 * Runs a ship that carries a shield for its friends. The first update starts the shield and does
 * nothing else. Later ones hand over to the guard logic while a player's ship is in the sector,
 * and otherwise score the sector's objects and move to a better one. The delay before the first
 * update comes from the object id.
 */
#include "logic/ships/ai/phoenix.h"

#include "logic/core/datatables.h"
#include "logic/core/random.h"
#include "logic/core/state.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/ai/guardsector.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/combat/combatmanager.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"

// Seeding with the object id gives a ship the same delay wherever it is computed. With an interval
// of 5 the range runs from 10 to 20.
int LogicPhoenixAIHandler::GetSecondsToFirstUpdate(int objectId) const {
  return LogicRandom(objectId).Next(2 * GetUpdateInterval(), 4 * GetUpdateInterval());
}

void LogicPhoenixAIHandler::Update() {
  if (!m_doneFirstUpdate) {
    // Set even if there is no shield to start, so the next update moves on. It is saved, and
    // loading does not repeat this step.
    m_doneFirstUpdate = 1;
    if (LogicModule* shield = m_fleet.GetShieldModule()) shield->StartModuleActivation(nullptr);
    return;
  }
  // Stealthed ships count here but not in the guard logic, so when they are the only visitors the
  // ship neither guards nor seeks a better place. Bots without an owner don't count.
  const bool playersAreHere = m_fleet.m_sector && std::ranges::any_of(m_fleet.m_sector->SortedShips.All(),
                                                                      [](auto* s) { return s->OwnerPlayerId != 0; });
  if (playersAreHere) LogicAIHandlerGuardSector::GuardSectorAI_Update(m_fleet, *this);
  else MoveToOptimalPosition();
}

void LogicPhoenixAIHandler::MoveToOptimalPosition() {
  const LogicWaypointTravelComponent& travel = *m_fleet.GetWaypointTravelComponent();
  const LogicSector* sector = m_fleet.m_sector;
  const LogicModule* shield = m_fleet.GetShieldModule();
  if (travel.IsPreparingToDepart() || travel.IsControllingPosition() || !sector || !shield) return;

  const LogicSolarSystem& system = *m_fleet.m_solarSystem;
  const int radius = shield->m_data->GetEffectRadius(shield->FixedUpgradeLevel, &system);
  const LogicVector2 center = sector->GetCenterPosition(system.HexGrid);
  const int edge = system.HexGrid.EdgeSize;
  // The player battleship nearest to the sector's center, from the whole system. Null if there is
  // none, and then the direction has no weight.
  const LogicCapitalShip* enemy = system.GetClosestShip(center, [](LogicCapitalShip& ship) {
    return ship.OwnerPlayerId != 0 && ship.m_data == LogicDataTables::Instance->GetBattleship();
  });
  const auto getScore = [&](const LogicStaticObject& target) {
    return GetMoveTargetScore(target, radius * radius, enemy, center, edge, edge * edge);
  };

  const LogicStaticObject* docked = m_fleet.GetDockedObject();
  const LogicStaticObject* best = nullptr;
  // The current dock sets the mark to beat, and an undocked ship starts from 0. As a score must be
  // higher and not equal, a tie doesn't set the ship moving.
  int bestScore = docked ? getScore(*docked) : 0;
  const auto consider = [&](const auto& objects) {
    for (const LogicStaticObject& candidate : objects) {
      if (&candidate == docked) continue;
      const int score = getScore(candidate);
      if (score <= bestScore) continue;
      best = &candidate;
      bestScore = score;
    }
  };
  // The order settles ties: an asteroid field wins over a building, and a building over a planet
  // or moon with the same score.
  consider(sector->SortedAsteroidFields);
  consider(sector->SortedBuildings);
  consider(sector->SortedPlanetsAndMoons);
  MoveTo(best);
}

/// The hit points of the friends around, more of them where the enemy is ahead and less where it is behind.
int LogicPhoenixAIHandler::GetMoveTargetScore(const LogicStaticObject& target, int coverageRangeSq,
                                              const LogicCapitalShip* closestEnemy, LogicVector2 refCenter,
                                              int refUnitLength, int64_t refUnitLenSq) const {
  int covered = 0;
  for (const LogicCapitalShip& ship : m_fleet.m_sector->SortedShips)
    if (&ship != &m_fleet && !LogicCombatManager::CheckCombatHostility(*m_fleet.m_solarSystem, m_fleet, ship) &&
        LogicVector2::distanceSquared(ship.m_position, m_fleet.m_position) <= coverageRangeSq)
      covered += ship.CurrentHP();
  if (!closestEnemy) return covered;
  LogicVector2 toTarget = target.m_position - refCenter, toEnemy = closestEnemy->m_position - refCenter;
  // Both vectors are brought to the edge length, so the dot product lies roughly between minus and
  // plus its square.
  if (!toTarget.Normalize(refUnitLength) || !toEnemy.Normalize(refUnitLength)) return covered;
  const int64_t dot = toTarget.dot(toEnemy);
  const int percent =
      dot > 0 ? Globals().PhoenixAIShipDirPositiveBonusPct : Globals().PhoenixAIShipDirNegativePenaltyPct;
  // This is the percentage scaled by the cosine. With an edge of 100, a bonus of 50 and a dot
  // product of 5000, the factor is 25, and 1000 hit points score 1250. Straight away from the
  // enemy, with a penalty of 30, it is -30 and the score 700. At right angles it is 0.
  const int64_t factor = dot * percent * 100 / (refUnitLenSq * 100);
  return int(covered + covered * factor / 100);
}

void LogicPhoenixAIHandler::AddState(StateSink& s) const {
  LogicTimedAIHandler::AddState(s);
  s.Add(m_doneFirstUpdate, "LAIPHN_FU_", m_fleet.ObjectID);
}

void LogicPhoenixAIHandler::Fields(SaveFields& f, LogicShipAIHandlerSaveDataT& data) {
  LogicTimedAIHandler::Fields(f, data);
  f(m_doneFirstUpdate, data.IntParam2);
  f(OwnerSector, data.LongParam);
}
