#pragma once

#include "client/dialogs/statlist.h"
#include "client/dialogs/upgradefoot.h"
#include "logic/ships/moduledata.h"

/// What a kind of module does, and its research: what the next level takes, or how far it is.
class ModuleUpgradePage : public Panel {
 public:
  void SetModule(const LogicModuleData& module);
  const LogicModuleData* GetModule() const { return m_module; }
  Widget BackButton;
  Widget GetStartButton() const { return m_foot->Start->Root; }
  Widget GetFinishButton() const { return m_foot->FinishButton; }

  N View() override;
  void OnAwake() override;
  void OnUpdate() override;

 private:
  void ShowStats(int level) const;
  void ShowResearch(int level) const;
  static bool CanStartResearch(const LogicModuleData& module);
  static void OnFinishUpgradeNowClicked();

  const LogicModuleData* m_module = nullptr;
  Widget m_icon, m_title, m_level, m_locked, m_description, m_advice, m_stars, m_whiteArea, m_blueArea, m_hint;
  Ref<Checkbox> m_white, m_blue;
  Ref<ScrollArea2> m_stats;
  Ref<UpgradeFoot> m_foot;
};
