#pragma once

#include "client/ui/dialog.h"
#include "logic/fwd.h"

/// The modules of a ship, each in its place on the ship. The player selects a slot, reads what is in it, and fits
/// another module.
class ShipUpgradeDialog : public Dialog<ShipUpgradeDialog> {
 public:
  void Show(const LogicCapitalShip& ship);
  /// The selected one is selected no longer.
  void SetSelectedSlot(int index);
  int GetSelectedSlot() const { return m_selectedSlot; }
  int GetShipId() const { return m_shipId; }
  Widget GetSlot(int index) const { return m_slots.Item(size_t(index)); }
  Widget GetInstallButton() const { return m_install; }

  N View() override;
  void OnUpdate() override;

 private:
  void ShowShip(const LogicCapitalShip& ship) const;
  void ShowSlot(const LogicModuleSlot* slot) const;
  void OnInstallClicked() const;

  int m_shipId = -1, m_selectedSlot = -1;
  Widget m_ship, m_slots, m_title, m_level, m_description, m_install, m_technology;
};

/// A place on the ship, with the module that is in it.
class ModuleSlot : public Panel {
 public:
  void SetSlot(const LogicModuleSlot& slot, bool isSelected);

  N View() override;
  void OnUpdate() override;

 private:
  int m_index = -1;
  bool m_isSelected = false;
  float m_mark = 0;  // how far it is drawn
  Widget m_picture, m_ring;
};
