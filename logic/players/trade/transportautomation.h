#pragma once

#include "logic/ships/capitalship.h"

/// Steers a shipment drone: it loads where it is docked, chooses a destination and sets out through warp lanes.
struct LogicTransportAutomation {
  using AutomationState = LogicCapitalShip::AutomationState;

  static AutomationState UpdateTransport(LogicCapitalShip& drone);
  /// By the newer rules, when the globals say so.
  static AutomationState UpdateDrone(LogicCapitalShip& drone);
  /// Whether a drone that begins there finds anything to do.
  static bool HasWorkFrom(const LogicSolarSystem& system, const LogicSector& start);
};
