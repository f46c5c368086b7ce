/*
 * Fills the shipment lists of planets, moons and trade stations. A refresh walks the system's
 * objects with one random generator, gathers sources and destinations for each planet or station,
 * plans shipments between them, shares a credit budget by distance and trims the lists to their
 * limit. Fractions of shipments, leftover credits and crystal weight stay on the objects between
 * periods, so results depend on earlier refreshes. Free crystals follow a fixed cycle of amounts;
 * paid ones take their amount from the tables and have their own path, which ends in the same
 * AddShipment.
 */
#include "logic/players/trade/tradejobmanager.h"

#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/raisedmap.h"
#include "logic/core/state.h"
#include "logic/core/time.h"
#include "logic/players/storedata.h"
#include "logic/players/trade/transportitem.h"
#include "logic/savedata/savefields.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/moon.h"
#include "logic/world/planet.h"
#include "logic/world/planetdata.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"

namespace {
// The values index m_rewardRemainders and are stored in each shipment, so a new order would change
// what both mean.
enum ResourceType { Credits, Hydrogen, Crystals };
}  // namespace

/// The crystals of one free shipment after the other.
static constexpr int c_crystalShipmentAmounts[] = {1, 2, 1, 1, 2, 2, 3, 4, 1, 3, 5, 2, 1, 3, 4,
                                                   2, 2, 3, 2, 4, 3, 2, 1, 3, 5, 4, 1, 2, 3, 4};

float LogicTradeJobManager::GetMeanCrystalShipment() {
  int sum = 0;
  for (const int amount : c_crystalShipmentAmounts) sum += amount;
  // The 30 amounts add up to 76, so the mean is about 2.53; without the casts the division would
  // give 2.
  return float(sum) / float(std::size(c_crystalShipmentAmounts));
}

struct LogicTradeJobManager::TempShipmentInfo {
  LogicStaticObject* Source;
  LogicStaticObject* Destination;
  int Distance, Reward;
};

static int GetDistance(const LogicStaticObject& a, const LogicStaticObject& b) {
  return LogicVector2::distance(a.m_position, b.m_position);
}

void LogicTradeJobManager::RefreshJobsForOnePeriod(bool addCrystals) {
  LogicRandom rng = m_system.CreateNewRandom();
  for (LogicStaticObject& object : m_system.SortedStaticObjects) {
    if (!object.m_jobRefreshEnabled) continue;
    // Moons have no branch here, because RefreshPlanetJobs serves them together with their planet.
    if (auto* planet = dynamic_cast<LogicPlanet*>(&object)) RefreshPlanetJobs(rng, *planet, addCrystals, 1);
    else if (auto* building = dynamic_cast<LogicSpaceBuilding*>(&object)) RefreshJobsForTradeStation(rng, *building, 1);
  }
  // ShipmentsPeriod is in minutes, hence the 60 here and the 1440 minutes of a day where daily
  // values are split.
  m_system.m_ticksRemainingForNextJobsRefresh = Globals().ShipmentsPeriod * LogicTime::TicksPerSecond * 60;
  LogicCallbacks::Instance->OnTradeJobsChanged(-1);
}

static bool AcceptsShipments(const LogicStaticObject& object) {
  if (object.OwnerPlayerId == 0) return false;
  const auto* building = dynamic_cast<const LogicSpaceBuilding*>(&object);
  if (building) return building->SupportsShipments() && building->m_jobRefreshEnabled;
  return dynamic_cast<const LogicPlanet*>(&object) || dynamic_cast<const LogicMoon*>(&object);
}

bool LogicTradeJobManager::HasDestination(const LogicStaticObject& source) const {
  return std::ranges::any_of(m_system.SortedStaticObjects.All(), [&](const LogicStaticObject* object) {
    return object != &source && AcceptsShipments(*object);
  });
}

/// A planet ships together with its moons. Destinations come by distance; where the rules limit their number, those
/// that shipments already go to stay.
void LogicTradeJobManager::GetShipmentSourcesAndDestinations(LogicStaticObject& o, Objects& sources,
                                                             Objects& destinations) {
  // The object itself comes first and its moons follow; the ring and the counts taken before
  // trimming rely on this list keeping its order.
  sources = {&o};
  if (dynamic_cast<LogicPlanet*>(&o))
    for (LogicStaticObject& object : m_system.SortedStaticObjects)
      if (auto* moon = dynamic_cast<LogicMoon*>(&object); moon && moon->m_orbitingPlanetId == o.ObjectID)
        sources.push_back(moon);

  // A limit above 99 means none. A negative setting becomes a huge size_t and so has the same
  // effect.
  const size_t limit = size_t(Globals().OutpostMaxShipmentDestinations);
  const bool isLimited = limit <= 99;
  const auto isUsed = [&](int objectId) {
    return std::ranges::any_of(sources, [&](const LogicStaticObject* source) {
      return std::ranges::any_of(source->m_lstTradeJobs, [&](const auto& item) {
        return !item->IsArtifactOrRelic() && item->ShipmentDestinationObjectId == objectId;
      });
    });
  };
  RaisedMap<LogicStaticObject*> used, fresh;
  // The object itself is not left out, as its moons can ship to it, so whoever draws from the list
  // must skip the source. Without a limit everything lands in fresh, and used stays empty.
  for (LogicStaticObject& object : m_system.SortedStaticObjects)
    if (AcceptsShipments(object))
      (isLimited && isUsed(object.ObjectID) ? used : fresh).Add(LogicMath::Max(GetDistance(object, o), 10), &object);

  // With a limit of 5 and 3 destinations in use, up to 2 more are drawn from fresh; with 7 in use,
  // 2 of them are drawn out. At exactly 5 nothing changes.
  if (isLimited && used.size() < limit) {
    LogicRandom rng = m_system.CreateNewRandom();
    while (used.size() < limit && !fresh.empty()) {
      const auto [distance, object] = fresh.Take(size_t(rng.Next(int(fresh.size()))));
      used.Add(distance, object);
    }
  } else if (isLimited && used.size() > limit) {
    LogicRandom rng = m_system.CreateNewRandom();
    while (used.size() > limit) used.Take(size_t(rng.Next(int(used.size()))));
  }
  for (const auto& [distance, object] : isLimited ? used : fresh) destinations.push_back(object);
}

/// None when ten draws in a row have hit the source itself.
static LogicStaticObject* DrawDestination(LogicRandom& rng, const std::vector<LogicStaticObject*>& destinations,
                                          const LogicStaticObject* source) {
  for (int tries = 10; !destinations.empty(); --tries) {
    LogicStaticObject* destination = destinations[size_t(rng.Next(int(destinations.size())))];
    // Tested after the draw, so giving up uses an eleventh number of the generator, which shifts
    // what later draws get.
    if (tries == 0) return nullptr;
    if (destination != source) return destination;
  }
  return nullptr;
}

/// Removes the oldest items above the limit. What a player has paid for stays.
static void Trim(LogicStaticObject& source, size_t limit) {
  auto& items = source.m_lstTradeJobs;
  size_t surplus = items.size() > limit ? items.size() - limit : 0;
  // New items are added at the back, so the front holds the oldest. Paid items are passed over
  // without lowering surplus: with 8 items, a limit of 6 and the first one paid, the second and
  // third go. If too many are paid, the list stays above the limit.
  std::erase_if(items, [&](const auto& item) { return surplus > 0 && !item->IsPaidCrystalShipment() && surplus--; });
}

void LogicTradeJobManager::CreateStaticObjectShipmentsForOnePeriod(LogicRandom& rng, LogicStaticObject& o,
                                                                   int maxShipments, const Objects& sources,
                                                                   const Objects& destinations, int resourceType,
                                                                   int rewardAmount,
                                                                   bool createCyclicalShipmentsBetweenSources) {
  if (rewardAmount == 0 || !o.CanGenerateShipmentsBecauseOfArtifacts()) return;
  std::vector<size_t> numItemsBefore;
  for (const LogicStaticObject* source : sources) numItemsBefore.push_back(source->m_lstTradeJobs.size());

  int batches = 1;
  if (auto* planet = dynamic_cast<LogicPlanet*>(&o)) {
    // Counted in hundredths of a shipment per source: a remainder of 70 plus 250 gives 320, so 3
    // batches now and 20 kept. A planet still below 100 only saves up; a station makes one batch
    // each time.
    planet->ShipmentAmtRemainder += planet->getPlanetData()->ShipmentsPerHour;
    batches = planet->ShipmentAmtRemainder / 100;
    if (batches < 1) return;
    planet->ShipmentAmtRemainder %= 100;
  }

  std::vector<TempShipmentInfo> planned;
  int totalDistance = 0;
  for (size_t a = 0; a < size_t(batches) * sources.size(); ++a) {
    LogicStaticObject* source = sources[a % sources.size()];
    LogicStaticObject* destination = createCyclicalShipmentsBetweenSources ? sources[(a + 1) % sources.size()]
                                                                           : DrawDestination(rng, destinations, source);
    if (!destination) continue;
    planned.push_back({source, destination, GetDistance(*source, *destination), 0});
    totalDistance += planned.back().Distance;
  }
  // Also true when nothing was planned. It keeps the division by totalDistance below from being
  // one by zero.
  if (totalDistance == 0) return;

  // The farther, the more. What chance leaves over counts in the next period.
  int& remainder = o.m_rewardRemainders[resourceType];
  const int budget = rewardAmount + remainder;
  remainder = budget;
  for (TempShipmentInfo& shipment : planned) {
    // A budget of 1000 over distances 100 and 300 gives bases of 250 and 750. If the draws make
    // them 240 and 780, the remainder is -20 and the next budget shrinks by that.
    const int base = shipment.Distance * budget / totalDistance;
    const int spread = base * Globals().ShipmentRewardFlunctuationPercent / 100;
    shipment.Reward = rng.Next(base - spread, base + spread + 1);
    remainder -= shipment.Reward;
  }
  for (const TempShipmentInfo& shipment : planned)
    AddShipment(rng, *shipment.Source, *shipment.Destination, resourceType, shipment.Reward, 1);

  // With a limit of 6 and a factor of 150, overload is 9: a source that held 8 is cut back to 8,
  // one that held 12 to 9, and one that held 5 may grow to 6.
  const size_t limit = size_t(maxShipments), overload = limit * size_t(Globals().ShipmentAllowOverloadFactor) / 100;
  for (size_t i = 0; i < sources.size(); ++i)
    Trim(*sources[i], numItemsBefore[i] > limit ? std::min(numItemsBefore[i], overload) : limit);
}

void LogicTradeJobManager::RefreshPlanetJobs(LogicRandom& rng, LogicPlanet& planet, bool addCrystals, int numPeriods) {
  Objects sources, destinations;
  GetShipmentSourcesAndDestinations(planet, sources, destinations);
  // The destinations can include the planet itself, so a planet without moons needs a second entry
  // to have somewhere to ship.
  if (sources.size() == 1 && destinations.size() <= 1) return;
  const int maxShipments = planet.getPlanetData()->MaxShipments;
  // A young planet with two moons trades in a ring, so that a new player always has something to do.
  const bool isRing = planet.m_upgradeLevel == 0 && sources.size() == 3;
  for (int period = 0; period < numPeriods; ++period)
    CreateStaticObjectShipmentsForOnePeriod(rng, planet, maxShipments, sources, destinations, Credits,
                                            planet.GetShipmentCRValuePerDay() * Globals().ShipmentsPeriod / 1440,
                                            isRing);

  // Crystals come at most once per call, whatever numPeriods is, and the weight does not grow
  // while the planet's list is full.
  if (!addCrystals || int(planet.m_lstTradeJobs.size()) >= maxShipments) return;
  // With 300 added each time, the fourth call reaches 1200, passes the threshold and keeps 200.
  planet.CrystalShipmentWeight += Globals().GetCrystalsWeight(planet.m_upgradeLevel);
  if (planet.CrystalShipmentWeight < 1000) return;
  planet.CrystalShipmentWeight -= 1000;
  constexpr int numAmounts = int(std::size(c_crystalShipmentAmounts));
  // A cycle that was never started holds -1 and begins at the first amount.
  const int index =
      m_nextCrystalAmountIndex >= 0 && m_nextCrystalAmountIndex < numAmounts ? m_nextCrystalAmountIndex : 0;
  m_nextCrystalAmountIndex = (index + 1) % numAmounts;
  // True for an empty list too. Without this check the loop below would draw from nothing or never
  // end. The weight and the place in the cycle are already spent at this point.
  if (std::ranges::all_of(destinations, [&](const LogicStaticObject* d) { return d == &planet; })) return;
  LogicStaticObject* destination;
  do destination = destinations[size_t(rng.Next(int(destinations.size())))];
  while (destination == &planet);
  AddShipment(rng, planet, *destination, Crystals, c_crystalShipmentAmounts[index], 1);
}

void LogicTradeJobManager::RefreshJobsForTradeStation(LogicRandom& rng, LogicSpaceBuilding& station, int numPeriods) {
  if (!station.m_jobRefreshEnabled || station.m_upgradeLevel == -1) return;
  const int valuePerDay = station.GetCreditValueFromShipmentsPerDay();
  if (valuePerDay < 1) return;
  Objects sources, destinations;
  GetShipmentSourcesAndDestinations(station, sources, destinations);
  for (int period = 0; period < numPeriods; ++period)
    CreateStaticObjectShipmentsForOnePeriod(rng, station, Globals().MaxNumTradeJobsForSpaceStation, sources,
                                            destinations, Credits, valuePerDay * Globals().ShipmentsPeriod / 1440,
                                            false);
}

void LogicTradeJobManager::AddShipment(LogicRandom& rng, LogicStaticObject& source,
                                       const LogicStaticObject& destination, int resourceType, int reward, int slots) {
  auto item = std::make_unique<LogicTransportItem>();
  item->ShipmentUID = GetNextJobUID();
  item->ShipmentResourceType = resourceType;
  item->ShipmentReward = reward;
  item->ShipmentSlots = slots;
  item->ShipmentOriginPlayerId = source.OwnerPlayerId;
  item->ShipmentDestinationObjectId = destination.ObjectID;
  // Crystals get no name and use no draw. The index has to fit in a byte, so the name lists must
  // not exceed 256 entries.
  if (resourceType != Crystals) {
    const auto& names = resourceType == Credits ? Globals().CreditShipmentNames : Globals().HydroShipmentNames;
    item->ShipmentNameIdx = uint8_t(rng.Next(int(names.size())));
  }
  source.m_lstTradeJobs.push_back(std::move(item));
}

namespace {
/// Between which paid crystals can travel: the player's planets, or else his only one and a moon.
struct CrystalPlaces {
  std::vector<LogicPlanet*> Planets;
  LogicMoon* Moon = nullptr;

  bool AreEnough() const { return Planets.size() > 1 || (!Planets.empty() && Moon); }
};
}  // namespace
static CrystalPlaces FindCrystalPlaces(const LogicSolarSystem& system) {
  CrystalPlaces places;
  for (const LogicSector& sector : system.HexGrid.Sectors)
    for (LogicStaticObject& object : sector.SortedPlanetsAndMoons) {
      auto* planet = dynamic_cast<LogicPlanet*>(&object);
      if (planet && planet->OwnerPlayerId == system.OwnerPlayerId) places.Planets.push_back(planet);
      // The first moon met is kept, whoever owns it and whichever planet it circles.
      if (!places.Moon) places.Moon = dynamic_cast<LogicMoon*>(&object);
    }
  return places;
}

bool LogicTradeJobManager::CanAddCrystalShipment() const { return FindCrystalPlaces(m_system).AreEnough(); }

LogicPlanet* LogicTradeJobManager::AddCrystalShipment() {
  LogicRandom rng = m_system.CreateNewRandom();
  CrystalPlaces places = FindCrystalPlaces(m_system);
  if (!places.AreEnough()) {
    LogicCallbacks::Instance->LogErrorFormat("No planets found for crystal shipment, ssid = {0}",
                                             m_system.SolarSystemID);
    return nullptr;
  }
  std::vector<LogicPlanet*>& planets = places.Planets;
  const auto draw = [&] {
    const auto place = planets.begin() + rng.Next(int(planets.size()));
    LogicPlanet* planet = *place;
    planets.erase(place);
    return planet;
  };
  LogicPlanet* source = draw();
  // Each draw removes its planet, so the source cannot come up again. Empty here means there was
  // just one planet, and then AreEnough has made sure of the moon.
  const LogicStaticObject& destination = planets.empty() ? static_cast<LogicStaticObject&>(*places.Moon) : *draw();
  AddShipment(rng, *source, destination, Crystals,
              LogicDataTables::Instance->GetCrystalShipmentPack()->CrystalShipmentAmount, 1);
  if (!m_system.InFakeSimulationMode())
    LogicCallbacks::Instance->LogDebugFormat("Added crystal shipment, ssid={0}", m_system.SolarSystemID);
  m_system.SendSolarSystemNotification(m_system.OwnerPlayerId, LogicNotification::NewCrystalShipment);
  if (source->Listener) source->Listener->RefreshCrystalShipmentCount();
  return source;
}

// Covers the same two counters as Fields, on which the ids and crystal amounts of later shipments
// depend.
void LogicTradeJobManager::AddState(StateSink& s) const {
  s.Add(m_nextJobUid, "TJMNJ");
  s.Add(m_nextCrystalAmountIndex, "TJMCA");
}

void LogicTradeJobManager::Fields(SaveFields& f, LogicTradeJobManagerSaveDataT& data) {
  f(m_nextJobUid, data.NextJobUid);
  f(m_nextCrystalAmountIndex, data.CrystalAmountIndex);
}
