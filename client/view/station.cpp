#include "client/view/station.h"

#include "client/ui/texts.h"
#include "client/view/layers.h"
#include "client/view/scene.h"
#include "logic/core/time.h"
#include "logic/world/solarsystem.h"

static const Input s_disabled("disabled"), s_fill("fill");

ClientKorvathStation::ClientKorvathStation(StarScene& scene, const LogicKorvathStation& station)
    : ClientStaticObject(scene, station),
      Station(station),
      m_picture(FindLook("korvathStations/" + station.GetStationData().Model)) {}

void ClientKorvathStation::Update() {
  Root.at = Xf::At(ToWorld(Station.GetPosition()));
  ScaleRoot.at = Xf::At(Root.at.at, GetPop() * Scene.GetGrowth(2.5f));
  const int range = Station.GetStationData().AttackRange;
  Scene.WorldEffects.Keep(m_attackRange, IsSelected() && range > 0, "FleetAttackRangeIndicatorTemplate",
                          {&Root, Xf::At({}, float(range) * WorldUnitsPerLogicUnit), Layers().PlanetOverlays},
                          FindColour("RedPreset"));
  ClientStaticObject::Update();
  UpdateFire();
}

void ClientKorvathStation::UpdateFire() {
  std::vector<LogicGameObject*> targets;
  if (auto* const target = Station.IsDisabled() ? nullptr : Scene.System->GetGameObjectById(Station.TargetId()))
    targets.push_back(target);
  if (targets.empty() && m_fire.IsEmpty()) return;
  m_fire.Update({"vfx/" + Station.GetStationData().WeaponFx, FindColour("RedPreset_Light")}, targets);
}

void ClientKorvathStation::Draw(Canvas& canvas, const Xf& toScreen) const {
  static const Look* const bar = FindLook("FillBar");
  const LogicKorvathStationData& data = Station.GetStationData();
  LookArgs args = GetLookArgs(FindColour("AIFleetColor"));
  args.Set(s_disabled, Station.IsDisabled());
  if (m_picture) m_picture->Draw(canvas, {Layers().SolarSystem}, toScreen * ScaleRoot.at, args);
  const auto drawBar = [&](float y, float fill, Colour tint) {
    args.tint[0] = tint;
    bar->Draw(canvas, {Layers().PlanetOverlays}, toScreen * ScaleRoot.at * Xf::At({-0.4f, y}, 0.8f),
              args.Set(s_fill, fill));
  };
  const float hull = Fraction(float(Station.m_hp), float(data.MaxHP));
  drawBar(0.62f, hull, FindColour(Text("HealthStateColors", hull < 0.2f ? 2 : hull < 0.5f ? 1 : 0)));
  if (data.MaxShield > 0)
    drawBar(0.72f, Fraction(float(Station.m_shield), float(data.MaxShield)), FindColour("BluePreset_Light"));
}

std::string ClientKorvathStation::GetObjectName() const { return Loc(Station.m_data->TID); }

Status ClientKorvathStation::GetSelectionAreaDescription() {
  if (Station.IsDisabled())
    return {ReplaceColorBlock(Loc("TID_STATUS_DISABLED", Duration(Station.GetSecondsDisabledFor())),
                              FindColour("RedPreset_Light"))};
  return {Loc("TID_KORVATH_STATION_SPAWNING_IN",
              Duration(Station.m_fleetCreationCounterTicks / LogicTime::TicksPerSecond))};
}
