#include "client/dialogs/replays/timeline.h"

#include "client/dialogs/shipdesign.h"
#include "client/player/purchaseguard.h"
#include "client/player/queries.h"
#include "client/ui/hints.h"
#include "client/ui/pieces.h"
#include "logic/commands/jumps/stargate.h"
#include "logic/commands/modules/modules.h"
#include "logic/commands/world/ships.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/shipdata.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/simulation.h"

// Hours beside the present

static constexpr float c_hour = 3600, c_span = 48 * c_hour, c_back = -12 * c_hour;
static const Input s_first("first");

N TimeLine::View() {
  return stack(N().frame("frame/hours").as(m_hours), N().frame("frame/mark").as(m_now), stack().as(m_orders),
               img("timeline/shown", 56).as(m_shown))
      .h(56);
}

void TimeLine::PlaceMark(const Widget& mark, float time) const {
  const float share = (time - m_start) / c_span;
  const vec2 at{share, 0.5f};
  mark.Show(share >= 0 && share <= 1);
  mark.SetPlace({at,
                 at,
                 {0.5f, 0.5f},
                 {},
                 mark == m_now     ? vec2{5, 44}
                 : mark == m_shown ? vec2{56, 56}
                                   : vec2{30, 30}});
}

void TimeLine::ShowTime(float seconds) {
  m_time = seconds;
  m_start = std::clamp(c_back, seconds - c_span, seconds);
}

void TimeLine::OnUpdate() {
  m_hours.Set(s_first, std::fmod(c_span - m_start / c_hour, 6.f));
  PlaceMark(m_now, 0);
  PlaceMark(m_shown, m_time);
  while (m_orders.ItemCount() > m_orderTimes.size()) Destroy(m_orders.Item(0));
  while (m_orders.ItemCount() < m_orderTimes.size()) Add(m_orders, img("timeline/order", 30));
  for (size_t i = 0; i < m_orderTimes.size(); ++i) PlaceMark(m_orders.Item(i), m_orderTimes[i]);
}

// An order

/// The first one stands for all that jump together. A rocket's order is for no ship.
static int GetShipId(const LogicCommand& order) {
  if (const auto* const move = dynamic_cast<const LogicSetStaticObjectWaypointCommand*>(&order)) return move->m_fleetId;
  if (const auto* const activation = dynamic_cast<const LogicCommandActivateModule*>(&order))
    return activation->m_fleetId;
  const auto* const jump = dynamic_cast<const LogicCommandActivateStargate*>(&order);
  return jump && !jump->m_ships.empty() ? jump->m_ships[0] : -1;
}

/// From the player's own list: in the time that he looks at, the ship may be gone.
static const LogicPlayerShipInventory::PlayerShipInfo* FindShip(const LogicCommand& order) {
  const auto& ships = LocalPlayer()->ShipInventory.AllShips;
  const auto ship = std::ranges::find_if(ships, [&, id = GetShipId(order)](const auto& own) {
    return own.ObjectID == id && own.ShipSystemId == CurrentSolarSystem()->SolarSystemID;
  });
  return ship == ships.end() ? nullptr : &*ship;
}

N ScheduledOrderItem::View() {
  N texts = col(txt("", "strong").size(30).fit(28).as(m_title), txt("", "small").fit(28).as(m_description));
  N done = row(img("icons/check", 32), txt("TID_TIME_MACHINE_ORDER_DONE", "small").ink("green")).gap(8).tint("green");
  N cancel = PurchaseGuard::Around(IconButton("icons/delete", "edge", [this] { OnCancelPressed(); }));
  return row(stack(N().w(48).h(48).as(m_picture)).w(48), texts.gap(2).grow(), txt("", "number").size(28).as(m_time),
             done.off().as(m_done),
             txt("TID_TIME_MACHINE_ORDER_REFUSED", "small").ink("RedPreset_Light").off().as(m_refused),
             WithTooltip(std::move(cancel), Loc("TID_UI_CANCEL")).name("cancel-order").as(m_cancel))
      .gap(20)
      .h(96)
      .pad(20, 4)
      .frame("frame/row")
      .tint("own");
}

void ScheduledOrderItem::Show(const CommandRef& order) {
  if (std::exchange(m_order, order) == order) return;
  m_isCancelled = false;
  PurchaseGuard::OnReplaced(m_cancel);  // when one goes, the next takes its row
  const auto [title, description] = order->client_GetScheduledCommandDisplayInfo(*CurrentSolarSystem());
  m_title.SetText(title, Trust::None);
  m_description.SetText(description, Trust::None);
  const auto* const ship = FindShip(*order);
  m_picture.Show(ship);
  if (!ship) return;
  const LogicCapitalShipData& data = LogicDataTables::Instance->m_lstShipData.at(ship->ShipType);
  m_picture.SetLook(GetShipIcon(data, LocalPlayer()->TechManager.GetShipUnlockedLevel(data)));
  m_title.SetText(ship->ShipCustomName.empty() ? Loc(data.TID) : ship->ShipCustomName, Trust::None);
}

void ScheduledOrderItem::OnUpdate() {
  const LogicSolarSystem& star = *CurrentSolarSystem();
  if (!star.m_tickConfig) return;
  const auto& [start, lastTick, period, preparation] = *star.m_tickConfig;
  const int seconds = (m_order->ScheduledSubtickOrTick - lastTick) * period;
  const bool isDone = seconds < 1, isLong = seconds >= 3600;
  m_done.Show(isDone && !m_order->client_IsRefused);
  m_refused.Show(isDone && m_order->client_IsRefused);
  m_time.Show(!isDone);
  m_time.SetText("+ " + Decimal(seconds / (isLong ? 3600. : 60.), 1) +
                 Loc(isLong ? "TID_HOUR_ABBREVIATION" : "TID_MINUTE_ABBREVIATION"));
  Root.SetAlpha(m_isCancelled ? 0.25f : isDone ? 0.6f : 1);
}

/// It goes with the next list of the server.
void ScheduledOrderItem::OnCancelPressed() {
  if (std::exchange(m_isCancelled, true)) return;
  LogicMessageRemoveFutureCommand request;
  request.FutureCommand = m_order;
  request.SolarSystemId = CurrentSolarSystem()->SolarSystemID;
  ClientApplication::Instance->SendMessageToServer(request);
  OnCancelled(m_order->ScheduledSubtickOrTick);
}
