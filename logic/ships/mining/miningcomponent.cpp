/*
 * Lets a ship mine hydrogen, carry it to a planet and go back for more. Tick or an arrival starts
 * the mining, ProcessMiningTicks draws from the docked field or from the whole sector, and a full
 * ship or a dry field sends it to a planet. DeliverHydrogen unloads there, and ResumeMining picks
 * the next field, either at once or after NotifyPlayerHydrogenStatus. m_lastAsteroidFieldId and
 * m_miningSector remember the place between trips. The cargo is counted in fractions of a unit,
 * but only whole units are handed over.
 */
#include "logic/ships/mining/miningcomponent.h"

#include <ranges>

#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/state.h"
#include "logic/core/time.h"
#include "logic/players/achievementdata.h"
#include "logic/players/goals/goaltypes.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/components/relicgenerationcomponent.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/planet.h"
#include "logic/world/solarsystem.h"

// Ten thousand parts make one unit of hydrogen, so that a tick can yield less than a unit in whole
// numbers.
static constexpr int UnitFP = 10000;

// The cast is unchecked: the owner must be a capital ship.
LogicMiningComponent::LogicMiningComponent(LogicGameObject& owner)
    : LogicComponent(owner), m_ship(static_cast<LogicCapitalShip&>(owner)) {}

void LogicMiningComponent::OnSolarSystemLoaded(LogicSolarSystem& system) {
  // Turns the coordinates from the save back into a pointer, which needs the loaded grid. 1000 in
  // either one is the mark that Fields writes for no sector.
  m_miningSector = m_sectorQ == 1000 || m_sectorR == 1000 ? nullptr : system.HexGrid.GetSector(m_sectorQ, m_sectorR);
}

// --- Room and speed ---

int LogicMiningComponent::GetTotalMineralCapacityFP() const {
  int units = m_ship.GetCapitalShipData()->HydrogenCapacity[m_ship.ShipUpgradeLevel];
  // A module still being installed adds no room yet, so the capacity can grow when the work is
  // done.
  for (const LogicModule& module : m_ship.GetModules())
    if (!module.IsUnderInstallation()) units += module.m_data->ExtraMineralStorage[module.FixedUpgradeLevel];
  return units * UnitFP;
}

void LogicMiningComponent::RefreshCollectionSpeed() {
  const int period = m_ship.GetCapitalShipData()->MiningPeriod[m_ship.ShipUpgradeLevel];
  // The period is the seconds needed for 100 units. If it comes to 500 ticks, the rate is 1000000
  // / 500 = 2000 parts, a fifth of a unit per tick. The lower bound of 1 prevents a division by
  // zero.
  m_mineralCollectionPerTick = 100 * UnitFP / LogicMath::Max(period * LogicTime::TicksPerSecond, 1);
  m_miningFromAllAsteroidsInSector = false;
  // Activated modules come first and passive ones second, and each changes the rate the former
  // left behind, so the order can change the result.
  for (const auto type : {ModuleActivationType::Activated, ModuleActivationType::Passive})
    for (LogicModule& module : m_ship.GetModules()) {
      if (module.m_data->ActivationType != type || !module.AffectsMiningSpeed() || module.IsUnderInstallation())
        continue;
      // An activated module counts only while it runs, which is why the speed is worked out anew
      // before each mining step.
      if (type == ModuleActivationType::Activated && !module.IsActive()) continue;
      module.ModifyMiningSpeed(m_mineralCollectionPerTick);
      if (type == ModuleActivationType::Passive && module.m_data->MineAllInSector)
        m_miningFromAllAsteroidsInSector = true;
    }
  // At least one part per tick, whatever the modules did, so that mining still moves forward.
  m_mineralCollectionPerTick = LogicMath::Max(m_mineralCollectionPerTick, 1);
}

// --- Fields ---

/// A copy, for a field that runs dry leaves the list.
static std::vector<LogicAsteroidField*> GetFields(const LogicSector* sector) {
  // A null sector counts as one without fields, so callers need not test for it.
  if (!sector) return {};
  const auto fields = sector->SortedAsteroidFields.All();
  return {fields.begin(), fields.end()};
}

static int64_t GetHydrogenFP(const LogicSector* sector) {
  // 64 bits, because the fields of a sector together may hold more than an int can count.
  int64_t sum = 0;
  for (const LogicAsteroidField* field : GetFields(sector)) sum += field->MineralQuantityRemainingFP;
  return sum;
}

LogicAsteroidField* LogicMiningComponent::GetDockedField() const {
  // Null both when the ship is not docked and when it is docked at something other than a field.
  return dynamic_cast<LogicAsteroidField*>(m_ship.GetDockedObject());
}

bool LogicMiningComponent::CanStartMining() const {
  return !m_mining && CarriedHydrogenFP < GetTotalMineralCapacityFP() && GetDockedField();
}

void LogicMiningComponent::StartMining(LogicStaticObject& object) {
  m_owner.m_solarSystem->MiningTutorialStepComplete = true;
  if (!dynamic_cast<LogicAsteroidField*>(&object)) return;
  m_mining = true;
  // Kept beyond the end of the mining, so that ChooseSector can look here first once the field is
  // gone.
  m_miningSector = m_owner.m_solarSystem->HexGrid.GetSectorAtPosition(object.m_position);
}

void LogicMiningComponent::Tick() {
  if (m_mining) return ProcessMiningTicks(1);
  const LogicWaypointTravelComponent& travel = *m_ship.GetWaypointTravelComponent();
  // Covers a ship already resting at a field, for instance one that has regained room in its hold.
  // A ship with waypoints left is about to go on and does not start.
  if (!m_ship.IsMoving() && travel.m_waypoints.empty() && CanStartMining()) StartMining(*GetDockedField());
}

void LogicMiningComponent::ProcessMiningTicks(int numTicks) {
  // Must come first: it also decides whether the docked field or the whole sector is mined. The
  // speed then holds for all the given ticks.
  RefreshCollectionSpeed();
  const bool goesOn = m_miningFromAllAsteroidsInSector ? MineAllFields(numTicks) : MineDockedField(numTicks);
  if (goesOn) return;
  m_mining = false;
  // Mining is switched off before the ship is sent away, so the next Tick does not draw again.
  GoToClosestPlanetToDepositMinerals();
}

bool LogicMiningComponent::HasFilledUp() {
  // More than a question: it also cuts the cargo back to the capacity when the last draw went over
  // it.
  const int capacity = GetTotalMineralCapacityFP();
  if (CarriedHydrogenFP < capacity) return false;
  CarriedHydrogenFP = capacity;
  return true;
}

bool LogicMiningComponent::MineDockedField(int numTicks) {
  LogicAsteroidField* field = GetDockedField();
  if (!field) return false;
  // Noted before the draw, as the field may run dry in it; ResumeMining looks it up by id and
  // copes if it is gone.
  m_lastAsteroidFieldId = field->ObjectID;
  bool isDepleted = false;
  field->AwardPartialMineralsToFleet(*this, numTicks * m_mineralCollectionPerTick, isDepleted);
  // HasFilledUp stands first so that the cargo is cut to size even when the field has just run
  // dry.
  return !HasFilledUp() && !isDepleted;
}

/// A field that runs dry does not end it, for there are others.
bool LogicMiningComponent::MineAllFields(int numTicks) {
  const auto fields = GetFields(m_ship.m_sector);
  if (fields.empty()) return false;
  const LogicAsteroidField* docked = GetDockedField();
  m_lastAsteroidFieldId = (docked ? docked : fields.front())->ObjectID;
  const int count = int(fields.size()), room = GetTotalMineralCapacityFP() - CarriedHydrogenFP;
  // With 3 fields, a rate of 2000 and 10 ticks, 60000 are wanted; room for 45000 makes a share of
  // 15000 each. The minimum of 1 lets the last parts fill up: room for 2 among 3 fields would
  // otherwise give 0, and the ship would never be full.
  const int share = LogicMath::Max(LogicMath::Min(numTicks * m_mineralCollectionPerTick * count, room) / count, 1);
  for (LogicAsteroidField* field : std::views::reverse(fields)) {
    bool isDepleted = false;
    field->AwardPartialMineralsToFleet(*this, share, isDepleted);
    // Shares were rounded up to 1 at the least, so the hold can be full before the last field has
    // had its turn.
    if (HasFilledUp()) return false;
  }
  return true;
}

/// A drone leaves that to its mind.
void LogicMiningComponent::GoToClosestPlanetToDepositMinerals() {
  // A ship that already has waypoints keeps its route.
  if (m_ship.GetCapitalShipData()->IsDrone || !m_ship.GetWaypointTravelComponent()->m_waypoints.empty()) return;
  auto* planet = m_owner.m_solarSystem->GetClosestStaticObject<LogicPlanet>(m_owner.m_position, m_owner.OwnerPlayerId);
  if (planet) m_ship.TravelTo(*planet);
}

// --- Delivery, and back to work ---

void LogicMiningComponent::OnReachedStaticObject(LogicStaticObject& object, bool isFinalDestination) {
  // Unloading comes first. It does nothing at a field, and mining does not start at a planet, so
  // at most one of the two steps applies.
  DeliverHydrogen(&object, isFinalDestination);
  if (isFinalDestination && CanStartMining()) StartMining(object);
}

void LogicMiningComponent::DeliverHydrogen(LogicStaticObject* object, bool continueMining) {
  auto* planet = dynamic_cast<LogicPlanet*>(object);
  // Only whole units leave the ship: of 25500 parts 2 units are delivered, and 5500 stay aboard
  // for the next time.
  const int units = CarriedHydrogenFP / UnitFP;
  if (units < 1 || !planet) return;
  LogicSolarSystem& system = *m_owner.m_solarSystem;
  const int64_t owner = m_owner.OwnerPlayerId;
  auto* relics = planet->GetLogicComponent<LogicRelicGenerationComponent>();
  // A planet that makes relics takes hydrogen from anyone, another planet only from its owner.
  if (!relics && planet->OwnerPlayerId != owner) return;
  if (m_ship.GetCapitalShipData()->IsDrone) m_ship.UpdatePlayerGoal(owner, PlayerGoalType::UseMiningDrone, units);

  if (relics) {
    if (owner != 0) system.RefreshAchievementProgressForPlayer(owner, UnlockType::WSHydro, units);
    int newRelics, percentTowardsNextRelic;
    relics->DepositHydrogen(units, newRelics, percentTowardsNextRelic);
    CarriedHydrogenFP -= units * UnitFP;
    if (planet->Listener) planet->Listener->HydrogenAwardedTowardsRelic(newRelics, percentTowardsNextRelic);
    // Returns before the part that sends the ship back to work, so after a relic deposit it waits
    // for orders.
    return;
  }
  system.AddHydrogenFromMiningToPlayer(owner, units);
  m_ship.UpdatePlayerGoal(owner, PlayerGoalType::MineHydrogen, units, system.GetStarType());
  if (planet->Listener) planet->Listener->FuelAwarded(owner, units, false);
  CarriedHydrogenFP -= units * UnitFP;
  if (!continueMining) return;
  // In a fast-forward nobody would answer.
  m_waitingForHydrogenStatus = !system.IsInFastForward() || system.IsWhiteStar();
  // Otherwise the ship stays until NotifyPlayerHydrogenStatus brings the answer. Here the system
  // is asked directly, so that mining goes on within the jump.
  if (!m_waitingForHydrogenStatus && system.CanPlayerContinueMining(owner)) ResumeMining();
}

void LogicMiningComponent::NotifyPlayerHydrogenStatus(bool hydrogenFull) {
  // The exchange uses up the question even if the answer is no, so a later message cannot start
  // the ship again. One that has left in the meantime is not called back.
  if (!std::exchange(m_waitingForHydrogenStatus, false) || hydrogenFull || m_ship.IsMoving()) return;
  const auto* planet = dynamic_cast<LogicPlanet*>(m_ship.GetDockedObject());
  if (planet && planet->OwnerPlayerId == m_owner.OwnerPlayerId) ResumeMining();
}

void LogicMiningComponent::ResumeMining() {
  if (m_ship.IsMoving() || m_mining) return;
  LogicSolarSystem& system = *m_owner.m_solarSystem;
  // The old field is preferred. If the id is -1 or the field no longer exists, a sector is chosen
  // and its first field taken.
  auto* field = dynamic_cast<LogicAsteroidField*>(system.GetStaticObjectByObjectId(m_lastAsteroidFieldId));
  if (!field) {
    m_miningSector = ChooseSector();
    const auto fields = GetFields(m_miningSector);
    if (!fields.empty()) field = fields.front();
  }
  m_lastAsteroidFieldId = field ? field->ObjectID : -1;
  if (!field) {
    // With no field left the player is told, except in a red star, and the ship stays where it is.
    if (!system.IsRedStar())
      system.SendSolarSystemNotification(m_owner.OwnerPlayerId, LogicNotification::MinerNeedsOrders);
    return;
  }
  // A ship already at the field starts on the spot; for one that has to travel,
  // OnReachedStaticObject or Tick starts the mining on arrival.
  if (m_ship.DockedObjectID() == field->ObjectID) StartMining(*field);
  else m_ship.TravelTo(*field);
  m_ship.client_CurrentAutomationState = LogicCapitalShip::AutomationState::AutomationActive;
}

/// The one it was in, or the richest around it that the Korvath do not hold.
LogicSector* LogicMiningComponent::ChooseSector() {
  if (!GetFields(m_miningSector).empty()) return m_miningSector;
  // Spends one of the extra sectors on each try, even when no neighbour proves fit. With 1 left,
  // this call goes on and the next one returns null.
  if (--AdditionalSectorsToClear < 0) return nullptr;
  const LogicHexGridMap& grid = m_owner.m_solarSystem->HexGrid;
  // Without a remembered sector the search is centred on the ship's own.
  const LogicSector* base = m_miningSector ? m_miningSector : grid.GetSectorAtPosition(m_owner.m_position);
  if (!base) return nullptr;
  LogicSector* richest = nullptr;
  int64_t most = 0;
  for (const LogicVector2 step : LogicHexGridMap::AdjacentCellIndices) {
    LogicSector* neighbour = grid.GetSector(base->q + step.x, base->r + step.y);
    // Since most starts at 0, a neighbour without hydrogen is never chosen, and of two equally
    // rich ones the first in the order of the steps stays.
    if (!neighbour || neighbour->HasKorvath() || GetHydrogenFP(neighbour) <= most) continue;
    richest = neighbour;
    most = GetHydrogenFP(neighbour);
  }
  return richest;
}

void LogicMiningComponent::OnShipJumping(bool goingToWhiteStar) {
  // The sector and the field id belong to the system being left and would mean nothing in the
  // next.
  m_miningSector = nullptr;
  m_lastAsteroidFieldId = -1;
  if (goingToWhiteStar) CarriedHydrogenFP = 0;
  if (!m_owner.m_solarSystem->IsRedStar()) {
    // Leaving any other star notes the cargo, and leaving a red star counts what was gained: in
    // with 30000 and out with 85000 makes 5 units. Hydrogen given away there can make the
    // difference negative, which counts for nothing.
    AmountHydrogenEnteredInRS = CarriedHydrogenFP;
  } else if (const int units = (CarriedHydrogenFP - AmountHydrogenEnteredInRS) / UnitFP; units > 0) {
    m_ship.UpdatePlayerGoal(m_owner.OwnerPlayerId, PlayerGoalType::MineHydrogenInRS, units);
  }
}

// --- Modules and drones ---

void LogicMiningComponent::UploadHydrogenPercentage(int percent, bool fromHydrogenUploadModule) {
  // The product is taken in 64 bits, as percent times cargo may exceed an int. 50 percent of 75000
  // parts is 3 whole units, and 45000 parts remain.
  const int units = int(int64_t(percent) * CarriedHydrogenFP / (100 * UnitFP));
  if (units < 1) return;
  const int64_t owner = m_owner.OwnerPlayerId;
  const LogicSolarSystem& system = *m_owner.m_solarSystem;
  if (m_owner.Listener) m_owner.Listener->FuelAwarded(owner, units, true);
  CarriedHydrogenFP -= units * UnitFP;
  // The cargo is already reduced at this point, in a fake simulation too; only the player's credit
  // and goals are left out there.
  if (system.InFakeSimulationMode() || !system.Listener) return;
  system.Listener->AddHydrogenFromMiningToPlayer(owner, units, 0);
  if (fromHydrogenUploadModule && system.IsRedStar())
    m_ship.UpdatePlayerGoal(owner, PlayerGoalType::UploadHydrogenFromRS, units);
  if (!fromHydrogenUploadModule && m_ship.GetCapitalShipData()->IsDrone)
    m_ship.UpdatePlayerGoal(owner, PlayerGoalType::UseMiningDrone, units);
}

int LogicMiningComponent::GetInstantAmountToBeCollectedFP(int limitInteger) const {
  const int limit = LogicMath::Min(limitInteger * UnitFP, GetTotalMineralCapacityFP() - CarriedHydrogenFP);
  // A limit below 1 is passed on as it is, so the result may be 0 or negative when the hold is
  // full.
  return limit < 1 ? limit : int(std::min<int64_t>(GetHydrogenFP(m_ship.m_sector), limit));
}

void LogicMiningComponent::CollectHydrogenInstantlyFromSector(int integerLimit, const std::string& effectName) {
  int left = LogicMath::Min(integerLimit * UnitFP, GetTotalMineralCapacityFP() - CarriedHydrogenFP);
  if (left < 1) return;
  // The reversed view owns the copied list, so the loop stays sound when a field that runs dry
  // leaves the sector.
  for (LogicAsteroidField* field : std::views::reverse(GetFields(m_ship.m_sector))) {
    // Taken before the draw changes the field. A limit of 5 units takes 20000 from a field that
    // holds just that, and the other 30000 from the next.
    const int part = LogicMath::Min(left, field->MineralQuantityRemainingFP);
    bool isDepleted = false;
    field->AwardPartialMineralsToFleet(*this, part, isDepleted);
    // Rounded down for each field separately, so the goal may count less than the whole haul.
    m_ship.UpdatePlayerGoal(m_owner.OwnerPlayerId, PlayerGoalType::UseCrunch, part / UnitFP);
    LogicCallbacks::Instance->PlayEffectAtPosition(field->m_position, effectName);
    left -= part;
    if (left < 1) break;
  }
  // A ship docked at a planet unloads at once; false keeps it from setting off to mine afterwards.
  DeliverHydrogen(m_ship.GetDockedObject(), false);
}

void LogicMiningComponent::IncreaseHydrogenInSector(LogicSector& sector, int amountPct, const std::string& effect) {
  const int64_t most = Globals().MaxHydroStoredInAsteroid * UnitFP;
  for (LogicAsteroidField* field : GetFields(&sector)) {
    const int64_t hydrogen = field->MineralQuantityRemainingFP;
    // 200000 parts and 50 percent give 300000, unless the cap is lower. The sum is done in 64 bits
    // and fits an int again only after the cap.
    field->MineralQuantityRemainingFP = int(std::min(hydrogen + hydrogen * amountPct / 100, most));
    LogicCallbacks::Instance->PlayEffectAtPosition(field->m_position, effect);
  }
  // The cooldown starts even if the sector had no field to enrich.
  sector.EnrichTicksRemaining = m_owner.m_solarSystem->ConvertSecondsToTicks(Globals().SectorEnrichCooldownSeconds);
}

// --- Foresight ---

int LogicMiningComponent::client_GetTicksRemainingToFillCapacityOrDepleteCurrentAsteroid(
    int& totalCapacityOverride) const {
  if (!m_mining) return 0;
  const int numFields = m_miningFromAllAsteroidsInSector ? int(GetFields(m_ship.m_sector).size()) : 1;
  const int rate = m_mineralCollectionPerTick * LogicMath::Max(numFields, 1);
  int free = GetTotalMineralCapacityFP() - CarriedHydrogenFP;
  const LogicAsteroidField* field = m_miningFromAllAsteroidsInSector ? nullptr : GetDockedField();
  // The docked field is the limit if it holds less than the free room: 40000 left at a rate of
  // 2000 gives 20 ticks. Only then is totalCapacityOverride written, so the caller must set it
  // beforehand.
  if (field && field->MineralQuantityRemainingFP < free) {
    free = field->MineralQuantityRemainingFP;
    totalCapacityOverride = CarriedHydrogenFP + free;
  }
  return rate > 0 ? free / rate : 0;
}

/// What all miners of a sector together draw from one of its fields in a tick.
static int GetDrainPerTick(const LogicSector& sector, const LogicAsteroidField& field) {
  int drain = 0;
  for (const LogicCapitalShip& ship : sector.SortedShips) {
    const auto* mining = ship.GetLogicComponent<LogicMiningComponent>();
    // A ship that mines the whole sector draws its full rate from each field, a docked one only
    // from its own.
    if (mining && mining->m_mining &&
        (mining->m_miningFromAllAsteroidsInSector || ship.DockedObjectID() == field.ObjectID))
      drain += mining->m_mineralCollectionPerTick;
  }
  return drain;
}

/// Until the ship is full, or nothing is left where it mines.
int LogicMiningComponent::GetMaxFastforwardTime() const {
  // A ship that does not mine puts no limit on the jump.
  if (!m_mining || m_mineralCollectionPerTick < 1) return INT_MAX;
  std::vector<LogicAsteroidField*> fields;
  if (m_miningFromAllAsteroidsInSector) fields = GetFields(m_ship.m_sector);
  else if (LogicAsteroidField* field = GetDockedField()) fields = {field};
  const int free = GetTotalMineralCapacityFP() - CarriedHydrogenFP;
  // Mining is about to end or cannot go on, so the shortest jump is allowed and the next step
  // settles it.
  if (fields.empty() || !m_ship.m_sector || free < 1) return 1;
  int ticksToEmpty = 0;
  // The slowest field counts, since mining the whole sector goes on until the last one is dry.
  // Other miners at the same field shorten its time.
  for (const LogicAsteroidField* field : fields)
    ticksToEmpty = LogicMath::Max(
        ticksToEmpty, field->MineralQuantityRemainingFP / LogicMath::Max(GetDrainPerTick(*m_ship.m_sector, *field), 1));
  // Free room of 60000 at a rate of 2000 from 3 fields is full after 10 ticks, if the fields last
  // that long.
  return GetSecondsToEnd(LogicMath::Min(free / (m_mineralCollectionPerTick * int(fields.size())), ticksToEmpty));
}

void LogicMiningComponent::FastForwardTime(int numSeconds) {
  // The jump is one single draw, so it should stay within GetMaxFastforwardTime; beyond that, the
  // time after the hold is full or the field dry is lost.
  if (m_mining) ProcessMiningTicks(numSeconds * LogicTime::TicksPerSecond);
}

// --- State ---

void LogicMiningComponent::AddState(StateSink& s) const {
  const int id = m_owner.ObjectID;
  s.Sum(m_mining ? 527 : 0);
  s.Show(!m_mining, "mcmp_mining_", id);
  s.Add(m_mineralCollectionPerTick, "mcmp_mct_", id);
  s.Sum(m_miningFromAllAsteroidsInSector ? 73 : 0);
  s.Show(!m_miningFromAllAsteroidsInSector, "mcmp_mfa_", id);
  // The sector goes in by its coordinates, and only when there is one.
  if (m_miningSector) {
    s.Add(m_miningSector->q, "mcmp_msq_", id);
    s.Add(m_miningSector->r, "mcmp_msr_", id);
  }
  s.Add(CarriedHydrogenFP, "mcmp_ch_", id);
  s.Add(m_lastAsteroidFieldId, "mcmp_laf_", id);
  s.Add({AdditionalSectorsToClear, 7523}, "mcmp_adafc_", id);
  s.Add({m_waitingForHydrogenStatus, 443}, "mcp_mstat_", id);
}

void LogicMiningComponent::Fields(SaveFields& f, LogicMiningComponentSaveDataT& data) {
  // A pointer cannot be saved, so the coordinates are refreshed from it just before writing. On
  // loading they are only read here, and m_miningSector waits for OnSolarSystemLoaded.
  if (!f.IsLoading()) {
    m_sectorQ = m_miningSector ? m_miningSector->q : 1000;
    m_sectorR = m_miningSector ? m_miningSector->r : 1000;
  }
  f(m_sectorQ, data.SectorQ);
  f(m_sectorR, data.SectorR);
  f(m_lastAsteroidFieldId, data.LastAsteroidFieldId);
  f(deprecated_CarriedHydrogen, data.DeprecatedCarriedHydrogen);
  f(CarriedHydrogenFP, data.CarriedHydrogenFP);
  f(m_mining, data.IsMining);
  f(m_mineralCollectionPerTick, data.MineralCollectionPerTick);
  f(m_miningFromAllAsteroidsInSector, data.MiningFromAllAsteroidsInSector);
  f(AdditionalSectorsToClear, data.NumAdditionalSectorsToClear);
  f(AmountHydrogenEnteredInRS, data.HydroEnteredInRS);
  f(m_waitingForHydrogenStatus, data.WaitingForHydrogenStatus);
}
