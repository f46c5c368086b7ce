#pragma once

#include "engine/base/spring.h"
#include "engine/ui/panel.h"

/// At home: the ways to the stars in which the player has a mission, and how long each of them will be there. When it
/// is over, the way leads to its result, until he has read it. They slide in from the edge of the screen, and out
/// again.
class StarShortcuts : public Panel {
 public:
  N View() override;
  void OnUpdate() override;

 private:
  static constexpr float Hidden = -500;
  struct Shortcut {
    Widget Area, Glow, Name, Time;
    int64_t StarId = 0;  // none: the result waits
    void (*ReadResult)() = nullptr;
    Spring Slide{Hidden};
  };
  static void Show(Shortcut& shortcut, bool isShown, std::string_view name, int supernovaTimestamp);

  Shortcut m_red, m_white, m_blue;
};
