#pragma once

#include "client/dialogs/missions/pages.h"
#include "client/player/spendbutton.h"
#include "client/ui/controls.h"
#include "client/ui/dialog.h"
#include "logic/fwd.h"

/// The red star scanner: the player chooses a level and searches, goes to the star that was found, and reads how its
/// mission ended.
class RedStarDialog : public Dialog<RedStarDialog> {
 public:
  void Show(const LogicSpaceBuilding& scanner);
  /// Of a mission that is over, until he has read it.
  static bool HasNewResult();
  Widget GetSearchButton() const { return GetArea() == Scan ? m_searchButton->Root : Widget(); }
  /// Of the last result, which stands before the next search.
  Widget GetDismissButton() const { return GetArea() == LastResult ? m_dismiss : Widget(); }

  N View() override;
  void OnUpdate() override;

 private:
  enum Areas { Scan, Searching, StarFound, LastResult };
  static Areas GetArea();
  N ScanView();
  N SearchingView();
  N StarFoundView();
  N LastResultView();

  void ShowScan();
  std::string DescribeInfluence() const;
  void ModifyStarLevel(int diff);
  bool MaySearch() const;
  void SendSearch() const;

  void ShowSearch() const;
  void ShowStar() const;
  static void OnArchiveClicked();
  void ShowLastResult() const;

  int m_scannerId = -1, m_pickedRedStarLevel = 0;
  bool m_privateMatch = false;

  Ref<FadingPages> m_pages;
  Widget m_pickLevel, m_lower, m_level, m_higher, m_influence;
  Widget m_allianceSearch, m_searchType, m_searchTypeInfo, m_joinAlliance;
  Ref<SpendButton> m_searchButton;
  Widget m_searchLevel;
  RunningSearch m_search;
  FoundStar m_star;
  Widget m_archive, m_score, m_result, m_dismiss;
  Ref<ReplayButtons> m_replay;
};
