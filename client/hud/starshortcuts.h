#pragma once

#include "engine/ui/panel.h"

/// At home: the ways to the stars in which the player has a mission, and how long each of them will be there.
class StarShortcuts : public Panel {
 public:
  N View() override;
  void OnUpdate() override;

 private:
  struct Shortcut {
    Widget Button, Name, Time;
    int64_t StarId = 0;
  };
  void Show(Shortcut& shortcut, int64_t starId, std::string_view name, int supernovaTimestamp) const;

  Shortcut m_red, m_white, m_blue;
};
