/*
 * Gives a planet's economy figures and carries it through colonisation and upgrades.
 * ColonizePlanet or UpgradePlanet starts the shared countdown, Tick or FastForwardTime runs it
 * down, and FinishColonizeOrUpgrade picks the ending by whether the planet has an owner yet. Both
 * endings refresh the jobs of the planet and its moons and the players' parameters that depend on
 * the system. Loading enters the planet in the sector at its position, and destruction takes it
 * out again.
 */
#include "logic/world/planet.h"

#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/random.h"
#include "logic/core/state.h"
#include "logic/core/time.h"
#include "logic/players/goals/goaltypes.h"
#include "logic/players/trade/tradejobmanager.h"
#include "logic/players/trade/transportitem.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/capitalship.h"
#include "logic/world/components/relicgenerationcomponent.h"
#include "logic/world/moon.h"
#include "logic/world/planetdata.h"
#include "logic/world/solarsystem.h"

LogicPlanet::LogicPlanet(const LogicPlanetData& data) : LogicStaticObject(&data) {
  m_dockOffsetDistance = 3 * data.PlanetSize;
}

// The constructor accepts only planet rows, which is what makes this cast valid.
const LogicPlanetData* LogicPlanet::getPlanetData() const { return static_cast<const LogicPlanetData*>(m_data); }
int LogicPlanet::GetPlanetSize() const { return getPlanetData()->PlanetSize; }

// This and the figures below are worked out from the current level at each call, so a new level
// counts without any update here.
int LogicPlanet::GetBCStorage() const { return Globals().GetBCStorageForPlanet(m_upgradeLevel, *getPlanetData()); }
int LogicPlanet::GetFuelStorage() const { return Globals().GetFuelStorageForPlanet(m_upgradeLevel, *getPlanetData()); }
int LogicPlanet::GetBCIncomePerHr() const {
  return Globals().GetBCIncomePerHrForPlanet(m_upgradeLevel, *getPlanetData());
}
int LogicPlanet::GetFuelIncomePerHr() const {
  return Globals().GetFuelIncomePerHrForPlanet(m_upgradeLevel, *getPlanetData());
}
int LogicPlanet::GetShipmentCRValuePerDay() const {
  return Globals().GetShipmentCRValuePerDay(m_upgradeLevel, *getPlanetData());
}
int LogicPlanet::GetShipmentFuelValuePerDay() const {
  return Globals().GetShipmentHydroValuePerDay(m_upgradeLevel, *getPlanetData());
}

// The player is kept apart from OwnerPlayerId, which must stay 0 until the countdown ends: an
// owner would turn the ending into an upgrade. The time is that of level 0.
void LogicPlanet::ColonizePlanet(int64_t playerId) {
  m_colonizingPlayerId = playerId;
  m_ticksLeftToColonizeOrUpgrade = Globals().GetPlanetUpgradeTime(0) * LogicTime::TicksPerSecond;
  m_solarSystem->RefreshSolarSystemDependentPlayerParameters();
}

// Needs an owner, an idle countdown and a level left to reach. With MaxUpgradeLevel 10, a planet
// at level 8 can still go to 9, but one at 9 cannot go on.
bool LogicPlanet::CanUpgrade() const {
  return OwnerPlayerId != 0 && m_ticksLeftToColonizeOrUpgrade == -1 &&
         m_upgradeLevel + 1 < getPlanetData()->MaxUpgradeLevel;
}

int LogicPlanet::GetNextUpgradeCost() const { return Globals().GetCostForPlanetUpgrade(m_upgradeLevel + 1); }

// Only starts the countdown. The level rises in FinishUpgrade, so until then the planet yields
// what its old level gives.
bool LogicPlanet::UpgradePlanet() {
  if (!CanUpgrade()) return false;
  m_ticksLeftToColonizeOrUpgrade = Globals().GetPlanetUpgradeTime(m_upgradeLevel + 1) * LogicTime::TicksPerSecond;
  return true;
}

void LogicPlanet::FinishColonizeOrUpgrade() { OwnerPlayerId != 0 ? FinishUpgrade() : FinishColonize(); }

void LogicPlanet::FinishColonize() {
  // The owner comes first, because the log entry, the XP and the job refresh below all read it.
  OwnerPlayerId = m_colonizingPlayerId;
  m_solarSystem->AddLogEntry({LogicStarSystemLogEntry::PlanetColonized, OwnerPlayerId, ObjectID});
  m_solarSystem->AddXPToPlayer(OwnerPlayerId, Globals().ColonizePlanetXP);
  m_colonizingPlayerId = 0;
  m_ticksLeftToColonizeOrUpgrade = -1;
  RefreshJobsOnPlanetAndMoons(1);
  // Comes after the new owner is set, so that the parameters are worked out with this planet as
  // his.
  m_solarSystem->RefreshSolarSystemDependentPlayerParameters();
}

// Can also be called without a countdown. A planet without an owner then still gains the level,
// but nobody gets XP or a notification.
void LogicPlanet::FinishUpgrade() {
  if (m_upgradeLevel + 1 >= getPlanetData()->MaxUpgradeLevel) return;
  ++m_upgradeLevel;
  LogicSolarSystem& ss = *m_solarSystem;
  if (OwnerPlayerId != 0) {
    // Achievements and notifications use the level players see, while XP and the listener use the
    // stored one. Going from 0 to 1 reports 2 to the former and 1 to the latter.
    ss.RefreshAchievementProgressForPlayer(OwnerPlayerId, UnlockType::UpgradePlanet, m_upgradeLevel + 1);
    ss.AddXPToPlayer(OwnerPlayerId, Globals().GetXPAwardForPlanetLevel(m_upgradeLevel));
    ss.SendSolarSystemNotification(OwnerPlayerId, LogicNotification::PlanetUpgradeComplete, Text(m_upgradeLevel + 1));
    // A fake simulation must not announce an upgrade as if it had happened.
    if (ss.Listener && !ss.InFakeSimulationMode())
      ss.Listener->OnPlanetUpgradeComplete(OwnerPlayerId, m_customName, m_originalNameDataIdx, m_upgradeLevel, ObjectID,
                                           ss);
  }
  ss.RefreshSolarSystemDependentPlayerParameters();
  m_ticksLeftToColonizeOrUpgrade = -1;
  RefreshJobsOnPlanetAndMoons(Globals().PlanetUpgradeShipmentRefreshPeriods);
}

// Returns the planet to its uncolonised state. Resetting the countdown matters too, or a running
// upgrade would later end as a colonisation for player 0.
void LogicPlanet::OnOwnerAbandoned() {
  m_upgradeLevel = 0;
  OwnerPlayerId = m_colonizingPlayerId = 0;
  m_ticksLeftToColonizeOrUpgrade = -1;
  m_lstTradeJobs.clear();
  m_jobRefreshEnabled = false;
}

// Turns on job refresh for the planet and hands its owner on to its moons, so OwnerPlayerId must
// be right before the call. Moons are recognised by the id of the planet they orbit; other objects
// are passed over. The flags and owners are set before the job manager runs.
void LogicPlanet::RefreshJobsOnPlanetAndMoons(int numPeriods) {
  m_jobRefreshEnabled = true;
  for (LogicStaticObject& object : m_solarSystem->SortedStaticObjects) {
    const auto* moon = dynamic_cast<LogicMoon*>(&object);
    if (!moon || moon->m_orbitingPlanetId != ObjectID) continue;
    object.m_jobRefreshEnabled = true;
    object.OwnerPlayerId = OwnerPlayerId;
  }
  LogicRandom rng = m_solarSystem->CreateNewRandom();
  m_solarSystem->m_tradeJobManager->RefreshPlanetJobs(rng, *this, false, numPeriods);
}

int LogicPlanet::GetMinDistanceForBuildingPlacement() const { return Globals().MinDistanceBetweenBuildingAndPlanets; }
int LogicPlanet::GetMaxShipments() const { return getPlanetData()->MaxShipments; }

/// An artifact on the planet or on one of its moons keeps shipments away from all of them.
bool LogicPlanet::CanGenerateShipmentsBecauseOfArtifacts() const {
  if (HasArtifact()) return false;
  const LogicSector* sector = m_solarSystem->HexGrid.GetSectorAtPosition(m_position);
  // Moons are looked for only in the planet's own sector. If the position lies in none, just the
  // planet's own artifact counts.
  return !sector || std::ranges::none_of(sector->SortedPlanetsAndMoons.All(), [this](const LogicStaticObject* object) {
    const auto* moon = dynamic_cast<const LogicMoon*>(object);
    return moon && moon->m_orbitingPlanetId == ObjectID && moon->HasArtifact();
  });
}

void LogicPlanet::OnSolarSystemLoaded() {
  LogicStaticObject::OnSolarSystemLoaded();
  // Needs the grid to be loaded already. If no sector is found, the error is reported and the
  // planet stays unlisted.
  if (LogicSector* sector = m_solarSystem->HexGrid.GetSectorAtPosition(m_position)) sector->AddPlanetOrMoon(*this);
  else LogicCallbacks::Instance->debug_error("Planet can't find its sector");
}

void LogicPlanet::DestroyObject() {
  if (LogicSector* sector = m_solarSystem->HexGrid.GetSectorAtPosition(m_position)) {
    // Ships of players docked here give up shipments still being loaded while the planet is still
    // in place. Only ships in the planet's sector are gone through.
    for (LogicCapitalShip& ship : sector->SortedShips)
      if (ship.OwnerPlayerId != 0 && ship.DockedObjectID() == ObjectID) ship.DumpShipmentsThatHaveNotFinishedLoading();
    sector->RemovePlanetOrMoon(*this);
  } else LogicCallbacks::Instance->debug_error("Planet can't find its sector (destroy)");
  // The base class comes last, after the final use of the planet's position, id and system.
  LogicStaticObject::DestroyObject();
}

void LogicPlanet::Tick() {
  LogicStaticObject::Tick();
  if (CountDown(m_ticksLeftToColonizeOrUpgrade)) FinishColonizeOrUpgrade();
}

// Caps a jump at the end of a running countdown, so that the new owner or level takes effect on
// time and not somewhere inside a longer jump. A negative countdown is idle and sets no limit.
int LogicPlanet::GetMaxFastForwardTime() const {
  const int limit = LogicStaticObject::GetMaxFastForwardTime();
  return m_ticksLeftToColonizeOrUpgrade < 0 ? limit
                                            : LogicMath::Min(limit, GetSecondsToEnd(m_ticksLeftToColonizeOrUpgrade));
}

void LogicPlanet::FastForwardTime(int numSeconds) {
  LogicStaticObject::FastForwardTime(numSeconds);
  // The countdown is kept in ticks, so the seconds are converted; the ending is the same one Tick
  // uses.
  if (CountDown(m_ticksLeftToColonizeOrUpgrade, numSeconds * LogicTime::TicksPerSecond)) FinishColonizeOrUpgrade();
}

// The object id in each name keeps the values of different planets apart.
void LogicPlanet::AddState(StateSink& s) const {
  LogicStaticObject::AddState(s);
  s.Add(GetPlanetSize(), "PLN_", ObjectID, "_PS");
  s.Add(ShipmentAmtRemainder, "PLN_", ObjectID, "_SAR");
  s.Add(m_upgradeLevel, "PLN_", ObjectID, "_ulvl");
  s.Add(AppearanceVariation, "PLN_", ObjectID, "appr");
  s.Add(CrystalShipmentWeight, "PLN_", ObjectID, "_csw");
  s.Add(ShipmentAmtRemainder, "PLN_", ObjectID, "_sar");
}

void LogicPlanet::Fields(SaveFields& f, LogicPlanetSaveDataT& data) {
  f.Table<LogicStaticObject>(*this, data.Baseclass);
  f(m_upgradeLevel, data.UpgradeLevel);
  f(m_colonizingPlayerId, data.ColonizingPlayerId);
  f(AppearanceVariation, data.AppearanceVariation);
  f(CrystalShipmentWeight, data.CrystalShipmentWeight);
  f(m_ticksLeftToColonizeOrUpgrade, data.TicksLeftToColonizeOrUpgrade);
  f(ShipmentAmtRemainder, data.ShipmentAmountRemainder);
  // The remainder is in hundredths of a load, so 100 would already be a whole one.
  f.Demand(ShipmentAmtRemainder >= 0 && ShipmentAmtRemainder <= 99, "a planet owes whole shipments");
  f.Component<LogicRelicGenerationComponent>(*this, data.RelicComponent);
  if (!f.IsLoading()) data.DataIdx = m_data->m_dataIndex;  // whoever loads a planet has read it to make the planet
}
