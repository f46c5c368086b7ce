/*
 * Runs a match in which a kill radius around the origin shrinks in cycles and destroys what lies
 * outside. Stages change how far and how often it shrinks. Tick first judges the losses so far,
 * then moves the timers, then applies the ring, so a loss that comes of the ring counts from the
 * next Tick on. Losses go into two parallel lists, players and subticks, from which the end of the
 * match and the standings follow. Initialize, or loading through Fields, has to supply the stages
 * before the first Tick.
 */
#include "logic/missions/bluestar.h"

#include "logic/core/callbacks.h"
#include "logic/core/state.h"
#include "logic/core/time.h"
#include "logic/players/goals/goaldata.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/capitalship.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/projectile.h"
#include "logic/world/solarsystem.h"
#include "logic/world/star.h"

// Stage 0 starts at once and has no start time, so the first two lists need one entry more than
// stageStartSeconds. NumParticipants isn't set here, though Tick ends the match by it.
void LogicBlueStarMissionStats::Initialize(int PlayingAreaSize, const std::vector<int>& killRadiusReductionPerCycle,
                                           const std::vector<int>& cycleTicks,
                                           const std::vector<int>& stageStartSeconds) {
  m_killRadiusesPerStage = killRadiusReductionPerCycle;
  m_cycleTicksPerStage = cycleTicks;
  m_stageStartSeconds = stageStartSeconds;
  CurrentKillRadius = PlayingAreaSize;
  // Comes last because it reads the lists stored above.
  EnterStage(0);
}

void LogicBlueStarMissionStats::EnterStage(int stage) {
  KillRadiusReductionPerCycle = m_killRadiusesPerStage.at(stage);
  // The timer starts afresh, so a cycle under way when the stage changes is dropped.
  CycleTicks = m_cycleTimer = m_cycleTicksPerStage.at(stage);
  const bool isLast = stage >= int(m_stageStartSeconds.size());
  // The entry at the index of this stage is the start of the next one. With starts of 60 and 120
  // seconds, stage 0 ends at 60, stage 1 at 120, and stage 2 gets -1 and stays.
  m_nextStageSubTick = isLast ? -1 : m_stageStartSeconds[stage] * LogicTime::SubTicksPerSecond;
  m_currentStage = uint8_t(stage);
}

// Time

void LogicBlueStarMissionStats::Tick(LogicSolarSystem& ss) {
  // With five participants the fourth loss ends the match. MatchEnded keeps the winner from being
  // rewarded again on later ticks.
  if (!MatchEnded && int(PlayersWhoLostShips.size()) >= NumParticipants - 1) EndMatch(ss);
  if (--m_cycleTimer <= 0) {
    m_cycleTimer = CycleTicks;
    ShrinkCircle(ss);
  }
  if (m_nextStageSubTick != -1 && ss.CurrentSubtick >= m_nextStageSubTick) EnterStage(m_currentStage + 1);
  // Done on each tick and not just when the ring shrinks, since ships and projectiles can fly out
  // of it in between.
  DestroyMovingObjectsOutside(ss);
}

int LogicBlueStarMissionStats::GetMaxFastforwardTime() const { return std::max(1, GetSecondsToEnd(m_cycleTimer)); }

void LogicBlueStarMissionStats::FastForwardTime(LogicSolarSystem& ss, int seconds) {
  m_cycleTimer -= seconds * LogicTime::TicksPerSecond;
  if (m_cycleTimer < 1) {
    // Keeps the remainder: with 40 ticks left and cycles of 100, a skip of 60 ticks leaves 80. It
    // makes up for one shrinking at most, so a caller should skip no more than
    // GetMaxFastforwardTime.
    m_cycleTimer += CycleTicks;
    ShrinkCircle(ss);
  }
  DestroyMovingObjectsOutside(ss);
}

// The ring of fire

static bool IsOutside(const LogicGameObject& object, int radius) {
  // Compares squares, which needs no root. An object exactly on the ring is still inside. The
  // radius may be 46340 at most, or its square overflows an int.
  return object.GetBasePosition().getLengthSquared() > radius * radius;
}

void LogicBlueStarMissionStats::ShrinkCircle(LogicSolarSystem& ss) {
  CurrentKillRadius = std::max(0, CurrentKillRadius - KillRadiusReductionPerCycle);
  // Gathered first and destroyed afterwards, so that the walk over the system's objects isn't
  // disturbed by their removal.
  std::vector<LogicStaticObject*> outside;
  for (LogicStaticObject& object : ss.SortedStaticObjects)
    if (&object != ss.m_star && IsOutside(object, CurrentKillRadius)) outside.push_back(&object);
  for (LogicStaticObject* object : outside) object->DestroyObject();
}

void LogicBlueStarMissionStats::DestroyMovingObjectsOutside(LogicSolarSystem& ss) {
  // A ship about to jump is spared, which also protects the winner that RewardWinner sends home.
  for (LogicCapitalShip& ship : ss.SortedShips)
    if (!ship.PendingJump && IsOutside(ship, CurrentKillRadius)) ship.SetHP(0);
  std::vector<LogicProjectile*> outside;
  for (LogicProjectile& projectile : ss.SortedProjectiles)
    if (IsOutside(projectile, CurrentKillRadius)) outside.push_back(&projectile);
  for (LogicProjectile* projectile : outside) projectile->DestroyProjectile(false);
}

// Reckons with the step and cycle of the current stage alone. With 3 seconds to the first
// shrinking and cycles of 10, a look 25 seconds ahead finds shrinkings at 3, 13 and 23, so a
// radius of 100 with a step of 20 becomes 40.
int LogicBlueStarMissionStats::GetEstimatedKillRadiusInTheFuture(int secondsFromNow) const {
  const int secondsPerCycle = std::max(1, CycleTicks / LogicTime::TicksPerSecond);
  const int secondsToFirst = m_cycleTimer / LogicTime::TicksPerSecond;
  int radius = CurrentKillRadius;
  if (secondsToFirst < secondsFromNow) {
    secondsFromNow -= secondsToFirst;
    radius -= KillRadiusReductionPerCycle;
  }
  while (secondsFromNow > 0 && radius > 0) {
    secondsFromNow -= secondsPerCycle;
    if (secondsFromNow >= 0) radius -= KillRadiusReductionPerCycle;
  }
  return std::max(0, radius);
}

// The players

void LogicBlueStarMissionStats::OnBattleshipLost(const LogicCapitalShip& bs) {
  // Losses after the end don't count, or the bots that EndMatch destroys could enter the
  // standings.
  if (MatchEnded) return;
  const int64_t star = bs.m_solarSystem->SolarSystemID;
  if (bs.OwnerPlayerId == 0 && !bs.IsBlueStarBot())
    return LogicCallbacks::Instance->LogErrorFormat("bs.OwnerPlayerId == 0 && !bs.IsBlueStarBot(), star {0}", star);
  if (bs.OwnerPlayerId != 0 && HasLost(bs.OwnerPlayerId))
    return LogicCallbacks::Instance->LogErrorFormat("Player {0} losing BS called twice, star {1}", bs.OwnerPlayerId,
                                                    star);
  // Bots enter as player 0, possibly several times, while a human player enters once. Both lists
  // grow together, as they are read by the same index.
  PlayersWhoLostShips.push_back(bs.OwnerPlayerId);
  TicksShipsLost.push_back(bs.m_solarSystem->CurrentSubtick);
}

bool LogicBlueStarMissionStats::HasLost(int64_t playerId) const {
  return std::ranges::find(PlayersWhoLostShips, playerId) != PlayersWhoLostShips.end();
}

void LogicBlueStarMissionStats::EndMatch(LogicSolarSystem& ss) {
  // Set before any ship is destroyed below, so that OnBattleshipLost ignores those losses.
  MatchEnded = true;
  const auto winner =
      std::ranges::find_if(ss.PlayersWithAccess, [&](int64_t player) { return player != 0 && !HasLost(player); });
  // Stays 0 when no human player is left, and then nobody is rewarded.
  WinningPlayerId = winner == ss.PlayersWithAccess.end() ? 0 : *winner;
  if (WinningPlayerId != 0) RewardWinner(ss);

  for (LogicCapitalShip& ship : ss.SortedShips) {
    if (!ship.IsBlueStarBot()) continue;
    if (ship.CurrentHP() > 0 && ship.Listener) ship.Listener->ForceJumpOutAnimationOnDestroy();
    ship.SetHP(0);
  }
  // Only ever shortens the time to the supernova; one that is nearer than 5 seconds stays as it
  // is.
  if (ss.m_star && ss.m_star->m_supernovaTimer && ss.m_star->m_supernovaTimer->GetRemainingSeconds() > 5)
    ss.m_star->m_supernovaTimer->SetRemainingSeconds(5);
  if (ss.Listener) ss.Listener->OnBlueStarMatchEnded();
}

void LogicBlueStarMissionStats::RewardWinner(LogicSolarSystem& ss) const {
  if (ss.Listener) ss.Listener->RefreshAchievementProgressForPlayer(WinningPlayerId, UnlockType::BSWins, 1);
  const auto ships = ss.SortedShips.All();
  const auto found = std::ranges::find(ships, WinningPlayerId, [](auto* ship) { return ship->OwnerPlayerId; });
  if (found == ships.end()) return;
  LogicCapitalShip& ship = **found;
  if (ss.Listener && !ship.ModuleSlots.empty()) {
    WinBSWithModuleParams params;
    for (const LogicModule& module : ship.GetModules())
      params.modulesBSWasWonWith.push_back(module.m_data->m_dataIndex);
    ss.Listener->UpdatePlayerGoal(WinningPlayerId, PlayerGoalType::WinBSWithModule, &params, 1, 0);
  }
  if (ship.HomeSystemID == 0) return;
  ship.OnShipJumping(false);
  LogicCallbacks::Instance->OnShipJumping(ship);
  // Tick goes on to apply the ring in this same call, and this flag keeps it from destroying the
  // ship.
  ship.PendingJump = true;
  if (ss.Listener) ss.Listener->JumpShipsToOtherSystem({&ship}, ship.HomeSystemID, 0);
}

/// Ships lost in the same subtick share a place.
std::vector<LogicBlueStarMissionStats::BlueStarPlayerStanding> LogicBlueStarMissionStats::GetFinalStandings() const {
  std::vector<BlueStarPlayerStanding> standings;
  if (GetNumBattleshipsAlive() > 0) standings.push_back({WinningPlayerId, 0});
  int standing = 0, subtick = INT_MAX;
  for (size_t i = PlayersWhoLostShips.size(); i-- > 0;) {
    // Walks from the last loss to the first, and a place is added when the subtick gets smaller.
    // Losses at 100, 200 and 200 give places 2, 1 and 1. Place 0 is kept for a survivor, so
    // without one the best place is 1.
    standing += TicksShipsLost[i] < subtick;
    subtick = TicksShipsLost[i];
    standings.push_back({PlayersWhoLostShips[i], standing});
  }
  return standings;
}

int LogicBlueStarMissionStats::GetStandingForPlayer(int64_t playerId) const {
  const std::vector<BlueStarPlayerStanding> standings = GetFinalStandings();
  const auto found = std::ranges::find(standings, playerId, &BlueStarPlayerStanding::PlayerId);
  // A player who isn't listed counts as last: 4 among five participants.
  return found == standings.end() ? NumParticipants - 1 : found->Standing;
}

// State

void LogicBlueStarMissionStats::AddState(StateSink& s) const {
  s.Add({CurrentKillRadius, 277}, "BSMS_CKR");
  s.Add({KillRadiusReductionPerCycle, 347}, "BSMS_KRPC");
  s.Add({CycleTicks, 773}, "BSMS_CT");
  s.Add({m_cycleTimer, 863}, "BSMS_CTMR");
  s.Add({m_currentStage, 167}, "BSMS_CS");
  for (size_t i = 0; i < m_killRadiusesPerStage.size(); ++i) {
    // One index serves both lists, so there must be at least as many cycle lengths as radius
    // steps; Fields checks this on loading.
    s.Add(m_killRadiusesPerStage[i], "BSMS_KR", i);
    s.Add(m_cycleTicksPerStage[i], "BSMS_CT", i);
  }
  s.Add({NumParticipants, 163}, "BSMS_NPT");
  s.Add({int(PlayersWhoLostShips.size()), 107}, "BSMS_PWLS");
  s.Add({MatchEnded, 677}, "BSMS_ME");
}

void LogicBlueStarMissionStats::Fields(SaveFields& f, LogicBlueStarMissionStatsSaveDataT& data) {
  f(CurrentKillRadius, data.CurrentKillRadius);
  f(KillRadiusReductionPerCycle, data.KillRadiusReductionPerCycle);
  f(CycleTicks, data.CycleTicks);
  f(m_cycleTimer, data.CycleTimer);
  f(m_nextStageSubTick, data.NextStageTick);
  f(m_currentStage, data.MCurrentStage);
  f(m_killRadiusesPerStage, data.KillRadiusesPerStage);
  f(m_cycleTicksPerStage, data.CycleTicksPerStage);
  f(m_stageStartSeconds, data.StageStartSeconds);
  f(PlayersWhoLostShips, data.PlayersWhoLostBS);
  f(TicksShipsLost, data.ShipsLostTicks);
  f(NumParticipants, data.NumParticipants);
  f(NumBots, data.NumBots);
  f(MatchEnded, data.MissionEnded);
  f(WinningPlayerId, data.WinningPlayerId);
  if (!f.IsLoading()) return;
  // Added entries are 0, which lets GetFinalStandings read both lists by one index.
  TicksShipsLost.resize(PlayersWhoLostShips.size());  // old saves lack them
  const size_t numStages = m_killRadiusesPerStage.size(), numLaterStages = m_stageStartSeconds.size();
  // A coming stage needs its start time and its own entry in the lists: two starts need at least
  // three stages. Refusing the save here keeps EnterStage from failing in the middle of a match.
  const bool hasNextStage = m_currentStage < numLaterStages && numLaterStages < numStages;
  if (m_cycleTicksPerStage.size() < numStages || (m_nextStageSubTick != -1 && !hasNextStage))
    throw DataError("a blue star lacks stages");
}
