#include "client/dialogs/production.h"

#include "client/player/orders.h"
#include "client/player/purchaseguard.h"
#include "client/player/queries.h"
#include "client/ui/messages.h"
#include "client/view/highlighter.h"
#include "client/view/touch/pickmode.h"
#include "logic/commands/modules/ships.h"
#include "logic/commands/world/buildings.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/shipdata.h"
#include "logic/world/components/shipproductioncomponent.h"
#include "logic/world/planet.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"

N ProductionDialog::View() {
  N list = col(txt("", "small").ink("gold").wrap().off().as(m_starterPack),
               Heading("TID_SHIPYARD_CAPACITY", m_capacity).off().as(m_slots), List(m_items).grow());
  N design = Build(m_design, [this] { HideUpgradeShipDesignArea(); });
  return WithHints(m_hints,
                   Window("TID_PRODUCTION_DLG_SHIPS", m_pages.View(list.gap(16), std::move(design)).h(1180).grow()));
}

void ProductionDialog::Show(const LogicGameObject& builder) {
  m_builderId = builder.ObjectID;
  CreateHighlighter(Root, ViewOf<ClientObject>(&builder));
  if (const auto* const shipyard = dynamic_cast<const LogicSpaceBuilding*>(&builder)) ShowShips(*shipyard);
  else if (const auto* const planet = dynamic_cast<const LogicPlanet*>(&builder)) ShowBuildings(*planet);
}

bool ProductionDialog::IsAbout(const LogicGameObject& builder) const { return builder.ObjectID == m_builderId; }

void ProductionDialog::ShowShips(const LogicSpaceBuilding& shipyard) {
  std::vector<const LogicCapitalShipData*> ships;
  for (const LogicCapitalShipData& row : LogicDataTables::Instance->m_lstShipData)
    if (row.CanBeBuilt) ships.push_back(&row);
  Sync<ProductionListItem>(m_items->Container, ships, [&](ProductionListItem& item, const LogicCapitalShipData* ship) {
    item.SetSpaceship(*ship, shipyard);
  });
  m_starterPack.Show(LocalPlayer()->HasPurchasedStarterPack);
  m_starterPack.SetText(Loc("TID_STARTER_PACK_ACTIVE", Globals().StarterPackShipUpgradeDiscountPct));
}

/// Those for which the planet is high enough come first.
void ProductionDialog::ShowBuildings(const LogicPlanet& planet) {
  TitleField.SetTextId("TID_UI_STATIONS");
  if (!IsInLocalPlayersHome()) return;
  std::vector<const LogicSpaceBuildingData*> buildings;
  for (const LogicSpaceBuildingData& row : LogicDataTables::Instance->m_lstSpaceBuildingData)
    if (row.CanBeBuilt) buildings.push_back(&row);
  std::ranges::stable_sort(buildings, {}, &LogicSpaceBuildingData::RequiredPlanetLevel);
  Sync<ProductionListItem>(
      m_items->Container, buildings,
      [&](ProductionListItem& item, const LogicSpaceBuildingData* row) { item.SetSpaceBuilding(*row, planet); });
}

void ProductionDialog::OnUpdate() {
  Dialog::OnUpdate();
  m_pages.Update();
  const auto* const shipyard = FindObject<LogicSpaceBuilding>(m_builderId);
  const auto* const ships = shipyard ? shipyard->GetLogicComponent<LogicShipProductionComponent>() : nullptr;
  const int capacity = ships ? shipyard->GetBuildingData().ShipyardCapacity[shipyard->m_upgradeLevel] : 0;
  m_slots.Show(capacity > 0);
  if (capacity > 0) m_capacity.SetText(AmountOf(ships->GetTotalNumShipsBuilt(), capacity));
}

void ProductionDialog::ShowUpgradeShipDesignArea(const LogicCapitalShipData& ship) {
  m_design->SetShipDesign(ship, m_hints);
  m_pages.Open();
}

void ProductionDialog::OnBackButtonPressed() {
  if (m_pages.IsOpen) HideUpgradeShipDesignArea();
  else Dialog::OnBackButtonPressed();
}

Widget ProductionDialog::ScrollToAndReturnButton(const LogicData& row) {
  if (m_pages.IsOpen) return m_design->BackButton;
  for (size_t i = 0; i < m_items->Container.ItemCount(); ++i) {
    const Widget item = m_items->Container.Item(i);
    if (item.Get()->Name != row.m_name) continue;
    if (!std::exchange(m_hasScrolledToTutorialItem, true)) m_items->ScrollToItem(int(i), 0.4f);
    return item.As<ProductionListItem>()->BuildButton;
  }
  return {};
}

// One thing that can be built

/// What builds stands out; the way to a better design is the lesser one.
N ProductionListItem::View() {
  N time = row(img("icons/time", 32).tint("mist"), txt("", "small").as(m_time)).gap(8);
  N built = row(txt("TID_PRODUCTION_SHIPS_BUILT", "small"), txt("", "number").size(28).as(m_numBuilt)).gap(8);
  N texts = col(txt("", "strong").fit(28).as(m_name), txt("", "small").wrap().as(m_description),
                row(std::move(built), time.as(m_timeArea), gap()).gap(28));
  N price = row(gap(), img("icons/credits", 32), txt("", "number").size(30).as(m_price), gap()).gap(8);
  N build = col(txt("TID_UI_BUILD", "strong").size(32).fit(28).align(0.5f), std::move(price)).gap(4).pad(12, 10);
  const auto upgrade = [this] {
    if (ProductionDialog::Instance) ProductionDialog::Instance->ShowUpgradeShipDesignArea(*m_ship);
  };
  N label = row(gap(), img("icons/arrow", 28).tint("mist"), txt("TID_UPGRADE_BUTTON", "small").fit(24), gap()).gap(8);
  N better = btn(upgrade, stack(N().frame("frame/bar").as(m_upgradeProgress), label.pad(8, 10)))
                 .frame("frame/button")
                 .tint("edge")
                 .name("upgrade");
  N buttons = col(build.frame("frame/button").tint("green").as(BuildButton), better.off().as(m_upgrade)).gap(8).w(230);
  constexpr vec2 middle{0.5f, 0.5f};
  N picture = img("icons/cargo").place({middle, middle, middle, {}, {84, 84}}).as(m_picture);
  N face = row(stack(std::move(picture)).w(110).h(128), texts.gap(8).grow(), std::move(buttons));
  return PurchaseGuard::Around(btn([this] { OnButtonClicked(); }, face.gap(20).pad(20, 12)))
      .frame("frame/row")
      .tint("own");
}

void ProductionListItem::ShowRow(const LogicData& row, const std::string& picture, int price) {
  Root.Get()->Name = row.m_name;
  m_picture.SetLook(picture);
  m_name.SetTextId(row.TID);
  m_description.SetTextId(row.TID_Description);
  m_cost = price;
  m_price.SetText(Amount(price));
}

void ProductionListItem::SetSpaceship(const LogicCapitalShipData& ship, const LogicSpaceBuilding& shipyard) {
  m_ship = &ship;
  m_builderId = shipyard.ObjectID;
  const LogicHumanPlayer& player = *LocalPlayer();
  const int level = player.TechManager.GetShipUnlockedLevel(ship);
  ShowRow(ship, GetShipIcon(ship, level), LogicCommandProduceShip::GetShipCost(ship, player));
  m_timeArea.Show(false);
}

void ProductionListItem::SetSpaceBuilding(const LogicSpaceBuildingData& building, const LogicPlanet& planet) {
  const LogicSolarSystem& system = *CurrentSolarSystem();
  const int64_t player = LocalPlayer()->Id;
  m_building = &building;
  PurchaseGuard::SetPurchase(Root, "");  // it is paid where it is placed
  m_builderId = planet.ObjectID;
  const std::string& model = building.PrefabModel_BuildMenu.empty() ? building.Model : building.PrefabModel_BuildMenu;
  ShowRow(building, "spacebuildings/" + model, LogicBuySpaceBuildingCommand::GetBuildingCost(building, system, player));
  m_time.SetText(Duration(LogicBuySpaceBuildingCommand::GetBuildingConstructionTime(building, system, player, false)));
}

/// Once all is explored around a planet, no place is left for a scanner.
static bool HasPlaceForScanner(const LogicSpaceBuildingData& scanner, const LogicPlanet& planet) {
  std::string reason;
  return std::ranges::any_of(CurrentSolarSystem()->HexGrid.Sectors, [&](const LogicSector& sector) {
    return sector.IsVisibleByPlayer(LocalPlayer()->Id) &&
           LogicBuySpaceBuildingCommand::IsSectorValidForBuilding(sector, scanner, planet, reason);
  });
}

/// The planet may rise while the list is open.
std::string ProductionListItem::GetLockedMessage() const {
  const auto* const planet = m_building ? FindObject<LogicPlanet>(m_builderId) : nullptr;
  std::string reason;
  if (!planet) return "";
  if (planet->m_upgradeLevel + 1 < m_building->RequiredPlanetLevel)
    return Loc("TID_PRODUCTION_BUILDING_LOCKED", m_building->RequiredPlanetLevel);
  if (!CurrentSolarSystem()->CanBuildBuildingForPlayer(*m_building, LocalPlayer()->Id, reason)) return Loc(reason);
  const bool isUseful = !m_building->CanScanSectors || HasPlaceForScanner(*m_building, *planet);
  return isUseful ? "" : Loc("TID_HUD_PLACE_LOCATION_INVALID_NO_NEED_FOR_SRS");
}

std::string ProductionListItem::GetNumBuilt() const {
  if (m_ship) {
    const auto* const shipyard = FindObject<LogicSpaceBuilding>(m_builderId);
    auto* const ships = shipyard ? shipyard->GetLogicComponent<LogicShipProductionComponent>() : nullptr;
    return ships ? std::to_string(ships->GetNumShipsBuilt(m_ship->m_dataIndex)) : "";
  }
  const int count = CurrentSolarSystem()->GetNumBuildingsBuiltForPlayer(*m_building, LocalPlayer()->Id);
  const int most = m_building->MaxOnOwnSolarSystem;
  return std::to_string(count) + (most > 0 ? "/" + std::to_string(most) : "");
}

/// Ships need one; for buildings, GetLockedMessage tells.
bool ProductionListItem::HasSlot() const {
  const auto* const shipyard = m_ship ? FindObject<LogicSpaceBuilding>(m_builderId) : nullptr;
  const auto* const ships = shipyard ? shipyard->GetLogicComponent<LogicShipProductionComponent>() : nullptr;
  return !ships ||
         ships->GetTotalNumShipsBuilt() < shipyard->GetBuildingData().ShipyardCapacity[shipyard->m_upgradeLevel];
}

bool ProductionListItem::IsDim() const {
  return !GetLockedMessage().empty() || m_cost > LocalPlayer()->EconomyManager.MaxBCStorage ||
         (ProductionDialog::Instance && ProductionDialog::Instance->WaitingForItemConfirmation);
}

void ProductionListItem::OnUpdate() {
  if (!CurrentSolarSystem() || !LocalPlayer()) return;
  m_numBuilt.SetText(GetNumBuilt());
  const bool isDim = IsDim();
  Root.SetAlpha(isDim ? 0.5f : 1);
  const bool isReady = !isDim && m_cost <= LocalPlayer()->EconomyManager.GetStoredBC() && HasSlot();
  BuildButton.SetTint(FindColour(isReady ? "green" : "edge"));
  if (m_ship) ShowUpgradeButton();
}

/// How far the upgrade is. While another design is upgraded, it is dim.
void ProductionListItem::ShowUpgradeButton() const {
  const LogicTechManager& tech = LocalPlayer()->TechManager;
  const bool isRunning = tech.CurrentShipBeingUpgraded == m_ship->m_dataIndex;
  const bool isLed = LocalPlayer()->TutorialManager.IsHardTutorialActive();  // it needs his credits
  m_upgrade.Show(isRunning || (!isLed && tech.CanUpgradeShipLevel(*m_ship)));
  m_upgrade.SetAlpha(isRunning || tech.CurrentShipBeingUpgraded == -1 ? 1 : 0.5f);
  const int time = isRunning ? m_ship->DesignUpgradeTime[tech.CurrentUpgradeLevelTarget] : 0;
  m_upgradeProgress.Show(isRunning);
  m_upgradeProgress.SetFill(
      isRunning ? 1 - Fraction(float(tech.client_getSecondsLeftForCurrentDesignUpgrade()), float(time)) : 0);
}

void ProductionListItem::OnButtonClicked() const {
  const auto refuse = [](std::string_view text) { AddHUDMessage(text, true); };
  const ProductionDialog* const dialog = ProductionDialog::Instance.Get();
  if (!dialog || dialog->Closing) return;
  if (const std::string reason = GetLockedMessage(); !reason.empty()) return refuse(reason);
  if (m_cost > LocalPlayer()->EconomyManager.MaxBCStorage) return refuse(Loc("TID_CMD_FAILED_RESOURCE_LIMIT"));
  if (m_building) PlaceBuilding();
  else if (!dialog->WaitingForItemConfirmation) OrderShip();
}

void ProductionListItem::OrderShip() const {
  const auto* const shipyard = FindObject<LogicStaticObject>(m_builderId);
  if (!shipyard) return;
  const LogicHumanPlayer& player = *LocalPlayer();
  const int price = LogicCommandProduceShip::GetShipCost(*m_ship, player);
  const auto wait = [] {
    if (ProductionDialog::Instance) ProductionDialog::Instance->WaitingForItemConfirmation = true;
  };
  PlaceOrder({.Make = MakeFor<LogicCommandProduceShip>(*shipyard, std::cref(*m_ship), price,
                                                       player.TechManager.GetShipUnlockedLevel(*m_ship)),
              .Item = m_ship->m_name,
              .CheckFirst = true,
              .Sent = wait});
}

/// The place mode sends the order.
void ProductionListItem::PlaceBuilding() const {
  const auto place = [kind = m_building, id = m_builderId] {
    const auto* const planet = FindObject<LogicPlanet>(id);
    if (!planet) return;
    PickMode::Instance->EnterPlacementMode(*kind, *planet);
    if (ProductionDialog::Instance) ProductionDialog::Instance->OnCancelled();
  };
  ConfirmBCSpend(m_cost, place, m_building->m_name);
}
