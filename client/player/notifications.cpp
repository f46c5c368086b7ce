#include "client/player/notifications.h"

#include <mutex>

#include "engine/platform/outside.h"
#include "logic/players/humanplayer.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/login.h"

struct NotificationManager::Token {
  std::mutex Lock;
  std::string Value;
};

void NotificationManager::Update() {
  const LogicHumanPlayer* const player = m_app.m_localPlayer.get();
  if (!player || m_isSent) return;
  if (m_token) SendDeviceTokenToServer();
  else if (player->TutorialManager.TutorialStep >= LogicTutorialStepData::GetTutorialStepToAskForNotifications())
    EnableNotifications();
}

void NotificationManager::EnableNotifications() {
  m_token = std::make_shared<Token>();
  TheOnly<PushService>()->Subscribe([token = m_token](const std::string& value) {
    const std::lock_guard guard(token->Lock);
    token->Value = value;
  });
}

void NotificationManager::SendDeviceTokenToServer() {
  LogicMessageUpdateDevicePushNotificationToken message;
  {
    const std::lock_guard guard(m_token->Lock);
    message.token = m_token->Value;
  }
  if (message.token.empty()) return;
  m_app.SendMessageToServer(message);
  m_isSent = true;
}
