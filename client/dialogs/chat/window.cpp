#include "client/dialogs/chat/window.h"

#include "client/player/queries.h"
#include "client/ui/freeroom.h"
#include "client/ui/screen.h"
#include "client/ui/sounds.h"
#include "client/view/transitions.h"
#include "engine/platform/outside.h"
#include "engine/ui/stage.h"
#include "logic/players/humanplayer.h"
#include "logic/world/star.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/social.h"

using Pages = ChatContainer::Pages;

/// Upright, what he owns, the buttons and notices stay in view over it and its handle.
static Place GetOpenPlace() {
  if (IsLandscape()) return {{0, 0}, {0, 1}, {0, 0}, {}, {SideWidth, 0}};
  constexpr vec2 foot{0.5f, 0};
  constexpr float width = 1080;
  return {foot, foot, foot, {}, {width, FreeRoom(Rank::Prompt, width).hi.y - ChatWindow::HandleHeight}};
}

N ChatWindow::View() {
  N window =
      WithTabs(m_tabs, {"TID_UI_STAR", "TID_UI_ALLIANCE", "TID_UI_GLOBAL"}, Build(m_pages[0], Pages::LocalStar).grow(),
               Build(m_pages[1], Pages::Alliance).grow(), Build(m_pages[2], Pages::Global).grow());
  m_tabs->KeepsHiddenPages = true;  // so a long talk costs nothing when it is opened
  for (size_t i = 0; i < m_pages.size(); ++i) Add(m_tabs->Tabs[i], Count(m_unread[i]));
  return col(std::move(window)).pad(28, 24).solid().frame("frame/window").name("chat").place(GetOpenPlace());
}

void ChatWindow::OnStart() {
  m_tabs->PageClickedCallback = [this](int index, bool indexChanged) { OnTabSelected(index, indexChanged); };
}

// New lines, passed to their page

void ChatWindow::AddChatMessage(Pages page, const LogicStreamEntry& entry, bool showPing) {
  m_pages[page]->AddMessage(entry, showPing);
}

void ChatWindow::ResetAllStarSystemMessages(const LogicSolarSystem& ss) {
  m_pages[Pages::LocalStar]->ClearAllMessages();
  m_pages[Pages::LocalStar]->InitForStarSystem(ss);
}

/// Members of his alliance he has chosen himself.
void ChatWindow::RemoveChatLinesFromPlayer(int64_t playerId) {
  for (const Pages page : {Pages::LocalStar, Pages::Global}) m_pages[page]->RemoveChatLinesFromPlayer(playerId);
}

// Opening and closing

void ChatWindow::ToggleChatVisibility() {
  SetChatVisible(!m_chatVisible);
  UILayers::Instance->CloseAllPopups();
  if (m_chatVisible) SFXManager::OnPanelSlideIn();
  else SFXManager::OnPanelSlideOut();
}

void ChatWindow::SetChatVisible(bool visible) {
  m_chatVisible = visible;
  m_isHeld = false;
  if (visible) ChoosePage();
  else if (Stage::The().Selected) Stage::The().Select(nullptr);
}

/// Where something new is, the alliance first. Without news, it opens as it was left.
void ChatWindow::ChoosePage() {
  for (const Pages page : {Pages::Alliance, Pages::LocalStar})
    if (GetNumUnreadChats(page) > 0) return m_tabs->SetCurrentPage(page);
  if (std::exchange(m_firstOpen, false) && LocalPlayer() && LocalPlayer()->AllianceId != 0)
    m_tabs->SetCurrentPage(Pages::Alliance);
}

/// The global channel speaks only to those who have looked at it.
void ChatWindow::OnTabSelected(int index, bool indexChanged) {
  m_pages[size_t(index)]->OnPageClicked(indexChanged);
  if (index != Pages::Global || std::exchange(m_connectedToGlobalChat, true)) return;
  LogicMessageConnectToGlobalChat request;
  ClientApplication::Instance->SendMessageToServer(request);
}

// The slide from the edge

float ChatWindow::GetTravel() const {
  const vec2 size = GetOpenPlace().Size;
  return IsLandscape() ? size.x : size.y;
}

float ChatWindow::GetOpenFactor() const {
  return std::clamp((m_slide.Value - m_keyboardHeight) / std::max(GetTravel(), 1.f), 0.f, 1.f);
}

void ChatWindow::SetOpenFactor(float factor) {
  m_isHeld = true;
  m_slide = {std::clamp(factor, 0.f, 1.f) * GetTravel()};
}

void ChatWindow::Slide() {
  const bool isWide = IsLandscape();
  const float keyboard = ToUnits({0, TheOnly<Device>()->GetKeyboardHeight()}).y;
  m_keyboardHeight = m_chatVisible && !isWide ? std::clamp(keyboard, 0.f, Stage::The().Size().y / 2) : 0;
  if (!m_isHeld) m_slide.Step(m_chatVisible ? GetTravel() + m_keyboardHeight : 0, TimeToOpen, Clock::The().Dt, 1);
  Place place = GetOpenPlace();
  (isWide ? place.Position.x : place.Position.y) = m_slide.Value - GetTravel();
  Root.SetPlace(place);
  Root.SetAlpha(m_slide.Value > 0);
  Root.SetTouchable(m_slide.Value > 0);
  if (isWide) TakeRoom(Root, Edge::Left, Rank::Chat);
  else LeaveRoom(Root);
}

void ChatWindow::OnUpdate() {
  if (IsTransitioning && !IsLandscape()) Close();  // it would hide the star to which he goes
  Slide();
  const bool isInView = m_slide.Value > 0;
  if (!std::exchange(m_isInView, isInView) && isInView)  // he wants to read what is new
    for (const Ref<ChatContainer>& page : m_pages) page->DoScrollToBottom();
  for (size_t i = 0; i < m_pages.size(); ++i) {
    m_pages[i]->IsOpen = m_chatVisible && m_tabs->CurrentTab == int(i);
    SetCount(m_unread[i], m_pages[i]->UnreadMessages);
  }
  const LogicSolarSystem* const star = CurrentSolarSystem();
  if (star && star->m_star) m_tabs->Tabs[Pages::LocalStar].Item(1).SetText(star->m_star->m_customName, Trust::Player);
}
