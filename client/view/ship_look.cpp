#include "base/clock.h"
#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "client/view/asteroidfield.h"
#include "client/view/effects/shipments.h"
#include "client/view/layers.h"
#include "client/view/scene.h"
#include "client/view/ship.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/humanplayer.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/ai/destroyercomponent.h"
#include "logic/ships/ai/drones.h"
#include "logic/ships/ai/interceptor.h"
#include "logic/ships/mining/miningcomponent.h"
#include "logic/ships/modules/module.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"

static const Input s_thrust("thrust"), s_spark("spark"), s_speed("speed"), s_triggered("triggered"),
    s_imminent("imminent"), s_hull("hull"), s_shield("shield"), s_progress("progress"), s_pulse("pulse");

/// The picture for its level. A model with "!" has one for all.
void ClientCapitalShip::LoadPicture() {
  const LogicCapitalShipData& data = *Ship.GetCapitalShipData();
  int level = Ship.ShipUpgradeLevel + 1;
  if (data.MaxDisplayLevels > 0) level = std::min(level, data.MaxDisplayLevels);
  const bool hasOne = data.Model.starts_with('!');
  m_look = FindLook(hasOne ? Text("ships/", data.Model.substr(1)) : Text("ships/", data.Model, "_lv", level));
  m_order = int16_t(100 - data.ModelScale);  // smaller ones lie over larger ones
  if (Ship.IsTransportFleet()) m_order = int16_t(100 + NextTransportLayer), NextTransportLayer += 2;
}

void ClientCapitalShip::UpdateLook() {
  LightMinedFields();
  if (!m_colour) m_colour = GetPlayerColor(Ship.OwnerPlayerId, Ship.GetAllianceId(), Ship.IsBlueStarBot());
  m_hull = GetHullBar();
  m_shield = GetShieldBar();
  m_progress = GetProgressBar();
  UpdateEffects();
}

// Bars

ClientCapitalShip::Bar ClientCapitalShip::GetHullBar() const {
  if (Ship.MaxHP() <= 1) return {};
  const float share = Fraction(float(Ship.CurrentHP()), float(Ship.MaxHP()));
  return {std::max(share, 0.001f), GetHealthColour(share)};
}

ClientCapitalShip::Bar ClientCapitalShip::GetShieldBar() const {
  const LogicModule* const shield = Ship.GetShieldModule();
  if (shield && (shield->IsPassiveShield() || shield->IsActive())) {
    const float strength = float(shield->m_data->ShieldStrength[shield->FixedUpgradeLevel]);
    return {std::max(Fraction(float(shield->ShieldLifeRemaining), strength), 0.001f),
            FindColour(shield->m_data->IsAOEOnlyShield ? "AOEColor" : "BluePreset")};
  }
  if (Ship.m_droneMaxLifeInTicks < 1 || Ship.IsMiningDrone()) return {};
  return {Fraction(float(Ship.m_droneLifetimeTicks), float(Ship.m_droneMaxLifeInTicks)), FindColour("RedPreset_Light")};
}

/// What it is busy with.
ClientCapitalShip::Bar ClientCapitalShip::GetProgressBar() {
  if (Ship.IsMiningFleet() || Ship.IsMiningDrone()) return GetMiningBar();
  if (Ship.IsTransportFleet()) return GetLoadingBar();
  if (Ship.m_data == LogicDataTables::Instance->GetKorvathBomber()) return GetChargeBar();
  const auto* const destroyer = Ship.GetLogicComponent<LogicDestroyerComponent>();
  if (!destroyer || Ship.DockedObjectID() == -1) return {};
  const float seconds = float(destroyer->TicksRemainingForDestruction / LogicTime::TicksPerSecond);
  return {1 - Fraction(seconds, float(Ship.GetCapitalShipData()->DockedObjectDestroyTime)), FindColour("RedPreset")};
}

/// A miner that empties all fields of its sector at once lights them.
void ClientCapitalShip::LightMinedFields() const {
  const auto* const miner = Ship.GetLogicComponent<LogicMiningComponent>();
  if (!miner || !miner->m_mining || !miner->m_miningFromAllAsteroidsInSector || !Ship.m_sector) return;
  for (const LogicAsteroidField& field : Ship.m_sector->SortedAsteroidFields)
    if (auto* const view = ViewOf<ClientAsteroidField>(&field)) view->OnAsteroidFieldMinedFrom();
}

ClientCapitalShip::Bar ClientCapitalShip::GetMiningBar() const {
  const auto* const miner = Ship.GetLogicComponent<LogicMiningComponent>();
  if (!miner) return {};
  const float fill = Fraction(float(miner->CarriedHydrogenFP), float(miner->GetTotalMineralCapacityFP()));
  return {std::max(fill, 0.001f), FindColour(IsOwn() ? "PurplePreset" : "YellowPreset")};
}

ClientCapitalShip::Bar ClientCapitalShip::GetLoadingBar() const {
  int total = 0, left = 0;
  for (const auto& job : Ship.m_lstCarriedJobs)
    if (job->LoadingTimerTicks > 0) total += job->GetTimeToLoadInTicks(), left += job->LoadingTimerTicks;
  if (total < 1) return {};
  return {std::max(1 - float(left) / float(total), 0.001f), FindColour(IsOwn() ? "BluePreset" : "YellowPreset")};
}

ClientCapitalShip::Bar ClientCapitalShip::GetChargeBar() {
  const LogicModule* const weapon = Ship.GetWeaponModule();
  if (!weapon) return {};
  const int delay = weapon->m_data->ActivationDelay[weapon->FixedUpgradeLevel] * LogicTime::TicksPerSecond;
  Bar bar{1 - Fraction(float(weapon->ActivateCooldownTimer), float(delay)), FindColour("RedPreset")};
  m_pulse = bar.Fill > 0.95f ? m_pulse + Clock::The().Dt * 8 : 0;
  bar.Tint.a = (std::cos(m_pulse) + 1) / 2;
  return bar;
}

// Signs and effects

/// An idle miner of the player asks for work, as long as there is some.
bool ClientCapitalShip::WantsOrders() const {
  const LogicSolarSystem& system = *Scene.System;
  const LogicWaypointTravelComponent& travel = *Ship.GetWaypointTravelComponent();
  if (!IsOwn() || !Ship.IsMiningFleet() || Ship.PendingJump || travel.IsTravelling() || travel.IsPreparingToDepart())
    return false;
  if (system.IsRedStar()) return !Ship.GetDockedObject();
  const auto* const miner = Ship.GetLogicComponent<LogicMiningComponent>();
  if (!system.IsYellowStar() || !miner || miner->m_mining || !system.HasAsteroids()) return false;
  const LogicEconomyManager& economy = LocalPlayer()->EconomyManager;
  return economy.MaxFuelStorage - Ship.GetCapitalShipData()->HydrogenCapacity[Ship.ShipUpgradeLevel] >=
         economy.GetStoredFuel();
}

bool ClientCapitalShip::IsUnderRepair() const {
  return m_showRepairUntilSubtick >= Scene.System->CurrentSubtick ||
         (Ship.CurrentHP() < Ship.MaxHP() && Ship.IsDockedOnHealingObject());
}

void ClientCapitalShip::UpdateEffects() {
  Effects& fx = Scene.WorldEffects;
  const int hp = Ship.CurrentHP(), max = Ship.MaxHP();
  const int16_t over = int16_t(m_order + 1);
  const uint8_t fleets = Layers().Fleets;
  const bool isDying = hp < max * 15 / 100;
  m_damageTimer = std::max(m_damageTimer - Clock::The().Dt, 0.f);
  fx.Keep(m_damage, m_damageTimer > 0, "ShipDamageFx", {&Picture, {}, fleets, over});
  fx.Keep(m_smoke, hp < max / 2 && !isDying, "ShipDamageFx_50PctHealth", {&Picture, {}, fleets, over});
  fx.Keep(m_heavySmoke, isDying, "ShipDamageFx_15PctHealth", {&Picture, {}, fleets, over});
  fx.Keep(m_glow, WantsOrders(), "ShipGlow", {&ScaleRoot, Xf::At({}, 1.8f), fleets, int16_t(m_order - 1)});

  fx.Keep(m_rush, IsTravelling() && m_rushLevel > 0, "RushEffectTemplate", {&Picture, {}, fleets, over});
  constexpr float strongestRush = 150;  // percent; the trail grows no more
  if (m_rush) m_rush->Args.Set(s_speed, std::min(float(m_rushLevel) / strongestRush, 1.f));

  m_warpTimer -= Clock::The().Dt;
  fx.Keep(m_onWarpLane, IsOnWarpLane(), "FleetUsingWarpLaneFx", {&Picture, {}, fleets, over});
  fx.Keep(m_trail, IsOnWarpLane(), "WarpTrail", {&Picture, {}, fleets, int16_t(m_order - 1)});

  const auto* const interceptor = dynamic_cast<const LogicInterceptorAIHandler*>(Ship.AIHandler.get());
  fx.Keep(m_interceptor, interceptor, "InterceptorFx", {&Picture, {}, fleets, over});
  if (m_interceptor) m_interceptor->Args.Set(s_triggered, interceptor->Triggered != 0);
  UpdateThreat();
  UpdatePivot();
  UpdateFire();
  UpdateMiningBeams();
  m_moduleEffects.Update();
}

/// What a destroyer takes along when it goes.
void ClientCapitalShip::UpdateThreat() {
  if (Ship.m_data != LogicDataTables::Instance->GetKorvathDestroyer()) return;
  const LogicModule* bomb = nullptr;
  for (const LogicModule& module : Ship.GetModules())
    if (!bomb && module.m_data->ApplyAOEDamageOnDestroy) bomb = &module;
  if (!bomb) return;
  const int radius = bomb->m_data->GetEffectRadius(bomb->FixedUpgradeLevel, Scene.System.get());
  Scene.WorldEffects.Keep(m_threat, true, "DestroyerThreatTemplate",
                          {&Root, Xf::At({}, float(radius) * WorldUnitsPerLogicUnit), Layers().PlanetOverlays});
  const auto* const destroyer = Ship.GetLogicComponent<LogicDestroyerComponent>();
  const bool firesSoon = destroyer && Ship.DockedObjectID() != -1 &&
                         destroyer->TicksRemainingForDestruction < LogicTime::TicksPerSecond * 60;
  m_threat->Args.Set(s_imminent, firesSoon || Ship.CurrentHP() < Ship.MaxHP() / 2);
}

/// Marks fighters of a blue star that will burn when its circle shrinks. It counts where they are docked.
void ClientCapitalShip::UpdatePivot() {
  const BlueStarKillCirle* const circle = Scene.GetKillCircle();
  const bool isFighter = Ship.m_data == LogicDataTables::Instance->GetBattleship() || Ship.IsBlueStarBot();
  float speed = 0;
  const bool isWarned = circle && isFighter && circle->ShowWarningFor(*this, speed);
  Scene.WorldEffects.Keep(m_pivot, isWarned, "ShipPivotTemplate", {&Root, {}, Layers().PlanetOverlays});
  if (!m_pivot) return;
  const vec2 base = Ship.DockedObjectID() == -1 ? vec2{} : ToWorld(Ship.GetBasePosition()) - GetWorldPosition();
  m_pivotPulse += Clock::The().Dt;
  m_pivot->Where.offset = Xf::At(base, 2 * ScaleRoot.at.Scale());
  m_pivot->Args.Set(s_pulse, (std::cos(m_pivotPulse * speed) + 1) / 2);
}

void ClientCapitalShip::OnTakenDamage(int, LogicGameObject*) { m_damageTimer = 2; }

void ClientCapitalShip::OnRepairedThisTick() {
  m_showRepairUntilSubtick = Scene.System->CurrentSubtick + 2 * Globals().SubticksPerTick;
}

void ClientCapitalShip::OnShipModuleSlotLevelUpgraded() {
  LoadPicture();
  if (!Ship.GetCapitalShipData()->IsDrone)
    Scene.WorldEffects.Play("ShipUpgradeFx", {&ScaleRoot, {}, Layers().Fleets, 1}, m_colour.value_or(Colour()));
}

/// Who is carried off by a module needs no route, and is there at once: it shows for a moment.
void ClientCapitalShip::OnStartedTravellingOnWarpLane() {
  const auto& route = Ship.GetWaypointTravelComponent()->m_waypoints;
  m_warpLaneEndId = route.empty() ? -1 : route.front().NextWaypointObjectId();
  m_warpTimer = 1;
}

bool ClientCapitalShip::IsOnWarpLane() const {
  const LogicWaypointTravelComponent& travel = *Ship.GetWaypointTravelComponent();
  if (m_warpTimer > 0) return true;
  return travel.IsTravelling() && !travel.m_waypoints.empty() &&
         travel.m_waypoints.front().NextWaypointObjectId() == m_warpLaneEndId;
}

// Drawing

void ClientCapitalShip::Draw(Canvas& canvas, const Xf& toScreen) const {
  if (m_hidden || !m_look) return;
  const auto* const miner = Ship.GetLogicComponent<LogicMiningComponent>();
  LookArgs args = GetLookArgs(m_colour.value_or(Colour()));
  args.alpha = Ship.PendingJump ? 0.2f : Ship.client_InUnpredictableTimeMachineMode ? 0.25f : 1;
  args.Set(s_thrust, IsTravelling()).Set(s_spark, miner && miner->m_mining);
  m_look->Draw(canvas, {Layers().Fleets, m_order}, toScreen * Picture.at, args);
  if (Ship.IsTransportFleet()) DrawCargo(canvas, {Layers().Fleets, int16_t(m_order + 1)}, toScreen * Picture.at, Ship);
  DrawStatus(canvas, toScreen);
}

/// Bars under it, and signs above it.
void ClientCapitalShip::DrawStatus(Canvas& canvas, const Xf& toScreen) const {
  static const Look* const bars = FindLook("ShipStatus");
  static const Look* const signs[] = {FindLook("status/disabled"), FindLook("status/suppressed"),
                                      FindLook("status/repair"),   FindLook("status/teleport"),
                                      FindLook("status/active"),   FindLook("status/blocked")};
  const Pen pen{Layers().Fleets, int16_t(m_order + 1)};
  LookArgs args = GetLookArgs();
  args.tint = {m_hull.Tint, m_shield.Tint, m_progress.Tint};
  args.Set(s_hull, m_hull.Fill).Set(s_shield, m_shield.Fill).Set(s_progress, m_progress.Fill);
  bars->Draw(canvas, pen, toScreen * ScaleRoot.at * Xf::At({0, -0.75f}), args);

  const auto* const drone = dynamic_cast<const LogicShipmentDroneAIHandler*>(Ship.AIHandler.get());
  const bool isBlocked = drone && !IsTravelling() &&  // a new one on its way has not told yet
                         drone->client_AutomationState == LogicCapitalShip::AutomationState::AutomationBlocked;
  const bool isShown[] = {Ship.IsDisabled(),   Ship.SupressTicks >= 0,
                          IsUnderRepair(),     Ship.IsPreparingToTeleport(),
                          drone && !isBlocked, isBlocked};
  float x = -0.2f * float(std::ranges::count(isShown, true) - 1);
  for (size_t i = 0; i < std::size(signs); ++i) {
    if (!isShown[i]) continue;
    signs[i]->Draw(canvas, pen, toScreen * ScaleRoot.at * Xf::At({x, 1}, 0.36f), args);
    x += 0.4f;
  }
}
