#pragma once

#include "client/fwd.h"
#include "engine/ui/panel.h"

/// Tells what is selected: its name, what it does, and how long that takes.
class SelectionArea : public Panel {
 public:
  N View() override;
  void OnAwake() override { Root.Show(false); }

  void Refresh();
  void SetName(std::string_view name) { m_name.SetText(name); }

 private:
  Widget m_name, m_description, m_time, m_fill;
};
