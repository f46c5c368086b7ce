#pragma once

#include "engine/base/spring.h"
#include "engine/ui/panel.h"

/// At home: the ways to the stars in which the player has a mission, and how long each of them will be there. They
/// slide in from the edge of the screen, and out again.
class StarShortcuts : public Panel {
 public:
  N View() override;
  void OnUpdate() override;

 private:
  static constexpr float Hidden = -500;
  struct Shortcut {
    Widget Area, Glow, Name, Time;
    int64_t StarId = 0;
    Spring Slide{Hidden};
  };
  static void Show(Shortcut& shortcut, int64_t starId, std::string_view name, int supernovaTimestamp);

  Shortcut m_red, m_white, m_blue;
};
