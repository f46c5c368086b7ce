#include "logic/world/components/shipmentteleportcomponent.h"

#include "logic/core/state.h"
#include "logic/core/time.h"
#include "logic/savedata/savefields.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"

/// The relay, once it is built.
static const LogicSpaceBuilding* GetRelay(const LogicGameObject& owner) {
  auto* relay = dynamic_cast<const LogicSpaceBuilding*>(&owner);
  return relay && relay->m_upgradeLevel >= 0 ? relay : nullptr;
}

int LogicShipmentTeleportComponent::GetMaxFragments() const {
  const LogicSpaceBuilding* relay = GetRelay(m_owner);
  return relay ? relay->GetBuildingData().FragmentCapacity[relay->m_upgradeLevel] : 0;
}

bool LogicShipmentTeleportComponent::CanActivate(const LogicSector& sector) const {
  const LogicSpaceBuilding* relay = GetRelay(m_owner);
  if (!relay) return false;
  const int price = relay->GetBuildingData().TeleportShipmentActivationFragments[relay->m_upgradeLevel];
  return NumFragmentsStored >= price && sector.IsValidForShipmentTeleport();
}

void LogicShipmentTeleportComponent::Activate(LogicSector& sector) {
  const LogicSpaceBuilding* relay = GetRelay(m_owner);
  if (!relay) return;
  const LogicSpaceBuildingData& data = relay->GetBuildingData();
  const int level = relay->m_upgradeLevel;
  NumFragmentsStored = LogicMath::Max(NumFragmentsStored - data.TeleportShipmentActivationFragments[level], 0);
  sector.StartShipmentTeleport(data.TeleportShipmentsDurationHr[level] * 3600 * LogicTime::TicksPerSecond,
                               data.TeleportShipmentsPerHr[level], *m_owner.m_solarSystem);
}

void LogicShipmentTeleportComponent::AddState(StateSink& s) const {
  s.Add({NumFragmentsStored, 47}, "SSTC_NFS", m_owner.ObjectID);
}

void LogicShipmentTeleportComponent::Fields(SaveFields& f, LogicShipmentTeleportComponentSaveDataT& data) {
  f(NumFragmentsStored, data.NumFragmentsStored);
}
