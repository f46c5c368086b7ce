#pragma once

#include "logic/world/staticobject.h"

/// Gives its owner income, storage and shipments. One countdown serves its colonisation and its upgrades.
class LogicPlanet : public LogicStaticObject {
 public:
  explicit LogicPlanet(const LogicPlanetData& data);

  int m_upgradeLevel = 0;           // players see one more
  uint8_t AppearanceVariation = 0;  // of the row's pictures
  int CrystalShipmentWeight = 0;    // 1000 make a crystal shipment
  int ShipmentAmtRemainder = 99;
  int64_t m_colonizingPlayerId = 0;         // 0 = nobody
  int m_ticksLeftToColonizeOrUpgrade = -1;  // -1 = idle

  const LogicPlanetData* getPlanetData() const;
  int GetPlanetSize() const;

  // Economy at its level, whoever owns it
  int GetBCStorage() const;
  int GetFuelStorage() const;
  int GetBCIncomePerHr() const;
  int GetFuelIncomePerHr() const;
  int GetShipmentCRValuePerDay() const;
  int GetShipmentFuelValuePerDay() const;

  // Growth. The commands check and charge.
  void ColonizePlanet(int64_t playerId);
  bool CanUpgrade() const;
  int GetNextUpgradeCost() const;
  bool UpgradePlanet();
  void FinishColonizeOrUpgrade();
  void FinishColonize();
  void FinishUpgrade();
  void OnOwnerAbandoned();
  void RefreshJobsOnPlanetAndMoons(int numPeriods);

  bool CanChangeName() const override { return true; }
  int GetMinDistanceForBuildingPlacement() const override;
  bool CanGenerateShipmentsBecauseOfArtifacts() const override;
  int GetMaxShipments() const override;
  void OnSolarSystemLoaded() override;
  void DestroyObject() override;
  void Tick() override;
  int GetMaxFastForwardTime() const override;
  void FastForwardTime(int numSeconds) override;
  void AddState(StateSink& s) const override;
  void Fields(SaveFields& f, struct LogicPlanetSaveDataT& data);
};
