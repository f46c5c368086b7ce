#include "client/ui/messages.h"

#include <ranges>

#include "base/clock.h"
#include "client/ui/layer.h"
#include "client/ui/sounds.h"
#include "client/ui/texts.h"
#include "logic/core/datatables.h"

static constexpr float StartYPos = -560, MessageTargetYPos = -394;  // from the upper edge

N NotificationItem::View() {
  return stack(txt(Message, "strong").wrap().align(0.5f))
      .pad(36, 22)
      .frame("frame/toast")
      .tint(m_tint)
      .touchable(false);
}

void NotificationItem::OnAwake() {
  m_lifetime = float(Globals().HUDNotificationMessageLifetime);
  m_height = {StartYPos, 200};
  Move();
}

void NotificationItem::OnUpdate() {
  const float dt = Clock::The().Dt;
  m_height.Step(MessageTargetYPos + m_lift, float(Globals().HUDNotificationMessageLifetime) / 4, dt);
  m_lifetime -= dt;
  Move();
  if (m_lifetime <= 0) Destroy(Root);
}

/// At once, as far as a new one is in the way.
void NotificationItem::StandAbove(float lift) {
  m_lift = lift;
  m_height.Value = std::max(m_height.Value, StartYPos + m_lift);
}

void NotificationItem::Move() {
  constexpr vec2 top{0.5f, 1};
  Root.SetPlace({top, top, top, {0, m_height.Value}, {880, 0}});
  Root.SetAlpha(std::clamp(m_lifetime * 2, 0.f, 1.f));
}

static std::vector<Ref<NotificationItem>> s_items;  // the oldest first

static void Forget(size_t index) {
  Destroy(s_items[index]->Root);
  s_items.erase(s_items.begin() + std::ptrdiff_t(index));
}

void AddHUDMessage(std::string_view msg, bool isError, bool isNotification) {
  if (!UILayers::Instance) return;
  std::erase_if(s_items, [](const auto& item) { return !item; });
  const auto same = std::ranges::find_if(s_items, [&](const auto& item) { return item->Message == msg; });
  if (same != s_items.end()) Forget(size_t(same - s_items.begin()));
  while (!s_items.empty() && int(s_items.size()) + 1 > Globals().MaxHUDNotifications) Forget(0);
  UILayer& layer = *UILayers::Instance->GetUILayer(UILayer::UILayer_Topmost);
  const char* const tint = isError ? "RedPreset" : isNotification ? "YellowPreset" : "BluePreset";
  s_items.emplace_back(layer.AddObject<NotificationItem>(msg, tint));
  float lift = 0;
  for (const auto& item : s_items | std::views::reverse | std::views::drop(1))
    item->StandAbove(lift += item->Root.GetRect().Size().y + 12);
  if (isError) SFXManager::OnError();
  else if (isNotification) SFXManager::OnPushNotification();
}

void Refuse(std::string_view textId) { AddHUDMessage(Loc(textId), true); }

bool Fail(std::string_view textId) {
  Refuse(textId);
  return false;
}
