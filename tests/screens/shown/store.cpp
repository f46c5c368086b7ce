#include "client/dialogs/store/store.h"

#include "client/player/queries.h"
#include "logic/players/humanplayer.h"
#include "tests/screens/shown/home.h"

static void GiveStorages(LogicHumanPlayer& player) {
  player.EconomyManager.MaxBCStorage = 60000, player.EconomyManager.MaxFuelStorage = 20000;
}

static const Screen s_store{"store", [](Widget at) {
                              Make<ShownHome>(at);
                              GiveStorages(*LocalPlayer());
                              Make<IAPDialog>(at);
                            }};
static const Screen s_fullStore{"store-full", [](Widget at) {
                                  Make<ShownHome>(at);
                                  LogicHumanPlayer& player = *LocalPlayer();
                                  GiveStorages(player);
                                  player.BoosterPackExpireTime = 0;
                                  player.ClaimedDec18CrystalShipmentPack = true;
                                  player.EconomyManager.m_StoredBC = player.EconomyManager.MaxBCStorage;
                                  player.EconomyManager.m_storedFuel = player.EconomyManager.MaxFuelStorage * 7 / 10;
                                  Make<IAPDialog>(at);
                                }};
