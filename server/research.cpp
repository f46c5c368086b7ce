#include "server/research.h"

#include "logic/commands/server/server.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/artifactdata.h"
#include "logic/players/achievementdata.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/shipdata.h"
#include "net/messages/answers/account.h"
#include "net/messages/answers/session.h"
#include "server/gameserver.h"

/// Tells all systems with ships of a player what he has learnt. Each gets a copy, for its recording keeps it with the
/// time when it ran there.
template <class News> static void TellFleet(Player& player, News news) {
  std::set<int64_t> systems;
  for (const auto& ship : player.Data.ShipInventory.AllShips) systems.insert(ship.ShipSystemId);
  news.m_playerId = player.Data.Id;
  for (const int64_t id : systems)
    if (HostedSystem* system = player.Server.FindSystem(id); system && system->TryToWake())
      system->Schedule(std::make_shared<News>(news));
  player.Push();
}

static bool PayCrystals(Player& player, int price) {
  player.Push();
  return player.Data.GetPremiumCurrency() >= price && player.Data.SpendPremiumCurrencyAmount(price);
}

// Modules

void Research::StartModule(Player& player, const LogicModuleData& module) {
  LogicTechManager& tech = player.Data.TechManager;
  int price = 0;
  if (!tech.CanStartModuleUpgrade(module, price) || !player.PayCredits(price)) return;
  tech.ModuleUnderResearch = &module;
  player.ResearchEndsAt =
      LogicTime::GetFutureTimestamp(module.UnlockTime[tech.GetModuleUnlockLevel(module.m_dataIndex) + 1]);
}

static void FinishModule(Player& player) {
  LogicTechManager& tech = player.Data.TechManager;
  player.ResearchEndsAt = 0;
  const LogicModuleData* const module = std::exchange(tech.ModuleUnderResearch, nullptr);
  if (!module) return;  // the game's data do not know it any more
  LogicCommandSetPlayerModuleLevel news;
  news.m_applyToPlayerId = player.Data.Id;
  news.m_moduleId = module->m_dataIndex;
  news.m_moduleLevel = ++tech.m_moduleInfos[module->m_dataIndex].UpgradeLevelUnlocked;
  TellFleet(player, news);
}

void Research::FinishModuleNow(Player& player) {
  if (PayCrystals(player, Globals().GetNumPremiumCurrencyForTime(player.Data.TechManager.m_secondsRemainingForUpgrade)))
    FinishModule(player);
}

// Designs of ships

void Research::StartShipDesign(Player& player, const LogicCapitalShipData& ship, int level, int cost) {
  if (!player.PayCredits(cost)) return;
  player.Data.TechManager.CurrentShipBeingUpgraded = ship.m_dataIndex;
  player.Data.TechManager.CurrentUpgradeLevelTarget = level;
  player.ShipDesignEndsAt = LogicTime::GetFutureTimestamp(ship.DesignUpgradeTime[level]);
}

static UnlockType GetAchievement(const LogicCapitalShipData& ship) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  if (&ship == tables.GetTransportShip()) return UnlockType::UpgradeTransportShip;
  return &ship == tables.GetMinerShip() ? UnlockType::UpgradeMinerShip : UnlockType::UpgradeBattleship;
}

static void FinishShipDesign(Player& player) {
  LogicTechManager& tech = player.Data.TechManager;
  const int row = std::exchange(tech.CurrentShipBeingUpgraded, -1);
  const int level = std::exchange(tech.CurrentUpgradeLevelTarget, -1);
  player.ShipDesignEndsAt = 0;
  const LogicCapitalShipData& ship = *LogicDataTables::Instance->GetShipByIndex(row);
  tech.m_unlockededShipLevels[row] = level;
  player.Data.AchievementManager.RefreshAchievementProgress(GetAchievement(ship), level + 1);
  player.Data.GoalManager.UpdateGoal(PlayerGoalType::UpgradeShip, &ship, level, row);

  LogicCommandSetShipsUpgradeLevel news;
  news.PlayerId = player.Data.Id;
  news.UpgradeLevels = tech.m_unlockededShipLevels;
  TellFleet(player, news);
  player.HasNewShipDesign = !player.Line;
  player.SendUpdate();  // the notice closes the dialog, which must not show the old level
  player.Notify(LogicMessageSimpleInfo::ShipDesignUpgradeCompleted);
}

void Research::FinishShipDesignNow(Player& player) {
  if (PayCrystals(player, player.Data.TechManager.GetCrystalCostToFinishShipDesignUpgradeNow()))
    FinishShipDesign(player);
}

void Research::Update(Player& player) {
  const int now = LogicTime::GetCurrentTimestamp();
  if (player.ResearchEndsAt && player.ResearchEndsAt <= now) FinishModule(player);
  if (player.ShipDesignEndsAt && player.ShipDesignEndsAt <= now) FinishShipDesign(player);
}

// Artifacts

/// Modules that an artifact may teach at a level: those that it has not taught yet come first.
static std::vector<const LogicModuleData*> FindModules(const LogicArtifactData& artifact, int awardLevel,
                                                       const std::set<int>& taught) {
  if (!artifact.DirectModuleRefs.empty()) return artifact.DirectModuleRefs;
  std::vector<const LogicModuleData*> modules;
  for (const LogicModuleData& module : LogicDataTables::Instance->m_lstModuleData)
    if (module.AwardLevel == awardLevel && !module.Hide && !module.DoNotAward &&
        std::ranges::count(artifact.BlueprintTypes, module.SlotType))
      modules.push_back(&module);
  std::ranges::stable_sort(modules, {}, [&](const auto* module) { return taught.contains(module->m_dataIndex); });
  return modules;
}

void Research::GiveArtifactRewards(Player& player, const LogicTransportItem& item) {
  const LogicArtifactData& artifact = *item.Artifact;
  const auto getBonus = [&](int amount) { return amount * item.ArtifactYieldBonus / 100; };
  LogicHumanPlayer& data = player.Data;
  std::set<int>& taught = data.ModuleAwardManager.ArtifactToAwardedModulesMap[artifact.m_dataIndex];
  LogicMessageArtifactRewards rewards;

  const auto teach = [&](const LogicModuleData& module, int amount) {
    auto& status = data.TechManager.m_moduleInfos.try_emplace(module.m_dataIndex, 0, -1).first->second;
    const int room = module.UnlockBlueprints[module.m_levels - 1] - status.BlueprintsCollected;
    const int awarded = std::min(amount, room), bonus = std::min(getBonus(awarded), room - awarded);
    if (awarded <= 0) return 0;
    rewards.ModuleBlueprints.push_back({module.m_dataIndex, status.BlueprintsCollected, awarded, bonus});
    status.BlueprintsCollected += awarded + bonus;
    taught.insert(module.m_dataIndex);
    return awarded;
  };
  for (int level = 0; level <= artifact.MaxModuleLevelToAward && level < std::ssize(artifact.BlueprintsMin); ++level) {
    int amount = GameServer::Draw(artifact.BlueprintsMin[level], artifact.BlueprintsMax[level]);
    for (const LogicModuleData* module : FindModules(artifact, level, taught)) {
      if (amount <= 0) break;
      amount -= teach(*module, std::min(amount, Globals().MaxBlueprintsOfOneTypeAwardedEachTime));
    }
  }

  rewards.Gold = GameServer::Draw(artifact.CreditsMin, artifact.CreditsMax);
  rewards.Fuel = GameServer::Draw(artifact.HydrogenMin, artifact.HydrogenMax);
  rewards.XP = artifact.XP;
  rewards.GoldBonus = getBonus(rewards.Gold);
  rewards.FuelBonus = getBonus(rewards.Fuel);
  rewards.XPBonus = getBonus(rewards.XP);
  player.Reward(rewards.Gold + rewards.GoldBonus, rewards.Fuel + rewards.FuelBonus);
  data.XPManager.AddXP(rewards.XP + rewards.XPBonus);
  ++data.AchievementManager.NumArtifactsResearched;
  data.GoalManager.UpdateGoal(PlayerGoalType::ResearchArtifacts, &artifact, 1, 0);
  player.Send(std::move(rewards));
}
