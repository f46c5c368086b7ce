#include "client/devtools/autoplay.h"

#include <chrono>

#include "client/devtools/options.h"
#include "client/player/queries.h"
#include "client/ui/messages.h"
#include "client/ui/texts.h"
#include "engine/ui/quick.h"
#include "logic/core/time.h"
#include "net/client/clientapplication.h"

void AutoplayMenu::Show(Quick& quick) {
  char rate[48];
  std::snprintf(rate, sizeof rate, "Messages per minute: %.1f",
                double(ClientApplication::Instance->MessagesToServerPerMinute()));
  quick.Text(rate);
  quick.Lines([&] {
    if (quick.Button(m_enableTimeFactor ? "AUTOPLAY: ENABLED" : "AUTOPLAY: DISABLED"))
      m_enableTimeFactor = !m_enableTimeFactor;
    for (const int factor : {1, 10, 100, 2000})
      if (quick.Button(Text("x", factor))) m_timeFactor = factor;
    for (const int seconds : {3600, 86400, 604800})
      if (quick.Button(Duration(seconds))) Warp(seconds);
  });
  quick.Row([&] {
    quick.Edit(m_name);
    if (quick.Button("Save")) Save();
    if (quick.Button("Load")) Load();
  });
}

std::string AutoplayMenu::GetFileName() const {
  if (m_name.find_first_of("/\\") == m_name.npos && m_name.find("..") == m_name.npos) return "Vellmoor/" + m_name;
  AddHUDMessage("This is no name for a file", true);
  return "";
}

void AutoplayMenu::Save() const {
  const std::string file = GetFileName();
  if (!file.empty() && ClientApplication::Instance->SaveCurrentSolarSystem(file)) AddHUDMessage("Solar system saved");
}

void AutoplayMenu::Load() const {
  if (const std::string file = GetFileName(); !file.empty()) ClientApplication::Instance->LoadCurrentSolarSystem(file);
}

void AutoplayMenu::Warp(int seconds) {
  if (DebugOptions::OfflineMode && CurrentSolarSystem()) CurrentSolarSystem()->FastForwardSystem(seconds);
}

void AutoplayMenu::Update() {
  LogicSolarSystem* const system = CurrentSolarSystem();
  if (!DebugOptions::OfflineMode || !system) return;
  if (m_enableTimeFactor) m_subticksToCome += (m_timeFactor - 1) * Clock::The().Dt * LogicTime::SubTicksPerSecond;
  using Now = std::chrono::steady_clock;
  for (const auto end = Now::now() + std::chrono::milliseconds(20); m_subticksToCome >= 1; --m_subticksToCome) {
    if (Now::now() > end) m_subticksToCome = 0;  // as fast as this machine can
    else system->Subtick();
  }
  ClientApplication::Instance->AcknowledgeCheckpointSubtick(system->CurrentSubtick + LogicTime::SubticksPerCheckpoint);
}
