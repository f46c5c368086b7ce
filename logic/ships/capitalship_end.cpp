/*
 * Ends a ship's stay in its system, either by destruction or by a jump. DestroyFromCombat sets off
 * the effects of a ship's death and then lets a sanctuary module save it through EscapeToSafety,
 * or hands over to DestroyFleet, which gives out credit and removes the ship. Jumps home go
 * through JumpHome, where OnShipJumping settles cargo, modules and travel state before the
 * listener is asked to move the ship. Relics are scored when a ship jumps out of a white star.
 */
#include "logic/core/callbacks.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/missions/artifactdata.h"
#include "logic/missions/redstar.h"
#include "logic/missions/whitestar.h"
#include "logic/players/achievementdata.h"
#include "logic/players/goals/goaldata.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/mining/miningcomponent.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuildingdata.h"

// --- Destruction ---

void LogicCapitalShip::ApplySalvageBonusToOtherShipsInSector() {
  // Without a sector there are no neighbours to reward. The ship itself is in the list too and
  // must be skipped.
  if (!m_sector) return;
  for (LogicCapitalShip& ship : m_sector->SortedShips)
    if (&ship != this) ship.ApplySalvageBonus();
}

// The salvage bonus and the area damage come first, while the ship still has its place in the
// sector, and they happen even if a sanctuary then saves it. A failed escape falls through to
// DestroyFleet, so the ship never remains half dead.
void LogicCapitalShip::DestroyFromCombat() {
  ApplySalvageBonusToOtherShipsInSector();
  ApplyOnDestroyAOEDamage();
  if (m_wsEventStats) m_wsEventStats->Reset(*this);
  m_travelComponent->BreakActivePullEffect();
  LogicModule* sanctuary = GetSanctuary();
  if (!sanctuary || !EscapeToSafety(*sanctuary)) DestroyFleet();
}

void LogicCapitalShip::ApplyOnDestroyAOEDamage() {
  for (LogicModule& module : GetModules()) {
    if (!module.m_data->ApplyAOEDamageOnDestroy) continue;
    if (Listener) Listener->OnModuleActivated(module);
    module.ApplyAreaDamage(module.m_data->GetAOEDamage(module.FixedUpgradeLevel, m_solarSystem),
                           module.m_data->GetEffectRadius(module.FixedUpgradeLevel, m_solarSystem));
  }
}

/// The ship survives, but arrives home empty and disabled. False when there is no home to go to.
bool LogicCapitalShip::EscapeToSafety(LogicModule& sanctuary) {
  // A client that previews the future shows the activation but changes nothing on the ship. The
  // false result makes the caller go on to destroy it in the preview.
  if (!LogicConfig::IsServer && m_solarSystem->client_FuturePreviewMode) {
    if (Listener) Listener->OnModuleActivated(sanctuary);
    return false;
  }
  // This is written directly because SetHP refuses to raise a ship below 1 hit point when
  // KillShipOn0H is set.
  m_hitPoints = 1;
  if (const int seconds = Globals().SanctuaryDisableTime; seconds > 0) DisableFor(seconds);
  m_lstCarriedJobs.clear();
  if (auto* mining = GetLogicComponent<LogicMiningComponent>()) mining->CarriedHydrogenFP = 0;

  // In its owner's own system the ship teleports to the sanctuary target; from elsewhere it jumps
  // to its home system. If there is no such target, or the home id is 0, control reaches the error
  // below and the ship is destroyed after all.
  const bool isAtHome = OwnerPlayerId == m_solarSystem->OwnerPlayerId;
  if ((isAtHome || HomeSystemID != 0) && Listener) Listener->OnModuleActivated(sanctuary);
  if (isAtHome) {
    if (LogicStaticObject* target = m_solarSystem->GetSanctuaryTarget()) {
      m_travelComponent->TeleportTo(target);
      return true;
    }
  } else if (HomeSystemID != 0) {
    JumpHome();
    return true;
  }
  LogicCallbacks::Instance->LogErrorFormat(
      "Ship {0}, cost {1}, player {2}: Unable to find home system ID, destroying instead.", m_data->m_dataIndex,
      GetShipCRValueForBlueStar(false), OwnerPlayerId);
  return false;
}

void LogicCapitalShip::DestroyFleet() {
  LogicSolarSystem& system = *m_solarSystem;
  // A second call would otherwise write the log entries, count the goals and spawn the follow-up
  // ships again.
  if (!system.SortedShips.Find(ObjectID)) return;  // it has ended in this very tick
  const int64_t damager = server_LastDamagerPlayerId;
  // The credit goes to whoever dealt the last hit, and just for ships that are not a player's. A
  // last hit without a dealer leaves 0 here, and no one is credited.
  if (damager != 0 && !IsPlayerShip()) {
    system.AddLogEntry({LogicStarSystemLogEntry::KorvathFleetDestroyed, damager, GetClosestStaticObject()});
    system.RefreshAchievementProgressForPlayer(damager, UnlockType::KorvathFleetsDestroyed, 1);
    UpdatePlayerGoal(damager, PlayerGoalType::DestroyKorvathShips, 0, 0, m_data);
  }
  if (OwnerPlayerId != 0 && !GetCapitalShipData()->IsDrone)
    system.AddLogEntry(
        {LogicStarSystemLogEntry::FleetLost, OwnerPlayerId, GetClosestStaticObject(), m_data->m_dataIndex});
  // Spawning must come before the removal, as it reads the ship's sector, position and system.
  if (OwnerPlayerId == 0) SpawnShipsOnDestroy();
  // The owner is still read after this call, so the ship object has to outlive its removal. The
  // count of remaining Korvath ships is taken afterwards for the same reason it is passed on: it
  // describes the system after the removal.
  system.RemoveFleet(*this, true);
  if (OwnerPlayerId == 0 && system.OwnerPlayerId != 0)
    UpdatePlayerGoal(system.OwnerPlayerId, PlayerGoalType::DestroyKorvathInHomeStar, system.GetTotalNumKorvathShips());
}

void LogicCapitalShip::SpawnShipsOnDestroy() {
  const LogicCapitalShipData& data = *GetCapitalShipData();
  if (!data.OnDestroySpawn || !m_sector) return;
  LogicRandom random = m_solarSystem->CreateNewRandom();
  for (int i = 0; i < data.OnDestroySpawnCount; ++i) {
    // The distance is drawn once for each new ship, and each attempt then tries another angle at
    // that distance.
    const int distance = random.Next(data.OnDestroySpawnMinRadius, data.OnDestroySpawnMaxRadius);
    for (int attempt = 0; attempt < 5; ++attempt) {
      const LogicVector2 point = m_position + LogicMath::VectorFromPolarCoords(random.Next(360), distance);
      // Points in other sectors are rejected. After five misses this ship is given up, so fewer
      // than OnDestroySpawnCount may appear near a sector's edge.
      if (m_solarSystem->HexGrid.GetSectorAtPosition(point) != m_sector) continue;
      m_solarSystem->SpawnShip(*data.OnDestroySpawn, point, nullptr, 0, 0, m_allianceId);
      if (!data.SpawnFx.empty()) LogicCallbacks::Instance->PlayEffectAtPosition(point, data.SpawnFx);
      break;
    }
  }
}

// --- Jumps to other systems ---

void LogicCapitalShip::JumpHome() {
  PendingJump = true;
  OnShipJumping(false);
  if (m_solarSystem->Listener) m_solarSystem->Listener->JumpShipsToOtherSystem({this}, HomeSystemID, 0);
}

bool LogicCapitalShip::IsDockedAtOutgoingGate() const {
  const LogicStaticObject* docked = GetDockedObject();
  if (!docked) return false;
  // Outside white stars the pointer is null and the block is skipped. Inside, the gate of the
  // ship's own alliance counts whoever owns it, while the other side's gate does not. The stargate
  // rule below applies in both cases.
  if (const auto* stats = m_solarSystem->IsWhiteStar() ? m_solarSystem->WhiteStarStats.get() : nullptr) {
    if (m_allianceId == stats->Alliance1.m_allianceId && docked->ObjectID == stats->Alliance1JumpGate) return true;
    if (m_allianceId == stats->Alliance2.m_allianceId && docked->ObjectID == stats->Alliance2JumpGate) return true;
  }
  return docked->OwnerPlayerId == OwnerPlayerId && docked->m_data == LogicDataTables::Instance->GetStargate();
}

bool LogicCapitalShip::TryOutgoingGateJump() {
  if (OwnerPlayerId == 0 || HomeSystemID == 0 || !IsDockedAtOutgoingGate()) return false;
  JumpHome();
  // Fuel is taken once the jump has been passed to a listener. Without one the ship has been
  // prepared and the call still reports true, but nothing is charged.
  if (!m_solarSystem->Listener) return true;
  const int fuelCost = GetCapitalShipData()->JumpFuelCosts[ShipUpgradeLevel];
  if (fuelCost > 0) m_solarSystem->RemoveHydrogen(OwnerPlayerId, fuelCost);
  return true;
}

void LogicCapitalShip::OnShipJumping(bool goingToWhiteStar) {
  if (m_solarSystem->IsWhiteStar()) {
    // Relics must be scored before the hold is emptied, since the score is counted from the
    // carried list.
    ScoreRelics();
    m_lstCarriedJobs.clear();
  }
  // On the way to a white star all cargo is dropped. On other jumps artifacts and relics stay and
  // ordinary shipments go. The red star score below therefore counts just the artifacts that
  // really leave with the ship.
  std::erase_if(m_lstCarriedJobs, [=](const auto& item) { return goingToWhiteStar || !item->IsArtifactOrRelic(); });
  if (m_solarSystem->IsRedStar() && m_solarSystem->RedStarStats)
    for (const auto& item : m_lstCarriedJobs)
      if (item->Artifact) m_solarSystem->RedStarStats->ScoreFromArtifactsRetrieved += item->Artifact->InfluencePoints;
  if (auto* mining = GetLogicComponent<LogicMiningComponent>()) mining->OnShipJumping(goingToWhiteStar);
  m_travelComponent->Reset();
  for (LogicModule& module : GetModules()) {
    // A pending activation is cancelled on every module, but a running effect ends only where the
    // module's data asks for it.
    module.ActivationPrepTicksRemaining = 0;
    if (module.m_data->DeactivateOnJump) module.ForceDeactivate();
  }
  m_travelComponent->BreakActivePullEffect();
  for (const auto& item : m_lstCarriedJobs) item->RestrictPickupToPlayerId = 0;
}

void LogicCapitalShip::ScoreRelics() {
  LogicWhiteStarMissionStats* stats = m_solarSystem->WhiteStarStats.get();
  // Alliance 0 is turned away first, or it could match a side whose id is also 0. A ship of
  // neither side scores nothing.
  if (!stats || m_allianceId == 0) return;
  int* score = m_allianceId == stats->Alliance1.m_allianceId ? &stats->Score1 : nullptr;
  if (m_allianceId == stats->Alliance2.m_allianceId) score = &stats->Score2;
  if (!score) return;
  for (const auto& item : m_lstCarriedJobs) {
    if (!item->IsRelic) continue;
    ++*score;
    // The mission score above rises in simulations too, but achievements and the alliance's relics
    // are touched only in a real run with a listener.
    if (!m_solarSystem->Listener || m_solarSystem->InFakeSimulationMode()) continue;
    LogicCallbacks::Instance->LogDebugFormat(
        "Adding relic, ship id = {0}, allianceid = {1}, playerid = {2}, starid={3}", ObjectID, m_allianceId,
        OwnerPlayerId, m_solarSystem->SolarSystemID);
    m_solarSystem->RefreshAchievementProgressForPlayer(OwnerPlayerId, UnlockType::WSRelics, 1);
    m_solarSystem->Listener->AddRelicToAlliance(m_allianceId, *m_solarSystem);
  }
}
