#pragma once

#include "client/dialogs/players/playerlevel.h"
#include "client/ui/popup.h"

/// Over the star: who plays, which star is shown and for how long it will be there, what the player owns, and whether
/// the line to the server holds.
class TopBar : public Panel {
 public:
  N View() override;
  void OnUpdate() override;

 private:
  void ShowPlayer(const LogicHumanPlayer& player) const;
  void ShowStar(const LogicSolarSystem& system) const;
  void ShowConnection();

  static constexpr float TimeToShow = 0.5f;  // seconds without the server before it is told

  Ref<PlayerLevelIndicator> m_level;
  Widget m_identity, m_playerName, m_starName, m_starInfo, m_home, m_resources, m_buttons;
  Widget m_connectionIssue, m_maintenance, m_maintenanceTime;
  float m_connectionIssueTime = 0;
  PopupToggle m_popup;
};
