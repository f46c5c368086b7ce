#include "net/client/offlinelistener.h"

#include "logic/commands/command.h"
#include "net/client/clientapplication.h"

static LogicHumanPlayer& LocalPlayer() { return *ClientApplication::Instance->m_localPlayer; }

void OfflineSolarSystemListener::AddXPForPlayer(int64_t, int amount) { LocalPlayer().XPManager.AddXP(amount); }

void OfflineSolarSystemListener::AddResourceFromShipmentForPlayer(int resourceType, int64_t, int amount,
                                                                  bool respectMax) {
  switch (resourceType) {
    case 0: return LocalPlayer().EconomyManager.AddBC(amount, respectMax, true, false);
    case 1: return LocalPlayer().EconomyManager.AddFuel(amount, respectMax, true, false);
    case 2: return LocalPlayer().AddPremiumCurrency(amount);
  }
}

void OfflineSolarSystemListener::AddHydrogenFromMiningToPlayer(int64_t playerId, int amount, int64_t) {
  AddResourceFromShipmentForPlayer(1, playerId, amount, true);
}

void OfflineSolarSystemListener::RefreshSolarSystemDependentPlayerParameters(int64_t, int64_t solarSystemId,
                                                                             int bcChangePerHr, int maxBCStorage,
                                                                             int fuelPerHr, int fuelStorage, int,
                                                                             int planetsColonized,
                                                                             int numShipsSupported, int, bool, bool) {
  LocalPlayer().EconomyManager.SetBCIncomeForSolarSystem(solarSystemId, bcChangePerHr, maxBCStorage, fuelPerHr,
                                                         fuelStorage, planetsColonized, numShipsSupported);
}

void OfflineSolarSystemListener::PostProcessCommand(LogicCommand& cmd, bool succeeded) {
  if (cmd.NeedsPlayerPostProcess()) cmd.PostProcessForPlayer(LocalPlayer(), succeeded);
}

void OfflineSolarSystemListener::RefreshAchievementProgressForPlayer(int64_t, UnlockType achievementType,
                                                                     int refreshAmount) {
  LocalPlayer().AchievementManager.RefreshAchievementProgress(achievementType, refreshAmount);
}
