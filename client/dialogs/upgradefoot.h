#pragma once

#include "client/player/spendbutton.h"
#include "client/ui/controls.h"

/// The foot of a page about something that can be upgraded: what the next level takes, or how far it is, and the button
/// that starts it or finishes it now.
class UpgradeFoot : public Panel {
 public:
  explicit UpgradeFoot(std::function<void()> finishNow) : m_finishNow(std::move(finishNow)) {}

  Ref<SpendButton> Start;
  Widget FinishButton;
  void ShowNext(int seconds) { Show(false, seconds); }
  void ShowRunning(int secondsLeft, int seconds, int finishPrice);
  void SetProgress(float progress, std::string_view text = "") const;

  N View() override;

 private:
  void Show(bool isRunning, int seconds) const;

  const std::function<void()> m_finishNow;
  Widget m_progress, m_progressText, m_time, m_finishPrice;
};
N MakeUpgradeFoot(Ref<UpgradeFoot>& foot, std::function<void()> finishNow);
