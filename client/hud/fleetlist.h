#pragma once

#include "client/ui/lists.h"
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
  void ShowShips(const LogicHumanPlayer& player);
  void AddShip(const LogicPlayerShipInventory::PlayerShipInfo& ship);
  void ShowStates() const;

  std::vector<LogicPlayerShipInventory::PlayerShipInfo> m_shown;
  struct State {
    int64_t Star;
    int Ship;
    Widget Text;
  };
  std::vector<State> m_states;
  Ref<ScrollArea2> m_list;
};
