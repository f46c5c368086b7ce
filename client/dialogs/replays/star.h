#pragma once

#include "client/dialogs/players/playerlevel.h"
#include "client/ui/controls.h"
#include "client/ui/dialog.h"
#include "client/ui/lists.h"
#include "client/ui/tabs.h"
#include "logic/world/systemlog.h"

class BlueStarPlayerStandingItem;

/// What there is to know about the shown star: what is to be found or how its match has ended, and what has happened.
class StarDialog : public Dialog<StarDialog> {
 public:
  enum Tabs { Info, Log };
  void ShowTab(int tab) const { m_tabs->SetCurrentPage(tab); }
  void AddLogEntry(const LogicStarSystemLogEntry& entry);

  N View() override;
  void OnUpdate() override;

 protected:
  void InitializeDialog() override;

 private:
  enum Areas { OwnHome, OtherHome, RedStar, BlueStar, WhiteStar, NumAreas };

  void ShowHome(const LogicSolarSystem& star);
  void ShowFinalStandings(const LogicSolarSystem& star);

  Ref<TabContainer> m_tabs;
  Widget m_type, m_picture, m_areas[NumAreas];
  Widget m_explored, m_exploredBar, m_credits, m_hydrogen;
  bool m_hasTotals = false;  // they stay as they were when the dialog opened
  Ref<Checkbox> m_bombers;
  Widget m_bombersArea, m_matchInfo, m_standings, m_noWinner, m_doubleRelics, m_timeMachine;
  Ref<ScrollArea2> m_log;
  Widget m_noEntries;
};

/// Somebody's place in a blue star that is over.
class BlueStarPlayerStandingItem : public Panel {
 public:
  /// Without a player it was a ship of nobody's.
  void SetElement(int position, const LogicPlayerInfo* player);

  N View() override;

 private:
  std::optional<LogicPlayerInfo> m_player;
  PopupToggle m_actions;
  Ref<PlayerLevelIndicator> m_level;
  Widget m_position, m_ship, m_name;
};

/// Something that has happened in the star, with who did it and how long ago.
class StarLogItem : public Panel {
 public:
  void SetEntry(const LogicStarSystemLogEntry& entry);

  N View() override;
  void OnUpdate() override;

 private:
  LogicStarSystemLogEntry m_entry;
  Widget m_icon, m_player, m_level, m_description, m_age;
};
