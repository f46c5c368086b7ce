#include "server/progress.h"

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

static void Handle(Player& player, LogicMessageClaimGoal& m) { Progress::ClaimGoal(player, m.GoalIndex); }

static void Handle(Player& player, LogicMessageReplaceGoal& m) { Progress::ReplaceGoal(player, m.SlotIndex); }

static void Handle(Player& player, LogicMessageClaimAchievement& m) {
  Progress::ClaimAchievement(player, m.m_achievementId);
}

static const Topic s_topic(HandleMessage<Player>);
