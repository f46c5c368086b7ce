#include "server/hostedsystem.h"

#include <iostream>

#include "base/log.h"
#include "logic/commands/commandmanager.h"
#include "logic/commands/commands.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/ships/capitalship.h"
#include "logic/world/star.h"
#include "net/messages/answers/session.h"
#include "net/wire/compression.h"
#include "server/gameserver.h"
#include "server/steadytime.h"

static constexpr int TurnsKept = 600;  // so far behind may a client be
static constexpr int TurnsWithNames = 10;
static constexpr int MillisecondsUntilHealthy = 60000;

// Running and resting

void HostedSystem::Create() {
  m_system = std::make_unique<LogicSolarSystem>(Id);
  m_system->Listener = &m_listener;
}

void HostedSystem::StartMission(const std::vector<Player*>& players, int lifetime) {
  for (const Player* player : players)
    m_system->m_lstAllPlayersInThisSystem[player->Data.Id] =
        std::make_unique<LogicPlayerInfo>(player->Data.CreateNewPlayerInfo());
  m_system->HexGrid.ForceEverythingVisible();  // ships may not fly through the unknown
  // Nothing else ever starts this countdown.
  m_system->m_star->m_supernovaTimer.emplace().m_remainingTicks = m_system->ConvertSecondsToTicks(lifetime);
  if (m_system->m_tickConfig)
    m_system->m_nextTickSubtick = m_system->m_tickConfig->TickPeriodInSec * LogicTime::SubTicksPerSecond;
  m_listener.Recording = std::make_shared<LogicReplay>(m_system->SaveToFB(false));
  m_listener.Recording->SolarSystemId = Id;
  m_system->RecordedReplay = m_listener.Recording;
  Save();  // nobody could make it anew
}

HostedSystem::Clock HostedSystem::GetClock() const {
  return {m_system->CurrentSubtick, m_system->m_nextTickSubtick, m_system->m_commandManager->GetScheduledCommands(),
          m_listener.Jumps};
}

void HostedSystem::Load(std::span<const uint8_t> save, const Clock& clock) {
  auto system = std::make_unique<LogicSolarSystem>(Id);
  system->Listener = &m_listener;
  system->LoadFromFB(save);
  system->VisitSolarSystem(clock.CurrentSubtick);
  system->m_nextTickSubtick = clock.NextTickSubtick;
  for (const PendingCommand& pending : clock.Pending)  // a subtick that has failed leaves some behind
    system->m_commandManager->ScheduleCommand(pending.cmd, std::max(pending.subtick, clock.CurrentSubtick + 1));
  system->RecordedReplay = m_listener.Recording;
  m_listener.Jumps = clock.Jumps;
  m_system = std::move(system);
}

void HostedSystem::CatchUp(int seconds) {
  const Player* const owner = m_server.FindPlayer(m_system->OwnerPlayerId);
  if (owner) m_system->CurrentOwnerPlayerHydrogenAmount = owner->Data.EconomyManager.GetStoredFuel();
  if (m_system->OwnerPlayerId == 0)  // a recording stays true only when every subtick has run
    for (int64_t i = int64_t(seconds) * LogicTime::SubTicksPerSecond; i > 0 && !IsDone(); --i) m_system->Subtick();
  else m_system->FastForwardSystem(seconds);
  if (owner) TellHydrogenStatus(*owner);
}

LogicSolarSystem& HostedSystem::Wake() {
  if (m_system) return *m_system;
  const bool isNew = m_save.empty();  // nobody has been here yet
  try {
    if (isNew) {
      Create();
      m_server.CreateHome(*this);
    } else {
      Load(m_save, m_clock);
      CatchUp(LogicTime::GetSecondsSinceTimestamp(m_system->m_lastUpdatedTimestamp));
      m_system->RefreshSolarSystemDependentPlayerParameters();  // the game's data may have changed since
    }
  } catch (const std::exception&) {
    m_system.reset();  // the save is still there
    throw;
  }
  if (isNew) return *m_system;
  auto news = std::make_shared<LogicCommandAddPlayerInfosToSolarSystem>();  // some may have another name by now
  for (const auto& [id, info] : m_system->m_lstAllPlayersInThisSystem)
    if (const Player* player = m_server.FindPlayer(id))
      news->playerInfoList.push_back(player->Data.CreateNewPlayerInfo());
  if (!news->playerInfoList.empty()) Schedule(news);
  return *m_system;
}

bool HostedSystem::TryToWake() try {
  Wake();
  return true;
} catch (const std::exception& error) {
  Warn("system ", Id, " cannot be loaded: ", error.what());
  return false;
}

/// What cannot be saved falls back to what it was: half a minute ago at most.
bool HostedSystem::Save() try {
  std::vector<uint8_t> save = m_system->SaveToFB(true);
  m_clock = GetClock();
  m_save = std::move(save);
  return true;
} catch (const std::exception& error) {
  Warn("system ", Id, " cannot be saved: ", error.what());
  return false;
}

void HostedSystem::Rest() {
  if (!m_system) return;
  if (std::vector<PendingCommand> orders = GetClock().Pending; !Save()) {
    std::erase_if(orders, [&](const PendingCommand& pending) {  // the last save still holds these: they run again
      return std::ranges::count(m_clock.Pending, pending.cmd, &PendingCommand::cmd);
    });
    PayBack(orders);
  }
  m_system.reset();
  m_turns.clear();
}

std::vector<Player*> HostedSystem::HideFromAll() {
  const std::vector<Player*> viewers = m_viewers;
  for (Player* viewer : viewers) HideFrom(*viewer);
  return viewers;
}

void HostedSystem::SkipTime(int seconds) {
  const std::vector<Player*> viewers = HideFromAll();
  try {
    CatchUp(seconds);
  } catch (const std::exception& error) {
    Recover(error);
  }
  for (Player* viewer : viewers) m_server.Show(*viewer, IsOver() ? viewer->Data.HomeSolarSystemId : Id);
}

/// An error in one system concerns nobody else. It begins anew from what it has become; when it soon fails again, it
/// rests until somebody asks for it.
void HostedSystem::Recover(const std::exception& error) {
  Warn("system ", Id, " failed: ", error.what());
  const int64_t now = GetSteadyTime();
  const bool isHopeless = m_failedAt && now - *m_failedAt < MillisecondsUntilHealthy;
  m_failedAt = now;
  const std::vector<Player*> viewers = HideFromAll();
  Rest();
  m_grantedSubtick = 0;  // it may begin again earlier
  if (isHopeless || !TryToWake()) PayBack(m_clock.Pending);
  for (Player* viewer : viewers)
    if (isHopeless) viewer->Line->Disconnect(LogicMessageDisconnectForReason::OutOfSync);
    else m_server.Show(*viewer, Id);
}

/// Nobody knows when the system wakes again, and a save does not hold what was paid.
void HostedSystem::PayBack(std::vector<PendingCommand>& orders) {
  std::erase_if(orders, [&](const PendingCommand& pending) {
    if (!pending.cmd->NeedsPlayerPostProcess()) return false;
    m_listener.PostProcessCommand(*pending.cmd, false);
    return true;
  });
}

void HostedSystem::Io(Wire& a) {
  if (m_system) Save();
  a(m_clock, m_save, m_clock.Jumps);
}

bool HostedSystem::IsDone() const { return IsOver() && !IsWatched() && !HasPlayersOrders(); }

bool HostedSystem::HasOrders() const { return m_system && !m_system->m_commandManager->GetScheduledCommands().empty(); }

bool HostedSystem::HasPlayersOrders() const {
  return m_system && std::ranges::any_of(m_system->m_commandManager->GetScheduledCommands(),
                                         [](const auto& pending) { return pending.cmd->m_playerId != 0; });
}

// Players who watch

void HostedSystem::ShowTo(Player& player) {
  Wake();
  SendOrders();  // the new viewer gets them with the system
  const std::vector<uint8_t> save = m_system->SaveToFB(false);
  const Clock clock = GetClock();
  if (m_viewers.empty()) {
    // From here on both sides run what was loaded from the same bytes: what a save does not hold cannot differ.
    Load(save, clock);
    if (!m_system->RecordedReplay) RecordFrom(save);
    m_turns.clear();
    m_earlyReports.clear();
  }
  LogicMessageSolarSystemData message;
  message.m_solarSystemId = Id;
  message.m_solarSystemBinaryCompressed = Compression::Compress(save);
  message.m_startingSubtick = clock.CurrentSubtick;
  message.m_serverTime = DateTime::Now();
  message.m_lstInitialCommandsToSchedule = clock.Pending;
  message.StartingTickForConfig = m_system->m_tickConfig ? m_system->m_tickConfig->LastSimulatedTick : 0;
  message.FirstTickSubtick = clock.NextTickSubtick;
  player.Send(std::move(message));

  const int perCheckpoint = LogicTime::SubticksPerCheckpoint;
  m_grantedSubtick =
      std::max(m_grantedSubtick, clock.CurrentSubtick + perCheckpoint - clock.CurrentSubtick % perCheckpoint);
  m_viewers.push_back(&player);
  player.Shown = this;

  LogicMessageSolarSystemChatEntries history;
  history.m_solarSystemId = Id;
  history.m_lstChatEntries = m_server.GetHistory(m_server.GetChat(Id));
  player.Send(std::move(history));
}

/// So that a lost step can be played again. Missions are recorded from their first moment.
void HostedSystem::RecordFrom(const std::vector<uint8_t>& save) {
  m_system->RecordedReplay = std::make_shared<LogicReplay>(save);
  m_system->RecordedReplay->SolarSystemId = Id;
  m_system->RecordedReplay->FirstSimulationTick = m_system->CurrentSubtick;
}

void HostedSystem::HideFrom(Player& player) {
  std::erase(m_viewers, &player);
  std::erase_if(m_earlyReports, [&](const Report& report) { return report.PlayerId == player.Data.Id; });
  player.Shown = nullptr;
}

void HostedSystem::SendToViewers(LogicMessage&& message) {
  for (Player* viewer : m_viewers) viewer->Send(message);
}

void HostedSystem::Tell(LogicStreamEntry entry) {
  LogicMessageSolarSystemChatEntries news;
  news.m_solarSystemId = Id;
  news.ShowPing = entry.EntryType == LogicStreamEntry::Ping;
  news.m_lstChatEntries = {m_server.GetChat(Id).Add(std::move(entry))};
  SendToViewers(std::move(news));
}

// Time and orders

static std::vector<uint8_t> Pack(PendingCommand order) {
  Writer writer;
  writer(order);
  return writer.m_bytes;
}

void HostedSystem::Subtick() {
  try {
    m_system->Subtick();
  } catch (const std::exception& error) {
    return Recover(error);
  }
  if (m_viewers.empty()) return;
  const int subtick = m_system->CurrentSubtick;
  if (subtick % LogicTime::SubTicksPerTurn == 0) RecordTurn();
  if (subtick % LogicTime::SubticksPerCheckpoint != 0 || m_server.IsHolding) return;
  SendOrders();
  m_grantedSubtick = std::max(m_grantedSubtick, subtick);
  LogicMessageCheckpoint checkpoint;
  checkpoint.m_subtick = subtick;
  SendToViewers(std::move(checkpoint));
}

void HostedSystem::Schedule(const CommandRef& command, int secondsLater) {
  Wake();
  const PendingCommand pending{
      command, std::max(m_system->CurrentSubtick, m_grantedSubtick) + 1 + secondsLater * LogicTime::SubTicksPerSecond};
  m_system->m_commandManager->ScheduleCommand(pending.cmd, pending.subtick);
  if (!m_viewers.empty()) m_unsentOrders.push_back(Pack(pending));
}

void HostedSystem::SendOrders() {
  LogicMessageScheduleCommands message;
  message.SolarSystemId = Id;
  size_t size = 0;
  const auto send = [&] {
    if (size > 0) SendToViewers(std::move(message));
    message.m_lstCommandsToSchedule.clear();
    size = 0;
  };
  for (const std::vector<uint8_t>& packed : std::exchange(m_unsentOrders, {})) {
    if (size + packed.size() > MaxOrdersSize) send();
    size += packed.size();
    Reader reader(packed);
    reader(message.m_lstCommandsToSchedule.emplace_back());
  }
  send();
}

void HostedSystem::Introduce(const Player& player) {
  if (Wake().m_lstAllPlayersInThisSystem.contains(player.Data.Id)) return;
  auto info = std::make_shared<LogicCommandAddPlayerInfosToSolarSystem>();
  info->m_playerId = player.Data.Id;
  info->playerInfoList.push_back(player.Data.CreateNewPlayerInfo());
  Schedule(info);
}

void HostedSystem::TellHydrogenStatus(const Player& owner) {
  const LogicEconomyManager& economy = owner.Data.EconomyManager;
  auto status = std::make_shared<LogicCommandSetHydrogenStatus>();
  status->m_playerId = owner.Data.Id;
  status->IsHydrogenFull = economy.GetStoredFuel() >= economy.MaxFuelStorage;
  Schedule(status);
}

void HostedSystem::RaiseShips(const Player& player) {
  auto levels = std::make_shared<LogicCommandSetShipsUpgradeLevel>();
  levels->m_playerId = levels->PlayerId = player.Data.Id;
  levels->UpgradeLevels = player.Data.TechManager.m_unlockededShipLevels;
  Schedule(levels);
}

void HostedSystem::FillRelay(const Player& owner, int fragments) {
  auto filling = std::make_shared<LogicCommandAddStarFragmentsToRelay>();
  filling->m_playerId = owner.Data.Id;
  filling->m_fragmentsToAdd = fragments;
  Schedule(filling);
}

bool HostedSystem::HasPaidOrders() const {
  return m_system && std::ranges::any_of(m_system->m_commandManager->GetScheduledCommands(),
                                         [](const auto& pending) { return pending.cmd->NeedsPlayerPostProcess(); });
}

bool HostedSystem::IsCommittingShip() const {
  return m_system && std::ranges::any_of(m_system->m_commandManager->GetScheduledCommands(), [](const auto& pending) {
           return dynamic_cast<const LogicCommandStartBlueStarSearch*>(pending.cmd.get());
         });
}

void HostedSystem::CorrectOrder(const Player& player, LogicCommand& order) const {
  order.m_playerId = player.Data.Id;
  if (auto* fuel = dynamic_cast<LogicFuelCostCommand*>(&order))
    fuel->m_crystalsConsumed = fuel->m_resourceActuallySpent = 0;
  if (auto* jump = dynamic_cast<LogicCommandActivateStargate*>(&order)) {
    jump->m_sourceSolarSystemId = Id;
    jump->m_returningFromRS = m_system->IsRedStar();
  }
}

/// Whoever only visits a star has nothing to order there. A new player's home waits until he has accepted it.
static bool OwnsAnything(const LogicSolarSystem& system, int64_t playerId) {
  const auto isHis = [=](const auto* object) { return object->OwnerPlayerId == playerId; };
  return system.OwnerPlayerId == playerId || std::ranges::any_of(system.SortedShips.All(), isHis) ||
         std::ranges::any_of(system.SortedStaticObjects.All(), isHis);
}

void HostedSystem::TakeOrder(Player& player, const CommandRef& order) {
  const int type = order->GetCommandType();
  if (!PlayerCommands::Create<LogicCommand>(type)) return Warn("player ", player.Data.Id, " sent command ", type);
  if (m_system->IsSimulating == (type == LogicCommandStartSimulation::Type)) return;
  if (!OwnsAnything(*m_system, player.Data.Id)) return;
  if (Pack({order}).size() > MaxOrderSize) return Warn("player ", player.Data.Id, " sent too long an order");
  Charge(player, order);
}

void HostedSystem::Charge(Player& player, const CommandRef& order) {
  CorrectOrder(player, *order);

  // From here on the order remembers what was taken for it.
  if (!order->IsValidCommandForPlayer(player.Data)) {
    m_listener.PostProcessCommand(*order, false);
    auto* production = dynamic_cast<LogicCommandProduceShip*>(order.get());
    if (!production) return;
    production->m_builderId = -1;  // refused by all: its dialog waits until it has been processed
  }
  player.Push();
  Schedule(order);
}

// Checksums

void HostedSystem::RecordTurn() {
  Turn& turn = m_turns[m_system->CurrentSubtick];
  turn.Checksum = m_system->CalculateChecksum();
  if (Globals().DebugChecksumMode == 2) {
    StateSink names(&turn.Names.emplace());
    m_system->AddState(names);
  }
  const int outdated = m_system->CurrentSubtick - TurnsWithNames * LogicTime::SubTicksPerTurn;
  if (const auto earlier = m_turns.find(outdated); earlier != m_turns.end()) earlier->second.Names.reset();
  if (m_turns.size() > TurnsKept) m_turns.erase(m_turns.begin());
  std::erase_if(m_earlyReports, [&](const Report& report) {
    if (report.Message.m_lastSubtick > m_system->CurrentSubtick) return false;
    if (report.Message.m_lastSubtick == m_system->CurrentSubtick) Compare(report, turn);
    return true;
  });
}

void HostedSystem::CompareTurn(Player& player, LogicMessageValidateClientTurn&& message) {
  const int subtick = message.m_lastSubtick;
  const Report report{player.Data.Id, std::move(message)};
  if (const auto turn = m_turns.find(subtick); turn != m_turns.end()) Compare(report, turn->second);
  else if (subtick > m_system->CurrentSubtick && subtick <= m_grantedSubtick) m_earlyReports.push_back(report);
}

/// All that the client has told of its turn: each value by name, or their sum alone.
static ChecksumDebugger GetValues(const LogicMessageValidateClientTurn& message) {
  if (message.m_debugInfo) return *message.m_debugInfo;
  ChecksumDebugger sum;
  sum.addParam("checksum", message.m_checksum);
  return sum;
}

void HostedSystem::Compare(const Report& report, const Turn& turn) {
  const LogicMessageValidateClientTurn& message = report.Message;
  if (message.m_checksum == turn.Checksum) return;
  const std::string difference = message.m_debugInfo && turn.Names
                                     ? message.m_debugInfo->FirstDifference(*turn.Names)
                                     : Text("checksum ", message.m_checksum, " against ", turn.Checksum);
  std::cout << "system " << Id << " subtick " << message.m_lastSubtick << ": client " << difference << " server\n";
  m_server.HasLostStep = true;
  m_server.m_lostSteps.Keep(*m_system, {{message.m_lastSubtick, GetValues(message)}});
  if (Player* player = m_server.FindPlayer(report.PlayerId); player && player->Line)
    player->Line->Disconnect(LogicMessageDisconnectForReason::OutOfSync);
}
