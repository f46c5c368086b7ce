#pragma once

#include <vector>

#include "logic/fwd.h"

/// Makes the shipments of a star system. Each period, planets and trade stations send out credits, shared among the
/// shipments by distance; now and then a planet adds crystals.
class LogicTradeJobManager {
 public:
  explicit LogicTradeJobManager(LogicSolarSystem& system) : m_system(system) {}

  static float GetMeanCrystalShipment();

  int GetNextJobUID() { return ++m_nextJobUid; }
  /// For a new system: one of the 30 places in the cycle of crystal shipments.
  void StartCrystalCycle(int index) { m_nextCrystalAmountIndex = index; }
  void RefreshJobsForOnePeriod(bool addCrystals);
  /// Serves the planet and its moons.
  void RefreshPlanetJobs(LogicRandom& rng, LogicPlanet& planet, bool addCrystals, int numPeriods);
  void RefreshJobsForTradeStation(LogicRandom& rng, LogicSpaceBuilding& station, int numPeriods);
  /// Whether there is another place that its shipments could go to.
  bool HasDestination(const LogicStaticObject& source) const;
  /// A paid one. Gives the planet that sends it, or none.
  LogicPlanet* AddCrystalShipment();
  bool CanAddCrystalShipment() const;

  void AddState(StateSink& s) const;
  void Fields(SaveFields& f, struct LogicTradeJobManagerSaveDataT& data);

 private:
  struct TempShipmentInfo;
  using Objects = std::vector<LogicStaticObject*>;

  void GetShipmentSourcesAndDestinations(LogicStaticObject& o, Objects& sources, Objects& destinations);
  void CreateStaticObjectShipmentsForOnePeriod(LogicRandom& rng, LogicStaticObject& o, int maxShipments,
                                               const Objects& sources, const Objects& destinations, int resourceType,
                                               int rewardAmount, bool createCyclicalShipmentsBetweenSources);
  void AddShipment(LogicRandom& rng, LogicStaticObject& source, const LogicStaticObject& destination, int resourceType,
                   int reward, int slots);

  LogicSolarSystem& m_system;
  int m_nextJobUid = 0;
  int m_nextCrystalAmountIndex = -1;
};
