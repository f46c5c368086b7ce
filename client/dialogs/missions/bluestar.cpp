#include "client/dialogs/missions/bluestar.h"

#include "client/dialogs/shipdesign.h"
#include "client/player/orders.h"
#include "client/player/purchaseguard.h"
#include "client/player/settings.h"
#include "client/view/highlighter.h"
#include "client/view/staticobject.h"
#include "client/view/transitions.h"
#include "logic/commands/modules/ships.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/spacebuilding.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/stars.h"

static const LogicStarManager& Match() { return LocalPlayer()->BlueStarManager; }

N BlueStarDialog::View() {
  N search = LayOutPage(
      m_search.View("grand/Blue", "own"), col(m_search.TimeView()),
      col(Build<SearchHint>("TID_BS_SEARCHING_HINT_", Globals().BlueStarHintsCount, Globals().RedStarHintTimer)));
  N pages = stack(ScanView(), NoShipView(), std::move(search), StarFoundView(), LastResultView());
  return WithHints(m_hints, Window("", Build(m_pages, std::move(pages)).h(1190).grow()));
}

N BlueStarDialog::ScanView() {
  N about = col(gap(), txt("", "title").fit(28).as(m_shipName), txt("", "small").fit(28).as(m_shipLevel),
                row().gap(12).h(84).as(m_modules), gap());
  N ship = row(StepButton("icons/previous", [this] { OnScrollShipClicked(-1); }).name("previous").as(m_previous),
               N().w(190).h(190).as(m_shipPicture), about.gap(10).grow(),
               StepButton("icons/next", [this] { OnScrollShipClicked(1); }).name("next").as(m_next));
  return col(stack(img("grand/Blue", 700).place(InMiddle)).grow(), ship.gap(16).pad(0, 16), Heading("TID_UI_REWARDS"),
             Build(m_possibleRewards, m_hints), txt("TID_BS_SHIP_AT_STAKE", "small").wrap().align(0.5f).as(m_stake),
             txt("TID_BS_REWARD_OVERFLOW", "small").ink("RedPreset_Light").wrap().align(0.5f).off().as(m_overflow),
             Button("TID_UI_SEARCH", "own", [this] { OnSearchClicked(); }).name("search"))
      .gap(16);
}

N BlueStarDialog::NoShipView() {
  N designs = col(Heading("TID_BS_REBUILD_DESIGNS"), List(m_designs).h(400));
  return col(stack(img("grand/Blue", 700).place(InMiddle)).grow(),
             txt("TID_ROW_BLD_BLUESTARSCANNER_INFO").wrap().align(0.5f).pad(24, 0),
             designs.gap(16).off().as(m_designArea))
      .gap(24);
}

N BlueStarDialog::StarFoundView() {
  const auto visit = [] {
    if (Match().CurrentStarId != 0) StartTransitionToSolarSystem(Match().CurrentStarId);
  };
  return LayOutPage(stack(img("grand/Blue", 860).place(InMiddle)),
                    m_star.View().add(txt("TID_BS_SHIP_LOST").ink("RedPreset_Light").wrap().align(0.5f).as(m_isOut)),
                    col(Button("TID_OBJECT_ACTION_VISIT_STAR", "own", visit).name("visit")));
}

N BlueStarDialog::LastResultView() {
  const auto dismiss = [] {
    ClientSettingsManager::Instance->Values.LastBlueStarMissionResultsSeen = Match().LastStarId;
  };
  return LayOutPage(
      stack(img("grand/Nova", 760).place(InMiddle), txt("", "number").size(220).place(InMiddle).as(m_place)),
      col(Heading("TID_UI_LAST_MISSION").align(0.5f), Build(m_rewards, m_hints)),
      col(Build(m_replay), Button("TID_OK", "own", dismiss).name("dismiss")));
}

void BlueStarDialog::Show(const LogicSpaceBuilding& scanner) {
  m_scannerId = scanner.ObjectID;
  TitleField.SetText(ClientStaticObject::GetObjectName(&scanner), Trust::Player);
  CreateHighlighter(Root, ViewOf<ClientObject>(&scanner));
}

bool BlueStarDialog::HasNewResult() {
  return ::HasNewResult(Match(), &ClientSettingsManager::Settings::LastBlueStarMissionResultsSeen);
}

BlueStarDialog::Areas BlueStarDialog::GetArea() const {
  const LogicStarManager& match = Match();
  if (match.Searching) return Searching;
  if (match.CurrentStarId != 0) return StarFound;
  if (HasNewResult()) return LastResult;
  return GetChosenShip() ? Scan : NoShip;
}

void BlueStarDialog::OnUpdate() {
  Dialog::OnUpdate();
  const Areas area = GetArea();
  m_pages->SetShown(area);
  switch (area) {
    case Scan: m_pages->SetDim(IsAnythingUnderWay()); return ShowShip(*GetChosenShip());
    case NoShip: return ShowPreviousDesigns();
    case Searching: return m_search.Show(Match());
    case StarFound:
      m_isOut.Show(!Match().OwnShipAliveInBlueStar());
      return m_star.Show(Match().StarName, Match().CurrentStarSupernovaTimestamp);
    case LastResult: return ShowLastResult();
  }
}

// Before the search

std::vector<const LogicCapitalShip*> BlueStarDialog::GetCommitableShips() const {
  const LogicSolarSystem& system = *CurrentSolarSystem();
  std::vector<const LogicCapitalShip*> ships;
  for (const LogicCapitalShip& ship : system.SortedShips) {
    const LogicWaypointTravelComponent& travel = *ship.GetWaypointTravelComponent();
    if (ship.OwnerPlayerId == system.OwnerPlayerId && ship.DockedObjectID() == m_scannerId &&
        ship.m_data == LogicDataTables::Instance->GetBattleship() && !travel.IsPreparingToDepart() &&
        !travel.IsTravelling())
      ships.push_back(&ship);
  }
  return ships;
}

const LogicCapitalShip* BlueStarDialog::GetChosenShip() const {
  const auto ships = GetCommitableShips();
  if (ships.empty()) return nullptr;
  return ships[size_t(m_shipSelectedIdx) < ships.size() ? size_t(m_shipSelectedIdx) : 0];
}

void BlueStarDialog::OnScrollShipClicked(int step) {
  const int count = int(GetCommitableShips().size());
  if (count > 0) m_shipSelectedIdx = (m_shipSelectedIdx + step + count) % count;
}

static std::vector<std::pair<int, int>> GetModules(const LogicCapitalShip& ship) {
  std::vector<std::pair<int, int>> modules;
  for (const LogicModule& module : ship.GetModules())
    modules.push_back({module.m_data->m_dataIndex, module.FixedUpgradeLevel});
  return modules;
}

static void ShowModules(const Widget& list, const std::vector<std::pair<int, int>>& modules, float size) {
  while (list.ItemCount() > 0) Destroy(list.Item(0));
  for (const auto& [row, level] : modules)
    Add(list, FittedModule(LogicDataTables::Instance->m_lstModuleData[size_t(row)], level, size));
}

void BlueStarDialog::ShowShip(const LogicCapitalShip& ship) {
  const LogicCapitalShipData& data = *ship.GetCapitalShipData();
  const LogicEconomyManager& economy = LocalPlayer()->EconomyManager;
  const bool hasChoice = GetCommitableShips().size() > 1;
  m_previous.Show(hasChoice);
  m_next.Show(hasChoice);
  m_shipPicture.SetLook(GetShipIcon(data, ship.ShipUpgradeLevel));
  m_shipName.SetText(ship.FleetName.empty() ? Loc(data.TID) : ship.FleetName, Trust::Player);
  m_shipLevel.SetText(Loc("TID_OBJECT_NAME_WITH_LEVEL", Loc(data.TID), ship.ShipUpgradeLevel + 1));
  if (KeysChanged(m_shownModules, GetModules(ship))) ShowModules(m_modules, m_shownModules, 84);
  m_possibleRewards->ShowPossible(ship);
  m_stake.Show(!ship.GetSanctuary());
  const auto overflows = [](int reward, int stored, int storage) { return reward > 0 && stored + reward > storage; };
  m_overflow.Show(overflows(GetMaxCreditsReward(ship), economy.GetStoredBC(), economy.MaxBCStorage) ||
                  overflows(GetMaxHydrogenReward(), economy.GetStoredFuel(), economy.MaxFuelStorage));
}

/// The page stays dim until the server has answered: one press sends one ship.
void BlueStarDialog::OnSearchClicked() {
  const LogicCapitalShip* const ship = GetChosenShip();
  if (!ship) return;
  LogicMessageSearchForBlueStar search;
  search.CommittedShipId = ship->ObjectID;
  Buy(search, {LogicCommand::Price::Crystals, 0});
}

// Ships that were sent before

void BlueStarDialog::ShowPreviousDesigns() {
  if (m_designs->ItemCount() > 0) return;
  const LogicShipProductionComponent* const shipyard = CurrentSolarSystem()->GetOwnerPlayerShipyard();
  if (!shipyard) return;
  const int level = LocalPlayer()->TechManager.GetShipUnlockedLevel(*LogicDataTables::Instance->GetBattleship());
  for (const auto& design : std::views::reverse(shipyard->PredeterminedShips))
    if (design.ShipLevel == level) Make<ShipDesignItem>(m_designs->Container)->SetDesign(design);
  m_designArea.Show(m_designs->ItemCount() > 0);
}

N ShipDesignItem::View() {
  N price = row(img("icons/credits", 36), txt("", "number").size(32).as(m_price)).gap(10).pad(20, 16);
  N face =
      row(N().w(88).h(88).as(m_picture), row().gap(10).as(m_modules).grow(), price.frame("frame/button").tint("green"));
  return PurchaseGuard::Around(btn([this] { OnButtonPressed(); }, face.gap(16).pad(16, 18)))
      .frame("frame/row")
      .tint("own")
      .name("rebuild");
}

void ShipDesignItem::SetDesign(const Design& design) {
  m_design = design;
  const LogicHumanPlayer& player = *LocalPlayer();
  m_picture.SetLook(GetShipIcon(*LogicDataTables::Instance->GetBattleship(), design.ShipLevel));
  std::vector<std::pair<int, int>> modules;
  for (const int row : design.Modules) modules.push_back({row, player.TechManager.GetModuleUnlockLevel(row)});
  ShowModules(m_modules, modules, 72);
  m_price.SetText(Amount(design.GetConstructionCRCostForPlayer(player)));
}

void ShipDesignItem::OnButtonPressed() const {
  const auto make = [design = m_design]() -> CommandRef {
    const LogicSolarSystem& system = *CurrentSolarSystem();
    const auto* const shipyard = system.GetOwnerPlayerBuilding(*LogicDataTables::Instance->GetShipyard());
    const LogicHumanPlayer& player = *LocalPlayer();
    if (!shipyard) return nullptr;
    return std::make_shared<LogicCommandProduceShip>(*shipyard, design, design.GetConstructionCRCostForPlayer(player),
                                                     player);
  };
  PlaceOrder(
      {.Make = make, .Item = "bs-rebuild-ship", .CheckFirst = true, .Question = Loc("TID_BS_SCANNER_CONFIRM_REBUILD")});
}

// After the match

void BlueStarDialog::ShowLastResult() const {
  const LogicStarManager& match = Match();
  m_place.SetText(Text("#", match.LastStarScore));
  m_rewards->ShowReceived(match);
  m_replay->Offer(match.LastStarId, match.ReplayVersion == Globals().ReplayVersion);
}
