/*
 * Carries out the effects of a module at the moment it goes off, by testing the row's columns one
 * after another and calling the matching effect. The target is narrowed to a static object and to
 * a ship, and effects that need the other kind, or get no target, are skipped. The effect timer is
 * set first because later steps may read it, and the listener hears of the activation last, when
 * the effects have been applied.
 */
#include "logic/core/time.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/mining/miningcomponent.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/solarsystem.h"
#include "logic/world/star.h"

/// A row may combine several effects. The first level tells which they are, and their order is fixed.
void LogicModule::ActivateModuleNow(LogicGameObject* target) {
  const LogicModuleData& data = *m_data;
  const int level = FixedUpgradeLevel;
  LogicSolarSystem& system = *m_fleet.m_solarSystem;
  // A dynamic_cast of null gives null, so a module without a target needs no separate path.
  auto* const targetObject = dynamic_cast<LogicStaticObject*>(target);
  auto* const targetShip = dynamic_cast<LogicCapitalShip*>(target);
  auto* const mining = m_fleet.GetLogicComponent<LogicMiningComponent>();

  // Tenths of a second become ticks; multiplying before dividing keeps fractions, so 25 tenths
  // give two and a half seconds' worth.
  if (const int duration = GetEffectDurationx10(); duration >= 1)
    ActiveEffectTimer = duration * LogicTime::TicksPerSecond / 10;
  if (data.IsEMP) OnEMPActivated();
  if (IsTeleport() || data.TeleportToTradeStation) TeleportTo(targetObject);
  if (data.Projectile && targetObject) LaunchProjectile(*targetObject);
  if (data.IsSupress && targetShip) Supress(*targetShip);
  if (data.PullShips && targetShip) Bond(*targetShip);
  // Sets the shield to full strength; what was left of an earlier one isn't added.
  if (data.ShieldStrength[level] > 0) ShieldLifeRemaining = data.ShieldStrength[level];
  if (IsRedStarExtention() && system.m_star) system.m_star->DelaySupernova(data.RedStarLifeExtention[level]);
  JoinSystem(system);
  NotifySpeedOfMining();
  if (const int damage = data.GetAOEDamage(level, &system); damage > 0) ApplyAreaDamage(damage, GetEffectRadius());
  // Needs ActiveEffectTimer from above: with the timer at its full length, the impulse starts at
  // its highest value.
  if (data.MaxImpulse[0] > 0) UpdateImpulse();
  if (data.HydroUploadPct[0] > 0 && mining) mining->UploadHydrogenPercentage(data.HydroUploadPct[level], true);
  if (data.TradeBurstShipmentsStart[0] > 0) m_customVariable = 0;
  if (data.TeleportShipments[0] > 0 && targetObject) BeamShipments(*targetObject);
  if (data.InstantHydrogenCollected[0] > 0 && mining)
    mining->CollectHydrogenInstantlyFromSector(data.InstantHydrogenCollected[level], data.ActivateFX);
  if (data.IncreaseSectorHydroPct[0] > 0 && mining && m_fleet.m_sector)
    mining->IncreaseHydrogenInSector(*m_fleet.m_sector, data.IncreaseSectorHydroPct[level], data.ActivateFX);
  if (data.SpeedIncrDuringActivation[0] > 0) m_fleet.GetWaypointTravelComponent()->OnOwnerSpeedChanged();
  if (data.MaxNewAsteroids[0] > 0) DoSpawnNewAsteroids();
  if (data.SwapLoadWithOtherTransport && targetShip && targetShip->IsTransportFleet()) HandOverCargo(*targetShip);
  if (data.SpawnedShip != -1) SpawnDrone(targetObject);
  if (data.TeleportToClosestCombat) Leap(target);
  if (data.TeleportToRandomSector) DoTeleportToRandomSector();
  if (m_fleet.Listener) m_fleet.Listener->OnModuleActivated(*this);
}
