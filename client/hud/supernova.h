#pragma once

#include "engine/ui/panel.h"

/// Red light around the screen while the shown red or white star is about to end.
class SupernovaWarning : public Panel {
 public:
  N View() override;
  void OnUpdate() override;
};
