#pragma once

#include "engine/ui/panel.h"
#include "logic/fwd.h"

/// The buttons below the resources: each opens a screen, and its badge tells how much is new there. A line in the table
/// of buttons.cpp makes one.
class HUDButtons : public Panel {
 public:
  static inline Ref<HUDButtons> Instance;
  Widget StarButton, LeaderboardsButton, EventsButton, TechnologyButton, SettingsButton;

  N View() override;
  void OnAwake() override { Instance = this; }
  void OnUpdate() override;

 private:
  void ShowStar(const LogicStar& star) const;

  struct Marks {
    Widget Count, Progress;
  };
  std::vector<Marks> m_marks;  // one for each button
};
