#pragma once

#include "client/player/spendbutton.h"
#include "client/ui/controls.h"
#include "client/ui/dialog.h"
#include "client/ui/hints.h"
#include "client/ui/lists.h"
#include "client/view/object.h"
#include "logic/commands/command.h"

/// All that can be told of an object of the shown star, and what its owner can do with it. Of a planet or a building
/// also what its next level brings, with the order for it.
class ClientObjectInfoDialog : public Dialog<ClientObjectInfoDialog> {
 public:
  void Show(ClientObject& object, bool isUpgradeScreen);
  void RefreshObjectName();
  Widget GetUpgradeButton() const { return m_upgrade->Root; }
  Widget GetModulesButton() const { return m_editModules; }

  bool UpgradeMode = false;
  bool QuickMode = false;  // set before: it only shows, as long as the player presses hard
  Ref<ClientObject> ObjectToShowInfoFor;

  N View() override;

 protected:
  void InitializeDialog() override;
  void OnUpdate() override;

 private:
  void ShowTexts(const ClientObject& object);
  void ShowRows(const ClientObject& object);
  void KeepRowsTrue();
  void ShowModules(const LogicCapitalShip& ship);
  void ShowButtons(const ClientObject& object);
  void ShowUpgrade(const ClientObject& object);
  void OfferUpgrade(int price, int seconds, const std::string& item, std::function<CommandRef()> make);

  void OnChangeNameClicked();
  void OnRepairPressed() const;
  void OnEditModulesPressed();
  void OnAbandonPressed();

  static constexpr float TransitionFadeTime = 0.15f, RowsRefreshTime = 0.5f;

  Widget m_content, m_portrait, m_subtitle, m_description, m_modules;
  Widget m_shipButtons, m_editModules, m_repair, m_buttons, m_rename, m_abandon, m_upgradeArea, m_upgradeTime;
  Ref<SpendButton> m_upgrade;
  Ref<ScrollArea2> m_stats;
  Ref<InfoPopupWithDim> m_hints;
  float m_age = 0, m_rowsAge = 0, m_initialPointerY = 0;
};

/// What the buttons for information and upgrades do. That of the other page changes to it.
void ToggleObjectInfo(ClientObject& object, bool isUpgradeScreen);

/// For crystals.
void RepairNow(const LogicCapitalShip& ship);
