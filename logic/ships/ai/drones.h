#pragma once

#include "logic/ships/ai/aihandler.h"
#include "logic/ships/capitalship.h"

/// A drone decides after whole intervals, and not while it travels.
class LogicDroneAIHandler : public LogicTimedAIHandler {
 public:
  explicit LogicDroneAIHandler(LogicCapitalShip& fleet) : LogicTimedAIHandler(fleet, "LAISDAI_TRU_") {}

  void FastForwardTime(int seconds) override;
  int GetMaxFastForwardTime() const override;

 protected:
  int GetSecondsToFirstUpdate(int) const override { return GetUpdateInterval(); }
};

/// Mines where it was sent, carries its hydrogen to a planet and expires.
class LogicMiningDroneAIHandler : public LogicDroneAIHandler {
 public:
  using LogicDroneAIHandler::LogicDroneAIHandler;

  enum MiningStatus { New, Mining, Delivering };
  int m_miningStatus = New;

  void AddState(StateSink& s) const override;
  void Fields(SaveFields& f, LogicShipAIHandlerSaveDataT& data) override;

 protected:
  void Update() override;

 private:
  LogicPlanet* GetPlanetToDepositHydrogen() const;
  void DestroyDrone();
};

/// Carries shipments, as the transport automation finds them.
class LogicShipmentDroneAIHandler : public LogicDroneAIHandler {
 public:
  using LogicDroneAIHandler::LogicDroneAIHandler;

  LogicCapitalShip::AutomationState client_AutomationState = LogicCapitalShip::AutomationState::AutomationBlocked;

 protected:
  void Update() override;
};
