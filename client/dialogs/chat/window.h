#pragma once

#include "client/dialogs/chat/page.h"
#include "client/ui/tabs.h"

/// The chat: what is said in the star, in the alliance and everywhere. It slides in from below, or in landscape from
/// the left, and the handle that lies over the star moves it.
class ChatWindow : public Panel {
 public:
  static inline Ref<ChatWindow> Instance;
  static constexpr float HandleHeight = 64;  // upright

  // What comes
  void AddChatMessage(ChatContainer::Pages page, const LogicStreamEntry& entry, bool showPing = false);
  void ResetAllStarSystemMessages(const LogicSolarSystem& ss);
  void ClearAllAllianceMessages() { m_pages[ChatContainer::Alliance]->ClearAllMessages(); }
  void RemoveChatLinesFromPlayer(int64_t playerId);
  int GetNumUnreadChats(ChatContainer::Pages page) const { return m_pages[page]->UnreadMessages; }

  bool IsChatVisible() const { return m_chatVisible; }
  void ToggleChatVisibility();
  void Close() {
    if (m_chatVisible) ToggleChatVisibility();
  }

  // For its handle. It is open from 0 to 1.
  void SetChatVisible(bool visible);
  void UpdateOpenStatusBasedOnCurrentPos() { m_chatVisible = GetOpenFactor() > 0.5f, m_isHeld = false; }
  float GetOpenFactor() const;
  void SetOpenFactor(float factor);  // and hold it there
  float GetTravel() const;           // its way, in units

  N View() override;
  void OnAwake() override { Instance = this; }
  void OnStart() override;
  void OnUpdate() override;

 private:
  static constexpr float TimeToOpen = 0.12f;

  void ChoosePage();
  void OnTabSelected(int index, bool indexChanged);
  void Slide();

  std::array<Ref<ChatContainer>, ChatContainer::NumPages> m_pages;
  std::array<Widget, ChatContainer::NumPages> m_unread;
  Ref<TabContainer> m_tabs;
  bool m_chatVisible = false, m_isInView = false, m_isHeld = false, m_firstOpen = true, m_connectedToGlobalChat = false;
  Spring m_slide;              // units from where it is closed
  float m_keyboardHeight = 0;  // of one on the screen, over which it stands
};
