#pragma once

#include "engine/ui/panel.h"

/// Sends the view of the shown star to the player's alliance, with a message. He can still move the view while it is
/// open, and nothing else lies over the star.
class ShareViewUI : public Panel {
 public:
  static inline Ref<ShareViewUI> Instance;
  void CloseSharedViewUI() { Destroy(Root); }

  N View() override;
  void OnAwake() override;
  void OnDestroy() override;

 private:
  void OnSubmitClicked();

  Widget m_message;
};

/// Red light around the screen while the shown red or white star is about to end.
class SupernovaWarning : public Panel {
 public:
  N View() override;
  void OnUpdate() override;
};
