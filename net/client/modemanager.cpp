#include "net/client/modemanager.h"

#include "logic/core/datatables.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/simulation.h"

void ModeManager::visitSystem(int64_t solarSystemId) {
  LogicMessageVisitSolarSystem request;
  request.id = solarSystemId;
  request.isSolarSystemId = true;
  StartTransition(std::move(request));
}

void ModeManager::visitPlayer(int64_t playerId) {
  LogicMessageVisitSolarSystem request;
  request.id = playerId;
  StartTransition(std::move(request));
}

void ModeManager::returnHome() { StartTransition(LogicMessageReturnHome()); }

void ModeManager::ViewReplayForSystem(int64_t ssId, bool isOngoingSystem) {
  LogicMessageAskForReplayData request;
  request.SolarSystemId = ssId;
  request.IsOngoingWhiteStar = isOngoingSystem;
  StartTransition(std::move(request));
}

void ModeManager::StartTransition(LogicMessage&& request) {
  if (Globals().NoKeepAliveDuringLoad) m_app.SetKeepAlive(false);
  m_app.m_inTransition = true;
  m_app.SendMessageToServer(request);
}

void ModeManager::CancelTransition() { m_app.m_inTransition = false; }
