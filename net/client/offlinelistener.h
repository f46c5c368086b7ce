#pragma once

#include "logic/world/solarsystemlistener.h"

/// Lets the local player have what a star system gives and takes, where no server does.
class OfflineSolarSystemListener : public LogicSolarSystemListener {
 public:
  void AddXPForPlayer(int64_t playerId, int amount) override;
  void AddResourceFromShipmentForPlayer(int resourceType, int64_t playerId, int amount, bool respectMax) override;
  void AddHydrogenFromMiningToPlayer(int64_t playerId, int amount, int64_t solarSystemId) override;
  void RefreshSolarSystemDependentPlayerParameters(int64_t playerId, int64_t solarSystemId, int bcChangePerHr,
                                                   int maxBCStorage, int fuelPerHr, int fuelStorage, int diplomacySlots,
                                                   int planetsColonized, int numShipsSupported, int sectorsUnlocked,
                                                   bool hasBuiltWhiteStarScanner,
                                                   bool hasBuiltBlueStarScanner) override;
  void PostProcessCommand(LogicCommand& cmd, bool succeeded) override;
  void RefreshAchievementProgressForPlayer(int64_t playerId, UnlockType achievementType, int refreshAmount) override;
};
