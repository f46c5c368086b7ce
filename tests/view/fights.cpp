#include <doctest/doctest.h>

#include "client/gallery/samplestar.h"
#include "client/ui/layer.h"
#include "client/view/planet.h"
#include "client/view/ship.h"
#include "logic/core/datatables.h"
#include "logic/ships/combat/combatcomponent.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/star.h"
#include "logic/world/timemachine.h"
#include "tests/screens/interface.h"

static const Input s_len("len"), s_hullHit("hullhit"), s_shieldHit("shieldhit");

/// Whom the ship's beams hit, as far as one sees.
static std::vector<vec2> FindBeamEnds(const SampleStar& star, const ClientCapitalShip& ship) {
  std::vector<vec2> ends;
  for (const auto& effect : star.Scene->WorldEffects.All()) {
    const Xf& place = effect->Where.offset;
    if (effect->Picture != FindLook("beam/friendly") || Length(place.at - ship.GetBeamOriginPosition()) > 0.01f)
      continue;
    CHECK(effect->Args.inputs[s_hullHit.Index] + effect->Args.inputs[s_shieldHit.Index] == 1);
    ends.push_back(place({0, effect->Args.inputs[s_len.Index]}));
  }
  return ends;
}

TEST_CASE("beams go from a ship to its targets, as long as it can fire") {
  SampleStar star(SampleStar::Fight);
  star.Run(90);
  int numBeams = 0;
  for (LogicCapitalShip& ship : star.System().SortedShips) {
    const auto* const view = ViewOf<ClientCapitalShip>(&ship);
    if (!view->IsOwn() || ship.GetWeaponModule()->m_data->WeaponEffectType != "beam") continue;
    std::vector<LogicGameObject*> targets;
    ship.GetCombatComponent()->client_AddAllValidTargets(targets);
    const std::vector<vec2> ends = FindBeamEnds(star, *view);
    CHECK(ends.size() == targets.size());
    for (const LogicGameObject* target : targets)
      CHECK(std::ranges::any_of(ends, [&](vec2 end) {
        return Length(end - ViewOf<ClientObject>(target)->GetTargetedByBeamPosition()) < 0.05f;
      }));
    numBeams += int(ends.size());
    ship.DisableFor(5);
    star.Scene->Update();
    CHECK(FindBeamEnds(star, *view).empty());
    ship.DisableTimer = -1;
    star.Scene->Update();
    CHECK(FindBeamEnds(star, *view).size() == targets.size());
  }
  CHECK(numBeams > 0);
  for (LogicCapitalShip& ship : star.System().SortedShips) star.Scene->Remove(ship);
  star.Scene->Update();
  CHECK(std::ranges::none_of(star.Scene->WorldEffects.All(), [](const auto& effect) {
    return effect->Picture == FindLook("beam/friendly") || effect->Picture == FindLook("TargetHighlight");
  }));
}

TEST_CASE("what a delivery brings rises over the planet, for the one who gets it") {
  SampleStar home(SampleStar::RichHome);
  Interface ui;
  auto* const planet = ViewOf<ClientPlanet>(home.System().GetHomePlanet());
  const Widget layer = ui.Layers.GetUILayer(UILayer::UILayer_Background_NonInteractive)->Root;
  const auto read = [&] {
    std::string texts;
    for (size_t i = 0; i < layer.ItemCount(); ++i) texts += layer.Item(i).Get()->Children.at(1)->Text + ";";
    return texts;
  };
  planet->BCAwarded(1, 120, 20);
  planet->BCAwarded(2, 70, 0);
  planet->FuelAwarded(2, 7, false);
  planet->FuelAwarded(2, 8, true);
  planet->CrystalsRewarded(1, 3);
  planet->HydrogenAwardedTowardsRelic(0, 40);
  CHECK(read() == "+100 (+20);+8;+3;+40% toward a relic;");
  ui.Run(1);
  const float low = layer.Item(0).GetRect().lo.y;
  ui.Run(150);
  CHECK(layer.Item(0).GetRect().lo.y - low == doctest::Approx(250).epsilon(0.02));
  home.Scene->Remove(*planet->Object);
  ui.Run(145);
  CHECK(layer.ItemCount() == 4);
  ui.Run(10);
  CHECK(layer.ItemCount() == 0);
}

TEST_CASE("a ship that a module carries off without a route shows it for a moment") {
  SampleStar home(SampleStar::RichHome);
  const auto isShown = [&] {
    return std::ranges::any_of(home.Scene->WorldEffects.All(),
                               [](const auto& effect) { return effect->Picture == FindLook("WarpTrail"); });
  };
  for (LogicCapitalShip& ship : home.System().SortedShips)
    if (ship.GetWaypointTravelComponent()->m_waypoints.empty()) ship.OnStartedTravellingOnWarpLane();
  home.Scene->Update();
  CHECK(isShown());
  home.Run(70);
  CHECK(!isShown());
}

TEST_CASE("a relay beams shipments one after the other") {
  SampleStar home(SampleStar::RichHome);
  const LogicSpaceBuilding* const building =
      home.System().GetOwnerPlayerBuilding(*LogicDataTables::Instance->GetShipmentRelay());
  REQUIRE(building);
  const vec2 relay = ToWorld(building->GetPosition());
  std::vector<vec2> ends;
  const auto look = [&] {
    ends.clear();
    for (const auto& effect : home.Scene->WorldEffects.All())
      if (effect->Picture == FindLook("ShipmentTeleportBeamFx") && Length(effect->Where.offset.at - relay) < 0.01f)
        ends.push_back(effect->Where.offset({0, effect->Args.inputs[s_len.Index]}));
    return ends.size();
  };
  auto* const planet = ViewOf<ClientPlanet>(home.System().GetHomePlanet());
  planet->OnShipmentsTeleportedFromThisOutpost();
  planet->OnShipmentsTeleportedFromThisOutpost();
  REQUIRE(look() == 1);
  CHECK(Length(ends[0] - planet->GetWorldPosition()) < 0.01f);
  home.Run(32);
  CHECK(look() == 0);
}

TEST_CASE("a shield shows while its module works, with what is left of it") {
  static const Input strength("strength");
  SampleStar star(SampleStar::Fight);
  LogicModule* shield = nullptr;
  for (LogicCapitalShip& ship : star.System().SortedShips)
    if (auto* const found = ship.GetModule(LogicDataTables::Instance->GetModuleByName("MirrorShield"))) shield = found;
  const auto find = [&]() -> const Effect* {
    for (const auto& effect : star.Scene->WorldEffects.All())
      if (effect->Picture == FindLook("module_fx/MirrorShield")) return effect.get();
    return nullptr;
  };
  shield->ShieldLifeRemaining = shield->m_data->ShieldStrength[shield->FixedUpgradeLevel] / 2;
  star.Scene->Update();
  REQUIRE(find());
  CHECK(find()->Args.inputs[strength.Index] == doctest::Approx(0.5f).epsilon(0.01));
  shield->ForceDeactivate();
  star.Scene->Update();
  CHECK(!find());
}

TEST_CASE("the time machine and a replay show the end of a white star, which they would step over") {
  for (const bool isReplay : {false, true}) {
    SampleStar star(SampleStar::WhiteStar);
    const auto isShown = [&] {
      star.Scene->Update();
      return !star.Scene->LastingEffects.All().empty();
    };
    star.System().m_star->m_supernovaTimer.emplace().m_remainingTicks = 5;  // of ten minutes each
    CHECK(!isShown());
    if (isReplay) star.App.CurrentReplay = std::make_shared<LogicReplay>();
    else star.App.CurrentTimeMachine = std::make_shared<LogicTimeMachine>();
    CHECK(isShown());
  }
}
