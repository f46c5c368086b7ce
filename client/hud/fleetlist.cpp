#include "client/hud/fleetlist.h"

#include "client/dialogs/chat/window.h"
#include "client/dialogs/shipdesign.h"
#include "client/hud/hud.h"
#include "client/player/queries.h"
#include "client/ui/layer.h"
#include "client/ui/texts.h"
#include "client/view/ship.h"
#include "client/view/transitions.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/shipdata.h"

using ShipInfo = LogicPlayerShipInventory::PlayerShipInfo;

N FleetDisplayHUD::View() {
  const auto toggle = [this] { m_list.Press<ShipListPopup>(Root, [](ShipListPopup&) {}); };
  N face = row(img("icons/ships", 36).tint("snow"), txt("", "number").size(28).as(m_capacity));
  return btn(toggle, face.gap(10).h(88).pad(18, 0)).frame("frame/button").tint("edge");
}

void FleetDisplayHUD::OnUpdate() {
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!player) return;
  const int used = player->EconomyManager.ShipSlotsUsed, most = player->EconomyManager.MaxFleetSlots;
  m_capacity.SetText(most > 0 ? AmountOf(used, most) : Amount(used));  // without a shipyard there are no slots
}

N ShipListPopup::View() { return Box(620, List(m_list)); }

namespace {
/// The kinds of stars, in the order of the list.
enum Stars { Home, RedStar, WhiteStar, BlueStar, Elsewhere, NumPlaces };
}  // namespace
static constexpr struct {
  const char *Picture, *Name;
} c_places[] = {{"Stars/YellowStar", "TID_HOME_STAR"},
                {"Stars/RedStar", "TID_RED_STAR"},
                {"Stars/WhiteStar", "TID_WHITE_STAR"},
                {"Stars/BlueStar", "TID_BLUE_STAR"},
                {"Stars/YellowStar", "TID_OTHER_STARS"}};

static Stars FindStar(const ShipInfo& ship, const LogicHumanPlayer& player) {
  const int64_t star = ship.ShipSystemId;
  if (star == player.HomeSolarSystemId) return Home;
  if (star == player.RedStarManager.CurrentStarId) return RedStar;
  if (player.WhiteStarInfo && star == player.WhiteStarInfo->StarID) return WhiteStar;
  return star == player.BlueStarManager.CurrentStarId ? BlueStar : Elsewhere;
}

void ShipListPopup::OnUpdate() {
  PopupBase::OnUpdate();
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!player) return;
  ShowShips(*player);
  ShowStates();
  constexpr float frame = 72;  // and the gap to the button
  const float room = OwnerTransform.GetRect().lo.y - frame;
  m_list->Root.SetSize({-1, std::min(m_list->Container.GetRect().Size().y, room)});
}

void ShipListPopup::ShowShips(const LogicHumanPlayer& player) {
  const std::vector<ShipInfo>& ships = player.ShipInventory.AllShips;
  if (std::ranges::equal(m_shown, ships, &ShipInfo::IsEqualTo)) return;
  m_shown = ships;
  m_states.clear();
  m_list->DeleteAllItems();
  for (int place = Home; place < NumPlaces; ++place) {
    bool hasTitle = false;
    for (const ShipInfo& ship : ships) {
      if (FindStar(ship, player) != place) continue;
      if (!std::exchange(hasTitle, true))
        Add(m_list->Container, row(img(c_places[place].Picture, 48), Heading(c_places[place].Name).grow()).gap(12));
      AddShip(ship);
    }
  }
}

void ShipListPopup::AddShip(const ShipInfo& ship) {
  const LogicCapitalShipData& data = LogicDataTables::Instance->m_lstShipData.at(ship.ShipType);
  const int level = LocalPlayer()->TechManager.GetShipUnlockedLevel(data);
  Widget name, state;
  N texts = col(txt("", "strong").size(30).fit(28).as(name), txt("", "small").fit(24).off().as(state)).gap(2);
  const auto go = [this, ship] {
    GoToShip(ship);
    ClosePopup();
    if (!IsLandscape()) ChatWindow::Instance->Close();  // it lies over the ship
  };
  N picture = row(gap(), img(GetShipIcon(data, level), 36), gap()).w(60).h(60);
  constexpr int noKey = 255;
  N face = row(std::move(picture), texts.grow()).gap(16).pad(16, 6);
  if (ship.KeyShortcut != noKey) face.add(txt(std::to_string(ship.KeyShortcut), "number").size(28));
  Add(m_list->Container, btn(go, std::move(face)).frame("frame/row").tint("own"));
  name.SetText(ship.ShipCustomName.empty() ? Loc(data.TID) : ship.ShipCustomName, Trust::Player);
  m_states.push_back({ship.ShipSystemId, ship.ObjectID, state});
}

/// Of the ships in the shown star: where they are, and what they do.
void ShipListPopup::ShowStates() const {
  const LogicSolarSystem* const system = CurrentSolarSystem();
  for (const auto& [star, id, text] : m_states) {
    const bool isShown = system && system->SolarSystemID == star;
    auto* const ship = isShown ? ViewOf<ClientCapitalShip>(FindObject<LogicCapitalShip>(id)) : nullptr;
    const Status status = ship ? ship->GetSelectionAreaDescription() : Status();
    text.Show(!status.Text.empty());
    text.SetText(status.Seconds < 0 ? status.Text : Text(status.Text, "  ", Duration(status.Seconds)));
  }
}
