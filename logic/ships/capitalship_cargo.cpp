/*
 * Carries transport items between ships and the static objects they visit, and settles the pay on
 * delivery. A job is owned by exactly one list at a time, the ship's or the object's, and changes
 * hands by moving its unique_ptr. Used space is summed from the carried list on demand, so an item
 * takes up room from the moment it is moved aboard, even while its loading timer still runs. On
 * delivery, DeliverJobs splits the hold and adds up the pay, PayDeliveryTaxToPlayer pays the
 * players the jobs came from, and TakeRewards adds the bonuses and pays the ship's owner.
 */
#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/raisedmap.h"
#include "logic/players/achievementdata.h"
#include "logic/players/goals/goaltypes.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/components/researchcomponent.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuildingdata.h"

using Items = std::vector<std::unique_ptr<LogicTransportItem>>;

// The item must be in the first list, since a failed search would dereference the end iterator.
// The two lists must differ, or push_back could invalidate the place that is erased next. The item
// itself stays at its address, so raw pointers and references to it remain good after the move.
static void MoveItem(LogicTransportItem* item, Items& from, Items& to) {
  const auto place = std::ranges::find(from, item, &std::unique_ptr<LogicTransportItem>::get);
  to.push_back(std::move(*place));
  from.erase(place);
}

// --- Room ---

int LogicCapitalShip::GetUsedCapacityFromTradeJobs() const {
  int slots = 0;
  for (const auto& item : m_lstCarriedJobs) slots += item->GetSlotsUsed();
  return slots;
}

// A custom capacity of 0 means there is none, and the table value for the ship's upgrade level
// applies. Slots from modules are not included here; GetTradeJobCapacity adds them.
int LogicCapitalShip::GetTotalCapacity() const {
  return m_customShipmentCapacity != 0 ? m_customShipmentCapacity
                                       : GetCapitalShipData()->_JobCapacity[ShipUpgradeLevel];
}

void LogicCapitalShip::GetTradeJobCapacity(int& usedCapacity, int& totalCapacity) const {
  usedCapacity = GetUsedCapacityFromTradeJobs();
  totalCapacity = GetTotalCapacity();
  // Module slots come on top of a custom capacity too: a custom 6 and a module with 2 extra slots
  // give 8. A module still being installed adds nothing yet.
  for (const LogicModule& module : GetModules())
    if (!module.IsUnderInstallation()) totalCapacity += module.m_data->ExtraTradeSlots[module.FixedUpgradeLevel];
}

// The result is not clamped: 5 slots used of 4 give -1.
int LogicCapitalShip::GetFreeCapacity() const {
  int used, total;
  GetTradeJobCapacity(used, total);
  return total - used;
}

// --- Loading ---

void LogicCapitalShip::AddTradeJob(std::unique_ptr<LogicTransportItem> job) {
  m_lstCarriedJobs.push_back(std::move(job));
}

bool LogicCapitalShip::HasShipments() const {
  return std::ranges::any_of(m_lstCarriedJobs, [](const auto& item) { return !item->IsArtifactOrRelic(); });
}

/// Items load one after the other.
LogicTransportItem* LogicCapitalShip::GetItemBeingLoaded() const {
  // A running timer is what marks an item as loading. The returned pointer is still owned by the
  // list, and null means nothing is loading.
  const auto found = std::ranges::find_if(m_lstCarriedJobs, [](auto& item) { return item->LoadingTimerTicks > 0; });
  return found == m_lstCarriedJobs.end() ? nullptr : found->get();
}

void LogicCapitalShip::DumpShipmentsThatHaveNotFinishedLoading() {
  LogicStaticObject* docked = GetDockedObject();
  if (!docked) return;
  // Each pass takes one loading item out of the hold, which ends the loop. The timer is cleared so
  // that the item does not lie at the object still marked as loading. Without a docked object
  // there is nowhere to put the items, and they stay aboard.
  while (LogicTransportItem* item = GetItemBeingLoaded()) {
    item->LoadingTimerTicks = 0;
    MoveItem(item, m_lstCarriedJobs, docked->m_lstTradeJobs);
  }
}

/// Of a white star's relics, a transport takes whatever lies where it is docked.
void LogicCapitalShip::RefreshWhiteStarRelicLoad() {
  if (m_dockedObjectId == -1 || !m_solarSystem->IsWhiteStar() || !IsTransportFleet() || IsLoadingShipment()) return;
  LogicStaticObject* docked = GetDockedObject();
  if (!docked || docked->m_lstTradeJobs.empty()) return;
  // The front item alone is considered: if it does not fit, those behind it are not tried in this
  // call.
  LogicTransportItem& item = *docked->m_lstTradeJobs.front();
  if (!HasTransportCapacity(item.GetSlotsUsed())) return;
  // The timer starts as the item comes aboard, so GetItemBeingLoaded finds it there and
  // DumpShipmentsThatHaveNotFinishedLoading can still put it back.
  item.LoadingTimerTicks = item.GetTimeToLoadInTicks();
  MoveItem(&item, docked->m_lstTradeJobs, m_lstCarriedJobs);
}

/// Passing an outpost, the ship takes along what its next stops wait for, the nearest stop's first.
void LogicCapitalShip::PickupJobsForNextWaypoints(LogicStaticObject& outpost, int bonus) {
  int free = GetFreeCapacity();
  // Candidates are gathered first and moved later, because MoveItem erases from the very list this
  // loop walks.
  RaisedMap<LogicTransportItem*> candidates;
  for (const auto& item : outpost.m_lstTradeJobs) {
    const int waypoint = m_travelComponent->GetWaypointIndex(item->ShipmentDestinationObjectId);
    // An index of -1 means the destination is not on the route. The size test looks at each item
    // alone; the loop below checks whether they fit together.
    if (item->IsArtifactOrRelic() || waypoint == -1 || item->GetSlotsUsed() > free) continue;
    if (item->IsPaidCrystalShipment() && outpost.OwnerPlayerId != OwnerPlayerId) continue;
    // The key sorts by stop and leaves a gap between stops: index 1 gives 100, index 2 gives 200.
    candidates.Add(waypoint * 100, item.get());
  }
  int count = 0;
  for (const auto& [order, item] : candidates) {
    free -= item->GetSlotsUsed();
    // The first item that no longer fits ends the pickup. With 3 slots free and items of 2, 2 and
    // 1, the first is taken, the second brings the count to -1, and the last is not looked at.
    if (free < 0) break;
    // The flag is set on the first pickup whatever the reward, so a job is raised at most once
    // however often it is loaded. A reward of 50 with a bonus of 15 becomes 50 * 115 / 100 = 57;
    // rewards of 10 or less stay as they are.
    if (!std::exchange(item->RewardPriceIncreased, true) && item->ShipmentReward > 10)
      item->ShipmentReward = item->ShipmentReward * (100 + bonus) / 100;
    MoveItem(item, outpost.m_lstTradeJobs, m_lstCarriedJobs);
    ++count;
  }
  if (count == 0) return;
  LogicCallbacks::Instance->OnTradeJobsChanged(outpost.ObjectID);
  if (Listener) Listener->ShipmentsAutoPickedUp(OwnerPlayerId, count);
  UpdatePlayerGoal(OwnerPlayerId, PlayerGoalType::UseShipmentComputer, count);
}

// --- Delivery ---

void LogicCapitalShip::DeliverArtifacts(LogicStaticObject* p) {
  if (!p || p->OwnerPlayerId != OwnerPlayerId) return;
  auto* research = p->GetLogicComponent<LogicResearchComponent>();
  if (!research) return;
  // The test has a side effect: it offers each artifact to the research component, and a true
  // result removes and destroys the item here. Relics are never offered, and what the component
  // refuses stays aboard.
  std::erase_if(m_lstCarriedJobs,
                [=](const auto& item) { return item->IsArtifactButNotRelic() && research->AddResearchItem(*item); });
}

/// What a trade station gives for shipments to elsewhere, in percent; 0 = nothing.
int LogicCapitalShip::GetOffloadPercent(const LogicStaticObject& p) const {
  if (p.m_data != LogicDataTables::Instance->GetTradeStationBuilding()) return 0;
  // Level 0 of the reward table tells whether a module has this ability at all; the percentage
  // then comes from its own level. The first match decides, so several such modules do not add up.
  for (const LogicModule& module : GetModules())
    if (module.IsActive() && !module.IsUnderInstallation() && module.m_data->TradeStationDeliverReward[0] > 0)
      return module.m_data->TradeStationDeliverReward[module.FixedUpgradeLevel];
  return 0;
}

void LogicCapitalShip::DeliverJobs(LogicStaticObject& p) {
  if (m_solarSystem->IsWhiteStar()) return;
  std::erase_if(m_lstCarriedJobs, [](const auto& item) { return item->IsRelic; });  // worthless outside white stars
  const int offloadPercent = GetOffloadPercent(p);
  const auto isForHere = [&p](const LogicTransportItem& item) {
    return item.ShipmentDestinationObjectId == p.ObjectID;
  };
  // What stays aboard moves to the front in its old order, and the returned range covers the rest
  // at the end of the list. That range points into the hold, so nothing may add or remove jobs
  // before the erase at the end. Artifacts always stay, and jobs for elsewhere stay unless this
  // place takes offloads.
  const auto delivered = std::ranges::stable_partition(m_lstCarriedJobs, [&](const auto& item) {
    return item->IsArtifactOrRelic() || (!isForHere(*item) && offloadPercent < 1);
  });

  int rewards[3] = {};  // credits, hydrogen, crystals
  int offloads = 0;
  int64_t payee = 0;  // only one owner gets a share of the credits
  int payeeCredits = 0;
  for (const auto& item : delivered) {
    const bool isOffloaded = !isForHere(*item);
    // Whole-number division rounds down: a reward of 55 offloaded at 40 percent gives 22, while at
    // its real destination it gives the full 55.
    const auto share = [=](int amount) { return isOffloaded ? offloadPercent * amount / 100 : amount; };
    const int type = item->ShipmentResourceType;
    const int64_t origin = item->ShipmentOriginPlayerId;
    offloads += isOffloaded;
    int reward = item->ShipmentReward;
    // For another player's job the reward goes to that player and the ship's owner earns a
    // commission, which an offload cuts as well. Hydrogen and crystals are paid item by item,
    // credits are saved up for one payment. With credit jobs from players 7, 9 and 7 worth 30, 20
    // and 10, player 7 gets 40.
    if (origin != OwnerPlayerId) {
      if (type != 0) PayDeliveryTaxToPlayer(origin, type, share(reward), p);
      else if (payee == 0 || payee == origin) payee = origin, payeeCredits += share(reward);
      reward = m_solarSystem->GetComission(*item);
    }
    // The type is used as an index, so a value outside the array adds no pay, though the job still
    // counts as delivered.
    if (type >= 0 && type < 3) rewards[type] += share(reward);
  }
  if (offloads > 0) {
    UpdatePlayerGoal(OwnerPlayerId, PlayerGoalType::UseOffload, offloads);
    LogicCallbacks::Instance->PlayEffectAtPosition(p.m_position, "Offload_Fx");
  }
  if (payee != 0 && payeeCredits > 0) PayDeliveryTaxToPlayer(payee, 0, payeeCredits, p);
  if (!delivered.empty()) TakeRewards(p, int(delivered.size()), rewards[0], rewards[1], rewards[2]);
  m_lstCarriedJobs.erase(delivered.begin(), delivered.end());
}

/// The share of the owner, who may have sped it up with modules or a drone.
void LogicCapitalShip::TakeRewards(LogicStaticObject& p, int shipments, int credits, int hydrogen, int crystals) {
  const int boostPercent = GetJobPayoutIncreasePercent();
  int boost = boostPercent * credits / 100;
  if (boost > 0) UpdatePlayerGoal(OwnerPlayerId, PlayerGoalType::UseTradeBoost, boost);
  // Per added shipment, a single delivery earns no drone bonus. Both bonuses are taken from the
  // base credits and do not compound: 200 credits from 3 shipments, with a 10 percent boost and a
  // drone bonus of 5, give 20 + 5 * 2 * 200 / 100 = 40 extra.
  const int bonusShipments = Globals().SDBonusIsPerAddShipment ? shipments - 1 : 1;
  const int droneBonus = m_droneShipmentBonus * bonusShipments * credits / 100;
  boost += droneBonus;
  if (droneBonus > 0) UpdatePlayerGoal(OwnerPlayerId, PlayerGoalType::UseShipmentDrone, droneBonus);

  m_solarSystem->RefreshAchievementProgressForPlayer(OwnerPlayerId, UnlockType::Shipments, shipments);
  if (shipments > 1 && !GetCapitalShipData()->IsDrone)
    UpdatePlayerGoal(OwnerPlayerId, PlayerGoalType::DeliverShipmentsBatch, shipments);
  NotifyModulesOfDeliveredShipments(shipments);

  // Hydrogen gets the module boost but not the drone bonus, and crystals get neither. Both sums
  // are raised before the XP is worked out, so bonuses earn XP too.
  hydrogen += boostPercent * hydrogen / 100;
  credits += boost;
  // The minimum applies before the multiplier and the maximum after it. With a minimum of 30, a
  // multiplier of 2 and a maximum of 50, a tiny delivery in another player's system goes from 30
  // to 60 and ends at 50.
  int xp = LogicMath::Max(Globals().DeliverTradeJobXPPer100BC * (credits + hydrogen) / 100, Globals().MinTradeJobXP);
  if (OwnerPlayerId != m_solarSystem->OwnerPlayerId) xp *= Globals().XPMultiplierForDiplomacyShipments;
  m_solarSystem->AddXPToPlayer(OwnerPlayerId, LogicMath::Min(xp, Globals().MaxTradeJobXP));

  if (credits > 0) {
    m_solarSystem->AddResourceFromShipmentToPlayer(0, OwnerPlayerId, credits, true);
    // The credits passed on already contain the boost; it is handed over separately as the part
    // that came from bonuses.
    if (p.Listener) p.Listener->BCAwarded(OwnerPlayerId, credits, boost);
    UpdatePlayerGoal(OwnerPlayerId, PlayerGoalType::EarnShipmentCredits, credits);
  }
  if (hydrogen > 0) {
    m_solarSystem->AddResourceFromShipmentToPlayer(1, OwnerPlayerId, hydrogen, true);
    if (p.Listener) p.Listener->FuelAwarded(OwnerPlayerId, hydrogen, false);
  }
  if (crystals > 0) {
    m_solarSystem->AddResourceFromShipmentToPlayer(2, OwnerPlayerId, crystals, true);
    if (p.Listener) p.Listener->CrystalsRewarded(OwnerPlayerId, crystals);
  }
}

// The resource is booked even when nobody listens at the delivery object. Listeners hear of
// credits and hydrogen; a payment in crystals goes through without a notice.
void LogicCapitalShip::PayDeliveryTaxToPlayer(int64_t playerToPayTaxTo, int resourceType, int resourceAmount,
                                              LogicStaticObject& deliveryObject) {
  m_solarSystem->AddResourceFromTaxToPlayer(resourceType, playerToPayTaxTo, OwnerPlayerId, resourceAmount);
  if (!deliveryObject.Listener) return;
  if (resourceType == 0) deliveryObject.Listener->BCAwarded(playerToPayTaxTo, resourceAmount, 0);
  if (resourceType == 1) deliveryObject.Listener->FuelAwarded(playerToPayTaxTo, resourceAmount, false);
}
