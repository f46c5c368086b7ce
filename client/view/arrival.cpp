#include "client/view/arrival.h"

#include <optional>

#include "client/player/queries.h"
#include "client/view/ship.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/selection.h"
#include "client/view/transitions.h"
#include "logic/core/datatables.h"
#include "logic/missions/bluestar.h"
#include "logic/missions/whitestar.h"
#include "logic/players/humanplayer.h"
#include "logic/world/planet.h"
#include "logic/world/sector.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"

/// Where the player's ships are.
static std::optional<Rect> FindOwnShips(const LogicSolarSystem& ss, int64_t playerId) {
  std::optional<Rect> area;
  for (const LogicCapitalShip& ship : ss.SortedShips)
    if (ship.OwnerPlayerId == playerId) {
      const vec2 place = ToWorld(ship.GetPosition());
      area = Join(area.value_or(Rect{place, place}), place);
    }
  return area;
}

/// The player's first building, or in a white star his alliance's gate.
static const LogicGameObject* FindOwnBase(const LogicSolarSystem& ss, const LogicHumanPlayer& player) {
  if (const LogicWhiteStarMissionStats* const stats = ss.WhiteStarStats.get()) {
    const int64_t own = player.GetAllianceIdForCurrentWhiteStar();
    if (own == 0) return nullptr;
    if (own == stats->Alliance1.m_allianceId) return ss.GetGameObjectById(stats->Alliance1JumpGate);
    if (own == stats->Alliance2.m_allianceId) return ss.GetGameObjectById(stats->Alliance2JumpGate);
    return nullptr;
  }
  for (const LogicStaticObject& object : ss.SortedStaticObjects)
    if (object.OwnerPlayerId == player.Id && dynamic_cast<const LogicSpaceBuilding*>(&object)) return &object;
  return nullptr;
}

/// The gate by which visitors come. A home without one has its first planet to show.
static const LogicGameObject* FindSight(const LogicSolarSystem& ss) {
  for (const LogicStaticObject& object : ss.SortedStaticObjects)
    if (object.m_data == LogicDataTables::Instance->GetStargate()) return &object;
  return ss.OwnerPlayerId != 0 ? ss.GetHomePlanet() : nullptr;
}

static constexpr float c_halfShip = 0.1f;

/// A planet with the ships at its docks.
static Rect GetAreaOf(const LogicPlanet& planet) {
  const vec2 place = ToWorld(planet.GetPosition());
  const float reach = Length(ToWorld(planet.GetDockPosition(0)) - place) + c_halfShip;
  return {place - vec2{reach, reach}, place + vec2{reach, reach}};
}

static void SwoopTo(vec2 view, float zoom) {
  SolarSystemCamera& camera = *SolarSystemCamera::Instance.Get();
  camera.SetCameraPosition(view, false);
  camera.SetZoomFactor(SolarSystemCamera::MaxZoomFactor);
  camera.ZoomInterpolateTo(zoom, 0.25f, false);
}

namespace {
struct View {
  vec2 Place;
  float Zoom = 0;
};
}  // namespace

/// All of it: the star, the fire, the rivals, and the player's ship above the place of the action bar.
static View FindViewOfMatch(const LogicBlueStarMissionStats& match, const std::optional<Rect>& ships) {
  const float radius = float(match.GetCurrentKillRadius()) * WorldUnitsPerLogicUnit;
  const float zoom = SolarSystemCamera::FindZoomFor(radius * 2.1f), bar = radius * 0.6f, margin = radius * 0.1f;
  const vec2 view = SolarSystemCamera::Instance->FindViewOf({}, zoom);
  if (!ships) return {view, zoom};
  const Rect area{ships->lo - vec2{margin, bar}, ships->hi + vec2{margin, margin}};
  return {SolarSystemCamera::FindViewWith(area, view, zoom), zoom};
}

void GoToDefaultPositionAndZoomForCurrentSystem() {
  constexpr float time = 0.25f, homeZoom = 0.1f, aroundShips = 2;
  const LogicSolarSystem* const ss = CurrentSolarSystem();
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!ss || !player) return;
  SolarSystemCamera& camera = *SolarSystemCamera::Instance.Get();
  std::string& next = SolarSystemCamera::NextEncodedZoomPos;
  if (next.empty() && IsInLocalPlayersHome()) next = SolarSystemCamera::HomeEncodedZoomPos;
  if (!next.empty()) return camera.GotoEncodedPositionAndZoom(std::exchange(next, ""));

  if (ss->OwnerPlayerId == player->Id) {
    const LogicSector* const sector = ss->HexGrid.GetSector(ss->StartingCellQ, ss->StartingCellR);
    if (!sector) return;
    camera.SetCameraPosition({}, false);
    vec2 view = camera.FindViewOf(ToWorld(sector->GetCenterPosition(ss->HexGrid)), homeZoom);
    if (const LogicPlanet* const home = ss->GetHomePlanet())
      view = camera.FindViewWith(GetAreaOf(*home), view, homeZoom);
    camera.InterpolateTo(view, time);
    return camera.ZoomInterpolateTo(homeZoom, time, false);
  }
  const std::optional<Rect> ships = FindOwnShips(*ss, player->Id);
  if (ss->BlueStarStats) {
    camera.AwaitsShip = !ships;
    const View view = FindViewOfMatch(*ss->BlueStarStats, ships);
    return SwoopTo(view.Place, view.Zoom);
  }
  vec2 place;
  float zoom = SolarSystemCamera::MinZoomFactor;
  if (ships) {
    const vec2 size = ships->Size();
    place = ships->Centre(), zoom = SolarSystemCamera::FindZoomFor(std::max(size.x, size.y) + aroundShips);
  } else {  // between the base or the sight and the star, with both in view
    const LogicGameObject* const base = FindOwnBase(*ss, *player);
    const LogicGameObject* const sight = base ? base : FindSight(*ss);
    const vec2 way = sight ? ToWorld(sight->GetPosition()) : vec2{};
    place = way * 0.5f, zoom = SolarSystemCamera::FindZoomFor(Length(way) * 1.4f);
  }
  SwoopTo(camera.FindViewOf(place, zoom), zoom);
}

void FollowLateShip() {
  constexpr float time = 0.25f;
  const LogicSolarSystem* const ss = CurrentSolarSystem();
  SolarSystemCamera& camera = *SolarSystemCamera::Instance.Get();
  if (!camera.AwaitsShip || !ss || !ss->BlueStarStats || IsTransitioning) return;
  const std::optional<Rect> ships = FindOwnShips(*ss, LocalPlayer()->Id);
  if (!ships) return;
  camera.AwaitsShip = false;
  const View view = FindViewOfMatch(*ss->BlueStarStats, ships);
  camera.InterpolateTo(view.Place, time);
  camera.ZoomInterpolateTo(view.Zoom, time, false);
}

/// As it shows from so far, with a little around it, and with the ship at its first dock.
static Rect GetAreaOf(const ClientObject& view, float zoom) {
  constexpr float around = 0.1f;
  const Rect bounds = view.GetScaledBounds(SolarSystemCamera::Normalize(zoom));
  const vec2 margin = bounds.Size() * around;
  const Rect area{bounds.lo - margin, bounds.hi + margin};
  const auto* const place = dynamic_cast<const LogicStaticObject*>(view.Object);
  return place ? Join(area, ToWorld(place->GetDockPosition(0)) - vec2{0, c_halfShip}) : area;
}

void ShowWhole(const ClientObject& view, const ClientObject* company, vec2 lookAt) {
  constexpr float time = 0.25f, near = SolarSystemCamera::MinZoomFactor, far = SolarSystemCamera::MaxZoomFactor;
  SolarSystemCamera& camera = *SolarSystemCamera::Instance.Get();
  const float now = std::max(camera.GetZoomFactor(), near);
  Rect area;
  float zoom = now;
  const auto fit = [&](const ClientObject* other) {
    zoom = now;
    for (int step = 0; step < 4; ++step) {  // things grow while the camera goes back
      area = GetAreaOf(view, zoom);
      if (other) area = Join(Join(area, GetAreaOf(*other, zoom).lo), GetAreaOf(*other, zoom).hi);
      zoom = std::max(now, SolarSystemCamera::FindZoomWith(area));
    }
  };
  fit(company);
  if (company && zoom > std::max(now, Mix(near, far, SolarSystemCamera::MoonRevealZoomFactor))) fit(nullptr);
  camera.InterpolateTo(SolarSystemCamera::FindViewWith(area, lookAt, zoom), time);
  if (zoom != now) camera.ZoomInterpolateTo(zoom, time, false);
}

void FocusObject() {
  constexpr float zoom = 0.07f, time = 0.25f;
  const LogicSolarSystem* const ss = CurrentSolarSystem();
  SolarSystemCamera& camera = *SolarSystemCamera::Instance.Get();
  if (camera.FocusObjectId == -1 || !ss || IsTransitioning) return;
  const LogicGameObject* const object = ss->GetGameObjectById(std::exchange(camera.FocusObjectId, -1));
  auto* const view = ViewOf<ClientObject>(object);
  if (!view) return;
  // Not where it shows from afar: berths spread there.
  camera.InterpolateTo(camera.FindViewOf(ToWorld(object->GetPosition()), zoom), time);
  camera.ZoomInterpolateTo(zoom, time, false);
  // A dock is shown for the ships below it, which its own bar would cover.
  if (!dynamic_cast<const LogicStaticObject*>(object)) Selected().SetSingle(view);
}
