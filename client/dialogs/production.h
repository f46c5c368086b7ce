#pragma once

#include "client/dialogs/shipdesign.h"
#include "client/ui/dialog.h"
#include "client/ui/lists.h"
#include "client/ui/pagebeside.h"

/// What can be built: ships at a shipyard, or space buildings from a planet.
class ProductionDialog : public Dialog<ProductionDialog> {
 public:
  void Show(const LogicGameObject& builder);
  bool IsAbout(const LogicGameObject& builder) const;
  /// A ship has been ordered: no other until the star system has answered.
  bool WaitingForItemConfirmation = false;

  /// What builds it, or the way back to that. Its line comes into view once.
  Widget ScrollToAndReturnButton(const LogicData& row);

  void ShowUpgradeShipDesignArea(const LogicCapitalShipData& ship);
  void HideUpgradeShipDesignArea() { m_pages.IsOpen = false; }
  void OnBackButtonPressed() override;

  N View() override;
  void OnUpdate() override;

 private:
  void ShowShips(const LogicSpaceBuilding& shipyard);
  void ShowBuildings(const LogicPlanet& planet);

  int m_builderId = -1;
  bool m_hasScrolledToTutorialItem = false;
  Widget m_slots, m_capacity, m_starterPack;
  Ref<ScrollArea2> m_items;
  PageBeside m_pages;
  Ref<UpgradeShipDesignArea> m_design;
  Ref<InfoPopupWithDim> m_hints;
};

/// A ship or a building that the dialog offers. A press on a locked one tells why it is locked.
class ProductionListItem : public Panel {
 public:
  void SetSpaceship(const LogicCapitalShipData& ship, const LogicSpaceBuilding& shipyard);
  void SetSpaceBuilding(const LogicSpaceBuildingData& building, const LogicPlanet& planet);
  Widget BuildButton;

  N View() override;
  void OnUpdate() override;

 private:
  void ShowRow(const LogicData& row, const std::string& picture, int price);
  std::string GetNumBuilt() const;
  std::string GetLockedMessage() const;  // empty: it can be ordered
  bool HasSlot() const;
  bool IsDim() const;
  void ShowUpgradeButton() const;
  void OnButtonClicked() const;
  void OrderShip() const;
  void PlaceBuilding() const;

  const LogicCapitalShipData* m_ship = nullptr;
  const LogicSpaceBuildingData* m_building = nullptr;
  int m_builderId = -1, m_cost = 0;
  Widget m_picture, m_name, m_description, m_price, m_timeArea, m_time, m_numBuilt, m_upgrade, m_upgradeProgress;
};
