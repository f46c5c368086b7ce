#include "client/view/effects/moduleeffects.h"

#include "client/ui/texts.h"
#include "client/view/layers.h"
#include "client/view/routes.h"
#include "client/view/scene.h"
#include "client/view/ship.h"
#include "logic/core/time.h"
#include "logic/ships/moduledata.h"
#include "logic/ships/modules/module.h"
#include "logic/world/solarsystem.h"

static const Input s_strength("strength"), s_level("level"), s_tow("tow"), s_thrust("thrust"), s_sweep("sweep");

static bool IsLasting(const LogicModule& module) {
  if (module.m_data->SustainedFX.empty()) return false;
  const bool isPassive = module.m_data->ActivationType == LogicModuleData::ModuleActivationType::Passive;
  return isPassive ? !module.IsUnderInstallation() : module.IsActive();
}

/// The look tells what it covers: an area as far as the module reaches, or its ship, with which it may turn. A module
/// without a reach works on the whole sector. What covers a ship grows with it from afar, and its row says so.
Anchor ModuleEffects::GetAnchor(const Look& look, const LogicModule& module) const {
  const Seat& picture = look.Point("bow") ? m_ship.Picture : m_ship.ScaleRoot;
  const Seat& seat = module.m_data->ScaleEffectsWithZoom ? picture : m_ship.Root;
  if (!look.Point("area")) return {&seat, {}, Layers().Fleets, 150};
  const LogicSolarSystem& system = *m_ship.Scene.System;
  const int radius = module.m_data->GetEffectRadius(module.FixedUpgradeLevel, &system);
  const float reach = radius > 0 ? float(radius) : 0.866f * float(system.HexGrid.EdgeSize);
  return {&seat, Xf::At({}, 2 * reach * WorldUnitsPerLogicUnit), Layers().PlanetOverlays, 1};
}

void ModuleEffects::Update() {
  for (const auto& [name, effect] : m_lasting) {
    const auto isCause = [&](const LogicModule& module) {
      return IsLasting(module) && module.m_data->SustainedFX == name;
    };
    if (effect && std::ranges::none_of(m_ship.Ship.GetModules(), isCause)) effect->Retire();
  }
  for (const LogicModule& module : m_ship.Ship.GetModules())
    if (IsLasting(module)) KeepLasting(module);
  UpdateVengeance(m_ship.Ship.GetModuleInPrep(false));
}

void ModuleEffects::KeepLasting(const LogicModule& module) {
  const std::string& name = module.m_data->SustainedFX;
  Ref<Effect>& effect = m_lasting[name];
  if (!effect) {
    const Look* const look = FindLook("module_fx/" + name);
    if (!look) return;
    m_ship.Scene.WorldEffects.Keep(effect, true, "module_fx/" + name, GetAnchor(*look, module));
  }
  const float strength = float(module.m_data->ShieldStrength[module.FixedUpgradeLevel]);
  effect->Args.Set(s_strength, Fraction(float(module.ShieldLifeRemaining), strength));
  effect->Args.Set(s_thrust, m_ship.IsTravelling()).Set(s_level, float(module.client_DisplayModuleLevel));
  const auto* const pulled = module.m_data->PullShips ? ViewOf<ClientObject>(module.GetActivePullTarget()) : nullptr;
  const vec2 way = pulled ? pulled->GetSelectionPosition() - m_ship.GetSelectionPosition() : vec2{};
  effect->Args.Set(s_tow, Length(way) / m_ship.ScaleRoot.at.Scale());
  if (pulled) effect->Where.offset = Xf::At({}, 1, GetTurnAlong(way));
}

/// Counts down to the blast that a dying ship prepares.
void ModuleEffects::UpdateVengeance(const LogicModule* module) {
  const bool isShown = module && module->m_data->AutoActivateHealth > 0;
  const LogicSolarSystem* const system = m_ship.Scene.System.get();
  const int radius = isShown ? module->m_data->GetEffectRadius(module->FixedUpgradeLevel, system) : 0;
  m_ship.Scene.WorldEffects.Keep(
      m_vengeance, isShown, "VengeanceThreatTemplate",
      {&m_ship.Root, Xf::At({}, float(radius) * WorldUnitsPerLogicUnit), Layers().PlanetOverlays});
  if (!m_vengeance) return;
  const int total = module->m_data->GetSimpleActivationPrepInSeconds(system, module->FixedUpgradeLevel);
  m_vengeance->Args.Set(
      s_sweep, 1 - Fraction(float(module->ActivationPrepTicksRemaining), float(total * LogicTime::TicksPerSecond)));
}

void ModuleEffects::PlayActivation(const LogicModule& module) const {
  const LogicModuleData& data = *module.m_data;
  const std::string name = "module_fx/" + data.ActivateFX;
  const Look* const look = data.ActivateFX.empty() ? nullptr : FindLook(name);
  if (!look) return;
  const Anchor here = GetAnchor(*look, module);
  Anchor there = here;  // it stays where the ship is now
  there.seat = nullptr;
  there.offset = here.seat->at * here.offset;
  if (!data.ActivateFXStaysInPlace) m_ship.Scene.WorldEffects.Play(name, here);
  if (data.ActivateFXStaysInPlace || data.IsTeleport) m_ship.Scene.WorldEffects.Play(name, there);
}

void ModuleEffects::DrawPaths(Canvas& canvas, const Xf& toScreen) const {
  const LogicModule* const module = m_ship.Ship.GetModuleInPrep(true);
  if (!module) return;
  const LogicGameObject* const target = m_ship.Scene.System->GetGameObjectById(module->ActivationTargetId);
  const auto* const dock = dynamic_cast<const LogicStaticObject*>(target);
  const bool followsTarget = module->m_data->TeleportToClosestCombat;
  if (!target && (followsTarget || module->ActivationPosition == LogicVector2())) return;
  const LogicVector2 end = dock                      ? dock->GetDockPosition(0)
                           : target && followsTarget ? target->GetPosition()
                                                     : module->ActivationPosition;
  DrawRoute(canvas, toScreen, m_ship.GetWorldPosition(), ToWorld(end), FindColour("snow"));
}
