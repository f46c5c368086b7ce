#pragma once

#include <cstdint>

class ClientApplication;
struct LogicMessage;

/// Takes the player to other star systems and into replays. From the request until the next system is shown, or the
/// change is cancelled, the application is in transition.
class ModeManager {
 public:
  explicit ModeManager(ClientApplication& app) : m_app(app) {}

  void visitSystem(int64_t solarSystemId);
  void visitPlayer(int64_t playerId);
  void returnHome();
  void ViewReplayForSystem(int64_t ssId, bool isOngoingSystem);
  void CancelTransition();

 private:
  void StartTransition(LogicMessage&& request);

  ClientApplication& m_app;
};
