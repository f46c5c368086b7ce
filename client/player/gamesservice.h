#pragma once

#include <atomic>
#include <memory>

#include "client/player/settings.h"

class ClientApplication;

/// Signs the player in to the games service of his device, binds his name there to his account, and shows it his
/// achievements. A player who has signed out is not signed in again on his own.
class GooglePlayServicesManager {
 public:
  GooglePlayServicesManager(ClientApplication& app, ClientSettingsManager& settings)
      : m_app(app), m_settings(settings) {
    Instance = this;
  }
  ~GooglePlayServicesManager() { Instance = nullptr; }
  static inline GooglePlayServicesManager* Instance = nullptr;

  void StartAuthenticate(bool wasTriggeredByPlayer);
  void LogOut();
  /// Every frame. Signs in by itself once the player is known.
  void Update();

  void ShowGoogleAchievementsPage() const;
  void RefreshLocalPlayerAchievements() const;

 private:
  void OnSignInEnded();
  void BindAccount();

  ClientApplication& m_app;
  ClientSettingsManager& m_settings;
  bool m_googlePlayLoginStarted = false, m_accountInfoSentToServer = false;
  /// Whether the sign-in under way has ended. The service tells it on a thread of its own, and perhaps too late.
  std::shared_ptr<std::atomic<bool>> m_signIn;
};
