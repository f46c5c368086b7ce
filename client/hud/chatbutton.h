#pragma once

#include "engine/ui/panel.h"

/// The handle of the chat, on the edge of its window: a tap opens and closes it, and a finger pulls it along. While it
/// is closed, it tells how much is new there.
class ChatButton : public Panel {
 public:
  static inline Ref<ChatButton> Instance;
  Widget Handle;

  ChatButton();

  N View() override;
  void OnAwake() override;
  void OnUpdate() override;

 private:
  void EndDrag();
  void FollowFinger();

  const bool m_isWide;
  Widget m_rest, m_image, m_unreadInStar, m_unreadInAlliance;
  bool m_isDragging = false;
  float m_dragPos = 0, m_lastPos = 0, m_dragSpeed = 0;  // units from where it is closed, and a second
};
