#pragma once

#include "logic/fwd.h"
#include "logic/world/gameobject.h"

/// Draws hydrogen from asteroid fields, carries it to the owner's planet and goes back for more. Amounts named FP are
/// fixed point: 10000 a unit.
class LogicMiningComponent : public LogicComponent {
 public:
  explicit LogicMiningComponent(LogicGameObject& owner);

  bool m_mining = false;
  int m_mineralCollectionPerTick = 0;             // from one field
  bool m_miningFromAllAsteroidsInSector = false;  // a module does that
  LogicSector* m_miningSector = nullptr;
  int m_sectorQ = 1000, m_sectorR = 1000;  // of that sector, as loaded; 1000 = none
  int m_lastAsteroidFieldId = -1;
  int deprecated_CarriedHydrogen = 0;  // whole units, from old saves
  int CarriedHydrogenFP = 0;
  int AmountHydrogenEnteredInRS = 0;        // on board when the ship left its last star that was not red
  bool m_waitingForHydrogenStatus = false;  // delivered, and not told yet whether there is room for more
  int AdditionalSectorsToClear = 0;         // how many times it may still move on by itself

  int GetTotalMineralCapacityFP() const;
  int GetInstantAmountToBeCollectedFP(int limitInteger) const;
  bool CanStartMining() const;
  int client_GetTicksRemainingToFillCapacityOrDepleteCurrentAsteroid(int& totalCapacityOverride) const;

  void RefreshCollectionSpeed();
  void AddHydrogenFP(int amount) { CarriedHydrogenFP += amount; }
  void UploadHydrogenPercentage(int percent, bool fromHydrogenUploadModule);
  void CollectHydrogenInstantlyFromSector(int integerLimit, const std::string& effectName);
  void IncreaseHydrogenInSector(LogicSector& sector, int amountPct, const std::string& effect);
  void ConvertDeprecatedCarriedHydrogenToFixedPoint() { CarriedHydrogenFP = deprecated_CarriedHydrogen * 10000; }

  void OnTravelStarted() { m_mining = false; }
  void OnReachedStaticObject(LogicStaticObject& object, bool isFinalDestination);
  void OnShipJumping(bool goingToWhiteStar);
  void NotifyPlayerHydrogenStatus(bool hydrogenFull);

  void OnSolarSystemLoaded(LogicSolarSystem& system) override;
  void Tick() override;
  int GetMaxFastforwardTime() const override;
  void FastForwardTime(int numSeconds) override;
  void AddState(StateSink& s) const override;
  void Fields(SaveFields& f, struct LogicMiningComponentSaveDataT& data);

 private:
  void StartMining(LogicStaticObject& object);
  void ProcessMiningTicks(int numTicks);
  bool MineDockedField(int numTicks);  // false when there is nothing more to do, as the next
  bool MineAllFields(int numTicks);
  bool HasFilledUp();
  void GoToClosestPlanetToDepositMinerals();
  void DeliverHydrogen(LogicStaticObject* object, bool continueMining);
  void ResumeMining();
  LogicSector* ChooseSector();
  LogicAsteroidField* GetDockedField() const;

  LogicCapitalShip& m_ship;
};
