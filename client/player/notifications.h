#pragma once

#include <memory>

class ClientApplication;

/// Tells the server where push messages reach this device, once the player has got far enough to want them.
class NotificationManager {
 public:
  explicit NotificationManager(ClientApplication& app) : m_app(app) {}

  void Update();  // every frame

 private:
  void EnableNotifications();
  void SendDeviceTokenToServer();

  ClientApplication& m_app;
  /// A secret. The service tells it on a thread of its own, and perhaps after the game has ended.
  struct Token;
  std::shared_ptr<Token> m_token;  // none until he is asked
  bool m_isSent = false;
};
