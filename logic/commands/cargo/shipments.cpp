/*
 * Moves shipments and artifacts between docked ships and outposts, and sells a fresh set of
 * shipments for crystals. Loading and unloading first note whether the player may trade with the
 * outpost's owner, then check the star system, and at last move the item from one list to the
 * other. A refresh compares the yield and price stored in the order with newly computed ones, so
 * an order based on old numbers is refused. The execute steps look objects up without null checks
 * and rely on the validation that ran just before.
 */
#include "logic/commands/cargo/shipments.h"

#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/players/trade/tradejobmanager.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/moon.h"
#include "logic/world/planet.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"

/// Among the items of an outpost or of a ship.
static auto FindJob(auto& items, int uid) {
  // Gives the end iterator if no item has this id, so callers that validate compare with end()
  // before they use it.
  return std::ranges::find(items, uid, [](const auto& item) { return item->ShipmentUID; });
}

/// The outposts of others are open to those whom their owners are linked with.
static bool MayTradeWith(const LogicHumanPlayer& player, int64_t ownerId) {
  // An owner id of 0 means that nobody owns the outpost, and then anyone may trade there.
  return ownerId == 0 || ownerId == player.Id || player.DiplomacyManager.HasEstablishedDiplomaticRelationsWith(ownerId);
}

/// Shows how many crystals wait there.
static void RefreshView(const LogicStaticObject& outpost) {
  if (outpost.Listener) outpost.Listener->RefreshCrystalShipmentCount();
}

LogicLoadJobOnFleetCommand::LogicLoadJobOnFleetCommand(const LogicCapitalShip& ship, const LogicStaticObject& outpost,
                                                       const LogicTransportItem& item)
    : m_fleetId(ship.ObjectID),
      m_outpostId(outpost.ObjectID),
      m_jobUid(item.ShipmentUID),
      m_outpostOwnerId(outpost.OwnerPlayerId) {}

/// Only here the player's links are known. The answer goes with the order, so that all machines refuse it or none.
bool LogicLoadJobOnFleetCommand::IsValidCommandForPlayer(LogicHumanPlayer& player) {
  // The answer is only stored here, and the method returns true even when it is no.
  // IsValidCommandForSolarSystem does the refusing.
  m_passedPlayerValidation = MayTradeWith(player, m_outpostOwnerId);
  return true;
}

bool LogicLoadJobOnFleetCommand::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicCapitalShip* ship = GetOwnShip(ss, m_fleetId, playerId);
  const LogicStaticObject* outpost = ss.GetStaticObjectByObjectId(m_outpostId);
  if (!m_passedPlayerValidation || !ship || !outpost || ship->GetCapitalShipData()->IsDrone) return Refuse();
  // The ship must still be docked at the very outpost the order names, since it may have left
  // after the order was given.
  if (ship->DockedObjectID() != m_outpostId) return Refuse();
  if (ship->IsLoadingShipment()) return Refuse("TID_MUST_WAIT_UNTIL_ARTIFACT_LOADS");
  const auto item = FindJob(outpost->m_lstTradeJobs, m_jobUid);
  // The stored link answer holds only for the owner the order was made with. If the outpost has
  // changed hands since, the order is refused.
  if (outpost->OwnerPlayerId != m_outpostOwnerId || item == outpost->m_lstTradeJobs.end() || (*item)->IsRelic)
    return Refuse();
  // A pickup restriction of 0 leaves the item open to all players.
  if ((*item)->RestrictPickupToPlayerId != 0 && (*item)->RestrictPickupToPlayerId != playerId) return Refuse();
  // Paid crystal shipments may be loaded only by the owner of the star system, even where other
  // players may trade.
  if ((*item)->IsPaidCrystalShipment() && ss.OwnerPlayerId != playerId)
    return Refuse("TID_CMD_LOAD_SHIPMENT_FAIL_RESTRICTED");
  return ship->HasTransportCapacity((*item)->GetSlotsUsed()) || Refuse("TID_CMD_LOAD_SHIPMENT_FAIL_CAPACITY");
}

void LogicLoadJobOnFleetCommand::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  LogicCapitalShip& ship = *ss.GetCapitalShipByObjectId(m_fleetId);
  LogicStaticObject& outpost = *ss.GetStaticObjectByObjectId(m_outpostId);
  const auto place = FindJob(outpost.m_lstTradeJobs, m_jobUid);
  // Moving the item out leaves an empty pointer in the outpost's list, so the entry is erased at
  // once.
  auto item = std::move(*place);
  outpost.m_lstTradeJobs.erase(place);
  const bool loadsAtOnce = Globals().AllShipmentInstaLoadYS && ss.IsYellowStar();
  item->LoadingTimerTicks = loadsAtOnce ? 0 : item->GetTimeToLoadInTicks();
  // Has to come before AddTradeJob, because item is empty once it has been moved into the ship.
  if (item->IsArtifactButNotRelic()) ss.OnArtifactLoaded(ship);
  ship.AddTradeJob(std::move(item));
  RefreshView(outpost);
}

LogicUnloadJobFromFleetCommand::LogicUnloadJobFromFleetCommand(const LogicCapitalShip& ship,
                                                               const LogicStaticObject& outpost,
                                                               const LogicTransportItem& item)
    : m_fleetId(ship.ObjectID),
      m_jobUID(item.ShipmentUID),
      m_outpostId(outpost.ObjectID),
      m_outpostOwnerId(outpost.OwnerPlayerId) {}

bool LogicUnloadJobFromFleetCommand::IsValidCommandForPlayer(LogicHumanPlayer& player) {
  // As with loading, the answer is stored for IsValidCommandForSolarSystem to act on.
  m_passedPlayerValidation = MayTradeWith(player, m_outpostOwnerId);
  return true;
}

bool LogicUnloadJobFromFleetCommand::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicCapitalShip* ship = GetOwnShip(ss, m_fleetId, playerId);
  const LogicStaticObject* outpost = ss.GetStaticObjectByObjectId(m_outpostId);
  if (!m_passedPlayerValidation || !ship || !outpost || ship->DockedObjectID() != m_outpostId) return Refuse();
  const auto item = FindJob(ship->m_lstCarriedJobs, m_jobUID);
  if (outpost->OwnerPlayerId != m_outpostOwnerId || item == ship->m_lstCarriedJobs.end() || (*item)->IsRelic)
    return Refuse();
  // Artifacts may be put down only at one's own or an unowned outpost. Ordinary shipments may also
  // go to linked players.
  if ((*item)->IsArtifactButNotRelic() && outpost->OwnerPlayerId != 0 && outpost->OwnerPlayerId != playerId)
    return Refuse("TID_CANNOT_DROP_ARTIFACT_ON_OTHER_PLAYER");
  // The factor is a percentage and the division rounds down. With 5 places and a factor of 150 the
  // limit is 750 / 100 = 7, so a seventh item still fits and an eighth is refused.
  const int limit = outpost->GetMaxShipments() * Globals().ShipmentAllowOverloadFactor / 100;
  return int(outpost->m_lstTradeJobs.size()) < limit || Refuse("TID_CMD_FAIL_CANNOT_UNLOAD_SHIPMENT");
}

void LogicUnloadJobFromFleetCommand::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  LogicCapitalShip& ship = *ss.GetCapitalShipByObjectId(m_fleetId);
  LogicStaticObject& outpost = *ss.GetStaticObjectByObjectId(m_outpostId);
  // Validation does not ask whether the item is still loading, so its timer is cleared before it
  // changes lists.
  const auto place = FindJob(ship.m_lstCarriedJobs, m_jobUID);
  (*place)->LoadingTimerTicks = 0;
  // The push goes to the outpost's list, so place stays valid in the ship's list and can be used
  // to erase the emptied entry.
  outpost.m_lstTradeJobs.push_back(std::move(*place));
  ship.m_lstCarriedJobs.erase(place);
  RefreshView(outpost);
}

LogicRefreshTradeJobsNowCommand::LogicRefreshTradeJobsNowCommand(const LogicStaticObject& so,
                                                                 const LogicHumanPlayer& player)
    : m_staticObjectId(so.ObjectID), m_calculatedCreditsGiven(CalculateCreditYield(so)) {
  // The price follows from the yield, which the initializer list has already set.
  m_premiumCurrencyCost = GetRefreshCost(m_calculatedCreditsGiven, player);
}

// A moon stands for the planet it orbits. For anything else that is not a planet, such as a trade
// station, the result is null, and callers use that to tell the cases apart.
LogicPlanet* LogicRefreshTradeJobsNowCommand::GetPlanet(const LogicStaticObject& so) {
  const auto* moon = dynamic_cast<const LogicMoon*>(&so);
  const int id = moon ? moon->m_orbitingPlanetId : so.ObjectID;
  return dynamic_cast<LogicPlanet*>(so.m_solarSystem->GetStaticObjectByObjectId(id));
}

int LogicRefreshTradeJobsNowCommand::CalculateCreditYield(const LogicStaticObject& so) {
  // The yield is a share of a day's value, and a day has 1440 minutes. Two periods of 360 minutes
  // at 10000 credits a day give 720 * 10000 / 1440 = 5000. These credits are not paid out by the
  // command; they only set its price.
  const int minutes = Globals().ManualShipmentRefreshPeriods * Globals().ShipmentsPeriod;
  if (const LogicPlanet* planet = GetPlanet(so)) return minutes * planet->GetShipmentCRValuePerDay() / 1440;
  const auto* building = dynamic_cast<const LogicSpaceBuilding*>(&so);
  return building ? minutes * building->GetCreditValueFromShipmentsPerDay() / 1440 : 0;
}

/// By the share of the player's storage that it fills.
int LogicRefreshTradeJobsNowCommand::GetRefreshCost(int credits, const LogicHumanPlayer& player) {
  // A price of 0 is refused later by LogicPremiumCurrencyCostCommand, so a refresh that yields
  // nothing cannot be bought.
  if (credits < 1) return 0;
  const LogicGlobals& g = Globals();
  const int reference = player.EconomyManager.MaxBCStorage * g.ShipmentRefreshRefPct / 100;
  const int price = LogicMath::Max(g.GetNumPremiumCurrencyForBC(reference), 1);
  // The factor 10 keeps one more decimal of the credits per crystal. If a reference of 5000
  // credits costs 25 crystals, the divisor is 50000 / 25 = 2000, and 1000 credits come to 10000 /
  // 2000 = 5. With a discount of 20 and a minimum of 3 the player pays 3 + 80 * 5 / 100 = 7. Both
  // Max calls keep the divisors above zero.
  const int basePrice = credits * 10 / LogicMath::Max(reference * 10 / price, 1);
  return g.ShipmentRefreshMinCrystals + (100 - g.ShipmentRefreshCrystalDiscountPct) * basePrice / 100;
}

bool LogicRefreshTradeJobsNowCommand::IsValidCommandForPlayer(LogicHumanPlayer& player) {
  // The price depends on the player's storage, so it is computed again and must match before the
  // inherited check takes the crystals.
  if (!Globals().ShipmentRefreshEnable || m_premiumCurrencyCost != GetRefreshCost(m_calculatedCreditsGiven, player))
    return Refuse();
  return LogicPremiumCurrencyCostCommand::IsValidCommandForPlayer(player);
}

bool LogicRefreshTradeJobsNowCommand::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicStaticObject* object = GetOwnObject(ss, m_staticObjectId, playerId);
  if (!object || m_calculatedCreditsGiven != CalculateCreditYield(*object)) return Refuse();
  const auto* building = dynamic_cast<const LogicSpaceBuilding*>(object);
  // For a moon, the checks below look at its planet, because that is where the shipments are made.
  const LogicStaticObject* source = building ? object : GetPlanet(*object);
  if (!source || (building && !(building->SupportsShipments() && building->m_jobRefreshEnabled))) return Refuse();
  if (!source->CanGenerateShipmentsBecauseOfArtifacts()) return Refuse("TID_TRADE_DLG_NO_REFRESH_ARTIFACT");
  return ss.m_tradeJobManager->HasDestination(*source) || Refuse("TID_TRADE_DLG_NO_REFRESH_DESTINATION");
}

void LogicRefreshTradeJobsNowCommand::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  LogicRandom rng = ss.CreateNewRandom();
  LogicStaticObject& object = *ss.GetStaticObjectByObjectId(m_staticObjectId);
  const int numPeriods = Globals().ManualShipmentRefreshPeriods;
  // GetPlanet gives null only for a building here, since validation has turned down everything
  // else. The static_cast below depends on that.
  if (LogicPlanet* planet = GetPlanet(object)) ss.m_tradeJobManager->RefreshPlanetJobs(rng, *planet, false, numPeriods);
  else ss.m_tradeJobManager->RefreshJobsForTradeStation(rng, static_cast<LogicSpaceBuilding&>(object), numPeriods);
  // Reports the object the order named, which is the moon's id when the refresh was ordered there.
  LogicCallbacks::Instance->OnTradeJobsChanged(m_staticObjectId);
}
