#include "base/log.h"
#include "logic/commands/commandmanager.h"
#include "logic/commands/server/server.h"
#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/simulation.h"

void ClientApplication::SetLoadedSolarSystem(std::shared_ptr<LogicSolarSystem> system) {
  m_inTransition = false;
  CurrentSolarSystem = std::move(system);
  m_subtickTimer = 0;
}

void ClientApplication::EnsureCurrentSolarSystemIsSimulating() {
  if (CurrentSolarSystem && !CurrentSolarSystem->IsSimulating && !m_inTransition)
    SendClientCommand(std::make_shared<LogicCommandStartSimulation>());
}

void ClientApplication::AcknowledgeCheckpointSubtick(int subtick) {
  m_acknowledgedCheckpointSubtick = subtick;
  LogicCallbacks::Instance->onCheckpointReceived();
}

bool ClientApplication::IsBlockedWaitingForNextCheckpoint() const {
  if (CurrentReplay || CurrentTimeMachine) return false;
  if (m_acknowledgedCheckpointSubtick == -1) return true;
  if (!CurrentSolarSystem || m_inTransition || !m_localPlayer) return false;
  return m_acknowledgedCheckpointSubtick == CurrentSolarSystem->CurrentSubtick;
}

/// Whoever is more than two checkpoints behind the server hurries.
int ClientApplication::GetSpeed() const {
  const int behind = m_acknowledgedCheckpointSubtick - CurrentSolarSystem->CurrentSubtick;
  if (behind > 4 * LogicTime::SubticksPerCheckpoint) return 8;
  return behind > 2 * LogicTime::SubticksPerCheckpoint ? 2 : 1;
}

/// A system that fails in the middle of a step is no longer the server's: the host leaves it and loads the player's
/// home anew.
void ClientApplication::Simulate(float dt) try {
  if (CurrentReplay) UpdateReplay(dt);
  else if (!CurrentTimeMachine) UpdateSolarSystem(dt);
} catch (const std::exception& error) {
  LogicCallbacks::Instance->debug_error(Text("System ", CurrentSolarSystem->SolarSystemID, " failed: ", error.what()));
  m_inTransition = true;
  LogicCallbacks::Instance->OnSimpleInfoReceived(LogicMessageSimpleInfo::SolarSystemFailedToLoad, "", true, "");
}

void ClientApplication::UpdateSolarSystem(float dt) {
  if (!m_localPlayer || !CurrentSolarSystem || IsBlockedWaitingForNextCheckpoint()) return;
  const double subtickTime = LogicTime::MillisecondsPerSubtick / 1000.0;
  m_subtickTimer += dt * GetSpeed();
  while (m_subtickTimer > subtickTime && CurrentSolarSystem->CurrentSubtick < m_acknowledgedCheckpointSubtick) {
    CurrentSolarSystem->Subtick();
    m_subtickTimer -= subtickTime;
    if (CurrentSolarSystem->CurrentSubtick % LogicTime::SubTicksPerTurn == 0) ValidateChecksumWithServer();
  }
}

void ClientApplication::ValidateChecksumWithServer() {
  LogicMessageValidateClientTurn report;
  report.m_lastSubtick = CurrentSolarSystem->CurrentSubtick;
  report.m_checksum = CurrentSolarSystem->CalculateChecksum();
  report.SolarSystemID = CurrentSolarSystem->SolarSystemID;
  if (Globals().DebugChecksumMode == 2) {
    StateSink names(&report.m_debugInfo.emplace());
    CurrentSolarSystem->AddState(names);
  }
  SendMessageToServer(report);
}

// Replays

int ClientApplication::GetReplayStepsLeft() const {
  const LogicSolarSystem& system = *CurrentSolarSystem;
  const int now = system.m_tickConfig ? system.m_tickConfig->LastSimulatedTick : system.CurrentSubtick;
  return std::max(CurrentReplay->EndSubtickOrTick - now, 0);
}

void ClientApplication::StepReplay() {
  LogicSolarSystem& system = *CurrentSolarSystem;
  if (GetReplayStepsLeft() == 0) return;
  if (!system.m_tickConfig) return system.Subtick();
  system.CatchUpToTick(system.m_tickConfig->LastSimulatedTick + 1, system.m_commandManager->ClientPreviewCommands);
}

void ClientApplication::UpdateReplay(float dt) {
  const double step = CurrentSolarSystem->m_tickConfig ? TimePerReplayTick : LogicTime::MillisecondsPerSubtick / 1000.0;
  for (m_subtickTimer += dt; m_subtickTimer >= step; m_subtickTimer -= step) StepReplay();
}

// Orders

static bool Refuse(const std::string& TID, const std::string& param = "") {
  LogicCallbacks::Instance->OnCommandFailed(TID, param);
  return false;
}

static bool Refuse(const LogicCommand& command, const std::string& otherwise) {
  return command.ErrorTID.empty() ? Refuse(otherwise) : Refuse(command.ErrorTID, command.ErrorStringParam1);
}

bool ClientApplication::SendClientCommand(const CommandRef& command) {
  if (CurrentReplay) {
    WriteLog(Severity::Information, "Ignoring client command during replay");
    return false;
  }
  if (m_inTransition || !CurrentSolarSystem || !m_localPlayer) return false;
  command->m_playerId = m_localPlayer->Id;

  const LogicTutorialStepData* step = m_localPlayer->TutorialManager.GetTutorialStepData();
  if (Globals().EnableTutorialCommandLimiter && step &&
      !command->IsValidCommandForTutorialStep(*step, *CurrentSolarSystem))
    return Refuse("TID_CMD_FAILED_TUTORIAL");
  if (!command->IsValidCommandForPlayer(*m_localPlayer)) return Refuse(*command, "TID_CMD_FAILED_PLAYER");
  if (!command->SkipSolarSystemValidationOnClient &&
      !command->IsValidCommandForSolarSystem(*CurrentSolarSystem, m_localPlayer->Id)) {
    Refuse(*command, "TID_CMD_FAILED_SS");
    if (command->NeedsPlayerPostProcess()) command->PostProcessForPlayer(*m_localPlayer, false);
    return false;
  }
  if (CurrentTimeMachine) return SendFutureCommand(command);
  LogicMessageAddCommand message;
  message.RequestedCommand = command;
  SendMessageToServer(message);
  return true;
}

bool ClientApplication::SendFutureCommand(const CommandRef& command) {
  const LogicSolarSystem& system = *CurrentSolarSystem;
  if (!system.m_tickConfig || !command->CanBeScheduledAsFutureCommand()) return Refuse("TID_FCMD_CANT_SCHEDULE");
  if (NumScheduledCommands >= Globals().MaxScheduledOrders) return Refuse("TID_FCMD_ORDER_LIMIT_REACHED");
  std::string reason;
  if (!command->CanScheduleNow(reason, *CurrentSolarSystem)) return !reason.empty() && Refuse(reason);

  command->ScheduledSubtickOrTick = system.m_tickConfig->LastSimulatedTick + 1;
  if (GetMinScheduledTickCallback)
    command->ScheduledSubtickOrTick = std::max(command->ScheduledSubtickOrTick, GetMinScheduledTickCallback());
  LogicMessageAddFutureCommand message;
  message.SolarSystemId = system.SolarSystemID;
  message.FutureCommand = command;
  SendMessageToServer(message);
  return true;
}

// Snapshots

bool ClientApplication::SaveCurrentSolarSystem(const std::string& filename) const {
  if (!CurrentSolarSystem || !m_localPlayer) return false;
  const auto write = [&](const std::string& extension, const std::vector<uint8_t>& bytes) {
    return Files(GetDocumentsFolder())
        .Write(filename + extension, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
  };
  return write(".solarsystem", CurrentSolarSystem->SaveToFB(false)) && write(".player", m_localPlayer->SaveToFB(true));
}

bool ClientApplication::LoadCurrentSolarSystem(const std::string& filename) {
  const auto read = [&](const std::string& extension) {
    const std::string bytes = Files(GetDocumentsFolder()).Read(filename + extension).value_or("");
    return std::vector<uint8_t>(bytes.begin(), bytes.end());
  };
  if (!m_localPlayer) return false;
  try {
    auto system = std::make_shared<LogicSolarSystem>(0);
    system->LoadFromFB(read(".solarsystem"));
    m_localPlayer->LoadFromFB(read(".player"));
    system->VisitSolarSystem(0);
    LogicCallbacks::Instance->OnSolarSystemDataReceived(std::move(system));
    return true;
  } catch (const std::exception& error) {
    Warn("The snapshot ", filename, " cannot be read: ", error.what());
    return false;
  }
}
