#pragma once

#include <memory>

#include "logic/ships/moduledata.h"
#include "logic/ships/modules/module.h"

/// A place for one module of one kind.
struct LogicModuleSlot {
  LogicModuleSlot(LogicCapitalShip& fleet, int slotIndex, LogicModuleData::ModuleSlotType slotType = {})
      : SlotType(slotType), m_fleet(fleet), SlotIndex(slotIndex) {}

  std::unique_ptr<LogicModule> Module;  // may be none
  LogicModuleData::ModuleSlotType SlotType;
  LogicCapitalShip& m_fleet;
  int SlotIndex;

  void Fields(SaveFields& f, struct LogicModuleSlotSaveDataT& data);
};
