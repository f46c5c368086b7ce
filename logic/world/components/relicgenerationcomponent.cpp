#include "logic/world/components/relicgenerationcomponent.h"

#include "logic/core/callbacks.h"
#include "logic/core/state.h"
#include "logic/players/trade/tradejobmanager.h"
#include "logic/players/trade/transportitem.h"
#include "logic/savedata/savefields.h"
#include "logic/world/planet.h"
#include "logic/world/planetdata.h"
#include "logic/world/solarsystem.h"

LogicRelicGenerationComponent::LogicRelicGenerationComponent(LogicGameObject& owner) : LogicComponent(owner) {
  ResetTicksRemaining();
}

static const LogicPlanetData& GetRow(const LogicGameObject& planet) {
  return static_cast<const LogicPlanetData&>(*planet.m_data);
}

void LogicRelicGenerationComponent::ResetTicksRemaining() {
  m_ticksRemainingForNextRelic = GetRow(m_owner).TicksPerRelic;
}

void LogicRelicGenerationComponent::DepositHydrogen(int amount, int& newRelics, int& percentTowardNextRelic) {
  const int64_t ticksPerRelic = GetRow(m_owner).TicksPerRelic, hydrogenPerRelic = GetRow(m_owner).HydrogenForRelic;
  const int64_t total = m_partialHydrogenDeposited + amount;
  const int64_t ticks = ticksPerRelic * total / hydrogenPerRelic;
  m_partialHydrogenDeposited = int(total - ticks * hydrogenPerRelic / ticksPerRelic);
  if (m_partialHydrogenDeposited < 0 || m_partialHydrogenDeposited > hydrogenPerRelic) {
    LogicCallbacks::Instance->LogErrorFormat(
        "Invalid partial hydrogen amount calculated, m_partialHydrogenDeposited={0}, amount={1}",
        m_partialHydrogenDeposited, amount);
    m_partialHydrogenDeposited = 0;
  }

  newRelics = 0;
  m_ticksRemainingForNextRelic -= int(ticks);
  for (; m_ticksRemainingForNextRelic < 1; m_ticksRemainingForNextRelic += int(ticksPerRelic)) {
    ++newRelics;
    CreateRelic();
  }
  percentTowardNextRelic = int(amount * 100LL / hydrogenPerRelic);
}

void LogicRelicGenerationComponent::CreateRelic() {
  auto relic = std::make_unique<LogicTransportItem>();
  relic->ShipmentUID = m_owner.m_solarSystem->m_tradeJobManager->GetNextJobUID();
  relic->IsRelic = true;
  relic->ShipmentDestinationObjectId = -1;
  static_cast<LogicPlanet&>(m_owner).m_lstTradeJobs.push_back(std::move(relic));
}

void LogicRelicGenerationComponent::Tick() {
  if (--m_ticksRemainingForNextRelic > 0) return;
  CreateRelic();
  ResetTicksRemaining();
}

void LogicRelicGenerationComponent::AddState(StateSink& s) const {
  s.Add({m_ticksRemainingForNextRelic, 197}, "RGC_ticks_", m_owner.ObjectID);
  s.Add({m_partialHydrogenDeposited, 233}, "RGC_ph_", m_owner.ObjectID);
}

void LogicRelicGenerationComponent::Fields(SaveFields& f, LogicRelicGenerationComponentSaveDataT& data) {
  f(m_ticksRemainingForNextRelic, data.TicksRemainingForNextRelic);
  f(m_partialHydrogenDeposited, data.PartialHydrogenDeposited);
  const LogicPlanetData& row = GetRow(m_owner);
  f.Demand(row.TicksPerRelic > 0 && m_ticksRemainingForNextRelic >= 0 && m_partialHydrogenDeposited >= 0 &&
               m_partialHydrogenDeposited <= row.HydrogenForRelic,
           "planet ", m_owner.ObjectID, " makes no relics");
}
