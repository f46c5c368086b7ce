#pragma once

#include "engine/ui/panel.h"
#include "logic/fwd.h"

/// Leads to the modules' research. It tells how far that is, or how many modules wait for it until the player has seen
/// them.
class TechnologyButton : public Panel {
 public:
  N View() override;
  void OnUpdate() override;

 private:
  void ShowProgress(const LogicTechManager& tech) const;

  Widget m_button, m_research, m_count;
};
