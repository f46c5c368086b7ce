#pragma once

#include "client/player/spendbutton.h"
#include "client/ui/controls.h"
#include "client/ui/dialog.h"
#include "logic/fwd.h"

/// The red star scanner: the player chooses a level and searches, goes to the star that was found, and reads how its
/// mission ended.
class RedStarDialog : public Dialog<RedStarDialog> {
 public:
  void Show(const LogicSpaceBuilding& scanner);

  N View() override;
  void OnUpdate() override;

 private:
  /// What it shows in one state of the mission.
  struct Area {
    Widget Content;
    float Alpha = 0;
    void Fade(bool isShown);
  };
  enum Areas { Scan, Searching, StarFound, LastResult, NumAreas };
  static Areas GetArea();
  N ScanView();
  N SearchingView();
  N StarFoundView();
  N LastResultView();

  void ShowScan() const;
  std::string DescribeInfluence() const;
  void ModifyStarLevel(int diff);
  bool MaySearch() const;
  void SendSearch() const;

  void ShowSearch();
  void ShowNextHint();

  void ShowStar() const;
  static void OnArchiveClicked();

  void ShowLastResult() const;
  static void OnShareReplayClicked();

  static constexpr float TransitionFadeTime = 0.15f;

  int m_scannerId = -1, m_pickedRedStarLevel = 0;
  bool m_privateMatch = false;
  int m_currentScanTextIdx = -1;
  float m_scanningTextTimer = 0;

  std::array<Area, NumAreas> m_areas;
  Widget m_pickLevel, m_level, m_influence, m_allianceSearch, m_searchType, m_searchTypeInfo, m_joinAlliance;
  Ref<SpendButton> m_search;
  Widget m_searchLevel, m_searchTime, m_searchProgress, m_hint;
  Widget m_starName, m_supernova, m_archive;
  Widget m_score, m_result, m_viewReplay, m_shareReplay;
};
