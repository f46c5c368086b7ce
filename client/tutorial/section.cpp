#include "client/tutorial/section.h"

#include "client/ui/freeroom.h"
#include "client/ui/layer.h"
#include "client/ui/pieces.h"
#include "client/ui/sounds.h"
#include "logic/core/datatables.h"

N TutorialSection::View() {
  const auto reward = [](std::string_view icon, Widget& amount) { return IconText(icon, amount); };
  N head =
      btn([this] { SetClosed(!m_closed, false); },
          row(txt("", "strong").fit(24).as(m_title).grow(), img("icons/arrow", 36).tint("cyan").as(m_arrow)).gap(16));
  N rewards =
      row(txt("TID_UI_REWARD", "small"), reward("icons/credits", m_credits), reward("icons/hydrogen", m_hydrogen));
  N body = col(txt("", "strong").ink("gold").wrap().as(m_action), txt("", "small").wrap().as(m_details),
               rewards.gap(24).as(m_rewards));
  return col(std::move(head), body.gap(12).as(m_body))
      .gap(12)
      .pad(28, 18)
      .solid()
      .frame("frame/bubble")
      .name("tutorial")
      .place({{}, {}, {}, {}, {928, 0}});
}

void TutorialSection::SetStep(std::string_view title, std::string_view details, int credits, int hydrogen) {
  m_title.SetText(title);
  m_details.SetText(details);
  m_rewards.Show(credits > 0 || hydrogen > 0);
  const auto show = [](const Widget& amount, int value) {
    amount.SetText(Amount(value));
    Widget(amount.Get()->Parent).Show(value > 0);
  };
  show(m_credits, credits);
  show(m_hydrogen, hydrogen);
}

void TutorialSection::SetAction(std::string_view action) {
  m_action.SetText(action);
  m_action.Show(!action.empty());
}

void TutorialSection::SetSuggestedOpenState(bool open) {
  if (std::exchange(m_oldSuggestedOpenState, open) != open) SetClosed(!open, true);
}

void TutorialSection::SetClosed(bool closed, bool playOpenSound) {
  if (std::exchange(m_closed, closed) == closed) return;
  if (!closed && playOpenSound) SFXManager::OnTutorialSectionSlideDownAutomatically();
}

void TutorialSection::CloseForActionComplete() {
  if (!m_closed) m_closeForActionTimeout = float(Globals().TutorialPanelActionTimeoutMs) / 1000;
}

/// Upright it lies above everything else, on a wide screen below the buttons.
void TutorialSection::OnUpdate() {
  IsLandscape() ? StandAtTop(Root, Rank::Notice, 1) : StandAtTop(Root, Rank::Guide);
  const int reopenTime = Globals().TutorialPanelReopenTimeSeconds;
  const bool isWaiting = m_closed && !m_action.GetText().empty();
  m_closeForActionTimeout = std::max(0.f, m_closeForActionTimeout - Clock::The().Dt);
  m_reopenTimer = isWaiting ? m_reopenTimer + Clock::The().Dt : 0;
  if (reopenTime >= 1 && m_reopenTimer >= float(reopenTime)) SetClosed(false, false);
  m_body.Show(IsOpenAndShowing());
  m_arrow.SetTurn(m_closed ? 180 : 0);
}
