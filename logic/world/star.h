#pragma once

#include <optional>

#include "logic/core/time.h"
#include "logic/world/staticobject.h"

class LogicRandom;

/// Stands at the centre of its system. That of a mission ends in a supernova, which empties the system.
class LogicStar : public LogicStaticObject {
 public:
  explicit LogicStar(const LogicStarData& sd);

  int64_t SolarSystemId = 0;  // set when it is saved
  std::optional<LogicCountdownTimer> m_supernovaTimer;

  const LogicStarData& GetStarData() const;
  int GetSecurityRating() const;
  int GetTicksUntilStarExplosion() const;  // -1 = never
  void DelaySupernova(int amountSecondsToDelay);
  void CheckSupernova();
  void GenerateStarName(LogicRandom& rnd);

  bool SupportsTimewarp() const override { return false; }
  void Tick() override;
  void FastForwardTime(int numSeconds) override;
  void AddState(StateSink& s) const override;
  void Fields(SaveFields& f, struct LogicStarSaveDataT& data);
};
