#pragma once

#include <cstdint>

#include "logic/core/logicmath.h"

class SaveFields;

/// An event in the system's history, as players read it.
struct LogicStarSystemLogEntry {
  enum LogEntryType {
    FleetJumpedIn,
    PlanetColonized,
    FleetLost,
    KorvathFleetDestroyed,
    KorvathBaseDestroyed,
    PlayerAbandonedSystem,
    PlanetAbandoned
  };

  int EntryType = FleetJumpedIn;
  LogicVector2 Position;
  int64_t PlayerID = 0;
  int Timestamp = 0;  // the system sets it
  int ObjectID = 0;   // of a static object; -1 = none
  int DataIdx = 0;

  LogicStarSystemLogEntry() = default;
  LogicStarSystemLogEntry(LogEntryType type, int64_t playerId, int objectId, int dataIdx = 0,
                          LogicVector2 position = {})
      : EntryType(type), Position(position), PlayerID(playerId), ObjectID(objectId), DataIdx(dataIdx) {}

  void Io(auto& a) { a(EntryType, Position, PlayerID, Timestamp, ObjectID, DataIdx); }
  void Fields(SaveFields& f, struct LogicStarSystemLogEntrySaveDataT& data);
};
