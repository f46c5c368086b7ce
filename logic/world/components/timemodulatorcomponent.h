#pragma once

#include "logic/world/gameobject.h"

/// Speeds up its whole system while its energy lasts. Energy counts real seconds, in fixed point.
class LogicTimeModulatorComponent : public LogicComponent {
 public:
  static constexpr int EnergyUnit = 100000;  // one real second

  using LogicComponent::LogicComponent;

  int m_energyInRealTimeSecondsFP = 0;
  int m_maxEnergyFP = 0;
  int m_energyLostPerActivatedTickFP = 0;
  int m_energyGainedPerDeactivatedTickFP = 0;
  int m_speedupFactor = 0;  // of the system while active; 10000 = normal speed
  bool m_active = false;

  void ResetParams(const LogicSpaceBuildingData& sbData, int buildingLevel);
  void ResetAndRefillEnergy(const LogicSpaceBuildingData& sbData, int buildingLevel);
  void Activate();
  void Deactivate();

  void Tick() override;
  int GetMaxFastforwardTime() const override;
  void FastForwardTime(int numSeconds) override;
  void AddState(StateSink& s) const override;
  void Fields(SaveFields& f, struct LogicTimeModulatorComponentSaveDataT& data);

 private:
  void Switch(bool on, int systemFactor);
  void AddEnergy(int64_t energy);
};
