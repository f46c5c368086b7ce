#include "logic/core/datatables.h"
#include "logic/ships/moduledata.h"
#include "logic/ships/shipdata.h"
#include "server/gameserver.h"
#include "server/handlers.h"
#include "server/research.h"

static void Handle(Player& player, LogicMessageStartModuleUpgrade& m) {
  Research::StartModule(player, LogicDataTables::Instance->m_lstModuleData[m.ModuleIndex]);
}

static void Handle(Player& player, LogicMessageFinishModuleUpgradeNow&) { Research::FinishModuleNow(player); }

static void Handle(Player& player, LogicMessageUpgradeShipDesign& m) {
  Research::StartShipDesign(player, LogicDataTables::Instance->m_lstShipData[m.ShipDataIndex], m.LevelToUpgradeTo,
                            m.Cost);
}

static void Handle(Player& player, LogicMessageFinishShipDesignNow&) { Research::FinishShipDesignNow(player); }

bool HandleProgress(Player& player, LogicMessage& message) { return HandleMessage(player, message); }
