#include "client/player/purchaseguard.h"

#include "base/clock.h"
#include "client/player/purchases.h"
#include "client/ui/layer.h"
#include "engine/ui/stage.h"

N PurchaseGuard::View() {
  for (auto& [event, handler] : m_button.Get()->Handlers)
    if (event == Event::Click)
      handler = [this, press = std::move(handler)](Pointer& pointer) {
        if (!IsSettled()) {
          if (pointer.Clicks == 1) pointer.Clicks = 0;  // unheard, it is no first half of a double click
          return;
        }
        m_wasPressed = true;
        press(pointer);
      };
  return std::move(m_button);
}

/// The one around a control.
PurchaseGuard* PurchaseGuard::Find(const Widget& control) {
  for (Node* node = control.Get(); node; node = node->Parent)
    if (auto* const guard = Widget(node).As<PurchaseGuard>()) return guard;
  return nullptr;
}

void PurchaseGuard::SetPurchase(const Widget& button, std::string_view what) {
  PurchaseGuard* const guard = Find(button);
  if (!guard || guard->m_purchase == what) return;
  guard->m_purchase = what;
  if (guard->m_seenAt) guard->m_changedAt = Clock::The().Now;
}

void PurchaseGuard::OnReplaced(const Widget& button) {
  if (PurchaseGuard* const guard = Find(button)) guard->m_replacedAt = Clock::The().Now;
}

bool PurchaseGuard::IsSettled() const {
  const double now = Clock::The().Now;
  if (now < m_replacedAt + TimeToSeeAnother) return false;
  return m_purchase.empty() ||
         (m_seenAt && !m_wasPressed && now >= m_cameAt + TimeToSeeIt && now >= m_changedAt + TimeToSeeAnother);
}

bool PurchaseGuard::LetsThrough(const Widget& control) {
  const PurchaseGuard* const guard = Find(control);
  return !guard || guard->IsSettled();
}

/// The middle of what the screen and a list leave in view.
static vec2 FindSeenMiddle(const Widget& button) {
  Rect seen = Intersect(button.GetRect(), {{}, Stage::The().Size()});
  for (Node* node = button.Get()->Parent; node; node = node->Parent)
    if (node->IsClipping) seen = Intersect(seen, Widget(node).GetRect());
  return seen.Centre();
}

/// In its dialog or bar, for that slides in as a whole.
static vec2 FindPlace(const Widget& button) {
  Node* screen = button.Get();
  while (screen->Parent && !Widget(screen->Parent).As<UILayer>()) screen = screen->Parent;
  return button.GetRect().Centre() - Widget(screen).GetRect().lo;
}

/// What comes to rest still moves a little, and a growing number makes it wider: that misleads nobody. While something
/// covers it, it is not seen.
void PurchaseGuard::OnUpdate() {
  constexpr float tolerance = 20;
  if (Find(Stage::The().Hit(FindSeenMiddle(Root))) != this) return m_seenAt.reset();
  const vec2 at = FindPlace(Root);
  if (!m_seenAt || Length(at - *m_seenAt) >= tolerance) m_seenAt = at, m_cameAt = Clock::The().Now;
  if (m_wasPressed && !IsAnythingUnderWay()) m_wasPressed = false, m_changedAt = Clock::The().Now;
}
