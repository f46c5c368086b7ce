#include "client/dialogs/upgradefoot.h"

#include "client/player/purchaseguard.h"

N UpgradeFoot::View() {
  N progress = row(N().h(14).frame("frame/bar").as(m_progress).grow(), txt("", "small").as(m_progressText)).gap(16);
  N time = row(img("icons/time", 40).tint("mist"), txt("", "number").as(m_time)).gap(12);
  N price = row(img("icons/crystals", 40), txt("", "number").as(m_finishPrice)).gap(10);
  N face = row(gap(), txt("TID_OBJ_ACTION_FINISH_NOW", "strong").fit(28), std::move(price), gap());
  N finish = PurchaseGuard::Around(btn(m_finishNow, face.gap(20).h(88).pad(20, 0)));
  N order = row(time.w(280), SpendCRButton(Start, "TID_UPGRADE_BUTTON").grow(),
                finish.frame("frame/button").tint("green").name("finish").grow().as(FinishButton));
  return col(std::move(progress), order.gap(16)).gap(16);
}

void UpgradeFoot::Show(bool isRunning, int seconds) const {
  m_time.SetText(Duration(seconds));
  Start->Root.Show(!isRunning);
  FinishButton.Show(isRunning);
}

void UpgradeFoot::ShowRunning(int secondsLeft, int seconds, int finishPrice) {
  Show(true, secondsLeft);
  SetProgress(1 - Fraction(float(secondsLeft), float(seconds)));
  m_finishPrice.SetText(Amount(finishPrice));
}

void UpgradeFoot::SetProgress(float progress, std::string_view text) const {
  m_progress.Show(progress > 0 || !text.empty());
  m_progress.SetFill(progress);
  m_progressText.SetText(text);
  m_progressText.Show(!text.empty());
}

N MakeUpgradeFoot(Ref<UpgradeFoot>& foot, std::function<void()> finishNow) { return Build(foot, std::move(finishNow)); }
