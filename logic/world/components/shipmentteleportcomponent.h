#pragma once

#include "logic/world/gameobject.h"

/// Of a shipment relay: stores star fragments, and spends them to have a sector's shipments delivered by themselves.
class LogicShipmentTeleportComponent : public LogicComponent {
 public:
  using LogicComponent::LogicComponent;

  int NumFragmentsStored = 0;

  int GetMaxFragments() const;
  bool CanActivate(const LogicSector& sector) const;
  void Activate(LogicSector& sector);

  void AddState(StateSink& s) const override;
  void Fields(SaveFields& f, struct LogicShipmentTeleportComponentSaveDataT& data);
};
