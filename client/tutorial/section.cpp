#include "client/tutorial/section.h"

#include "client/ui/dialog.h"
#include "client/ui/freeroom.h"
#include "client/ui/layer.h"
#include "client/ui/pieces.h"
#include "client/ui/sounds.h"
#include "engine/ui/stage.h"
#include "logic/core/datatables.h"

N TutorialSection::View() {
  const auto pull = [this](const Pointer& pointer) { m_slide.Value -= pointer.Moved.y; };
  N info =
      btn([this] { m_more.Show(!m_more.Shown()); }, img("RadialIcon_Info", 44).tint("cyan")).name("info").as(m_info);
  N texts = col(txt("", "strong").fit(28).as(m_title), txt("", "small").fit(24).off().as(m_wait)).gap(4);
  N head = btn([this] { SetClosed(!m_closed, false); },
               row(texts.grow(), std::move(info), img("icons/arrow", 36).tint("cyan").as(m_arrow)).gap(20));
  N rewards =
      row(txt("TID_UI_REWARD", "small"), IconText("icons/credits", m_credits), IconText("icons/hydrogen", m_hydrogen));
  N more = col(txt("", "small").wrap().as(m_details), rewards.gap(24).as(m_rewards)).gap(Gap).off().as(m_more);
  N body = col(txt("", "strong").ink("gold").wrap().as(m_action), std::move(more)).gap(Gap).pad(0, 6);
  constexpr vec2 foot{0.5f, 0};
  return col(head.on(Event::BeginDrag, [this](const Pointer&) { m_isDragging = true; })
                 .on(Event::Drag, pull)
                 .on(Event::EndDrag, [this](const Pointer&) { EndDrag(); }),
             stack(body.place({{0, 0}, {1, 0}, foot}).as(m_body)).h(0).clip().as(m_drawer))
      .pad(28, 18)
      .solid()
      .frame("frame/bubble")
      .name("tutorial")
      .place({{}, {}, {}, {}, {Width, 0}});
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

void TutorialSection::SetWait(std::string_view wait) {
  m_wait.SetText(wait);
  m_wait.Show(!wait.empty());
}

/// It stays as it is until the player has chosen from it.
static bool IsListOpen() { return UILayers::Instance->GetUILayer(UILayer::UILayer_Popups)->HasOpenChildren(); }

void TutorialSection::SetSuggestedOpenState(bool open) {
  if (!IsListOpen() && std::exchange(m_oldSuggestedOpenState, open) != open) SetClosed(!open, true);
}

void TutorialSection::SetClosed(bool closed, bool playOpenSound) {
  m_closeForActionTimeout = 0;
  if (std::exchange(m_closed, closed) == closed) return;
  UILayers::Instance->CloseAllPopups(true);  // it moves what they hang from
  if (closed) m_more.Show(false);
  else if (playOpenSound) SFXManager::OnTutorialSectionSlideDownAutomatically();
}

void TutorialSection::CloseForActionComplete() {
  if (!m_closed && !IsListOpen()) m_closeForActionTimeout = float(Globals().TutorialPanelActionTimeoutMs) / 1000;
}

/// A quick move decides by its direction, a slow one by where it ends.
void TutorialSection::EndDrag() {
  constexpr float quick = 100;  // units a second
  m_isDragging = false;
  const bool isQuick = std::abs(m_slide.Velocity) > quick;
  SetClosed(isQuick ? m_slide.Velocity < 0 : m_slide.Value < m_body.GetRect().Size().y / 2, false);
}

float TutorialSection::GetOpenHeight() const {
  const auto getHeight = [](const Widget& part) { return part.GetRect().Size().y; };
  const float more = m_more.Shown() ? getHeight(m_more) + Gap : 0;
  return getHeight(Root) - getHeight(m_drawer) + getHeight(m_body) - more;
}

void TutorialSection::Slide() {
  const float height = m_body.GetRect().Size().y, dt = Clock::The().Dt, from = m_drawer.GetRect().Size().y;
  if (!m_isDragging) m_slide.Step(IsOpenAndShowing() ? height : 0, AnimateTime, dt, 1);
  m_slide.Value = std::clamp(m_slide.Value, 0.f, height);
  if (m_isDragging && dt > 0) m_slide.Velocity = (m_slide.Value - from) / dt;
  m_drawer.SetSize({-1, m_slide.Value});
  m_arrow.SetTurn(180 * (1 - m_slide.Value / std::max(height, 1.f)));
}

/// Lists that the player has opened hang from the buttons, and some dialogs stand in the middle.
bool TutorialSection::IsPlaceTaken() const {
  const vec2 size = Root.GetRect().Size(), corner = FreeRoom(Rank::Notice, size.x, 1).hi;
  const Rect place{corner - size, corner};
  const UILayers& layers = *UILayers::Instance;
  const auto popups = layers.GetUILayer(UILayer::UILayer_Popups)->GetScreens();
  return std::ranges::any_of(popups, [&](const Widget& popup) { return Overlap(popup.GetRect(), place); }) ||
         FindDialogOver(place, layers.GetDialogLayer().Root) || FindDialogOver(place, layers.GetBlockingLayer().Root);
}

/// Upright it lies above everything else. On a wide screen it stands below the buttons, beside any dialog in the
/// middle.
void TutorialSection::OnUpdate() {
  const int reopenTime = Globals().TutorialPanelReopenTimeSeconds;
  const bool isWaiting = m_closed && !m_action.GetText().empty();
  const float dt = IsListOpen() ? 0 : Clock::The().Dt;
  m_closeForActionTimeout = std::max(0.f, m_closeForActionTimeout - dt);
  m_reopenTimer = isWaiting ? m_reopenTimer + dt : 0;
  if (reopenTime >= 1 && m_reopenTimer >= float(reopenTime)) SetClosed(false, false);
  m_info.Show(!m_closed);
  m_arrow.SetAlpha(isWaiting ? 0.65f + 0.35f * std::sin(4 * m_reopenTimer) : 1);
  Slide();
  Place place = Root.GetPlace();
  const float beside = (Stage::The().Size().x - SideWidth) / 2 - 48;
  place.Size.x = IsLandscape() ? std::clamp(beside, LeastWidth, Width) : Width;
  Root.SetPlace(place);
  IsLandscape() ? StandAtTop(Root, Rank::Notice, IsPlaceTaken() ? 0 : 1) : StandAtTop(Root, Rank::Guide);
}
