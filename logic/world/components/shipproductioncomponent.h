#pragma once

#include "logic/world/gameobject.h"

/// Of a shipyard: builds ships, counts those of its owner, and remembers designs that went to blue stars.
class LogicShipProductionComponent : public LogicComponent {
 public:
  using LogicComponent::LogicComponent;

  /// A ship with its modules, to be built again.
  struct LogicPredeterminedShipType {
    int ShipDataIdx = 0;
    int ShipLevel = 0;
    std::vector<int> Modules;  // row indices, in the order of the slots; empty ones leave no gap

    bool operator==(const LogicPredeterminedShipType&) const = default;
    bool IsSameAsShip(const LogicCapitalShip& ship) const;
    bool CanBeConstructedForPlayer(const LogicHumanPlayer& p, const std::vector<int>& moduleLevels) const;
    int GetConstructionCRCostForPlayer(const LogicHumanPlayer& p) const;
    void AddModulesToShip(LogicCapitalShip& ship, const std::vector<int>& moduleLevels) const;

    void Io(auto& a) { a(ShipDataIdx, ShipLevel, Modules); }
    void Fields(SaveFields& f, struct LogicPredeterminedShipDesignSaveDataT& data);
  };

  std::vector<std::pair<int, int>> ShipsBuilt;  // type and number, in the order in which the types were first built
  std::vector<LogicPredeterminedShipType> PredeterminedShips;  // the oldest first
  int TicksLeft = -1;                                          // saved and counted, else unused

  /// The caller registers the ship.
  LogicCapitalShip& ProduceShip(const LogicCapitalShipData& ShipBeingBuilt, int level,
                                LogicStaticObject* overrideInitialDockedObj);
  void RegisterShip(int dataidx);
  void UnregisterShip(int dataidx);
  int GetNumShipsBuilt(int shipDataIndex);
  int GetTotalNumShipsBuilt() const;
  void CalculateInitialShipsBuiltBasedOnCurrentScene();
  void AddPredeterminedShipDesignFromShip(const LogicCapitalShip& ship);

  void AddState(StateSink& s) const override;
  void Fields(SaveFields& f, struct LogicShipProductionComponentSaveDataT& data);

 private:
  std::vector<std::pair<int, int>>::iterator FindCount(int shipDataIndex);
  void ReportCounts(std::string_view operation, int dataidx);
};
