#pragma once

#include "client/dialogs/statlist.h"
#include "client/dialogs/upgradefoot.h"

/// A page of the shipyard: what the next level of a ship's design brings, and the way to it.
class UpgradeShipDesignArea : public Panel {
 public:
  explicit UpgradeShipDesignArea(std::function<void()> back) : m_back(std::move(back)) {}
  void SetShipDesign(const LogicCapitalShipData& ship, const Ref<InfoPopupWithDim>& hints);
  Widget BackButton;

  N View() override;
  void OnUpdate() override;

 private:
  void ShowNextLevel();
  static bool CanUpgrade(const LogicCapitalShipData& ship);
  static void OnFinishNowClicked();

  const std::function<void()> m_back;
  const LogicCapitalShipData* m_ship = nullptr;
  int m_lastLevelDisplayed = -1;
  Ref<InfoPopupWithDim> m_hints;
  Widget m_title, m_prompt, m_previousPicture, m_nextPicture;
  Ref<ScrollArea2> m_stats;
  Ref<UpgradeFoot> m_foot;
};

/// The look of a ship's design at a level that counts from 0.
std::string GetShipIcon(const LogicCapitalShipData& ship, int level);
/// A module of a ship or a design, with its level at the corner. Levels count from 0.
N FittedModule(const LogicModuleData& module, int level, float size);
