/*
 * Runs combat for a whole solar system, once a second by a tick counter. A round lets ships fire
 * through their combat components, then the stations, then applies sun damage in a Blue Star, and
 * removes the dead last. Because of that order, a ship brought below 1 HP stays in the system's
 * lists until all others have had their turn. The same hostility rule serves the ships' target
 * search.
 */
#include "logic/ships/combat/combatmanager.h"

#include "logic/core/datatables.h"
#include "logic/core/state.h"
#include "logic/missions/gendata.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/combat/combatcomponent.h"
#include "logic/ships/korvathstation.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/solarsystem.h"
#include "logic/world/star.h"

static bool IsBot(const LogicGameObject& object) {
  const auto* ship = dynamic_cast<const LogicCapitalShip*>(&object);
  return ship && ship->IsBlueStarBot();
}

bool LogicCombatManager::CheckCombatHostility(const LogicSolarSystem& system, const LogicGameObject& o1,
                                              const LogicGameObject& o2) {
  if (&o1 == &o2) return false;
  // This comes before the owner test so that bots fight each other even when they have the same
  // owner.
  if (system.IsBlueStar() && (IsBot(o1) || IsBot(o2))) return true;
  if (o1.OwnerPlayerId == o2.OwnerPlayerId) return false;
  // Owner 0 is hostile to every other owner, whatever the star. Only between two players does the
  // security rating decide: 2 allows all fights, 1 only those between different alliances, and
  // other values none.
  if (o1.OwnerPlayerId == 0 || o2.OwnerPlayerId == 0) return true;
  if (!system.m_star) return false;
  const int rating = system.m_star->GetSecurityRating();
  return rating == 2 || (rating == 1 && o1.GetAllianceId() != o2.GetAllianceId());
}

void LogicCombatManager::Tick() {
  // After a round the counter is set to a full second. If that were 5 ticks, the next four would
  // return here and the fifth would run the round.
  if (--m_ticksForNextUpdate > 0) return;
  m_ticksForNextUpdate = LogicTime::TicksPerSecond;
  CombatUpdate();
}

void LogicCombatManager::CombatUpdate() {
  for (LogicCapitalShip& ship : m_solarSystem.SortedShips)
    if (ship.GetCombatComponent() && !ship.PendingJump) ship.GetCombatComponent()->ProcessFleet();
  for (const LogicSector& sector : m_solarSystem.HexGrid.Sectors)
    for (LogicKorvathStation& station : sector.SortedKorvathStations) ProcessKorvathStations(station);
  if (m_solarSystem.IsBlueStar()) ApplySunDamage();
  DestroyShips();
}

void LogicCombatManager::ProcessKorvathStations(LogicKorvathStation& station) {
  if (station.IsDisabled()) return;
  LogicCapitalShip* target = GetTargetForKorvathStation(station);
  const int oldTargetId = std::exchange(station.m_targetId, target ? target->ObjectID : -1);
  // The whole DPS value is dealt at once, which is right only because a round comes once a second.
  if (target) target->ApplyDamage(station.GetStationData().DPS, &station, LogicGameObject::DirectWeapon);
  if (station.m_targetId != oldTargetId && station.Listener) station.Listener->OnTargetsChanged();
}

/// It stays with its target, unless another taunts.
LogicCapitalShip* LogicCombatManager::GetTargetForKorvathStation(const LogicKorvathStation& station) const {
  const int range = station.GetStationData().AttackRange;
  int distSquared;
  LogicCapitalShip* current = m_solarSystem.GetCapitalShipByObjectId(station.m_targetId);
  if (current && !station.IsValidTargetForStation(*current, range * range, distSquared)) current = nullptr;
  // The order of preference is a current target that taunts, then the first valid taunter in ship
  // order, then the current target, then the nearest. A station firing at a ship 50 away thus
  // ignores a plain one that comes within 20.
  if (current && current->IsTauntTarget()) return current;

  LogicCapitalShip* nearest = nullptr;
  int nearestDistSquared = INT_MAX;
  for (LogicCapitalShip& ship : m_solarSystem.SortedShips) {
    if (!station.IsValidTargetForStation(ship, range * range, distSquared)) continue;
    if (ship.IsTauntTarget()) return &ship;
    if (distSquared >= nearestDistSquared) continue;
    nearest = &ship;
    nearestDistSquared = distSquared;
  }
  return current ? current : nearest;
}

void LogicCombatManager::ApplySunDamage() {
  const int damage = LogicDataTables::Instance->GetBlueStarGenData()->StarSectorDPS;
  const LogicSector* center = m_solarSystem.HexGrid.GetSector(0, 0);
  if (damage < 1 || !center) return;
  for (LogicCapitalShip& ship : center->SortedShips) {
    if (ship.PendingJump) continue;
    // The sun has no attacker to name, hence the null.
    ship.ApplyDamage(damage, nullptr, LogicGameObject::DirectWeapon);
    if (ship.Listener) ship.Listener->PlaySunDamageFx();
  }
}

void LogicCombatManager::DestroyShips() {
  // The dead are gathered first because destroying a ship may change the list being walked.
  std::vector<LogicCapitalShip*> dead;
  for (LogicCapitalShip& ship : m_solarSystem.SortedShips)
    if (ship.CurrentHP() < 1) dead.push_back(&ship);
  for (LogicCapitalShip* ship : dead) ship->DestroyFromCombat();
}

void LogicCombatManager::AddState(StateSink& s) const { s.Add(m_ticksForNextUpdate, "CMUT"); }

void LogicCombatManager::Fields(SaveFields& f, LogicCombatManagerSaveDataT& data) {
  // Saving the counter lets a loaded game go on in the middle of a second instead of starting a
  // new one.
  f(m_ticksForNextUpdate, data.TicksForNextUpdate);
}
