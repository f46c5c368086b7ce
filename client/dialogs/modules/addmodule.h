#pragma once

#include "client/ui/dialog.h"
#include "client/ui/lists.h"
#include "logic/fwd.h"

/// What can be put into a slot of a ship. A press on a line installs that module, or takes out the one that is there.
class AddModuleDialog : public Dialog<AddModuleDialog> {
 public:
  void Show(const LogicModuleSlot& slot);
  /// Its line, if it can be installed there.
  Widget GetLine(const LogicModuleData& module) const;

  N View() override;

 private:
  Ref<ScrollArea2> m_modules;
};

/// A line of it.
class InstallModuleItem : public Panel {
 public:
  void SetModule(const LogicModuleData& module, const LogicModuleSlot& slot, bool isForUninstall);
  bool Installs(const LogicModuleData& module) const { return m_module == &module; }

  N View() override;
  void OnUpdate() override;

 private:
  void ShowLevel(const LogicModuleData& module);
  void OnButtonClicked() const;

  int m_shipId = -1, m_slotIndex = -1, m_level = 0;
  const LogicModuleData* m_module = nullptr;  // none: the slot is emptied
  Widget m_picture, m_title, m_levelText, m_description, m_removal, m_priceArea, m_price;
};
