#include "client/hud/chatbutton.h"

#include "base/clock.h"
#include "client/dialogs/chat/viewmessage.h"
#include "client/player/queries.h"
#include "client/ui/freeroom.h"
#include "client/view/loadingscreen.h"

ChatButton::ChatButton() : m_isWide(IsLandscape()) {}

N ChatButton::View() {
  const auto pull = [this](const Pointer& pointer) { m_dragPos += m_isWide ? pointer.Moved.x : pointer.Moved.y; };
  const auto begin = [this](const Pointer&) {
    m_isDragging = true;
    m_dragPos = m_lastPos = ChatWindow::Instance->GetOpenFactor() * ChatWindow::Instance->GetTravel();
    m_dragSpeed = 0;
  };
  N pictures = m_isWide ? col() : row();
  pictures.add(img("icons/chat", 40).tint("snow")).add(img("icons/arrow", 32).tint("cyan").as(m_image));
  N face = stack(pictures.gap(16).pad(m_isWide ? 12 : 44, m_isWide ? 44 : 12));
  constexpr vec2 top{1, 1}, middle{0.5f, 0.5f};
  const vec2 other = m_isWide ? vec2{1, 0} : vec2{0, 1};
  face.add(Count(m_unreadInStar).place({other, other, middle}));
  face.add(Count(m_unreadInAlliance).place({top, top, middle}));
  face = btn([] { ChatWindow::Instance->ToggleChatVisibility(); }, std::move(face))
             .on(Event::BeginDrag, begin)
             .on(Event::Drag, pull)
             .on(Event::EndDrag, [this](const Pointer&) { EndDrag(); });
  constexpr vec2 foot{0.5f, 0};
  return stack(N().place({foot, foot, foot, {}, {180, ChatWindow::HandleHeight}}).as(m_rest),
               face.frame("frame/panel").name("chat handle").place({}).as(Handle));
}

/// An open chat covers an upright screen: what lies there need not make way.
void ChatButton::OnAwake() {
  Instance = this;
  if (m_isWide) TakeRoom(Handle, Edge::Left, Rank::Side);
  else TakeRoom(m_rest, Edge::Bottom, Rank::Side);
}

/// A quick move decides by its direction, a slow one by where it ends.
void ChatButton::EndDrag() {
  m_isDragging = false;
  if (std::abs(m_dragSpeed) > 0.01f) ChatWindow::Instance->SetChatVisible(m_dragSpeed > 0);
  else ChatWindow::Instance->UpdateOpenStatusBasedOnCurrentPos();
}

void ChatButton::FollowFinger() {
  ChatWindow& window = *ChatWindow::Instance.Get();
  const float travel = window.GetTravel();
  m_dragPos = std::clamp(m_dragPos, 0.f, travel);
  if (Clock::The().Dt > 0.0001f) m_dragSpeed = (m_dragPos - m_lastPos) / Clock::The().Dt;
  m_lastPos = m_dragPos;
  window.SetOpenFactor(m_dragPos / travel);
}

/// It comes once the player has a name. On a screen of another shape, another one takes its place.
void ChatButton::OnUpdate() {
  if (m_isWide != IsLandscape()) {
    UILayers::Instance->GetUILayer(UILayer::UILayer_Chat)->AddObject<ChatButton>();
    return Destroy(Root);
  }
  const ChatWindow& window = *ChatWindow::Instance.Get();
  const bool isShown =
      HasChosenName() && !LoadingScreen::Instance->IsLoadingScreenVisible() && !ViewMessageUI::Instance;
  Handle.Show(isShown);
  m_rest.Show(isShown);
  if (m_isDragging) FollowFinger();
  const bool isClosed = !window.IsChatVisible();
  SetCount(m_unreadInStar, isClosed ? window.GetNumUnreadChats(ChatContainer::LocalStar) : 0);
  SetCount(m_unreadInAlliance, isClosed ? window.GetNumUnreadChats(ChatContainer::Alliance) : 0);

  const vec2 edge = m_isWide ? vec2{0, 0.5f} : vec2{0.5f, 0};
  const vec2 corner = window.Root.GetRect().hi;
  Handle.SetPlace(
      {edge, edge, edge, m_isWide ? vec2{std::max(0.f, corner.x), 0} : vec2{0, std::max(0.f, corner.y)}, {}});
  m_image.SetTurn((m_isWide ? -90.f : 0.f) + 180 * window.GetOpenFactor());
}
