#include "client/hud/modulebutton.h"

#include "client/player/orders.h"
#include "client/player/queries.h"
#include "client/ui/commondialogs.h"
#include "client/ui/controls.h"
#include "client/ui/messages.h"
#include "client/ui/screen.h"
#include "client/view/scene.h"
#include "client/view/ship.h"
#include "client/view/spacebuilding.h"
#include "client/view/touch/pickmode.h"
#include "engine/ui/stage.h"
#include "logic/commands/modules/modules.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/mining/miningcomponent.h"
#include "logic/ships/modules/module.h"
#include "logic/world/planet.h"
#include "net/client/clientapplication.h"

N ModuleButton2::View() {
  const auto corner = [](vec2 at, N text) {
    return stack(std::move(text)).pad(8, 2).frame("frame/chip").place({at, at, at, {}, {}});
  };
  N picture = stack(img("ring", Size).as(m_ring), stack(img("modules/Battery", 78).as(m_icon)).pad(17)).w(Size).h(Size);
  picture.add(corner({1, 1}, txt("", "number").size(28).as(m_counter)).off())
      .add(corner({1, 0}, txt("", "number").size(28).as(m_level)).off());
  N price = row(img("icons/hydrogen", 24), txt("", "number").size(28).ink("PurplePreset_Light").as(m_price)).gap(4);
  N below = col(price.as(m_priceArea), txt("", "small").size(28).align(0.5f).as(m_time),
                N().w(78).h(10).frame("frame/bar").tint("red").as(m_charge));
  N face = col(std::move(picture), row(gap(), std::move(below), gap()).h(30).as(m_below)).gap(2);
  face.add(stack(txt("", "small").as(m_name)).pad(16, 8).frame("frame/popup").touchable(false).off());
  face = PressAndRelease(
      btn([this] { OnButtonClicked(); }, std::move(face)).each(), [this] { ShowReach(true); },
      [this] { ShowReach(false); });
  return face.on(Event::Enter, [this](const Pointer&) { m_nameSize.SetVisible(true); })
      .on(Event::Exit, [this](const Pointer&) { m_nameSize.SetVisible(false); });
}

void ModuleButton2::SetModule(const LogicModule& module) {
  m_shipId = module.m_fleet.ObjectID;
  m_data = module.m_data;
  const bool isOwn = module.m_fleet.OwnerPlayerId == LocalPlayer()->Id;
  const LogicSolarSystem& system = *module.m_fleet.m_solarSystem;
  Root.Get()->Name = m_data->m_name;
  Root.SetAlpha(isOwn ? 1 : 0.75f);
  m_icon.SetLook("modules/" + m_data->Icon);
  m_name.SetTextId(m_data->TID);
  m_level.SetText(std::to_string(module.FixedUpgradeLevel + 1));
  Widget(m_level.Get()->Parent).Show(!isOwn && (system.IsWhiteStar() || system.IsBlueStar()));
  ShowState(module);
}

// What it is doing

namespace {
struct ModuleState {
  std::string_view Tint;
  float Fill = 0;
  int Ticks = 0;  // that it goes on
  bool IsReady = true;
};
}  // namespace

static ModuleState GetState(const LogicModule& module) {
  const LogicModuleData& data = *module.m_data;
  const LogicCapitalShip& ship = module.m_fleet;
  const int level = module.FixedUpgradeLevel;
  const auto part = [](int ticks, int tenthsOfSeconds) {
    return Fraction(float(ticks), float(tenthsOfSeconds) * float(LogicTime::TicksPerSecond) / 10);
  };
  if (const int left = module.ActivationPrepTicksRemaining; left > 0)
    return {"orange", part(left, data.GetSimpleActivationPrepInSeconds(ship.m_solarSystem, level) * 10), left};
  if (const int left = module.ActiveEffectTimer; left > 0)
    return {"GreenPreset", part(left, data.GetEffectDurationx10(level, ship.m_solarSystem)), left};
  if (const int left = module.ActivateCooldownTimer; left > 0)
    return {"mist", part(left, data.ActivationDelay[level] * 10), left, false};
  const bool isReady = data.ActivationType != ModuleActivationType::Activated || module.CanBeActivated();
  // Some fire by themselves, too, when the hull gets as low as that.
  const int threshold = LogicModuleData::Cached_VengeanceActivateHealth, hull = ship.CurrentHP();
  if (data.AutoActivateHealth < 1 || hull <= threshold) return {"own", 0, 0, isReady};
  return {"HealthStateColors3", 1 - Fraction(float(hull - threshold), float(ship.MaxHP() - threshold)), 0, isReady};
}

/// How far a weapon has heated up, or how many enemies a barrage has before it. Other modules have none.
static std::optional<float> GetCharge(const LogicModule& module) {
  const std::string& name = module.m_data->m_name;
  const bool isBarrage = name == "Barrage";
  if (!isBarrage && name != "Laser" && name != "DualLaser" && name != "ColossusLaser") return std::nullopt;
  if (module.m_fleet.PendingJump) return 0.f;
  if (isBarrage)
    return Fraction(float(module.client_DisplayModuleLevel),
                    float(Globals().BarrageMaxAdditionalEnemies[module.m_fleet.m_solarSystem->IsWhiteStar()]));
  return Fraction(float(std::max(module.m_rampUpTickCounter, LogicTime::TicksPerSecond)),
                  float(module.MaxRampUpTicks()));
}

/// What an active module has counted or brings.
static std::string GetCounter(const LogicModule& module) {
  const LogicModuleData& data = *module.m_data;
  const int level = module.FixedUpgradeLevel;
  const auto percent = [](int bonus) { return "+" + std::to_string(bonus) + "%"; };
  if (module.ActiveEffectTimer < 1) return "";
  if (data.TradeBurstShipmentBonus[0] < 1)
    return data.JobPayoutIncreasePercent[0] > 0 ? percent(data.JobPayoutIncreasePercent[level]) : "";
  const int start = data.TradeBurstShipmentsStart[level], count = module.m_customVariable;
  return count < start ? std::to_string(count) + "/" + std::to_string(start)
                       : percent(data.TradeBurstShipmentBonus[level]);
}

void ModuleButton2::ShowState(const LogicModule& module) const {
  const ModuleState state = GetState(module);
  const int seconds = module.m_fleet.m_solarSystem->client_ConvertTicksToRemainingTimeInSeconds(state.Ticks);
  m_ring.SetTint(FindColour(state.Tint));
  m_ring.SetFill(state.Fill);
  m_icon.SetAlpha(state.IsReady ? 1 : 0.4f);
  m_time.Show(state.Ticks > 0);
  m_time.SetText(seconds < 1 ? "" : Duration(seconds, true));
  const std::optional<float> charge = GetCharge(module);
  m_charge.Show(charge && state.Ticks < 1);
  m_charge.SetFill(charge.value_or(0));
  const std::string counter = GetCounter(module);
  m_counter.SetText(counter);
  Widget(m_counter.Get()->Parent).Show(!counter.empty());
  const bool isOwn = module.m_fleet.OwnerPlayerId == LocalPlayer()->Id,
             isActivated = module.m_data->ActivationType == ModuleActivationType::Activated;
  m_priceArea.Show(isOwn && isActivated && state.IsReady && state.Ticks < 1);
  m_below.Show(isActivated || charge || state.Ticks > 0);  // room that stays the same while it works
  if (m_priceArea.Shown()) ShowPrice(module);
}

/// The hydrogen that it takes, or that it brings.
void ModuleButton2::ShowPrice(const LogicModule& module) const {
  const LogicModuleData& data = *module.m_data;
  const int level = module.FixedUpgradeLevel;
  const auto* const miner = module.m_fleet.GetLogicComponent<LogicMiningComponent>();
  if (data.HydroUploadPct[0] > 0)
    m_price.SetText("+" + Amount(miner ? int64_t(miner->CarriedHydrogenFP) * data.HydroUploadPct[level] / 1000000 : 0));
  else if (data.InstantHydrogenCollected[0] > 0)
    m_price.SetText(
        "+" + Amount(miner ? miner->GetInstantAmountToBeCollectedFP(data.InstantHydrogenCollected[level]) / 10000 : 0));
  else m_price.SetText(Amount(data.ActivationFuelCost[level]));
}

// While a finger or the mouse is on it

void ModuleButton2::OnUpdate() { PlaceName(); }

/// Above the button, but never past the sides of the screen.
void ModuleButton2::PlaceName() {
  const Widget label = m_name.Get()->Parent;
  const float scale = m_nameSize.Update(), screen = float(UIReferenceWidth);
  label.Show(scale > 0.01f);
  label.SetScale({scale, scale});
  if (!label.Shown()) return;
  const float middle = Root.GetRect().Centre().x, half = label.GetRect().Size().x / 2;
  const float x = std::clamp(middle, half, std::max(half, screen - half));
  label.SetPlace({{0.5f, 1}, {0.5f, 1}, {0.5f, 0}, {x - middle, 12}, {}});
}

void ModuleButton2::ShowReach(bool isShown) const {
  auto* const view = ViewOf<ClientCapitalShip>(FindObject<LogicCapitalShip>(m_shipId));
  const LogicModule* const module = view ? view->Ship.FindModule(m_data->m_dataIndex) : nullptr;
  if (!module) return;
  const LogicSolarSystem& system = *view->Scene.System;
  const int level = module->FixedUpgradeLevel;
  view->HideAbilityRangeIndicator();
  view->HideLeapIndicator();
  view->HideDispatchIndicator();
  if (!isShown) return;
  if (m_data->GetEffectRadius(0, 0) > 0)
    return view->ShowAbilityRangeIndicator(m_data->GetEffectRadius(level, &system));
  if (m_data->TeleportToClosestCombat) {
    auto* const target = ViewOf<ClientObject>(LogicModule::GetLeapShipTarget(view->Ship));
    if (target) view->ShowLeapIndicator(*target);
    return;
  }
  const int ticks = m_data->ActivationPrepTicksPerItemOnTeleportTargetPlanet[level];
  const LogicPlanet* const planet = ticks > 0 ? module->GetDispatchTarget() : nullptr;
  if (planet)
    view->ShowDispatchIndicator(*planet,
                                Duration(system.ConvertTicksToSeconds(int(planet->m_lstTradeJobs.size()) * ticks)));
}

// Activation

static void Activate(int shipId, const LogicModuleData& data, const LogicGameObject* target) {
  auto* const view = ViewOf<ClientCapitalShip>(FindObject<LogicCapitalShip>(shipId));
  const LogicModule* const module = view ? view->Ship.FindModule(data.m_dataIndex) : nullptr;
  if (!module || !view->IsOwn()) return;
  view->HideAbilityRangeIndicator();
  const auto make = [=, &data, targetId = target ? target->ObjectID : -1]() -> CommandRef {
    const auto* const ship = FindObject<LogicCapitalShip>(shipId);
    const LogicModule* const found = ship ? ship->FindModule(data.m_dataIndex) : nullptr;
    return found ? std::make_shared<LogicCommandActivateModule>(*ship, *found, FindObject<LogicGameObject>(targetId))
                 : nullptr;
  };
  const auto sent = [ship = Ref(view), aim = Ref(ViewOf<ClientObject>(target)), &data] {
    if (ship && !data.ClientActivationFx.empty()) ship->PlayEffect("module_fx/" + data.ClientActivationFx);
    if (aim) aim->ShowAsTarget();
  };
  PlaceOrder({.Make = make, .Item = "act_md_" + std::to_string(data.m_dataIndex), .Sent = sent});
}

/// What the player picks for each kind of aim.
static constexpr struct {
  std::string_view Prompt;
  PickMode::PickObjectType Target;
} c_aims[] = {{},
              {"TID_HUD_PICK_TELEPORT_TARGET", PickMode::StaticObject},
              {"TID_HUD_PICK_SUPRESS_TARGET", PickMode::Fleet},
              {"TID_HUD_PICK_MODULE_TARGET", PickMode::Fleet},
              {"TID_HUD_PICK_ENTRUST_TARGET", PickMode::Fleet},
              {"TID_HUD_PICK_SHIPMENTBEAM_TARGET", PickMode::StaticObject},
              {"TID_HUD_PICK_TELEPORT_TRADE_STATION_TARGET", PickMode::StaticObject},
              {"TID_HUD_PICK_ROCKET_TARGET", PickMode::StaticObject},
              {"TID_HUD_PICK_DRONE_TARGET", PickMode::StaticObject}};
static_assert(std::size(c_aims) == size_t(ModuleAim::MAX));

/// Shows on the map what would do.
static void MarkTargets(const LogicModuleData& data, bool isMarked) {
  if (data.TeleportToTradeStation) ClientSpaceBuilding::GlowTradeStations = isMarked;
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const bool isForShipments = tables.GetShipByIndex(data.SpawnedShip) == tables.GetShipmentDrone();
  if (isForShipments && CurrentSolarSystem())
    EnableSectorBuildAllowVisualization(isMarked, LogicCommandActivateModule::IsValidSectorForShipmentDrone);
}

static void PickTarget(ClientCapitalShip& view, const LogicModuleData& data) {
  const auto cancel = [ship = Ref(&view), &data] {
    MarkTargets(data, false);
    if (ship) ship->HideAbilityRangeIndicator();
  };
  const auto pick = [shipId = view.Ship.ObjectID, &data](const ClientObject& picked) {
    MarkTargets(data, false);
    Activate(shipId, data, picked.Object);
    return true;
  };
  const auto& [prompt, target] = c_aims[size_t(data.GetAim())];
  PickMode::Instance->EnterPickGameObjectMode(Loc(prompt), pick, target, cancel);
  MarkTargets(data, true);
}

/// In a white star, a module that is used too soon is missed for a day.
static bool MustAsk(const LogicModuleData& data) {
  const LogicSolarSystem& system = *CurrentSolarSystem();
  return system.IsWhiteStar() && !system.IsInPreparationMode() && !ClientApplication::Instance->CurrentTimeMachine &&
         data.ActivationType == ModuleActivationType::Activated;
}

/// A double click is one. Who is refused, and taps on, waits for the module to be ready.
void ModuleButton2::OnButtonClicked() {
  if (Stage::The().QuickClicks() < 2 || m_wasRefused) m_wasRefused = !Use();
}

/// False when he is refused.
bool ModuleButton2::Use() const {
  auto* const view = ViewOf<ClientCapitalShip>(FindObject<LogicCapitalShip>(m_shipId));
  const LogicModule* const module = view ? view->Ship.FindModule(m_data->m_dataIndex) : nullptr;
  if (!module || ClientApplication::Instance->CurrentReplay || IsBrowsingPast()) return true;
  if (view->IsOwn()) {
    if (module->ActiveEffectTimer > 0) return Fail("TID_MODULE_ALREADY_ACTIVATED");
    if (module->ActivateCooldownTimer > 0) return Fail("TID_MODULE_ON_COOLDOWN");
    if (view->Ship.PendingJump) return true;
  }
  if (m_data->IsProjectileWeapon) return Fail("TID_PASSIVE_MODULE_CANNOT_BE_ACTIVATED");
  if (m_data->GetAim() != ModuleAim::None) {
    view->ShowAbilityRangeIndicator(m_data->GetEffectRadius(module->FixedUpgradeLevel, view->Scene.System.get()));
    if (view->IsOwn()) PickTarget(*view, *m_data);
  } else if (view->IsOwn() && MustAsk(*m_data)) {
    ShowConfirmDialog(Loc("TID_WS_ACTIVATE_MODULE_CONFIRM", Loc(m_data->TID)),
                      [id = m_shipId, data = m_data](std::string_view) { Activate(id, *data, nullptr); });
  } else {
    Activate(m_shipId, *m_data, nullptr);
  }
  return true;
}
