#include "client/view/effects/shipments.h"

#include "base/clock.h"
#include "client/player/pending.h"
#include "client/player/queries.h"
#include "client/ui/screen.h"
#include "client/ui/texts.h"
#include "client/view/label.h"
#include "client/view/layers.h"
#include "client/view/moon.h"
#include "client/view/scene.h"
#include "client/view/ship.h"
#include "logic/core/datatables.h"
#include "logic/missions/artifactdata.h"
#include "logic/players/humanplayer.h"
#include "logic/players/trade/transportitem.h"
#include "logic/world/planet.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"

static const Input s_fill("fill");

/// A little more than the place itself, of diameter 1.
static Xf GetOutline(const Xf& toScreen, const ClientStaticObject& place) {
  const bool isMoon = dynamic_cast<const ClientMoon*>(&place);
  return toScreen * place.ScaleRoot.at * Xf::At({}, isMoon ? 0.6f : 1.2f);
}

void DrawWaitingShipments(Canvas& canvas, const Xf& toScreen, const ClientStaticObject& place) {
  static const Look* const ring = FindLook("ShipmentsRing");
  const LogicStaticObject& outpost = place.GetStaticObject();
  const LogicSolarSystem& system = *place.Scene.System;
  const auto isShown = [&](const auto& job) { return DisplayJobForCurrentPlayer(system, *job); };
  const auto count = std::ranges::count_if(outpost.m_lstTradeJobs, isShown);
  if (outpost.OwnerPlayerId == 0 ? count == 0 : !outpost.m_jobRefreshEnabled) return;
  constexpr int MostInRedStars = 5;
  const int most = system.IsRedStar() ? MostInRedStars : outpost.GetMaxShipments();
  LookArgs args;
  args.tint[0] = FindColour(outpost.OwnerPlayerId == 0 ? "RedPreset" : place.IsOwn() ? "BluePreset" : "YellowPreset");
  ring->Draw(canvas, {Layers().PlanetOverlays}, GetOutline(toScreen, place),
             args.Set(s_fill, Fraction(float(count), float(most))));
}

static Colour GetColour(const LogicTransportItem& item) {
  constexpr const char* resources[] = {"YellowPreset", "PurplePreset", "GreenPreset"};
  if (item.IsRelic) return FindColour("RelicColor");
  if (const LogicArtifactData* const artifact = item.Artifact)
    return {float(artifact->ColorR) / 255, float(artifact->ColorG) / 255, float(artifact->ColorB) / 255};
  return FindColour(resources[std::clamp(item.ShipmentResourceType, 0, 2)]);
}

void DrawCargo(Canvas& canvas, Pen pen, const Xf& ship, const LogicCapitalShip& transport) {
  static const Look* const block = FindLook("CargoBlock");
  constexpr float Size = 0.1f;  // of a block for one slot, in units of the ship
  const LogicGlobals& globals = Globals();
  const auto items = TradeCommandManager::Instance.GetAllJobsForShip(transport);
  vec2 at{0.3f, -0.45f};
  for (size_t i = 0; i < items.size() && int(i) < globals.MaxShipmentsToShowOnTransport; ++i) {
    const auto& slots = globals.CUnitShipmentMinMax;
    const float height = Size * float(std::clamp(items[i].GetSlotsUsed(), slots[0], slots[1])) / 10000;
    LookArgs args;
    args.tint[0] = GetColour(items[i]);
    args.alpha = globals.FadeLoadingShipments && items[i].LoadingTimerTicks > 0 ? 0.5f : 1;
    block->Draw(canvas, pen, ship * Xf{{Size, 0}, {0, height * float(globals.CUnitShipmentScaleY)}, at}, args);
    at.y += height * float(globals.CUnitShipmentSpacingY);
  }
}

/// Artifacts go to the research station.
static const LogicStaticObject* FindDestination(const LogicSolarSystem& system, const LogicTransportItem& item) {
  if (!item.IsArtifactButNotRelic()) return system.GetStaticObjectByObjectId(item.ShipmentDestinationObjectId);
  return system.GetOwnerPlayerBuilding(*LogicDataTables::Instance->GetResearchStation());
}

static bool HasComputer() { return LocalPlayer() && LocalPlayer()->TechManager.HasUnlockedShipmentComputer(); }

std::map<int, int> CountDestinations(const ClientObject& selected) {
  const LogicSolarSystem& system = *selected.Scene.System;
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!player || !system.IsYellowStar() || system.IsSpectator(player->Id, player->AllianceId)) return {};
  const auto* const ship = dynamic_cast<const LogicCapitalShip*>(selected.Object);
  const auto* const place = dynamic_cast<const LogicStaticObject*>(selected.Object);
  if (!ship && !(place && HasComputer())) return {};
  std::map<int, int> numShipments;
  for (const auto& item : ship ? ship->m_lstCarriedJobs : place->m_lstTradeJobs)
    if (const LogicStaticObject* const destination = FindDestination(system, *item))
      ++numShipments[destination->ObjectID];
  return numShipments;
}

/// Where their number stands: over a planet is its name and below it lie the docked ships, so it stands at the right;
/// that of a moon at the side that turns away from its planet.
static vec2 FindFreeSide(const Xf& outline, const ClientStaticObject& place, float height) {
  const auto* const view = dynamic_cast<const ClientMoon*>(&place);
  const LogicPlanet* const planet = view ? view->Moon.GetPlanet() : nullptr;
  return planet && place.GetWorldPosition().x < ToWorld(planet->GetPosition()).x
             ? outline({-0.6f, 0}) - vec2{height * 1.3f, 0}
             : outline({0.6f, 0}) + vec2{height * 1.5f, 0};
}

void DrawDestinations(Canvas& canvas, const Xf& toScreen, const StarScene& scene) {
  static const Look *const glow = FindLook("ShipmentFX"), *const chip = FindLook("NumShipmentIndicator");
  const bool hasComputer = HasComputer();
  LookArgs args;
  args.age = Clock::The().GameNow;
  std::vector<vec2> chips;
  for (const auto& [id, count] : scene.Destinations) {
    const auto* const view = ViewOf<ClientStaticObject>(scene.System->GetStaticObjectByObjectId(id));
    if (!view) continue;
    const Xf at = GetOutline(toScreen, *view);
    glow->Draw(canvas, {Layers().PlanetOverlays}, at, args);
    if (!hasComputer) continue;
    const float height = 40 * PixelsPerUnit;
    vec2 beside = FindFreeSide(at, *view, height);
    // Those of two moons can meet: then one moves below the other.
    const auto covers = [&](vec2 other) {
      return std::abs(other.x - beside.x) < height * 2.3f && std::abs(other.y - beside.y) < height * 1.1f;
    };
    while (std::ranges::any_of(chips, covers)) beside.y -= height * 1.1f;
    chips.push_back(beside);
    Label number;
    number.SetText(Text(count));
    chip->Draw(canvas, {Layers().Fleets, 210}, Xf::At(beside - vec2{height * 0.7f, 0}, height), {});
    number.Draw(canvas, {Layers().Fleets, 211}, beside + vec2{height * 0.5f, height / 2}, height, FindColour("snow"));
  }
}
