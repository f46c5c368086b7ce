#include "logic/commands/commandmanager.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/missions/bluestar.h"
#include "logic/missions/whitestar.h"
#include "logic/players/trade/tradejobmanager.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/combat/combatmanager.h"
#include "logic/world/serverfields.h"
#include "logic/world/solarsystem.h"
#include "logic/world/star.h"

namespace {
/// Puts a value back at the end of a scope, also when an error leaves it.
template <class Value> struct Restore {
  Value& Target;
  Value Old;
  ~Restore() { Target = Old; }
};
}  // namespace

void LogicSolarSystem::Subtick() {
  m_lstRemovedObjects.clear();
  ++CurrentSubtick;
  m_commandManager->ProcessScheduledCommands();
  ProcessDelayedAddedAndRemovedObjects();
  if (!m_tickConfig) {
    if (CurrentSubtick % LogicTime::SubticksPerTick == 0) NextTick();
  } else if (CurrentSubtick >= m_nextTickSubtick) {
    NextTick();
    m_nextTickSubtick += m_tickConfig->TickPeriodInSec * LogicTime::SubTicksPerSecond;
    if (Listener) Listener->OnCustomTickComplete();
  }
}

void LogicSolarSystem::NextTick() {
  if (!IsSimulating) return;
  const int due = TimeModulatorFactor + m_timeModulatorCounter;
  m_timeModulatorCounter = due % TimeModulatorTickUnit;
  for (int i = 0; i < due / TimeModulatorTickUnit; ++i) DoTick();
}

/// Runs a step of all objects. What it adds and removes waits for its end.
void LogicSolarSystem::Update(auto step) {
  {
    const Restore guard{m_inUpdate, false};
    m_inUpdate = true;
    step();
  }
  ProcessDelayedAddedAndRemovedObjects();
}

void LogicSolarSystem::DoTick() {
  const bool wasPreparing = IsInPreparationMode();
  if (m_tickConfig) ++m_tickConfig->LastSimulatedTick;
  const bool isPreparing = IsInPreparationMode();
  if (LogicConfig::IsServer && IsWhiteStar() && m_tickConfig) Server_TickWhiteStar(wasPreparing && !isPreparing);

  Update([&] {
    for (LogicGameObject& object : AllObjects)
      for (int ticks = isPreparing ? 1 : GetWarpedTicks(object, object.m_timeWarpRemainder); ticks > 0; --ticks)
        object.Tick();
    if (EnableJobRefresh && --m_ticksRemainingForNextJobsRefresh <= 0) m_tradeJobManager->RefreshJobsForOnePeriod(true);
    for (LogicSector& sector : HexGrid.Sectors) sector.NotifyTicks(1, *this);
    if (BlueStarStats) BlueStarStats->Tick(*this);
    m_combatManager->Tick();
  });
  if (Listener) Listener->OnTickCompleted();
  WarnOfSupernova();
  ProgressCrystalPackShipments(1);
}

/// The strongest time warp that covers the object, in percent of normal speed. 0 = none.
int LogicSolarSystem::GetTimeWarpFactor(const LogicGameObject& object) const {
  int factor = 0;
  if (!m_lstActiveTimeWarps.empty() && object.SupportsTimewarp())
    for (const LogicModule* md : m_lstActiveTimeWarps)
      if (md->IsWithinEffectDistance(object.m_position)) factor = std::max(factor, md->GetTimeWarpFactor());
  return factor;
}

int LogicSolarSystem::GetWarpedTicks(const LogicGameObject& object, int16_t& remainder) const {
  const int factor = GetTimeWarpFactor(object);
  if (factor < 1) return 1;
  const auto due = int16_t(remainder + factor - 100);
  remainder = due % 100;
  return due <= -100 ? 0 : due / 100 + 1;
}

void LogicSolarSystem::Server_TickWhiteStar(bool preparationHasEnded) {
  if (!IsInFastForward() && m_tickConfig->LastSimulatedTick % 5 == 0) Server_UpdateWsShipLeaderboards();
  if (!m_star) return;
  const auto notifyAll = [this](LogicNotification::NotificationType type) {
    for (int64_t player : GetAllPlayersWithPresenceInThisSystem()) SendSolarSystemNotification(player, type);
  };
  constexpr int TwoDays = 172800;
  if (preparationHasEnded && ShouldSendNotifications()) notifyAll(LogicNotification::WhiteStarPrepOver);
  if (TwoDays / m_tickConfig->TickPeriodInSec == m_star->GetTicksUntilStarExplosion())
    notifyAll(LogicNotification::WhiteStarEnding);
}

void LogicSolarSystem::Server_UpdateWsShipLeaderboards() {
  if (!Globals().WSShipXPCollectEnabled) return;
  for (LogicCapitalShip& ship : SortedShips)
    if (ship.m_wsEventStats) ship.m_wsEventStats->RefreshLeaderboards(ship);
}

void LogicSolarSystem::WarnOfSupernova() {
  if (!IsRedStar() || m_sendSupernovaNotification || !m_star || !m_star->m_supernovaTimer) return;
  if (m_star->m_supernovaTimer->GetRemainingSeconds() > Globals().NumSecondsBeforeSupernovaToSendNotification) return;
  m_sendSupernovaNotification = true;
  std::set<int64_t> told = {0};
  for (const LogicCapitalShip& ship : SortedShips)
    if (told.insert(ship.OwnerPlayerId).second)
      SendSolarSystemNotification(ship.OwnerPlayerId, LogicNotification::RedStarDestructionImminent);
}

void LogicSolarSystem::CatchUpToTick(int tickToCatchUpTo, const CommandsByTick& commands,
                                     const OnScheduleCommandExecutedDuringCatchup& cb) {
  if (!m_tickConfig || tickToCatchUpTo <= m_tickConfig->LastSimulatedTick) return;
  const Restore guard{m_secondsInFastForward, -1};
  m_secondsInFastForward = 0;
  m_fastForwardStartedTimestamp =
      m_tickConfig->SimulationStartTS + m_tickConfig->LastSimulatedTick * m_tickConfig->TickPeriodInSec;
  for (int ticks = tickToCatchUpTo - m_tickConfig->LastSimulatedTick; ticks > 0; --ticks) {
    m_secondsInFastForward += m_tickConfig->TickPeriodInSec;
    DoTick();
    ExecuteScheduledFutureCommandsAtTick(commands, m_tickConfig->LastSimulatedTick, cb);
  }
  if (LogicConfig::IsServer && IsWhiteStar()) Server_UpdateWsShipLeaderboards();
}

void LogicSolarSystem::ExecuteScheduledFutureCommandsAtTick(const CommandsByTick& commands, int tick,
                                                            const OnScheduleCommandExecutedDuringCatchup& cb) {
  const auto due = commands.find(tick);
  if (due == commands.end()) return;
  for (const CommandRef& command : std::vector(due->second)) {
    m_commandManager->ExecuteCommand(command, tick);
    if (cb) cb(tick, *command);
  }
  if (LogicSolarSystemServerFields* fields = Listener ? Listener->GetServerFields() : nullptr)
    if (IsSimulatingForReal()) fields->RemoveAllCommandsAtTick(tick);
}

/// A time modulator that runs meanwhile lets the system live longer than the seconds that pass.
void LogicSolarSystem::FastForwardSystem(int seconds) {
  if (!IsSimulating) return;
  const Restore guard{m_secondsInFastForward, -1};
  m_secondsInFastForward = 0;
  m_fastForwardStartedTimestamp = LogicTime::GetCurrentTimestamp() - seconds;
  constexpr int64_t unit = TimeModulatorTickUnit;
  int64_t left = std::max(seconds, 0) * unit;  // ten-thousandths of a second
  int lived = 0;
  while (const int due = int(left * TimeModulatorFactor / (unit * unit))) {
    const int step = std::min(due, std::max(GetMaxFastForwardTime(), 1));
    left -= step * unit * unit / TimeModulatorFactor;
    m_secondsInFastForward = seconds - int(left / unit);
    FastForwardStep(step);
    lived += step;
  }
  ProgressCrystalPackShipments(lived * LogicTime::TicksPerSecond);
}

/// How far all may go at once, in seconds, before something happens.
int LogicSolarSystem::GetMaxFastForwardTime() const {
  int limit = EnableJobRefresh ? GetNumSecondsForNextJobsRefresh() : INT_MAX;
  if (BlueStarStats) limit = std::min(limit, BlueStarStats->GetMaxFastforwardTime());
  for (const LogicSector& sector : HexGrid.Sectors) limit = std::min(limit, sector.GetMaxFastForwardTime());
  for (const LogicGameObject& object : AllObjects) limit = std::min(limit, object.GetMaxFastForwardTime());
  return limit;
}

void LogicSolarSystem::FastForwardStep(int seconds) {
  const int ticks = seconds * LogicTime::TicksPerSecond;
  Update([&] {
    for (LogicGameObject& object : AllObjects) {
      const int factor = GetTimeWarpFactor(object);
      object.FastForwardTime(factor < 1 ? seconds : factor * seconds / 100);
    }
    for (LogicSector& sector : HexGrid.Sectors) sector.NotifyTicks(ticks, *this);
    if (BlueStarStats) BlueStarStats->FastForwardTime(*this, seconds);
    if (!EnableJobRefresh || (m_ticksRemainingForNextJobsRefresh -= ticks) >= 1) return;
    const bool mayFill = m_inFakeSimMode && OwnerPlayerId != 0 && HasFreeShipmentCapacityOnAnyPlanets();
    m_tradeJobManager->RefreshJobsForOnePeriod(true);
    if (mayFill && !HasFreeShipmentCapacityOnAnyPlanets())
      SendSolarSystemNotification(OwnerPlayerId, LogicNotification::ShipmentsFull);
  });
}

int LogicSolarSystem::GetFastForwardAwareTimestamp() const {
  return IsInFastForward() ? m_fastForwardStartedTimestamp + m_secondsInFastForward : LogicTime::GetCurrentTimestamp();
}

int LogicSolarSystem::ConvertSecondsToTicks(int numSeconds) const {
  return m_tickConfig ? numSeconds / m_tickConfig->TickPeriodInSec : numSeconds * LogicTime::TicksPerSecond;
}

int LogicSolarSystem::ConvertTicksToSeconds(int numTicks) const {
  return m_tickConfig ? numTicks * m_tickConfig->TickPeriodInSec : GetSecondsToEnd(numTicks);
}

int LogicSolarSystem::client_ConvertTicksToRemainingTimeInSeconds(int numTicks) const {
  if (!m_tickConfig) return GetSecondsToEnd(numTicks);
  if (numTicks < 1) return 0;
  const int secondsToNextTick = (m_nextTickSubtick - CurrentSubtick) / LogicTime::SubTicksPerSecond;
  return secondsToNextTick + (numTicks - 1) * m_tickConfig->TickPeriodInSec;
}

int LogicSolarSystem::GetNumSecondsForNextJobsRefresh() const {
  return GetSecondsToEnd(m_ticksRemainingForNextJobsRefresh);
}

void LogicSolarSystem::SendSolarSystemNotification(int64_t pId, LogicNotification::NotificationType type,
                                                   const std::string& param, const std::string& param2) {
  if (pId == 0 || !Listener) return;
  if (InFakeSimulationMode())
    Listener->ScheduleFutureNotificationToPlayer(SolarSystemID, pId, type, param, param2, m_secondsInFastForward);
  else if (!IsInFastForward()) Listener->SendNotificationToPlayer(pId, type, param, param2);
}
