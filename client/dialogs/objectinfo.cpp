#include "client/dialogs/objectinfo.h"

#include "client/dialogs/modules/shipmodules.h"
#include "client/dialogs/statlist.h"
#include "client/player/orders.h"
#include "client/player/purchaseguard.h"
#include "client/player/queries.h"
#include "client/player/spendbutton.h"
#include "client/ui/commondialogs.h"
#include "client/ui/messages.h"
#include "client/ui/screen.h"
#include "client/view/anomaly.h"
#include "client/view/asteroidfield.h"
#include "client/view/highlighter.h"
#include "client/view/info/inforows.h"
#include "client/view/moon.h"
#include "client/view/planet.h"
#include "client/view/projectile.h"
#include "client/view/scene.h"
#include "client/view/sector.h"
#include "client/view/ship.h"
#include "client/view/spacebuilding.h"
#include "client/view/star.h"
#include "client/view/station.h"
#include "client/view/touch/background.h"
#include "logic/commands/modules/ships.h"
#include "logic/commands/world/buildings.h"
#include "logic/commands/world/names.h"
#include "logic/commands/world/planets.h"
#include "logic/commands/world/ships.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/modules/module.h"
#include "logic/ships/shipdata.h"
#include "logic/world/planetdata.h"
#include "logic/world/projectiledata.h"
#include "logic/world/spacebuildingdata.h"
#include "logic/world/stardata.h"
#include "net/client/clientapplication.h"

N ClientObjectInfoDialog::View() {
  N texts = col(txt("", "small").ink("cyan").as(m_subtitle), txt("", "small").wrap().as(m_description)).gap(10);
  N head = row(img("portraits/portrait_Planet", 200).as(m_portrait), texts.grow()).gap(24);
  const auto button = [](std::string_view text, std::string_view tint, std::function<void()> click, Widget& widget) {
    return Button(text, tint, std::move(click)).w(0).grow().off().as(widget);
  };
  N shipButtons = row(button(
                          "TID_OBJECT_ACTION_SHIP_UPGRADE", "own", [this] { OnEditModulesPressed(); }, m_editModules)
                          .name("editModules"),
                      PurchaseGuard::Around(button(
                          "TID_OBJ_ACTION_FINISH_NOW", "green", [this] { OnRepairPressed(); }, m_repair)));
  N buttons = row(button(
                      "TID_UI_RENAME", "edge", [this] { OnChangeNameClicked(); }, m_rename),
                  button(
                      "TID_UI_ABANDON", "RedPreset", [this] { OnAbandonPressed(); }, m_abandon));
  N time = row(img("icons/time", 40).tint("mist"), txt("", "number").as(m_upgradeTime)).gap(12);
  N upgrade = row(time.w(280), SpendCRButton(m_upgrade, "TID_OBJECT_ACTION_UPGRADE").grow()).gap(16);
  N content =
      col(std::move(head), wrap().gap(12).off().as(m_modules), List(m_stats).h(620).grow(),
          shipButtons.gap(16).as(m_shipButtons), buttons.gap(16).as(m_buttons), upgrade.off().as(m_upgradeArea));
  return WithHints(m_hints, Window("", content.gap(16).grow().as(m_content)));
}

void ToggleObjectInfo(ClientObject& object, bool isUpgradeScreen) {
  ClientObjectInfoDialog* const open = GetOpen<ClientObjectInfoDialog>();
  if (open && open->UpgradeMode != isUpgradeScreen) open->OnCancelled();
  Toggle<ClientObjectInfoDialog>(object, isUpgradeScreen);
}

void ClientObjectInfoDialog::Show(ClientObject& object, bool isUpgradeScreen) {
  ObjectToShowInfoFor = &object;
  UpgradeMode = isUpgradeScreen;
  CloseButton.Show(!QuickMode);
  CreateHighlighter(Root, &object);
  ShowTexts(object);
  ShowRows(object);
  if (const auto* const ship = dynamic_cast<const ClientCapitalShip*>(&object)) ShowModules(ship->Ship);
  ShowButtons(object);
  if (UpgradeMode) ShowUpgrade(object);
}

void ClientObjectInfoDialog::InitializeDialog() {
  ScaleVerticallyToFitWithTutorial = true;
  Dialog::InitializeDialog();
  m_initialPointerY = BackgroundClickHandler::PointerY;
  if (QuickMode) m_stats->SetMovement(ScrollView::Free);
  if (UpgradeMode) m_stats->ScrollToBottom(0);
}

static bool CanBeUpgraded(const ClientObject& object) {
  const auto* const planet = dynamic_cast<const ClientPlanet*>(&object);
  const auto* const building = dynamic_cast<const ClientSpaceBuilding*>(&object);
  return planet ? planet->Planet.CanUpgrade() : building && building->Building.CanBeUpgraded();
}

/// An upgrade that was ordered before it was opened may begin only now, when the line was bad.
void ClientObjectInfoDialog::OnUpdate() {
  if (!ObjectToShowInfoFor || (UpgradeMode && !CanBeUpgraded(*ObjectToShowInfoFor.Get()))) OnCancelled();
  Dialog::OnUpdate();
  KeepRowsTrue();
  m_age += Clock::The().Dt;
  m_content.SetAlpha(std::min(m_age / TransitionFadeTime, QuickMode ? 0.5f : 1.f));
  if (QuickMode) m_stats->ScrollTo((BackgroundClickHandler::PointerY - m_initialPointerY) / PixelsPerUnit, 0);
}

// Name and description

namespace {
struct ObjectTexts {
  std::string Title, Subtitle, Description;
};
}  // namespace

static std::string DescribeOwner(const LogicGameObject& object, std::string_view text) {
  const LogicPlayerInfo* const owner = object.OwnerPlayerId == 0 ? nullptr : object.GetOwnerPlayer();
  return owner && !owner->PlayerName.empty() ? Loc(text, owner->PlayerName) : "";
}

static ObjectTexts GetTexts(const ClientPlanet& view) {
  const LogicPlanetData& data = *view.Planet.getPlanetData();
  const std::string owner = DescribeOwner(view.Planet, "TID_COLONIZED_BY");
  return {view.GetObjectName(), owner.empty() ? Loc(data.TID) : owner, Loc(data.TID_Description)};
}
static ObjectTexts GetTexts(const ClientMoon& view) { return {view.GetObjectName(), "", Loc("TID_MOON_DESCR")}; }
static ObjectTexts GetTexts(const ClientCapitalShip& view) {
  const LogicCapitalShipData& data = *view.Ship.GetCapitalShipData();
  return {view.Ship.FleetName.empty() ? Loc(data.TID) : view.Ship.FleetName, DescribeOwner(view.Ship, "TID_OWNER"),
          Loc(data.TID_INFO_SCREEN)};
}
static ObjectTexts GetTexts(const ClientStar& view) {
  const LogicStarData& data = view.Star.GetStarData();
  return {view.GetObjectName(), Loc(data.TID), Loc(data.TID_Description)};
}
static ObjectTexts GetTexts(const ClientAsteroidField& view) {
  return {view.GetObjectName(), "",
          Loc(view.Scene.System->IsBlueStar() ? "TID_BS_ASTEROID_FIELD_DESCR" : "TID_ASTEROID_FIELD_DESCR")};
}
static ObjectTexts GetTexts(const ClientSpaceBuilding& view) {
  const LogicSpaceBuildingData& data = view.Building.GetBuildingData();
  return {Loc(data.TID), DescribeOwner(view.Building, "TID_OWNER"), Loc(data.TID_INFO_SCREEN)};
}
static ObjectTexts GetTexts(const ClientKorvathStation& view) {
  const LogicKorvathStationData& data = view.Station.GetStationData();
  return {Loc(data.TID), "", Loc(data.TID_Description)};
}
static ObjectTexts GetTexts(const ClientSector& view) {
  return {Loc("TID_UNEXPLORED_SECTOR"), view.GetSelectionAreaDisplayName(), Loc("TID_UNEXPLORED_SECTOR_DESCR")};
}
static ObjectTexts GetTexts(const ClientProjectile& view) {
  const LogicProjectileData& data = view.Projectile.GetProjectileData();
  return {Loc(data.TID), DescribeOwner(view.Projectile, "TID_OWNER"), Loc(data.TID_Description)};
}
static ObjectTexts GetTexts(const ClientBSAnomaly&) {
  return {Loc("TID_BLUE_STAR_ANOMALY"), "", Loc("TID_BLUE_STAR_ANOMALY_DESCR")};
}

static std::string GetPortrait(const ClientObject& object) {
  if (dynamic_cast<const ClientSector*>(&object)) return "portrait_EmptySpace";
  if (dynamic_cast<const ClientAsteroidField*>(&object)) return "portrait_Asteroids";
  if (dynamic_cast<const ClientProjectile*>(&object)) return "portrait_AlphaRocket";
  if (object.Object && object.Object->m_data) return object.Object->m_data->ConceptImage;
  return dynamic_cast<const ClientMoon*>(&object) ? "portrait_Planet" : "portrait_Anomaly";
}

void ClientObjectInfoDialog::ShowTexts(const ClientObject& object) {
  ObjectTexts texts;
  VisitView<ClientPlanet, ClientMoon, ClientCapitalShip, ClientStar, ClientAsteroidField, ClientSpaceBuilding,
            ClientKorvathStation, ClientSector, ClientProjectile, ClientBSAnomaly>(
      object, [&](const auto& view) { texts = GetTexts(view); });
  if (const auto* const building = dynamic_cast<const ClientSpaceBuilding*>(&object); building && UpgradeMode)
    texts.Description = Loc(building->Building.GetBuildingData().TID_UPGRADE);
  else if (UpgradeMode) texts.Description = "";
  TitleField.SetText(texts.Title, Trust::Player);
  m_subtitle.SetText(texts.Subtitle);
  m_subtitle.Show(!texts.Subtitle.empty());
  m_description.SetText(texts.Description);
  m_description.Show(!texts.Description.empty());
  const std::string portrait = GetPortrait(object);
  m_portrait.Show(!portrait.empty());
  if (!portrait.empty()) m_portrait.SetLook("portraits/" + portrait);
}

void ClientObjectInfoDialog::RefreshObjectName() {
  const auto* const ship = dynamic_cast<const ClientCapitalShip*>(ObjectToShowInfoFor.Get());
  const auto* const object = dynamic_cast<const ClientStaticObject*>(ObjectToShowInfoFor.Get());
  if (!ship && !object) return;
  TitleField.SetText(ship ? ship->Ship.FleetName : object->GetObjectName(), Trust::Player);
  m_rename.Show(false);
  m_buttons.Show(m_abandon.Shown());
}

void ClientObjectInfoDialog::ShowRows(const ClientObject& object) {
  InfoRows rows(UpgradeMode);
  object.FillInfoItems(rows);
  ShowStats(m_stats, rows, m_hints);
}

/// A ship may arrive and deliver, and be hit, while the player reads of it.
void ClientObjectInfoDialog::KeepRowsTrue() {
  m_rowsAge += Clock::The().Dt;
  if (m_rowsAge < RowsRefreshTime || !ObjectToShowInfoFor) return;
  m_rowsAge = 0;
  ShowRows(*ObjectToShowInfoFor.Get());
}

/// A press explains the module.
void ClientObjectInfoDialog::ShowModules(const LogicCapitalShip& ship) {
  if (ship.GetCapitalShipData() == LogicDataTables::Instance->GetKorvathDestroyer()) return;
  for (const LogicModule& module : ship.GetModules()) {
    if (module.IsUnderInstallation()) continue;
    const LogicModuleData* const data = module.m_data;
    N level = txt(std::to_string(module.FixedUpgradeLevel + 1), "number").size(28).align(0.5f);
    Add(m_modules, btn([this, data] { m_hints->ShowHintText(Loc(data->TID_Description), Loc(data->TID)); },
                       col(img("modules/" + data->Icon, 72), std::move(level)).gap(4).pad(12, 8))
                       .frame("frame/tile")
                       .tint("edge"));
  }
  m_modules.Show(m_modules.ItemCount() > 0);
}

// What its owner can do

void ClientObjectInfoDialog::ShowButtons(const ClientObject& object) {
  const auto* const ship = dynamic_cast<const ClientCapitalShip*>(&object);
  const auto* const place = dynamic_cast<const ClientStaticObject*>(&object);
  const bool isDrone = ship && ship->Ship.GetCapitalShipData()->IsDrone;
  const bool isLive = !ClientApplication::Instance->CurrentReplay && !IsPlanning();
  const bool isOpen = isLive && object.IsOwn() && !QuickMode && !UpgradeMode;
  const bool mayDisband = LocalPlayer()->XPManager.GetLevel() >= Globals().DisbandFleetUnlockLevel - 1;
  m_rename.Show(isOpen && (ship ? !isDrone : place && place->GetStaticObject().CanChangeName()));
  m_editModules.Show(isOpen && ship && !isDrone && !ship->Ship.PendingJump);
  m_repair.Show(isLive && object.IsOwn() && ship && ship->Ship.CurrentHP() < ship->Ship.MaxHP() &&
                ship->Ship.IsDockedOnHealingObject());
  m_abandon.Show(isOpen && ship && !isDrone && !ship->Ship.PendingJump && !object.Scene.System->IsBlueStar() &&
                 mayDisband);
  m_shipButtons.Show(m_editModules.Shown() || m_repair.Shown());
  m_buttons.Show(m_rename.Shown() || m_abandon.Shown());
}

static void CloseDialog() {
  if (ClientObjectInfoDialog::Instance) ClientObjectInfoDialog::Instance->OnCancelled();
}

/// The name is another one and comes from the player.
template <class Command, class Object> static void SendName(int id, const std::string& oldName, std::string_view name) {
  const auto* const object = FindObject<Object>(id);
  if (object && name != oldName) SendOrder(std::make_shared<Command>(*object, std::string(name)));
}

void ClientObjectInfoDialog::OnChangeNameClicked() {
  if (const auto* const view = dynamic_cast<const ClientCapitalShip*>(ObjectToShowInfoFor.Get())) {
    const LogicCapitalShip& ship = view->Ship;
    const int needed = Globals().MinShipLevelThatSupportsRename;
    if (ship.ShipUpgradeLevel < needed - 1)
      return AddHUDMessage(Loc("TID_ERROR_SHIP_TOO_LOW_LEVEL_TO_RENAME", needed), true);
    return ShowNameChangeDialog(
        Loc("TID_CHANGE_SHIP_NAME_PROMPT"), "", ship.FleetName, true,
        [id = ship.ObjectID, old = ship.FleetName](std::string_view name) {
          SendName<LogicChangeFleetNameCommand, LogicCapitalShip>(id, old, name);
        },
        3, 16);
  }
  const auto* const view = dynamic_cast<const ClientStaticObject*>(ObjectToShowInfoFor.Get());
  if (!view) return;
  const bool isPlanet = dynamic_cast<const ClientPlanet*>(view);
  ShowNameChangeDialog(
      Loc(isPlanet ? "TID_CHANGE_PLANET_NAME_PROMPT" : "TID_CHANGE_STATION_NAME_PROMPT"), "", view->GetObjectName(),
      true,
      [id = view->Object->ObjectID, old = view->GetObjectName()](std::string_view name) {
        SendName<LogicChangeStaticObjectNameCommand, LogicStaticObject>(id, old, name);
      },
      3, Globals().MaxPlayerNameLength);
}

void ClientObjectInfoDialog::OnEditModulesPressed() {
  const auto* const view = dynamic_cast<const ClientCapitalShip*>(ObjectToShowInfoFor.Get());
  if (!view) return;
  SkipCloseSound = true;
  OnCancelled();
  UILayers::Instance->GetDialogLayer().AddObject<ShipUpgradeDialog>()->Show(view->Ship);
}

void RepairNow(const LogicCapitalShip& ship) {
  const int price = LogicCommandRepairShipNow::GetCost(ship);
  if (price < 1) return;
  PlaceOrder({.Make = MakeFor<LogicCommandRepairShipNow>(ship), .Question = Loc("TID_FINISH_REPAIR_CONFIRM")});
}

void ClientObjectInfoDialog::OnRepairPressed() const {
  if (const auto* const view = dynamic_cast<const ClientCapitalShip*>(ObjectToShowInfoFor.Get())) RepairNow(view->Ship);
}

void ClientObjectInfoDialog::OnAbandonPressed() {
  const auto* const view = dynamic_cast<const ClientCapitalShip*>(ObjectToShowInfoFor.Get());
  if (!view) return;
  const Order order{.Make = MakeFor<LogicDisbandFleetCommand>(view->Ship), .Sent = CloseDialog};
  ShowConfirmDialog(Loc("TID_DISBAND_FLEET_CONFIRM"), [order](std::string_view) { PlaceOrder(order); });
}

// The next level

void ClientObjectInfoDialog::ShowUpgrade(const ClientObject& object) {
  if (const auto* const view = dynamic_cast<const ClientPlanet*>(&object)) {
    const int price = view->Planet.GetNextUpgradeCost(), next = view->Planet.m_upgradeLevel + 1;
    OfferUpgrade(price, Globals().GetPlanetUpgradeTime(next), "upgrade_planet_lv" + std::to_string(next),
                 MakeFor<LogicUpgradePlanetCommand>(view->Planet, price));
  }
  if (const auto* const view = dynamic_cast<const ClientSpaceBuilding*>(&object)) {
    const int price = view->Building.GetUpgradeCost();
    OfferUpgrade(price, view->Building.GetUpgradeTime(), "upg_bld_" + view->Building.m_data->m_name,
                 MakeFor<LogicUpgradeBuildingCommand>(view->Building, price));
  }
}

void ClientObjectInfoDialog::OfferUpgrade(int price, int seconds, const std::string& item,
                                          std::function<CommandRef()> make) {
  m_upgradeArea.Show(true);
  m_upgradeTime.SetText(Duration(seconds));
  m_upgrade->SetPrice(price, item);
  m_upgrade->IsSpendValidCallback = [make] {
    const CommandRef command = make();
    return command && CheckCommandValidity(*command);
  };
  m_upgrade->SpendSuccessCallback = [make] {
    const CommandRef command = make();
    if (command && SendOrder(command)) CloseDialog();
  };
}
