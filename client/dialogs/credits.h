#pragma once

#include "client/ui/dialog.h"

/// All who made the game, rolling by.
class CreditsScreenDialog : public ModalDialogBase {
 public:
  N View() override;

 protected:
  bool IsFloatingDialog() const override { return false; }
  void InitializeDialog() override;
  void OnUpdate() override;

 private:
  static constexpr float ScrollSpeed = 110, End = 3500;  // units a second, units
  Widget m_lines;
};
