#include "client/view/planet.h"

#include "base/clock.h"
#include "client/ui/screen.h"
#include "client/ui/texts.h"
#include "client/view/effects/shipments.h"
#include "client/view/layers.h"
#include "client/view/scene.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/records.h"
#include "logic/world/components/relicgenerationcomponent.h"
#include "logic/world/planetdata.h"
#include "logic/world/solarsystem.h"

static const Input s_upgrading("upgrading"), s_radius("radius"), s_fill("fill"), s_sun("sun");

static const Look* FindPicture(const LogicPlanet& planet) {
  const auto& folders = planet.getPlanetData()->ModelFolders;
  if (folders.empty()) return nullptr;
  const size_t variation = planet.AppearanceVariation < folders.size() ? planet.AppearanceVariation : 0;
  return FindLook(Text("planets/", folders[variation], "/lv0"));
}

ClientPlanet::ClientPlanet(StarScene& scene, const LogicPlanet& planet)
    : ClientStaticObject(scene, planet), Planet(planet), m_picture(FindPicture(planet)), m_turn(GetTurnToStar()) {}

float ClientPlanet::GetScaleFromAfar() const { return Scene.GetGrowth(4); }

void ClientPlanet::Update() {
  constexpr float RevealNameAfterZoomFactor = 0.7f;
  const float scale = GetScaleFromAfar() * GetPop() * float(Planet.GetPlanetSize()) / 100;
  Root.at = Xf::At(ToWorld(Planet.GetPosition()));
  ScaleRoot.at = Xf::At(Root.at.at, scale);
  const float fade = Scene.NormalizedZoom <= RevealNameAfterZoomFactor ? 2 : -2;
  m_nameAlpha = std::clamp(m_nameAlpha + fade * Clock::The().Dt, 0.f, 1.f);
  if (m_nameAlpha > 0) m_name.SetText(GetObjectName());
  if (GetRelics()) m_numRelics.SetText(Text(Planet.m_lstTradeJobs.size()));
  ClientStaticObject::Update();
}

void ClientPlanet::OnColonize() {
  constexpr double mostUntilItRuns = 3;  // the server may refuse it, and never tells
  m_colonizeOrderedUntil = Clock::The().Now + mostUntilItRuns;
  Scene.WorldEffects.Play("PlanetColonizeFX", {&ScaleRoot, {}, Layers().PlanetOverlays}, FindColour("BluePreset"));
}

// Drawing

void ClientPlanet::DrawPaths(Canvas& canvas, const Xf& toScreen) const {
  static const Look* const orbit = FindLook("PlanetOrbit");
  LookArgs args;
  args.alpha = IsSelected() ? 1 : Mix(0.4f, 0.2f, Scene.NormalizedZoom);
  orbit->Draw(canvas, {Layers().SolarSystem, -10}, toScreen, args.Set(s_radius, Length(GetWorldPosition())));
}

void ClientPlanet::Draw(Canvas& canvas, const Xf& toScreen) const {
  static const std::array<const Look*, 6> levels = [] {
    std::array<const Look*, 6> looks;
    for (int i = 0; i < 6; ++i) looks[size_t(i)] = FindLook(Text("planetUpgrades/lv", i + 1));
    return looks;
  }();
  const Pen pen{Layers().SolarSystem};
  const Xf place = toScreen * ScaleRoot.at;
  LookArgs args = GetLookArgs();
  args.Set(s_upgrading, Planet.m_ticksLeftToColonizeOrUpgrade > 0).Set(s_sun, m_turn);
  if (m_picture) m_picture->Draw(canvas, pen, place, args);
  if (Planet.OwnerPlayerId != 0)
    levels[size_t(std::clamp(Planet.m_upgradeLevel, 0, 5))]->Draw(canvas, pen, place, args);

  DrawWaitingShipments(canvas, toScreen, *this);
  DrawLabels(canvas, place);
}

/// Over it: its name when it is near, and in white stars the relics that wait there.
void ClientPlanet::DrawLabels(Canvas& canvas, const Xf& place) const {
  const Pen pen{Layers().PlanetOverlays};
  const float unit = PixelsPerUnit;
  const bool isMarked = Scene.Destinations.contains(Planet.ObjectID);  // by a wider ring
  vec2 at = place({0, isMarked ? 0.74f : 0.62f}) + vec2{0, 18 * unit};
  if (GetRelics()) {
    static const Look* const bar = FindLook("FillBar");
    int seconds;
    LookArgs args = GetLookArgs(FindColour("RelicColor"));
    const float width = std::min(place.Scale(), 160 * unit);
    bar->Draw(canvas, pen, Xf::At(at - vec2{width / 2, 0}, width), args.Set(s_fill, GetRelicProgress(seconds)));
    m_numRelics.Draw(canvas, pen, at = at + vec2{0, 48 * unit}, 34 * unit, args.tint[0]);
  }
  Colour ink = FindColour("snow");
  ink.a = m_nameAlpha * 0.9f;
  m_name.Draw(canvas, pen, at + vec2{0, 40 * unit}, 30 * unit, ink);
}

// What the action bar tells of it

std::string ClientPlanet::GetSelectionAreaDisplayName() const {
  const int shownLevel = Planet.getPlanetData()->RedStarDisplayLevel;
  return Loc("TID_OBJECT_NAME_WITH_LEVEL", GetObjectName(), shownLevel != 0 ? shownLevel : Planet.m_upgradeLevel + 1);
}

const LogicRelicGenerationComponent* ClientPlanet::GetRelics() const {
  return Scene.System->IsWhiteStar() && Scene.System->m_tickConfig
             ? Planet.GetLogicComponent<LogicRelicGenerationComponent>()
             : nullptr;
}

float ClientPlanet::GetRelicProgress(int& secondsLeft) const {
  secondsLeft = Scene.System->client_ConvertTicksToRemainingTimeInSeconds(GetRelics()->m_ticksRemainingForNextRelic);
  return 1 - Fraction(float(secondsLeft),
                      float(Scene.System->m_tickConfig->TickPeriodInSec * Planet.getPlanetData()->TicksPerRelic));
}

Status ClientPlanet::GetSelectionAreaDescription() {
  Status status;
  if (GetRelics()) {
    status.Fill = GetRelicProgress(status.Seconds);
    status.Text = Loc("TID_PLANET_DESCR_GENERATING_RELIC");
    return status;
  }
  const int ticks = Planet.m_ticksLeftToColonizeOrUpgrade;
  if (ticks < 1) {
    m_progress = {};
  } else {
    const int level = Planet.OwnerPlayerId == 0 ? 0 : Planet.m_upgradeLevel + 1;
    const float seconds = float(ticks) / float(LogicTime::TicksPerSecond);
    status.Fill = SmoothFill(m_progress, seconds, float(Globals().GetPlanetUpgradeTime(level)));
    status.Seconds = ticks / LogicTime::TicksPerSecond + 1;
  }
  if (Planet.m_colonizingPlayerId != 0) {
    status.Text = Loc("TID_STATUS_COLONIZING");
  } else if (Planet.m_upgradeLevel >= 0 && ticks >= 1) {
    status.Text = Loc("TID_OBJECT_INFO_UPGRADING_TO_LEVEL", Planet.m_upgradeLevel + 2);
  } else if (Planet.OwnerPlayerId == 0) {
    if (Scene.System->OwnerPlayerId != 0) status.Text = Loc("TID_PLANET_NOT_COLONIZED");
  } else if (const LogicPlayerInfo* const owner = Planet.GetOwnerPlayer()) {
    status.Text = Loc("TID_PLANET_COLONIZED_BY", owner->PlayerName);
  }
  return status;
}
