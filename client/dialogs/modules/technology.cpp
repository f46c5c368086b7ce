#include "client/dialogs/modules/technology.h"

#include "base/clock.h"
#include "client/player/queries.h"
#include "client/player/settings.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"

static constexpr struct {
  std::string_view Title;
  ModuleSlotType SlotType;
} c_categories[] = {{"TID_MODULE_BLUEPRINTS_LIST_CATEGORY_TRADE", ModuleSlotType::Trade},
                    {"TID_MODULE_BLUEPRINTS_LIST_CATEGORY_MINING", ModuleSlotType::Mining},
                    {"TID_MODULE_BLUEPRINTS_LIST_CATEGORY_WEAPONS", ModuleSlotType::Weapon},
                    {"TID_MODULE_BLUEPRINTS_LIST_CATEGORY_SHIELDS", ModuleSlotType::Shield},
                    {"TID_MODULE_BLUEPRINTS_LIST_CATEGORY_SUPPORT", ModuleSlotType::Support}};

N TechnologyDialog::View() {
  const auto explain = [this] {
    m_hints->ShowHintText(Loc("TID_MODULE_BLUEPRINTS_INFO"), Loc("TID_MODULE_BLUEPRINTS_DLG_TITLE"));
  };
  N title = row(gap(), txt("", "small").as(m_title), img("RadialIcon_Info", 32).tint("cyan"), gap()).gap(12);
  N list = col(btn(explain, title.h(56)).name("explain"), List(m_categories, 20).grow()).gap(16);
  return WithHints(
      m_hints, Window("TID_MODULE_BLUEPRINTS_DLG_TITLE", m_pages.View(std::move(list), Build(m_page)).h(1300).grow()));
}

static bool IsReadyForResearch(const LogicHumanPlayer& player, const LogicModuleData& module) {
  int price = 0;
  return player.TechManager.CanStartModuleUpgrade(module, price) && player.EconomyManager.GetStoredBC() >= price;
}

/// The level that research leads to, counted as players do.
static int GetNextLevel(const LogicHumanPlayer& player, const LogicModuleData& module) {
  return player.TechManager.GetModuleUnlockLevel(module.m_dataIndex) + 2;
}

int TechnologyDialog::CountNewUpgrades(const LogicHumanPlayer& player) {
  std::vector<int>& seen = ClientSettingsManager::Instance->Values.SeenModuleLevels;
  const auto& rows = LogicDataTables::Instance->m_lstModuleData;
  seen.resize(rows.size());
  return int(std::ranges::count_if(rows, [&](const LogicModuleData& module) {
    return seen[module.m_dataIndex] < GetNextLevel(player, module) && IsReadyForResearch(player, module);
  }));
}

static void MarkUpgradesAsSeen(const LogicHumanPlayer& player) {
  if (TechnologyDialog::CountNewUpgrades(player) == 0) return;
  ClientSettingsManager& settings = *ClientSettingsManager::Instance;
  for (const LogicModuleData& module : LogicDataTables::Instance->m_lstModuleData)
    if (IsReadyForResearch(player, module))
      settings.Values.SeenModuleLevels[module.m_dataIndex] = GetNextLevel(player, module);
  settings.SaveSettings();
}

/// Those that are found first come first.
static std::vector<const LogicModuleData*> FindModulesOf(ModuleSlotType type) {
  std::vector<const LogicModuleData*> modules;
  for (const LogicModuleData& module : LogicDataTables::Instance->m_lstModuleData)
    if (module.SlotType == type && !module.Hide) modules.push_back(&module);
  std::ranges::stable_sort(modules, {}, &LogicModuleData::AwardLevel);
  return modules;
}

void TechnologyDialog::InitializeDialog() {
  ScaleVerticallyToFitWithTutorial = true;
  Dialog::InitializeDialog();
  const LogicHumanPlayer& player = *LocalPlayer();
  const auto& rows = LogicDataTables::Instance->m_lstModuleData;
  m_title.SetText(ReplaceColorBlock(Loc("TID_MODULE_BLUEPRINTS_TITLE", player.TechManager.NumModulesFound(),
                                        std::ranges::count(rows, false, &LogicModuleData::Hide)),
                                    FindColour("BluePreset_Light")));

  int inResearch = -1, ready = -1;
  for (int i = 0; const auto& category : c_categories) {
    const Widget box = Add(m_categories->Container, col(Heading(category.Title)).gap(12));
    const Widget tiles = Add(box, wrap().cell(178).gap(14));
    for (const LogicModuleData* const module : FindModulesOf(category.SlotType)) {
      Make<ModuleBlueprintsItem>(tiles)->SetModule(*module);
      if (module == player.TechManager.ModuleUnderResearch) inResearch = i;
      if (ready == -1 && IsReadyForResearch(player, *module)) ready = i;
    }
    ++i;
  }
  if (const int shown = inResearch != -1 ? inResearch : ready; shown != -1) m_categories->ScrollToItem(shown, 0.25f);
  MarkUpgradesAsSeen(player);
}

Widget TechnologyDialog::GetTile(const LogicModuleData& module) const {
  for (size_t i = 0; i < m_categories->Container.ItemCount(); ++i) {
    const Widget tiles = m_categories->Container.Item(i).Item(1);
    for (size_t j = 0; j < tiles.ItemCount(); ++j)
      if (tiles.Item(j).As<ModuleBlueprintsItem>()->GetModule() == &module) return tiles.Item(j);
  }
  return {};
}

// The page beside the list

void TechnologyDialog::ShowUpgradePage(const LogicModuleData& module) {
  m_page->SetModule(module);
  m_pages.Open();
}

void TechnologyDialog::OnBackButtonPressed() {
  if (m_pages.IsOpen) HideUpgradePage();
  else Dialog::OnBackButtonPressed();
}

void TechnologyDialog::OnUpdate() {
  Dialog::OnUpdate();
  m_pages.Update();
}

// One module and its blueprints

N ModuleBlueprintsItem::View() {
  constexpr vec2 corner{1, 0};
  N level = stack(txt("", "number").size(28).as(m_level)).pad(8, 2).frame("frame/chip");
  N picture = stack(img("modules/Battery", 104).as(m_icon), level.place({corner, corner, corner, {12, 0}, {}}));
  N face = col(row(gap(), picture.w(104).h(104), gap()), N().h(10).frame("frame/bar").as(m_bar),
               txt("", "small").size(28).align(0.5f).as(m_progress));
  return btn(
             [this] {
               if (TechnologyDialog::Instance) TechnologyDialog::Instance->ShowUpgradePage(*m_module);
             },
             face.gap(8).h(184).pad(12, 12))
      .frame("frame/tile");
}

void ModuleBlueprintsItem::SetModule(const LogicModuleData& module) {
  m_module = &module;
  Root.Get()->Name = module.m_name;
  m_icon.SetLook("modules/" + module.Icon);
}

void ModuleBlueprintsItem::OnUpdate() {
  const LogicHumanPlayer& player = *LocalPlayer();
  const LogicTechManager& tech = player.TechManager;
  const int level = tech.GetModuleUnlockLevel(m_module->m_dataIndex);
  const int blueprints = tech.GetBlueprintsForModule(m_module->m_dataIndex);
  const bool isInResearch = tech.ModuleUnderResearch == m_module;
  int price = 0;
  const bool canStart = blueprints > 0 && tech.CanStartModuleUpgrade(*m_module, price);
  const bool isReady = canStart && (level == -1 || player.EconomyManager.GetStoredBC() >= price);
  const float pulse = 0.5f + 0.5f * std::max(0.f, float(std::sin(3 * Clock::The().Now)));
  m_icon.SetAlpha(isInResearch ? pulse : level >= 0 ? 1 : blueprints > 0 ? 0.5f : 0.25f);
  m_level.SetText(std::to_string(level + 1));
  Widget(m_level.Get()->Parent).Show(level >= 0);
  Root.SetTint(FindColour(isReady || isInResearch ? "green" : level >= 0 ? "own" : "edge"));
  ShowProgress(level, blueprints);
}

/// Of its research, or of the blueprints for its next level.
void ModuleBlueprintsItem::ShowProgress(int level, int blueprints) const {
  const LogicTechManager& tech = LocalPlayer()->TechManager;
  const bool hasNext = level + 1 < m_module->m_levels;
  m_bar.Show(blueprints > 0 && hasNext);
  m_progress.Show(blueprints > 0);
  if (tech.ModuleUnderResearch == m_module) {
    const int seconds = tech.Client_GetSecondsRemainingForResearch();
    m_bar.SetFill(1 - Fraction(float(seconds), float(m_module->UnlockTime[level + 1])));
    return m_progress.SetText(Duration(seconds, true));
  }
  const int needed = m_module->UnlockBlueprints[level + 1];
  m_bar.SetFill(Fraction(float(blueprints), float(needed)));
  m_progress.SetText(hasNext ? AmountOf(blueprints, needed) : Amount(blueprints));
}
