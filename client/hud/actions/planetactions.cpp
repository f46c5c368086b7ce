#include "client/dialogs/objectinfo.h"
#include "client/dialogs/production.h"
#include "client/hud/actions/actions.h"
#include "client/player/orders.h"
#include "client/player/queries.h"
#include "client/ui/messages.h"
#include "client/view/arrival.h"
#include "client/view/moon.h"
#include "client/view/planet.h"
#include "client/view/touch/selection.h"
#include "logic/commands/world/planets.h"
#include "logic/players/humanplayer.h"
#include "logic/players/trade/transportitem.h"
#include "logic/world/moon.h"

bool HasShipments(const LogicStaticObject& object) {
  return object.m_jobRefreshEnabled || !object.m_lstTradeJobs.empty();
}

/// With its first moon, to which the first shipments go.
static void LookAtHome(const ClientPlanet& home) {
  for (const LogicStaticObject& object : CurrentSolarSystem()->SortedStaticObjects)
    if (const auto* const moon = ViewOf<ClientMoon>(&object);
        moon && moon->Moon.m_orbitingPlanetId == home.Planet.ObjectID && moon->Moon.m_moonIndex == 0)
      ShowWhole(home, moon, Mix(home.GetWorldPosition(), moon->GetWorldPosition(), 0.5f));
}

static void OnColonizationStarting(const LogicPlanet& planet) {
  auto* const view = ViewOf<ClientPlanet>(&planet);
  if (!view) return;
  AddHUDMessage(Loc("TID_COLONIZATION_STARTING", view->GetObjectName()));
  view->OnColonize();
  if (CurrentSolarSystem()->GetHomePlanet() == &planet) LookAtHome(*view);
}

static void OnColonizeClicked() {
  const auto* const selected = Selected().GetSingle<ClientPlanet>();
  if (!selected) return;
  const auto make = [id = selected->Planet.ObjectID]() -> CommandRef {
    const auto* const planet = FindObject<LogicPlanet>(id);
    return planet ? std::make_shared<LogicColonizePlanetCommand>(*planet, *LocalPlayer()) : nullptr;
  };
  PlaceOrder({.Make = make, .Item = "colonize", .CheckFirst = true, .Sent = [id = selected->Planet.ObjectID] {
                OnColonizationStarting(*FindObject<LogicPlanet>(id));
              }});
}
static constexpr Action c_colonize{"RadialIcon_Colonize", "TID_OBJECT_ACTION_COLONIZE", OnColonizeClicked, nullptr,
                                   true};

static void OnUpgradeClicked() {
  if (ClientObject* const selected = Selected().GetSingle()) ToggleObjectInfo(*selected, true);
}
static ModalDialogBase* FindUpgrade() {
  ClientObjectInfoDialog* const info = GetOpen<ClientObjectInfoDialog>();
  return info && info->UpgradeMode ? info : nullptr;
}
constinit const Action c_upgrade{"RadialIcon_Upgrade", "TID_OBJECT_ACTION_UPGRADE", OnUpgradeClicked, FindUpgrade};

static void OnProductionClicked() {
  const ClientObject* const selected = Selected().GetSingle();
  if (selected && selected->Object) ToggleOwn<ProductionDialog>(*selected->Object);
}
constinit const Action c_production{"RadialIcon_Production", "TID_OBJECT_ACTION_PRODUCTION", OnProductionClicked,
                                    FindOwn<ProductionDialog>};

static void OnFinishPlanetUpgrade() {
  const auto* const selected = Selected().GetSingle<ClientPlanet>();
  if (!selected) return;
  PlaceOrder({.Make = MakeFor<LogicSpeedUpPlanetUpgradeCommand>(selected->Planet),
              .CheckFirst = true,
              .Question = Loc("TID_PLANET_UPG_SPEED_UP_CONFIRM")});
}
static constexpr Action c_finishPlanet{"RadialIcon_FinishNow", "TID_OBJ_ACTION_FINISH_NOW", OnFinishPlanetUpgrade,
                                       nullptr, true};

static Offer OfferBottom(const ClientPlanet& view) {
  const LogicPlanet& planet = view.Planet;
  const LogicSolarSystem& system = *CurrentSolarSystem();
  const bool isFree = planet.OwnerPlayerId == 0 && planet.m_ticksLeftToColonizeOrUpgrade == -1;
  if (isFree && system.OwnerPlayerId == LocalPlayer()->Id && !view.IsColonizeOrdered())
    return {&c_colonize, Credits, LocalPlayer()->EconomyManager.GetNextPlanetColonizeCost()};
  if (!HasShipments(planet) && !system.IsRedStar()) return {};
  const auto isCrystals = [](const auto& item) { return item->ShipmentResourceType == Crystals; };
  return {.What = &c_shipments, .Tint = std::ranges::any_of(planet.m_lstTradeJobs, isCrystals) ? "green" : "own"};
}

static Offer OfferRight(const LogicPlanet& planet) {
  if (planet.m_ticksLeftToColonizeOrUpgrade >= 1)
    return {&c_finishPlanet, Crystals, LogicSpeedUpPlanetUpgradeCommand::GetSpeedUpPlanetCost(planet)};
  if (planet.CanUpgrade()) return {&c_upgrade, Credits, planet.GetNextUpgradeCost()};
  return {};
}

Offers OffersFor(const ClientPlanet& view) {
  if (!view.IsOwn()) return {.Bottom = OfferBottom(view)};
  return {{&c_production}, OfferRight(view.Planet), OfferBottom(view)};
}

Offers OffersFor(const ClientMoon& view) { return {.Bottom = {HasShipments(view.Moon) ? &c_shipments : nullptr}}; }
