#pragma once

#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/world/solarsystem.h"

inline void RunTicks(LogicSolarSystem& system, int ticks) {
  for (int i = 0; i < LogicTime::SubticksPerTick * ticks; ++i) system.Subtick();
}

/// What a host has after it has put a system down and taken it up again.
inline std::unique_ptr<LogicSolarSystem> Reload(LogicSolarSystem& system) {
  auto copy = std::make_unique<LogicSolarSystem>(system.SolarSystemID);
  copy->LoadFromFB(system.SaveToFB());
  copy->CurrentSubtick = system.CurrentSubtick;
  copy->m_nextTickSubtick = system.m_nextTickSubtick;
  return copy;
}

/// What a system has asked of its host.
struct SystemHost : LogicSolarSystemListener {
  std::string Notifications;  // their types, each with a space
  std::vector<int> Delays;    // of those that wait

  void SendNotificationToPlayer(int64_t, LogicNotification::NotificationType type, const std::string&,
                                const std::string&) override {
    Notifications += Text(int(type), " ");
  }
  void ScheduleFutureNotificationToPlayer(int64_t, int64_t, LogicNotification::NotificationType, const std::string&,
                                          const std::string&, int delay) override {
    Delays.push_back(delay);
  }
};
