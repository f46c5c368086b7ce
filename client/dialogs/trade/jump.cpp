#include "client/dialogs/trade/jump.h"

#include "client/player/orders.h"
#include "client/player/queries.h"
#include "client/player/spendbutton.h"
#include "client/ui/commondialogs.h"
#include "client/view/spacebuilding.h"
#include "client/view/transitions.h"
#include "logic/core/datatables.h"
#include "logic/missions/whitestar.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/mining/miningcomponent.h"
#include "logic/ships/shipdata.h"
#include "logic/world/spacebuildingdata.h"

static const LogicSpaceBuilding* FindGate(const LogicCapitalShip& ship) {
  return FindObject<LogicSpaceBuilding>(ship.DockedObjectID());
}

static bool IsAtWhiteStarScanner(const LogicCapitalShip& ship) {
  const LogicSpaceBuilding* const gate = FindGate(ship);
  return gate && gate->m_data == LogicDataTables::Instance->GetWhiteStarScanner();
}

static bool IsAtRedStarScanner(const LogicCapitalShip& ship) {
  const LogicSpaceBuilding* const gate = FindGate(ship);
  return gate && LogicCommandActivateStargate::IsHeadingToRedStar(*gate);
}

static bool IsBattleship(const LogicCapitalShip& ship) {
  return ship.m_data == LogicDataTables::Instance->GetBattleship();
}

static int GetNumBattleshipsWanted() {
  return LogicCommandActivateStargate::GetNumBattleshipsWanted(LocalPlayer()->RedStarManager);
}

std::shared_ptr<LogicCommandActivateStargate> MakeJump(const std::vector<LogicCapitalShip*>& ships) {
  const LogicSpaceBuilding* const gate = ships.empty() ? nullptr : FindGate(*ships[0]);
  const auto* const view = ViewOf<ClientSpaceBuilding>(gate);
  int64_t target = view ? view->GetJumpSystemId() : 0;
  if (target == -1) target = ships[0]->HomeSystemID;
  if (target == 0 || target == -1) return nullptr;
  return std::make_shared<LogicCommandActivateStargate>(ships, false, target,
                                                        LogicCommandActivateStargate::IsHeadingToRedStar(*gate),
                                                        CurrentSolarSystem()->IsRedStar(), *gate);
}

N JumpDialog::View() {
  const auto toggle = [](std::string_view label, Ref<Checkbox>& checkbox) {
    return WithSwitch(txt(label, "strong").fit(28), checkbox);
  };
  N prompt = row(img("RadialIcon_Jump", 96).tint("own"), txt().wrap().as(m_prompt).grow()).gap(24).pad(0, 12);
  N limits = txt("", "small").wrap().off().as(m_limits);
  return Window("TID_UI_JUMP", std::move(prompt), std::move(limits),
                toggle("TID_UI_ALL_SHIPS", m_jumpAll).name("all").as(m_jumpAllArea),
                toggle("TID_UI_FOLLOW", m_follow).name("follow"), SpendFuelButton(m_jump, "TID_UI_JUMP"));
}

void JumpDialog::Show(const LogicCapitalShip& ship) {
  m_shipId = ship.ObjectID;
  const bool jumpsAlone = CurrentSolarSystem()->IsWhiteStar() || IsAtWhiteStarScanner(ship);
  m_jumpAllArea.Show(!jumpsAlone);
  m_jumpAll->SetChecked(!jumpsAlone, true);
  m_jump->IsSpendValidCallback = [this] { return CheckValidity(); };
  m_jump->SpendSuccessCallback = [] {
    if (Instance && !Instance->Closing) Instance->DoJumpNow();
  };
}

void JumpDialog::OnUpdate() {
  const std::vector<LogicCapitalShip*> ships = GetAllJumpingShips();
  if (ships.empty()) return OnCancelled();
  m_prompt.SetText(ships.size() > 1 ? Loc("TID_JUMP_DLG_INFO_ALL", ships.size()) : Loc("TID_JUMP_DLG_INFO_SINGLE"));
  m_jump->SetPrice(LogicCommandActivateStargate::GetFuelCost(ships), "jump_ship");
  const std::string limits = DescribeLimits(*ships[0]);
  m_limits.Show(!limits.empty());
  m_limits.SetText(limits);
}

/// How many may go where this one goes, or when the next one may come back.
std::string JumpDialog::DescribeLimits(const LogicCapitalShip& ship) {
  const LogicGlobals& g = Globals();
  if (const auto& star = LocalPlayer()->WhiteStarInfo; star && IsAtWhiteStarScanner(ship))
    return Loc("TID_JUMP_DLG_WHITE_STAR", star->GetNumBattleshipsWanted(), star->GetNumOtherShipsWanted());
  if (IsAtRedStarScanner(ship)) return Loc("TID_JUMP_DLG_RED_STAR", GetNumBattleshipsWanted());
  const int wait = IsBattleship(ship) ? g.WSJumpBSTimeCooldown : g.WSJumpOtherTimeCooldown;
  return CurrentSolarSystem()->IsWhiteStar() && wait > 0 ? Loc("TID_JUMP_DLG_FROM_WHITE_STAR", Duration(wait)) : "";
}

/// None when the ship has left the gate. Of all battleships, only as many go as a red star takes.
std::vector<LogicCapitalShip*> JumpDialog::GetAllJumpingShips() const {
  auto* const selected = FindObject<LogicCapitalShip>(m_shipId);
  if (!selected || !FindGate(*selected)) return {};
  if (!m_jumpAll->IsChecked()) return {selected};
  const LogicSolarSystem& system = *CurrentSolarSystem();
  std::vector<LogicCapitalShip*> ships;
  for (LogicCapitalShip& ship : system.SortedShips)
    if (ship.DockedObjectID() == selected->DockedObjectID() && ship.OwnerPlayerId == LocalPlayer()->Id &&
        !ship.GetCapitalShipData()->IsDrone && !(ship.IsDisabled() && system.IsYellowStar()))
      ships.push_back(&ship);
  if (!IsAtRedStarScanner(*selected)) return ships;
  std::ranges::stable_partition(ships, [=](const auto* ship) { return ship == selected; });
  int wanted = GetNumBattleshipsWanted();
  std::erase_if(ships, [&](const auto* ship) { return IsBattleship(*ship) && wanted-- <= 0 && ship != selected; });
  return ships;
}

// The jump

/// Where cargo would be lost, the player is asked first.
bool JumpDialog::CheckValidity() {
  const std::vector<LogicCapitalShip*> ships = GetAllJumpingShips();
  const auto jump = MakeJump(ships);
  if (!jump || !CheckCommandValidity(*jump)) return false;
  m_agreedShips = jump->m_ships;
  const std::string_view warning = GetJumpWarning();
  if (warning.empty()) return true;
  ShowConfirmDialog(Loc(warning), [price = jump->m_fuelCost, go = m_jump->SpendSuccessCallback](std::string_view) {
    ConfirmFuelSpend(price, go, "jump_ship");
  });
  return false;
}

static bool HasAnyCargo(const LogicCapitalShip& ship) {
  const auto* const miner = ship.GetLogicComponent<LogicMiningComponent>();
  return (miner && miner->CarriedHydrogenFP > 0) || !ship.m_lstCarriedJobs.empty();
}

std::string_view JumpDialog::GetJumpWarning() const {
  for (const LogicCapitalShip* const ship : GetAllJumpingShips()) {
    if (IsAtWhiteStarScanner(*ship) ? HasAnyCargo(*ship) : ship->HasShipments())
      return IsAtWhiteStarScanner(*ship) ? "TID_JUMP_CONFIRM_WS_CARGO_LOST" : "TID_JUMP_TRADE_ITEMS_LOST_CONFIRM";
  }
  return "";
}

void JumpDialog::DoJumpNow() {
  std::vector<LogicCapitalShip*> ships = GetAllJumpingShips();
  std::erase_if(ships,
                [&](const LogicCapitalShip* ship) { return !std::ranges::count(m_agreedShips, ship->ObjectID); });
  const auto jump = MakeJump(ships);
  if (!jump) return;
  jump->m_follow = m_follow->IsChecked();
  if (!SendOrder(jump)) return;
  OnCancelled();
  if (jump->m_follow && Globals().FollowJumpShipImmediately) StartTransitionToSolarSystem(jump->m_targetSolarSystemId);
}
