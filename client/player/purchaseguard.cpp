#include "client/player/purchaseguard.h"

#include "base/clock.h"
#include "client/player/purchases.h"
#include "engine/ui/stage.h"

N PurchaseGuard::View() {
  for (auto& [event, handler] : m_button.Get()->Handlers)
    if (event == Event::Click)
      handler = [this, press = std::move(handler)](Pointer& pointer) {
        if (!IsSettled()) return;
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
  guard->m_changedAt = Clock::The().Now;
}

void PurchaseGuard::OnReplaced(const Widget& button) {
  if (PurchaseGuard* const guard = Find(button)) guard->m_replacedAt = Clock::The().Now;
}

bool PurchaseGuard::IsSettled() const {
  if (Clock::The().Now < m_replacedAt + TimeToSeeIt) return false;
  return m_purchase.empty() || (m_seenAt && !m_wasPressed && Clock::The().Now >= m_changedAt + TimeToSeeIt);
}

bool PurchaseGuard::LetsThrough(const Widget& control) {
  const PurchaseGuard* const guard = Find(control);
  return !guard || guard->IsSettled();
}

/// The middle of what a list leaves in view.
static vec2 FindSeenMiddle(const Widget& button) {
  Rect seen = button.GetRect();
  for (Node* node = button.Get()->Parent; node; node = node->Parent)
    if (node->IsClipping) seen = Intersect(seen, Widget(node).GetRect());
  return seen.Centre();
}

/// What comes to rest still moves a little, and a growing number makes it wider: that misleads nobody. While something
/// covers it, it is not seen.
void PurchaseGuard::OnUpdate() {
  constexpr float tolerance = 20;
  const vec2 at = Root.GetRect().Centre();
  if (Find(Stage::The().Hit(FindSeenMiddle(Root))) != this) return m_seenAt.reset();
  const bool hasMoved = !m_seenAt || Length(at - *m_seenAt) >= tolerance;
  const bool isAnswered = m_wasPressed && !IsAnythingUnderWay();
  if (!hasMoved && !isAnswered) return;
  if (isAnswered) m_wasPressed = false;
  m_seenAt = at;
  m_changedAt = Clock::The().Now;
}
