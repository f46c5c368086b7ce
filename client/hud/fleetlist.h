#pragma once

#include "client/ui/popup.h"
#include "logic/players/records.h"

/// How many ships the player has, and on demand where each of them is. A press on one leads there.
class FleetDisplayHUD : public Panel {
 public:
  N View() override;
  void OnUpdate() override;

 private:
  Widget m_capacity;
  PopupToggle m_list;
};

/// The list: the ships by the star in which they are.
class ShipListPopup : public PopupBase {
 public:
  N View() override;
  void OnUpdate() override;

 private:
  void AddShip(const LogicPlayerShipInventory::PlayerShipInfo& ship);

  std::vector<LogicPlayerShipInventory::PlayerShipInfo> m_shown;
  Widget m_ships;
};
