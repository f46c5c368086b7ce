#pragma once

#include "client/ui/popup.h"

/// How long a white star is still being prepared. A press tells what can be done until then.
class WSPreparationIndicator : public Panel {
 public:
  N View() override;
  void OnUpdate() override;

 private:
  Widget m_notice, m_time;
  PopupToggle m_popup;
};
