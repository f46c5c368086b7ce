#include "client/dialogs/trade/relay.h"

#include "client/player/orders.h"
#include "client/ui/hints.h"
#include "client/ui/messages.h"
#include "client/view/sector.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/pickmode.h"
#include "client/view/touch/placement.h"
#include "client/view/units.h"
#include "logic/commands/world/buildings.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/trade/transportitem.h"
#include "logic/world/components/shipmentteleportcomponent.h"
#include "logic/world/planet.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"

N ShipmentRelayDialog::StatView(Stat& stat, std::string_view icon, std::string_view text) {
  N texts = col(txt("", "number").size(42).fit(28).as(stat.Amount), txt(text, "small").fit(28));
  return col(row(img(icon, 56).tint("own"), texts.grow()).gap(20), Bar(stat.Bar).h(14).tint("own"))
      .gap(14)
      .pad(24, 16)
      .frame("frame/chip")
      .tint("edge")
      .w(0)
      .grow();
}

void ShipmentRelayDialog::Stat::Set(int part, int whole) const {
  Amount.SetText(AmountOf(part, whole));
  Bar.SetFill(Fraction(float(part), float(whole)));
}

N ShipmentRelayDialog::View() {
  const auto centre = [](float size) { return Place{{0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {}, {size, size}}; };
  N picture =
      stack(img("grand/Relay", 640).place(centre(640)), img("spacebuildings/ShipmentRelay", 250).place(centre(250)));
  N stats = row(StatView(m_sectors, "sign/hex", "TID_RELAY_MAX_SECTORS"),
                StatView(m_fragments, "icons/fragments", "TID_BS_FRAGMENTS_REWARD_TITLE"));
  N price = row(img("icons/fragments", 36), txt("", "number").ink("BluePreset_Light").as(m_price),
                img("icons/hydrogen", 36), txt("", "number").ink("PurplePreset_Light").as(m_hydroPrice));
  N face = row(img("icons/plus", 44), txt("TID_RELAY_HUD_SELECT_SECTOR", "strong").fit(28).grow(), price.gap(12));
  N add = btn([this] { OnPlusButtonClicked(); }, face.gap(24).h(116).pad(32, 0)).frame("frame/button").tint("green");
  N prompt = txt("TID_ROW_BLD_SHIPMENTRELAY_INFO", "small").wrap().align(0.5f).as(m_collectFragmentsPrompt);
  return Window("TID_UI_RELAY", picture.h(420), stats.gap(14), List(m_items, 14).h(420).grow(),
                add.name("relay-sector").as(m_add), std::move(prompt));
}

void ShipmentRelayDialog::Show(const LogicSpaceBuilding& relay) {
  m_relayId = relay.ObjectID;
  OnUpdate();
}

/// The sector that ends first stands first.
static std::vector<const LogicSector*> FindRelayedSectors(const LogicSolarSystem& system) {
  std::vector<const LogicSector*> sectors;
  for (const LogicSector& sector : system.HexGrid.Sectors)
    if (sector.ShipmentTeleportTicksRemaining > 0) sectors.push_back(&sector);
  std::ranges::stable_sort(sectors, {}, &LogicSector::ShipmentTeleportTicksRemaining);
  return sectors;
}

/// A relay that is being built for the first time relays nothing yet.
void ShipmentRelayDialog::OnUpdate() {
  Dialog::OnUpdate();
  const auto* const relay = FindObject<LogicSpaceBuilding>(m_relayId);
  const auto* const store = relay ? relay->GetLogicComponent<LogicShipmentTeleportComponent>() : nullptr;
  if (!store) return OnCancelled();
  const LogicSpaceBuildingData& data = relay->GetBuildingData();
  const int level = relay->m_upgradeLevel, limit = level < 0 ? 0 : data.TeleportShipmentMaxSectors[level];
  const int fragments = data.TeleportShipmentActivationFragments[level];
  const std::vector<const LogicSector*> sectors = FindRelayedSectors(*CurrentSolarSystem());
  const int duration = data.TeleportShipmentsDurationHr[level] * 3600 * LogicTime::TicksPerSecond;
  Sync<RelaySectorItem>(m_items->Container, sectors,
                        [&](RelaySectorItem& item, const LogicSector* sector) { item.Show(*sector, duration); });
  m_sectors.Set(int(sectors.size()), limit);
  m_fragments.Set(store->NumFragmentsStored, level < 0 ? 0 : store->GetMaxFragments());
  const bool hasRoom = std::ssize(sectors) < limit, isEnough = store->NumFragmentsStored >= fragments;
  m_add.Show(hasRoom && isEnough);
  m_collectFragmentsPrompt.Show(hasRoom && !isEnough);
  m_price.SetText(Amount(fragments));
  m_hydroPrice.SetText(Amount(LogicCommandActivateShipmentTeleport::GetActivationFuelCost(*relay)));
}

// Another sector

static void ReopenRelayWindow(int relayId) {
  EnableSectorBuildAllowVisualization(false);
  const auto* const relay = FindObject<LogicSpaceBuilding>(relayId);
  if (relay && (!ShipmentRelayDialog::Instance || ShipmentRelayDialog::Instance->Closing))
    Open<ShipmentRelayDialog>(*relay);
}

static bool OnSectorPicked(int relayId, const LogicSector& sector) {
  const bool isRelayed = sector.ShipmentTeleportTicksRemaining > 0;
  if (!sector.IsValidForShipmentTeleport()) {
    AddHUDMessage(Loc(isRelayed ? "TID_ERR_SECTOR_ALREADY_IN_RELAY" : "TID_ERR_SECTOR_NO_SHIPMENTS"), true);
    return false;
  }
  const auto make = [relayId, q = sector.q, r = sector.r]() -> CommandRef {
    const auto* const relay = FindObject<LogicSpaceBuilding>(relayId);
    const LogicSector* const target = CurrentSolarSystem()->HexGrid.GetSector(q, r);
    return relay && target ? std::make_shared<LogicCommandActivateShipmentTeleport>(*relay, *target) : nullptr;
  };
  EnableSectorBuildAllowVisualization(false);
  PlaceOrder({.Make = make, .Item = "buy_hydro_for_relay", .Sent = [relayId] { ReopenRelayWindow(relayId); }});
  return true;
}

void ShipmentRelayDialog::OnPlusButtonClicked() const {
  const auto pick = [id = m_relayId](const ClientObject& picked) {
    return OnSectorPicked(id, static_cast<const ClientSector&>(picked).Sector);
  };
  PickMode::Instance->EnterPickGameObjectMode(Loc("TID_RELAY_HUD_SELECT_SECTOR"), pick, PickMode::Sector,
                                              [id = m_relayId] { ReopenRelayWindow(id); });
  EnableSectorBuildAllowVisualization(true, &LogicSector::IsValidForShipmentTeleport);
  Instance->OnCancelled();
}

// A relayed sector

N RelaySectorItem::View() {
  N head = row(txt("", "strong").fit(28).as(m_name).grow(), img("icons/time", 30),
               txt("", "number").size(28).as(m_timeRemaining));
  N foot = row(img("icons/cargo", 36), txt("", "small").ink("white").as(m_shipments).grow(),
               txt("", "small").ink("gold").fit(28).as(m_nextDelivery));
  N texts = col(head.gap(12), txt("", "small").fit(28).as(m_outposts), Bar(m_timeBar).h(10), foot.gap(12));
  return row(texts.gap(8).grow(), WithTooltip(IconButton("icons/view", "edge", [this] { OnViewSectorButtonClicked(); }),
                                              Loc("TID_CHAT_POPUP_VIEW_LOCATION")))
      .gap(24)
      .pad(24, 16)
      .frame("frame/row")
      .tint("own");
}

/// Where shipments wait there that a relay can bring, by the rules of the simulation.
static std::vector<const LogicStaticObject*> FindOutposts(const LogicSector& sector) {
  std::vector<const LogicStaticObject*> outposts;
  for (const LogicSpaceBuilding& building : sector.SortedBuildings)
    if (building.SupportsShipments()) outposts.push_back(&building);
  for (const LogicStaticObject& object : sector.SortedPlanetsAndMoons)
    if (object.OwnerPlayerId == CurrentSolarSystem()->OwnerPlayerId) outposts.push_back(&object);
  return outposts;
}

void RelaySectorItem::Show(const LogicSector& sector, int totalTicks) {
  m_q = sector.q, m_r = sector.r;
  std::string names;
  int64_t shipments = 0;
  for (const LogicStaticObject* const outpost : FindOutposts(sector)) {
    if (const auto* const view = ViewOf<ClientObject>(outpost))
      names += (names.empty() ? "" : ", ") + view->GetSelectionAreaDisplayName();
    shipments += std::ranges::count_if(outpost->m_lstTradeJobs, &LogicTransportItem::SupportsShipmentTeleport);
  }
  const int ticks = sector.ShipmentTeleportTicksRemaining;
  m_name.SetText(sector.CalculateDisplayName(), Trust::Player);
  m_outposts.SetText(names);
  m_timeRemaining.SetText(Duration(ticks / LogicTime::TicksPerSecond));
  m_timeBar.SetFill(Fraction(float(ticks), float(totalTicks)));
  m_shipments.SetText(Loc("TID_RELAY_NUM_SHIPMENTS", shipments));
  m_shipments.SetInk(FindColour(shipments > 0 ? "white" : "RedPreset_Light"));
  m_nextDelivery.Show(shipments > 0);
  m_nextDelivery.SetText(Loc("TID_RELAY_NEXT_SHIPMENT", Duration(sector.Client_GetNextShipmentTeleportSeconds())));
}

void RelaySectorItem::OnViewSectorButtonClicked() const {
  constexpr float time = 0.25f, zoom = 0.1f;
  const LogicHexGridMap& grid = CurrentSolarSystem()->HexGrid;
  const LogicSector* const sector = grid.GetSector(m_q, m_r);
  if (!sector) return;
  if (!IsLandscape()) ShipmentRelayDialog::Instance->OnCancelled();
  SolarSystemCamera& camera = *SolarSystemCamera::Instance.Get();
  camera.InterpolateTo(camera.FindViewOf(ToWorld(sector->GetCenterPosition(grid)), zoom), time);
  camera.ZoomInterpolateTo(zoom, time, false);
}
