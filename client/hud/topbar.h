#pragma once

#include "client/dialogs/players/playerlevel.h"
#include "client/ui/popup.h"

/// Over the star: who plays, which star is shown and for how long it will be there, what the player owns, what he can
/// open, and whether the line to the server holds.
class TopBar : public Panel {
 public:
  static inline Ref<TopBar> Instance;
  Widget PlayerInfoButton, ReturnToHomeStarButton, HydrogenPanel;
  Widget StarInfo;  // whose it is, or how long it will be there

  void OnPlayerLevelUp();

  N View() override;
  void OnAwake() override { Instance = this; }
  void OnUpdate() override;

 private:
  N Identity();
  N Notices();
  void ShowPlayer(const LogicHumanPlayer& player) const;
  void ShowStar(const LogicSolarSystem& system) const;
  void ShowNotices();

  static constexpr float TimeToShow = 0.5f;  // seconds without the server before it is told
  static constexpr double LevelUpTime = 2;
  static constexpr float NamesWidth = 270;  // at most: upright, the resources leave them less

  Widget m_left, m_right, m_notices;
  Ref<PlayerLevelIndicator> m_level;
  Widget m_levelUp, m_numClaimable, m_names, m_playerName, m_starName, m_resources, m_buttons;
  Widget m_starDestroyed, m_connectionIssue, m_maintenance, m_maintenanceTime;
  float m_connectionIssueTime = 0;
  double m_leveledUpAt = -LevelUpTime;
  PopupToggle m_popup;
};
