#pragma once

#include "client/dialogs/players/badge.h"
#include "client/dialogs/players/playerlevel.h"
#include "client/ui/popup.h"
#include "logic/players/records.h"

// The lines of the leaderboards. Position 0 stands for somebody who has no place yet.

class PlayerLeaderboardItem : public Panel {
 public:
  void SetElement(int position, const LogicPlayerInfo& player, bool isForBlueStar);

  N View() override;

 private:
  LogicPlayerInfo m_player;
  PopupToggle m_actions;
  Ref<PlayerLevelIndicator> m_level;
  Widget m_position, m_name, m_score;
};

/// A ship with its modules.
class ShipLeaderboardItem : public Panel {
 public:
  void SetElement(int position, const LogicShipInfo& ship);

  N View() override;

 private:
  std::optional<LogicPlayerInfo> m_owner;
  PopupToggle m_actions;
  Widget m_position, m_picture, m_name, m_ownerName, m_modules, m_score;
};

class AllianceLeaderboardItem : public Panel {
 public:
  void SetElement(int position, const LogicAllianceHeader& alliance, int mode);

  N View() override;

 private:
  int64_t m_allianceId = 0;
  Ref<CorporationBadge> m_badge;
  Widget m_position, m_name, m_members, m_relics, m_relicsArea, m_score;
};
