#pragma once

#include "client/dialogs/missions/bluestarrewards.h"
#include "client/dialogs/missions/pages.h"
#include "client/ui/dialog.h"
#include "client/ui/lists.h"
#include "logic/world/components/shipproductioncomponent.h"

/// The blue star scanner: the player sends one of the battleships that are docked there into a match, goes to its star,
/// and reads his place and what it has brought. Without a battleship he can build one again that he has sent before.
class BlueStarDialog : public Dialog<BlueStarDialog> {
 public:
  void Show(const LogicSpaceBuilding& scanner);
  /// Of a match that is over, until he has read it.
  static bool HasNewResult();

  N View() override;
  void OnUpdate() override;

 private:
  enum Areas { Scan, NoShip, Searching, StarFound, LastResult };
  Areas GetArea() const;
  N ScanView();
  N NoShipView();
  N StarFoundView();
  N LastResultView();

  std::vector<const LogicCapitalShip*> GetCommitableShips() const;
  const LogicCapitalShip* GetChosenShip() const;
  void OnScrollShipClicked(int step);
  void ShowShip(const LogicCapitalShip& ship);
  void ShowPreviousDesigns();
  void OnSearchClicked();
  void ShowLastResult() const;

  int m_scannerId = -1, m_shipSelectedIdx = 0;
  std::vector<std::pair<int, int>> m_shownModules;  // rows and levels

  Ref<InfoPopupWithDim> m_hints;
  Ref<FadingPages> m_pages;
  Widget m_previous, m_next, m_shipPicture, m_shipName, m_shipLevel, m_modules, m_stake, m_overflow;
  Ref<BlueStarRewards> m_possibleRewards, m_rewards;
  Widget m_designArea;
  Ref<ScrollArea2> m_designs;
  RunningSearch m_search;
  FoundStar m_star;
  Widget m_isOut, m_place;
  Ref<ReplayButtons> m_replay;
};

/// A battleship that the player has sent before, with its modules. A press builds it again.
class ShipDesignItem : public Panel {
 public:
  using Design = LogicShipProductionComponent::LogicPredeterminedShipType;
  void SetDesign(const Design& design);

  N View() override;

 private:
  void OnButtonPressed() const;

  Design m_design;
  Widget m_picture, m_modules, m_price;
};
