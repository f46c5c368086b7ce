#pragma once

#include "client/dialogs/chat/window.h"

/// Sends what the player looks at, with a message. He can still move the view while it is open, and nothing else lies
/// over the star.
class ViewMessageUI : public Panel {
 public:
  static inline Ref<ViewMessageUI> Instance;
  void Close() { Destroy(Root); }

  N View() override;
  void OnAwake() override;
  void OnUpdate() override;

 protected:
  ViewMessageUI(std::string_view text, std::string_view submit) : m_text(text), m_submit(submit) {}
  virtual void Send(const LogicSolarSystem& star, const std::string& message) = 0;

  Widget m_message;

 private:
  void OnSubmitClicked();

  const std::string m_text, m_submit;
  Widget m_window;
};

/// Shows the view to his alliance, which can go there.
class ShareViewUI : public ViewMessageUI {
 public:
  ShareViewUI() : ViewMessageUI("TID_SHARE_VIEW_DEFAULT_MSG", "TID_UI_SHARE") {}
  void Send(const LogicSolarSystem& star, const std::string& message) override;
};

/// Marks the middle of the view for all who are in the star.
class PingUI : public ViewMessageUI {
 public:
  PingUI() : ViewMessageUI("TID_PING_DEFAULT_MESSAGE", "TID_UI_SEND") {}
  N View() override;
  void OnUpdate() override;
  void Send(const LogicSolarSystem& star, const std::string& message) override;

 private:
  bool m_focusEventSent = false;
};

/// Opens one of them, unless one is open, in place of the chat.
template <class Message> void ShowOverStar() {
  if (ViewMessageUI::Instance) return;
  UILayers::Instance->GetUILayer(UILayer::UILayer_HUDOverlay)->AddObject<Message>();
  ChatWindow::Instance->Close();
}
