#pragma once

#include "engine/base/spring.h"
#include "engine/ui/panel.h"

/// One message. It rises to its place and fades.
class NotificationItem : public Panel {
 public:
  NotificationItem(std::string_view message, std::string_view tint) : Message(message), m_tint(tint) {}
  const std::string Message;
  void StandAbove(float lift);  // from upper edge to upper edge of the newest

  N View() override;
  void OnAwake() override;
  void OnUpdate() override;

 private:
  void Move();

  const std::string m_tint;
  float m_lifetime = 0;  // seconds
  Spring m_height;
  float m_lift = 0;
};

/// A short message above everything else. The text is final. An error is red, a notification yellow. One that is on the
/// screen already starts anew.
void AddHUDMessage(std::string_view msg, bool isError = false, bool isNotification = false);
/// Tells why something cannot be done.
void Refuse(std::string_view textId);
/// The same at the end of a check: always false.
bool Fail(std::string_view textId);
