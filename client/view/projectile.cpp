#include "client/view/projectile.h"

#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "client/view/layers.h"
#include "client/view/scene.h"
#include "client/view/staticobject.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/projectiledata.h"

static const Input s_disabled("disabled"), s_hull("hull");

ClientProjectile::ClientProjectile(StarScene& scene, const LogicProjectile& projectile)
    : ClientObject(scene, &projectile),
      Projectile(projectile),
      m_picture(FindLook(projectile.GetProjectileData().Model)) {
  ScaleRoot.at = Xf::At(GetWorldPosition(), GetSize());
  scene.WorldEffects.Play(projectile.GetProjectileData().LaunchFX, GetSpot());
}

/// A little smaller than the ship that sent it, at every zoom.
float ClientProjectile::GetSize() const { return GetPop() * 0.7f * Scene.GetShipSize(); }

void ClientProjectile::OnTickComplete() {
  const LogicWaypointTravelComponent& travel = *Projectile.GetWaypointTravelComponent();
  m_motion.IsOn = false;
  if (!Scene.System->m_tickConfig && !Projectile.IsDisabled() && travel.IsTravelling()) m_motion.Start(travel, travel);
}

void ClientProjectile::Update() {
  const LogicWaypointTravelComponent& travel = *Projectile.GetWaypointTravelComponent();
  const vec2 place = m_motion.Advance(travel).value_or(ToWorld(Projectile.GetPosition()));
  std::vector<RouteLines::Stop> stops;
  for (const LogicWaypoint& way : travel.m_waypoints) stops.push_back({ToWorld(way.FinalPosition()), ""});
  if (!stops.empty()) {
    const vec2 way = stops[0].At - place;
    m_heading = GetTurnAlong(way);
  }
  m_route.Update(place, std::move(stops), false);
  if (!m_colour) m_colour = GetPlayerColor(Projectile.OwnerPlayerId, Projectile.GetAllianceId(), false);
  Root.at = Xf::At(place);
  ScaleRoot.at = Xf::At(place, GetSize());
  UpdateBlast();
  if (LogicGameObject* const target = Scene.System->GetGameObjectById(Projectile.SingleTargetObjectID))
    m_aim.Update({"", m_colour.value_or(Colour())}, {{target}});
  ClientObject::Update();
}

/// What it will hit where its way ends, and what it would take along if it were shot down now.
void ClientProjectile::UpdateBlast() {
  const LogicProjectileData& data = Projectile.GetProjectileData();
  const auto& waypoints = Projectile.GetWaypointTravelComponent()->m_waypoints;
  const char* const look =
      Projectile.SingleTargetObjectID == -1 ? "AreaDamageIndicatorTemplate" : "DartDamageIndicatorTemplate";
  const auto keep = [&](Ref<Effect>& slot, bool wanted, vec2 at, int range) {
    const Xf place = Xf::At(at - GetWorldPosition(), float(range) * WorldUnitsPerLogicUnit);
    Scene.WorldEffects.Keep(slot, IsSelected() && wanted, look, {&Root, place, Layers().PlanetOverlays},
                            FindColour("AOEColor"));
    if (slot) slot->Where.offset = place;
  };
  const int level = Projectile.m_projectileLevel;
  keep(m_blast, !waypoints.empty(), waypoints.empty() ? vec2() : ToWorld(waypoints.back().FinalPosition()),
       data.DamageRange[level]);
  keep(m_neutralizedBlast, data.DamageWhenNeutralized[0] > 0, GetWorldPosition(),
       data.DamageRangeWhenNeutralized[level]);
}

void ClientProjectile::DrawPaths(Canvas& canvas, const Xf& toScreen) const {
  Colour tint = FindColour(Projectile.GetWaypointTravelComponent()->IsBlockedByBarrier() ? "RedPreset" : "BluePreset");
  tint.a = IsSelected() ? 0.5f : 0.2f;
  m_route.Draw(canvas, toScreen, tint, tint);
}

void ClientProjectile::Draw(Canvas& canvas, const Xf& toScreen) const {
  static const Look *const bar = FindLook("ShipStatus"), *const disabled = FindLook("status/disabled");
  const Pen pen{Layers().Fleets, 90};
  const Xf place = toScreen * ScaleRoot.at;
  LookArgs args = GetLookArgs(m_colour.value_or(Colour()));
  args.Set(s_disabled, Projectile.IsDisabled());
  const bool isFlying = !Projectile.GetWaypointTravelComponent()->m_waypoints.empty();
  if (m_picture && isFlying) m_picture->Draw(canvas, pen, place * Xf::At({}, 1, m_heading), args);
  if (Projectile.GetMaxHealth() >= 1) {
    const float health = Fraction(float(Projectile.m_health), float(Projectile.GetMaxHealth()));
    args.tint[0] = GetHealthColour(health);
    bar->Draw(canvas, pen, place * Xf::At({0, -0.75f}), args.Set(s_hull, health));
  }
  if (Projectile.IsDisabled()) disabled->Draw(canvas, pen, place * Xf::At({0, 1}, 0.36f), args);
}

std::string ClientProjectile::GetSelectionAreaDisplayName() const { return Loc(Projectile.GetProjectileData().TID); }

Status ClientProjectile::GetSelectionAreaDescription() {
  const LogicSolarSystem& system = *Scene.System;
  const LogicWaypointTravelComponent& travel = *Projectile.GetWaypointTravelComponent();
  const auto getSeconds = [&](int ticks) { return system.client_ConvertTicksToRemainingTimeInSeconds(ticks); };
  if (Projectile.IsDisabled()) {
    const std::string time = Duration(getSeconds(Projectile.GetTicksDisabledFor()));
    return {ReplaceColorBlock(Loc("TID_STATUS_DISABLED", time), FindColour("RedPreset_Light"))};
  }
  if (!travel.IsTravelling()) return {};
  const int last = travel.m_waypoints.empty() ? -1 : travel.m_waypoints.back().NextWaypointObjectId();
  const std::string target = ClientStaticObject::GetObjectName(system.GetStaticObjectByObjectId(last));
  const int seconds = getSeconds(travel.GetRemainingTicksToReachNextWaypoint());
  const int total = getSeconds(travel.GetTotalTicksForCurrentSegmentTravel());
  return {Loc("TID_STATUS_MOVING", target.empty() ? Loc("TID_OBJ_EMPTY_SPACE") : target), seconds,
          1 - Fraction(float(seconds), float(total))};
}
