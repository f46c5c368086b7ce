#pragma once

#include <memory>
#include <string>

#include "engine/base/http.h"

struct LinkSettings;

/// What happens when the line to the server breaks: one dialog tells why, and its button starts the game again. Also
/// ends the line of a player who does nothing for long, and of one who was away.
class ConnectionLoss {
 public:
  explicit ConnectionLoss(const LinkSettings& link);
  ~ConnectionLoss() { Instance = nullptr; }
  static inline ConnectionLoss* Instance = nullptr;

  /// The first reason counts: -2 no server answers, -1 the line broke, 0 to 7 the result of the login, from 100 on the
  /// server's, 999 our own.
  void OnLostConnection(int errorCode);
  bool IsLost() const { return m_connectionLost; }

  /// Every frame. Shows the dialog, when there is one to show.
  void Update();
  void UpdateInactivityTimer();
  void ResetInactivityTimer();  // whatever the player does with the interface does it, too
  void OnPause(bool isPaused);

 private:
  void OfferNewGame();
  void ShowConnectionLostDialog(std::string_view textId, std::string_view confirmButtonTID);
  void ProbeServerStatus();
  void NoticeSleep();

  const std::string m_statusPage;
  bool m_connectionLost = false, m_connectionLostDialogShown = false;
  int m_connectionLostReason = -1;
  std::unique_ptr<HttpGet> m_serverStatus;  // tells whether the servers rest
  double m_probeStarted = 0;
  static inline double s_wokenAt = -1000;  // outlasts the attempts to connect
  double m_begunAt = 0;
  // Moments of the device's clock in milliseconds; 0: none
  int64_t m_pausedAt = 0, m_lastUnpause = 0, m_lastFrame = 0;
};
