#include "logic/world/components/timemodulatorcomponent.h"

#include "logic/core/state.h"
#include "logic/core/time.h"
#include "logic/savedata/savefields.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"

void LogicTimeModulatorComponent::ResetParams(const LogicSpaceBuildingData& sbData, int buildingLevel) {
  m_maxEnergyFP = sbData.TimeSpeedupMaxSeconds[buildingLevel] * EnergyUnit;
  m_speedupFactor = sbData.TimeSpeedupFactor[buildingLevel];
  m_energyGainedPerDeactivatedTickFP =
      sbData.TimeSpeedupRegenPerDay[buildingLevel] * EnergyUnit / LogicTime::TicksPerDay;
  m_energyLostPerActivatedTickFP =
      EnergyUnit * LogicSolarSystem::TimeModulatorTickUnit / (m_speedupFactor * LogicTime::TicksPerSecond);
}

void LogicTimeModulatorComponent::ResetAndRefillEnergy(const LogicSpaceBuildingData& sbData, int buildingLevel) {
  ResetParams(sbData, buildingLevel);
  m_energyInRealTimeSecondsFP = m_maxEnergyFP;
}

void LogicTimeModulatorComponent::Activate() {
  const auto& building = static_cast<const LogicSpaceBuilding&>(m_owner);
  ResetParams(building.GetBuildingData(), building.m_upgradeLevel);
  if (m_energyInRealTimeSecondsFP >= 1 && m_speedupFactor >= LogicSolarSystem::TimeModulatorTickUnit)
    Switch(true, m_speedupFactor);
}

void LogicTimeModulatorComponent::Deactivate() { Switch(false, LogicSolarSystem::TimeModulatorTickUnit); }

void LogicTimeModulatorComponent::Switch(bool on, int systemFactor) {
  m_active = on;
  m_owner.m_solarSystem->TimeModulatorFactor = systemFactor;
  if (m_owner.m_solarSystem->Listener) m_owner.m_solarSystem->Listener->OnTimeModulationChanged();
}

/// Runs on the energy, or regains it while nothing runs.
void LogicTimeModulatorComponent::AddEnergy(int64_t energy) {
  energy = std::clamp<int64_t>(m_energyInRealTimeSecondsFP + energy, 0, m_maxEnergyFP);
  m_energyInRealTimeSecondsFP = int(energy);
  if (m_active && energy == 0) Deactivate();
}

void LogicTimeModulatorComponent::Tick() {
  AddEnergy(m_active ? -m_energyLostPerActivatedTickFP : m_energyGainedPerDeactivatedTickFP);
}

/// Counts real seconds. Those of the system are shorter: it asks again before the energy is gone.
int LogicTimeModulatorComponent::GetMaxFastforwardTime() const {
  return m_active ? m_energyInRealTimeSecondsFP / EnergyUnit + 1 : INT_MAX;
}

void LogicTimeModulatorComponent::FastForwardTime(int numSeconds) {
  const int64_t ticks = int64_t(numSeconds) * LogicTime::TicksPerSecond;
  AddEnergy(ticks * (m_active ? -m_energyLostPerActivatedTickFP : m_energyGainedPerDeactivatedTickFP));
}

void LogicTimeModulatorComponent::AddState(StateSink& s) const {
  const int id = m_owner.ObjectID;
  s.Add({m_energyInRealTimeSecondsFP, 1811}, "SSMC_ERTS", id);
  s.Add({m_maxEnergyFP, 3331}, "SSMC_MAXE", id);
  s.Add({m_speedupFactor, 2729}, "SSMC_SUF", id);
  s.Sum(m_active ? 2551 : 3967);
  s.Show(m_active, "SSMC_ACTV", id);
  s.Add({m_energyGainedPerDeactivatedTickFP, 4003}, "SSMC_ENG", id);
  s.Add({m_energyLostPerActivatedTickFP, 4001}, "SSMC_ENL", id);
}

void LogicTimeModulatorComponent::Fields(SaveFields& f, LogicTimeModulatorComponentSaveDataT& data) {
  f(m_energyInRealTimeSecondsFP, data.EnergyInRealtimeSecondsFP);
  f(m_maxEnergyFP, data.MaxEnergy);
  f(m_speedupFactor, data.SpeedupFactor);
  f(m_active, data.Active);
  f(m_energyLostPerActivatedTickFP, data.EnergyLossPerTickFP);
  f(m_energyGainedPerDeactivatedTickFP, data.EnergyGainPerTickFP);
}
