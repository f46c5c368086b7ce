#include "client/dialogs/modules/upgradepage.h"

#include "client/dialogs/modules/modulestats.h"
#include "client/dialogs/modules/technology.h"
#include "client/player/orders.h"
#include "client/player/queries.h"
#include "client/ui/hints.h"
#include "client/ui/messages.h"
#include "logic/core/datatables.h"
#include "logic/missions/artifactdata.h"
#include "logic/players/humanplayer.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/progress.h"

N ModuleUpgradePage::View() {
  const auto back = [] {
    if (TechnologyDialog::Instance) TechnologyDialog::Instance->HideUpgradePage();
  };
  const auto star = [](std::string_view name, Ref<Checkbox>& box, Widget& area) {
    return row(txt(name, "small"), Build(box)).gap(16).as(area);
  };
  N level = stack(txt("", "number").size(30).as(m_level), img("icons/lock", 40).tint("mist").as(m_locked));
  N texts = col(row(txt("", "strong").fit(28).as(m_title).grow(), std::move(level)).gap(16),
                txt("", "small").wrap().as(m_description));
  N head = row(WithTooltip(IconButton("icons/previous", "edge", back), Loc("TID_UI_BACK")).name("back").as(BackButton),
               img("modules/Battery", 120).as(m_icon), texts.gap(8).grow());
  N stars = row(gap(), star("TID_WHITE_STAR", m_white, m_whiteArea), star("TID_BLUE_STAR", m_blue, m_blueArea));

  return col(head.gap(20), txt("", "small").wrap().as(m_advice), stars.gap(40).as(m_stars),
             txt("", "small").ink("gold").wrap().align(0.5f).as(m_hint), List(m_stats).grow(),
             MakeUpgradeFoot(m_foot, OnFinishUpgradeNowClicked))
      .gap(16);
}

void ModuleUpgradePage::OnAwake() {
  const LogicSolarSystem* const system = CurrentSolarSystem();
  m_white->SetChecked(system && system->IsWhiteStar(), true);
  m_blue->SetChecked(system && system->IsBlueStar(), true);
  m_white->OnToggleChanged = [this](bool) { m_blue->SetChecked(false); };
  m_blue->OnToggleChanged = [this](bool) { m_white->SetChecked(false); };
}

void ModuleUpgradePage::SetModule(const LogicModuleData& module) {
  m_module = &module;
  m_icon.SetLook("modules/" + module.Icon);
  m_title.SetTextId(module.TID);
  m_description.SetText(DescribeModule(module));
  m_advice.SetText(AdviseOnModule(module));
  m_advice.Show(!m_advice.GetText().empty());
  m_foot->Start->IsSpendValidCallback = [&module] { return CanStartResearch(module); };
  m_foot->Start->SpendSuccessCallback = [&module] {
    LogicMessageStartModuleUpgrade request;
    request.ModuleIndex = module.m_dataIndex;
    int price = 0;
    if (LocalPlayer()->TechManager.CanStartModuleUpgrade(module, price))
      Buy(request, {LogicCommand::Price::Credits, price});
  };
  m_stats->ScrollTo(0, 0);
  OnUpdate();
}

/// The first artifact that holds such blueprints. Empty: none does.
static std::string GetUnlockHintText(const LogicModuleData& module) {
  const LogicArtifactData* first = nullptr;
  for (const LogicArtifactData& artifact : LogicDataTables::Instance->m_lstArtifactData)
    if (std::ranges::count(artifact.BlueprintTypes, module.SlotType) > 0 &&
        artifact.MaxModuleLevelToAward >= module.AwardLevel &&
        (!first || artifact.MaxModuleLevelToAward <= first->MaxModuleLevelToAward))
      first = &artifact;
  return first ? Loc("TID_MODULE_BLUEPRINTS_LOCKED_MODULE_INFO", Loc(first->TID)) : "";
}

void ModuleUpgradePage::OnUpdate() {
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!m_module || !player) return;
  const int level = player->TechManager.GetModuleUnlockLevel(m_module->m_dataIndex);
  const bool isFound = player->TechManager.GetBlueprintsForModule(m_module->m_dataIndex) > 0;
  const bool hasNext = level + 1 < m_module->m_levels;
  const bool hasWhite = isFound && m_module->ShowWSInfo && player->HasAccessToWhiteStars;
  const bool hasBlue = isFound && m_module->ShowBSInfo && player->HasAccessToBlueStars;
  m_icon.SetAlpha(isFound ? 1 : 0.5f);
  m_level.SetText(Loc("TID_MODULE_LEVEL_INDICATOR", level + 1));
  m_level.Show(level >= 0);
  m_locked.Show(level < 0);
  m_whiteArea.Show(hasWhite);
  m_blueArea.Show(hasBlue);
  m_stars.Show(hasWhite || hasBlue);
  m_stats->Root.SetAlpha(isFound ? 1 : 0);
  m_hint.Show(!isFound || !hasNext);
  m_hint.SetText(isFound ? Loc("TID_UI_FULLY_RESEARCHED") : GetUnlockHintText(*m_module));
  m_foot->Root.Show(isFound && hasNext);
  if (isFound) ShowStats(level);
  if (isFound && hasNext) ShowResearch(level);
}

void ModuleUpgradePage::ShowStats(int level) const {
  const LogicTechManager& tech = LocalPlayer()->TechManager;
  const bool isNextNear = tech.ModuleUnderResearch == m_module ||
                          tech.GetBlueprintsForModule(m_module->m_dataIndex) >= m_module->UnlockBlueprints[level + 1];
  const int star = m_module->ShowWSInfo && m_white->IsChecked()  ? 2
                   : m_module->ShowBSInfo && m_blue->IsChecked() ? 3
                                                                 : 0;
  InfoRows rows(level >= 0 && level + 1 < m_module->m_levels && isNextNear);
  AddModuleStats(*m_module, std::max(level, 0), star, rows);
  ::ShowStats(m_stats, rows);
}

// Research

void ModuleUpgradePage::ShowResearch(int level) const {
  const LogicTechManager& tech = LocalPlayer()->TechManager;
  const int blueprints = tech.GetBlueprintsForModule(m_module->m_dataIndex);
  const int needed = m_module->UnlockBlueprints[level + 1], time = m_module->UnlockTime[level + 1];
  if (tech.ModuleUnderResearch == m_module) {
    const int seconds = tech.Client_GetSecondsRemainingForResearch();
    return m_foot->ShowRunning(seconds, time, Globals().GetNumPremiumCurrencyForTime(seconds));
  }
  m_foot->ShowNext(time);
  m_foot->SetProgress(Fraction(float(blueprints), float(needed)), AmountOf(blueprints, needed));
  m_foot->Start->SetTitle(level < 0 ? "TID_MODULE_DETAILS_UNLOCK_BUTTON" : "TID_UPGRADE_BUTTON");
  m_foot->Start->SetPrice(m_module->UnlockPrice[level + 1], "mod_upg_" + std::to_string(m_module->m_dataIndex));
}

bool ModuleUpgradePage::CanStartResearch(const LogicModuleData& module) {
  const auto refuse = [](std::string_view reason) {
    AddHUDMessage(reason, true);
    return false;
  };
  const LogicHumanPlayer& player = *LocalPlayer();
  const LogicTechManager& tech = player.TechManager;
  const int next = tech.GetModuleUnlockLevel(module.m_dataIndex) + 1;
  const int missing = module.UnlockBlueprints[next] - tech.GetBlueprintsForModule(module.m_dataIndex);
  if (missing > 0) return refuse(Loc("TID_MODULE_UPGRADE_NEEDS_BLUEPRINTS", missing));
  if (tech.ModuleUnderResearch) return refuse(Loc("TID_MODULE_CANT_UPGRADE_OTHER_IN_PROGRESS"));
  return module.UnlockPrice[next] <= player.EconomyManager.MaxBCStorage || refuse(Loc("TID_CMD_FAILED_RESOURCE_LIMIT"));
}

void ModuleUpgradePage::OnFinishUpgradeNowClicked() {
  const int price =
      Globals().GetNumPremiumCurrencyForTime(LocalPlayer()->TechManager.Client_GetSecondsRemainingForResearch());
  ShowConfirmCurrencySpendDialog(Crystals, price, 0, Loc("TID_MODULE_SPEED_UP_CONFIRM"), [price](std::string_view) {
    LogicMessageFinishModuleUpgradeNow request;
    if (CheckForPremiumCurrencySpend(price)) Buy(request, {LogicCommand::Price::Crystals, price});
  });
}
