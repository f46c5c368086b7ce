#pragma once

#include "client/dialogs/modules/upgradepage.h"
#include "client/ui/dialog.h"
#include "client/ui/hints.h"
#include "client/ui/lists.h"
#include "client/ui/pagebeside.h"

/// All kinds of modules, with the blueprints that the player has of each. A press on one shows what it does, and what
/// its next level brings.
class TechnologyDialog : public Dialog<TechnologyDialog> {
 public:
  void ShowUpgradePage(const LogicModuleData& module);
  void HideUpgradePage() { m_pages.IsOpen = false; }
  /// None while the list of modules shows.
  const ModuleUpgradePage* GetUpgradePage() const { return m_pages.IsOpen ? m_page.Get() : nullptr; }
  Widget GetTile(const LogicModuleData& module) const;
  void OnBackButtonPressed() override;

  /// How many modules wait for research that he has not seen here yet.
  static int CountNewUpgrades(const LogicHumanPlayer& player);

  N View() override;
  void OnUpdate() override;

 protected:
  void InitializeDialog() override;

 private:
  Widget m_title;
  Ref<InfoPopupWithDim> m_hints;
  PageBeside m_pages;
  Ref<ScrollArea2> m_categories;
  Ref<ModuleUpgradePage> m_page;
};

/// A kind of module.
class ModuleBlueprintsItem : public Panel {
 public:
  void SetModule(const LogicModuleData& module);
  const LogicModuleData* GetModule() const { return m_module; }

  N View() override;
  void OnUpdate() override;

 private:
  void ShowProgress(int level, int blueprints) const;

  const LogicModuleData* m_module = nullptr;
  Widget m_icon, m_level, m_bar, m_progress;
};
