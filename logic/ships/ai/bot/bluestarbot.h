#pragma once

#include <vector>

#include "logic/ships/ai/aihandler.h"

/// Plays a match in a blue star: it keeps clear of the shrinking border and of other ships, and leaves its modules to a
/// brain of their own.
class LogicBlueStarBotAIHandler : public LogicTimedAIHandler {
 public:
  explicit LogicBlueStarBotAIHandler(LogicCapitalShip& fleet);
  ~LogicBlueStarBotAIHandler() override;

  int m_moduleConfig = 0;
  std::unique_ptr<LogicBlueStarModuleAIBase> m_moduleAI;

  void SetModuleConfig(int config);

  /// What it costs to be or to fly there.
  static int PenaltyAtPos(LogicVector2 position, const LogicCapitalShip& ship);
  static int PenaltyAtPos_Endgame(LogicVector2 position, const LogicCapitalShip& ship,
                                  int contractionRadiusSqAtThatPoint);
  static int TracePenalty(const LogicSolarSystem& system, LogicVector2 origin, LogicVector2 destination,
                          const LogicCapitalShip& ship, bool endgame, const LogicBlueStarMissionStats& bsStats);

  void OnObjectIDAssigned(int objectId) override;
  void Tick() override;
  void AddState(StateSink& s) const override;
  void Fields(SaveFields& f, LogicShipAIHandlerSaveDataT& data) override;

 protected:
  void Update() override;
  int GetSecondsToFirstUpdate(int objectId) const override;

 private:
  struct WeightedDestination {
    LogicStaticObject* Destination;
    int Weight;
  };
  void UpdateMovement();
  std::vector<WeightedDestination> GetDestinations(int nextContractionRadius, int secToNextContraction,
                                                   bool endgame) const;
  int CalculateWeightForDestination(const LogicStaticObject& asteroid, int nextContractionRadius,
                                    int secToNextContraction, int updateFrequencePadding,
                                    const LogicBlueStarMissionStats& bsStats, bool endgame) const;
};
