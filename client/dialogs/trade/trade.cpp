#include "client/dialogs/trade/trade.h"

#include "client/player/orders.h"
#include "client/player/pending.h"
#include "client/player/purchaseguard.h"
#include "client/player/queries.h"
#include "client/ui/messages.h"
#include "client/view/highlighter.h"
#include "client/view/ship.h"
#include "client/view/spacebuilding.h"
#include "client/view/touch/selection.h"
#include "engine/base/utf.h"
#include "engine/ui/stage.h"
#include "logic/commands/cargo/shipments.h"
#include "logic/core/datatables.h"
#include "logic/missions/artifactdata.h"
#include "logic/players/humanplayer.h"
#include "logic/world/components/relicgenerationcomponent.h"
#include "net/client/clientutils.h"

N TradeDialog::View() {
  const auto column = [](std::string_view text, std::function<void()> click, Widget& widget) {
    return btn(std::move(click), txt(text, "small").ink("cyan").as(widget)).each().pad(8, 4);
  };
  N sorting = row(column(
                      "TID_TRADE_DLG_DISTANCE_COLUMN", [this] { SortByDestination(); }, m_byDestination),
                  gap(),
                  column(
                      "TID_TRADE_DLG_REWARD_COLUMN", [this] { SortByReward(); }, m_byReward),
                  N().w(62));  // where the rows have their check mark
  N timer = row(img("icons/time", 32).tint("mist"), txt("", "small").as(m_timer)).gap(10).as(m_timerArea);
  N outpost = row(txt("", "head").fit(28).as(m_outpost).grow(), std::move(timer)).gap(16);
  N cargo = row(txt("", "head").fit(28).as(m_cargo).grow(), txt("", "number").size(30).as(m_capacity)).gap(16);
  N offer = row(gap(), txt("TID_TRADE_DLG_REFRESH", "strong"), img("icons/crystals", 36),
                txt("", "number").as(m_refreshPrice), gap());
  N refresh = PurchaseGuard::Around(btn([this] { OnRefreshJobsNowClicked(); }, offer.gap(12).h(80).pad(20, 0)));
  return Window("TID_OBJECT_ACTION_TRADE_JOBS", std::move(outpost),
                txt("", "small").wrap().ink("gold").off().as(m_note), sorting.as(m_sorting),
                txt("", "small").align(0.5f).off().as(m_none), List(m_waiting).grow(), std::move(cargo), List(m_loaded),
                refresh.frame("frame/button").tint("green").name("refresh").off().as(m_refresh));
}

void TradeDialog::Show(const LogicStaticObject& owner, const LogicCapitalShip* transport) {
  m_ownerId = owner.ObjectID;
  m_transportId = transport ? transport->ObjectID : -1;
  SetTitles(owner);
  Highlight();
}

/// A ship stands for the place where it is docked.
bool TradeDialog::IsAbout(const LogicGameObject& object) const {
  const auto* const ship = dynamic_cast<const LogicCapitalShip*>(&object);
  return m_ownerId == (ship ? ship->DockedObjectID() : object.ObjectID);
}

/// A wide screen shows the transport, or where one is missing.
void TradeDialog::Highlight() const {
  const auto* const transport = FindObject<LogicGameObject>(m_transportId);
  CreateHighlighter(Root, ViewOf<ClientObject>(transport ? transport : FindObject<LogicGameObject>(m_ownerId)));
}

static bool HasRoomFor(int numShipments, const LogicStaticObject& owner) {
  const size_t waiting = TradeCommandManager::Instance.GetAllJobsForStaticObject(owner).size();
  return int(waiting) + numShipments <= owner.GetMaxShipments();
}

/// Whose shipments these are, or why no new ones come. Its line stays when there is nothing to tell: the shipments
/// below must not move from under the finger.
void TradeDialog::ShowNote(const LogicStaticObject& owner) const {
  std::string text;
  if (IsOtherPlayerShipments) {
    const auto& players = CurrentSolarSystem()->m_lstAllPlayersInThisSystem;
    const auto player = players.find(owner.OwnerPlayerId);
    if (player != players.end()) text = Escape(player->second->PlayerName) + ": ";
    text += Loc("TID_TRADE_DLG_OTHER_PLAYER_SHIPMENTS_HINT");
  } else if (owner.m_jobRefreshEnabled) {
    if (!owner.CanGenerateShipmentsBecauseOfArtifacts()) text = Loc("TID_TRADE_DLG_NO_REFRESH_ARTIFACT");
    else if (!HasRoomFor(1, owner)) text = Loc("TID_CMD_FAIL_CANNOT_UNLOAD_SHIPMENT");
  }
  m_note.SetText(text.empty() ? " " : text);
}

void TradeDialog::SetTitles(const LogicStaticObject& owner) {
  const LogicSolarSystem& system = *CurrentSolarSystem();
  const bool isHome = !system.IsRedStar() && !system.IsWhiteStar();
  IsOtherPlayerShipments = isHome && owner.OwnerPlayerId != LocalPlayer()->Id;
  if (!isHome) TitleField.SetTextId(system.IsRedStar() ? "TID_TRADE_DLG_TITLE_REDSTAR" : "TID_RELIC_DLG_TITLE");
  m_none.SetTextId(system.IsRedStar()     ? "TID_NO_SHIPMENTS_RED_STAR"
                   : system.IsWhiteStar() ? "TID_NO_SHIPMENTS_WHITE_STAR"
                                          : "TID_NO_SHIPMENTS_INFO");
  m_note.Show(isHome);
  m_sorting.Show(isHome);
  m_byReward.SetTextId(IsOtherPlayerShipments ? "TID_TRADE_DLG_COMISSION_COLUMN" : "TID_TRADE_DLG_REWARD_COLUMN");
  m_refresh.Show(isHome && !IsOtherPlayerShipments && Globals().ShipmentRefreshEnable);
}

void TradeDialog::OnUpdate() {
  Dialog::OnUpdate();
  const auto* const owner = FindObject<LogicStaticObject>(m_ownerId);
  if (!owner) return OnCancelled();
  const int before = m_transportId;
  ChooseTransport(*owner);
  if (m_transportId != before) Highlight();
  ShowNote(*owner);
  const auto* const transport = FindObject<LogicCapitalShip>(m_transportId);
  ShowOrder();
  ShowWaiting(*owner, transport);
  ShowLoaded(*owner, transport);
  DivideRoom(transport);
  ShowRefresh(*owner);
  m_none.Show(m_waiting->ItemCount() + m_loaded->ItemCount() == 0);
  if (const Ref<JobItem> row = std::exchange(m_next, nullptr)) row->Move();
}

/// The selected one, if it is here. Else the one before, or any other.
void TradeDialog::ChooseTransport(const LogicStaticObject& owner) {
  const auto fits = [&](const LogicCapitalShip& ship) {
    return ship.DockedObjectID() == owner.ObjectID && ship.IsTransportFleet() &&
           ship.OwnerPlayerId == LocalPlayer()->Id;
  };
  const auto* const selected = Selected().GetSingle<ClientCapitalShip>();
  if (selected && fits(selected->Ship)) m_transportId = selected->Ship.ObjectID;
  if (const auto* const current = FindObject<LogicCapitalShip>(m_transportId); current && fits(*current)) return;
  m_transportId = -1;
  for (const LogicCapitalShip& ship : CurrentSolarSystem()->SortedShips)
    if (fits(ship)) return void(m_transportId = ship.ObjectID);
}

// The lists: here, on board, elsewhere

static std::string GetDestinationName(const LogicStaticObject* destination) {
  const std::string name = ClientStaticObject::GetObjectName(destination);
  const bool isNamedStation = ViewOf<ClientSpaceBuilding>(destination) && !destination->m_customName.empty();
  return isNamedStation ? Loc("TID_TRADE_STATION_NAME", name) : Escape(name);
}

static JobItem::Job Describe(const LogicTransportItem& item, const LogicStaticObject& outpost, bool isCommission) {
  const LogicSolarSystem& system = *CurrentSolarSystem();
  JobItem::Job job{.Item = item};
  if (item.IsArtifactOrRelic()) return job;
  const auto* const destination = FindObject<LogicStaticObject>(item.ShipmentDestinationObjectId);
  job.Destination = GetDestinationName(destination);
  job.Reward = isCommission ? system.GetComission(item) : item.ShipmentReward;
  if (destination)
    job.Distance = ClientUtils::GetClientDisplayedRange(
        LogicVector2::distance(outpost.GetDockPosition(0), destination->GetDockPosition(0)));
  return job;
}

static int CountSlots(const std::vector<LogicTransportItem>& jobs) {
  int slots = 0;
  for (const LogicTransportItem& job : jobs) slots += job.GetSlotsUsed();
  return slots;
}

static int GetTotalSlots(const LogicCapitalShip& transport) {
  int used = 0, total = 0;
  transport.GetTradeJobCapacity(used, total);
  return total;
}

static bool Holds(const auto& jobs, const LogicTransportItem& item) {
  return std::ranges::any_of(jobs, [&](const auto& job) { return *job == item; });
}

void TradeDialog::ShowWaiting(const LogicStaticObject& owner, const LogicCapitalShip* transport) {
  const TradeCommandManager& orders = TradeCommandManager::Instance;
  const int free = transport ? GetTotalSlots(*transport) - CountSlots(orders.GetAllJobsForShip(*transport)) : 0;
  std::vector<JobItem::Job> jobs;
  for (const LogicTransportItem& item : orders.GetAllJobsForStaticObject(owner)) {
    jobs.push_back(Describe(item, owner, IsOtherPlayerShipments));
    jobs.back().IsPending = !Holds(owner.m_lstTradeJobs, item);
    jobs.back().IsAvailable = transport && item.GetSlotsUsed() <= free;
  }
  const auto isBefore = [](const JobItem::Job& a, const JobItem::Job& b) {
    if (a.Item.IsArtifactButNotRelic() || b.Item.IsArtifactButNotRelic())
      return a.Item.IsArtifactButNotRelic() > b.Item.IsArtifactButNotRelic();
    const auto reward = [](const JobItem::Job& job) {
      return std::pair(job.Item.ShipmentResourceType, job.Item.ShipmentReward);
    };
    const auto& [first, second] = s_order.IsDescending ? std::tie(b, a) : std::tie(a, b);
    if (s_order.Key == ByDistance) return first.Distance < second.Distance;
    if (s_order.Key == ByReward) return reward(first) < reward(second);
    return ComesBefore(first.Destination, second.Destination);
  };
  std::ranges::stable_sort(jobs, isBefore);
  Sync<JobItem>(m_waiting->Container, jobs, [](JobItem& row, const JobItem::Job& job) { row.SetJob(job); });
  const std::string count = "  " + std::to_string(jobs.size()) + "/" + std::to_string(owner.GetMaxShipments());
  m_outpost.SetText(Escape(ClientStaticObject::GetObjectName(&owner)) +
                    (CurrentSolarSystem()->IsRedStar() ? "" : count));
}

/// What came last lies on top.
void TradeDialog::ShowLoaded(const LogicStaticObject& owner, const LogicCapitalShip* transport) {
  std::vector<JobItem::Job> jobs;
  m_cargo.SetTextId(transport ? "TID_TRADE_DLG_TRANSPORT_IN_ORBIT" : "TID_TRADE_DLG_NO_TRANSPORT_IN_ORBIT");
  m_capacity.Show(transport);
  if (transport) {
    const std::vector<LogicTransportItem> cargo = TradeCommandManager::Instance.GetAllJobsForShip(*transport);
    for (const LogicTransportItem& item : cargo | std::views::reverse) {
      jobs.push_back(Describe(item, owner, IsOtherPlayerShipments));
      jobs.back().IsLoaded = true;
      jobs.back().IsPending = !Holds(transport->m_lstCarriedJobs, item);
    }
    const int used = CountSlots(cargo), total = GetTotalSlots(*transport);
    m_capacity.SetText(Loc("TID_TRADE_DLG_USED_STORAGE", used, total));
    m_capacity.SetInk(FindColour(used > total ? "RedPreset_Light" : "BluePreset_Light"));
  }
  Sync<JobItem>(m_loaded->Container, jobs, [](JobItem& row, const JobItem::Job& job) { row.SetJob(job); });
}

/// All that fits aboard has room in up to half of the window, loaded or not: nothing moves when it comes.
void TradeDialog::DivideRoom(const LogicCapitalShip* transport) const {
  constexpr float row = 104, upright = 890, leastForWaiting = 560, mostUpright = 5 * row;
  const float half = IsLandscape() ? Root.GetRect().Size().y / 2 : mostUpright;
  const float cargo = std::min(float(transport ? GetTotalSlots(*transport) : 0) * row, half);
  m_loaded->Root.SetSize({-1, cargo});
  m_waiting->Root.SetSize({-1, std::max(upright - cargo, leastForWaiting)});
}

// Sorting

/// By distance up and down, then by name.
void TradeDialog::SortByDestination() {
  if (s_order.Key != ByReward && !s_order.IsDescending) s_order.IsDescending = true;
  else s_order = {s_order.Key == ByDistance ? ByName : ByDistance};
}

void TradeDialog::SortByReward() { s_order = {ByReward, s_order.Key == ByReward && !s_order.IsDescending}; }

void TradeDialog::ShowOrder() const {
  const bool isByReward = s_order.Key == ByReward;
  const char* const arrow = s_order.IsDescending ? " \u25bc" : " \u25b2";
  m_byDestination.SetText(
      Loc(s_order.Key == ByName ? "TID_TRADE_DLG_DESTINATION_COLUMN" : "TID_TRADE_DLG_DISTANCE_COLUMN") +
      (isByReward ? "" : arrow));
  m_byReward.SetText(Loc(IsOtherPlayerShipments ? "TID_TRADE_DLG_COMISSION_COLUMN" : "TID_TRADE_DLG_REWARD_COLUMN") +
                     (isByReward ? arrow : ""));
}

// Orders

void TradeDialog::LoadJob(const LogicTransportItem& shipment, bool isPending) {
  const auto* const owner = FindObject<LogicStaticObject>(m_ownerId);
  const auto* const transport = FindObject<LogicCapitalShip>(m_transportId);
  TradeCommandManager& orders = TradeCommandManager::Instance;
  if (!transport) return Refuse("TID_TRADE_DLG_BRING_TRANSPORT");
  if (!owner || shipment.IsRelic) return;
  const std::vector<LogicTransportItem> cargo = orders.GetAllJobsForShip(*transport);
  if (CountSlots(cargo) + shipment.GetSlotsUsed() > GetTotalSlots(*transport))
    return Refuse("TID_TRADE_DLG_NOT_ENOUGH_CAPACITY");
  const auto isOnItsWay = [&](const LogicTransportItem& item) {
    return item.IsArtifactOrRelic() && !Holds(transport->m_lstCarriedJobs, item);
  };
  if (Globals().ClientCheckForDoubleArtifactLoad && shipment.IsArtifactOrRelic() &&
      std::ranges::any_of(cargo, isOnItsWay))
    return Refuse("TID_MUST_WAIT_UNTIL_ARTIFACT_LOADS");
  const auto order = std::make_shared<LogicLoadJobOnFleetCommand>(*transport, *owner, shipment);
  order->SkipSolarSystemValidationOnClient = isPending;
  if (SendOrder(order)) orders.OnShipmentLoaded(m_transportId, m_ownerId, shipment);
}

void TradeDialog::UnloadJob(const LogicTransportItem& shipment, bool isPending) {
  const auto* const owner = FindObject<LogicStaticObject>(m_ownerId);
  const auto* const transport = FindObject<LogicCapitalShip>(m_transportId);
  TradeCommandManager& orders = TradeCommandManager::Instance;
  if (!owner || !transport || shipment.IsRelic) return;
  const int most = owner->GetMaxShipments() * Globals().ShipmentAllowOverloadFactor / 100;
  if (int(orders.GetAllJobsForStaticObject(*owner).size()) >= most)
    return Refuse("TID_CMD_FAIL_CANNOT_UNLOAD_SHIPMENT");
  const auto order = std::make_shared<LogicUnloadJobFromFleetCommand>(*transport, *owner, shipment);
  order->SkipSolarSystemValidationOnClient = isPending;
  if (SendOrder(order)) orders.OnShipmentUnloaded(m_transportId, m_ownerId, shipment);
}

// New shipments

static int GetRefreshPrice(const LogicStaticObject& owner) {
  using Refresh = LogicRefreshTradeJobsNowCommand;
  return Refresh::GetRefreshCost(Refresh::CalculateCreditYield(owner), *LocalPlayer());
}

void TradeDialog::ShowRefresh(const LogicStaticObject& owner) {
  const LogicSolarSystem& system = *CurrentSolarSystem();
  const auto* const relics = owner.GetLogicComponent<LogicRelicGenerationComponent>();
  std::string time;
  if (owner.m_jobRefreshEnabled && owner.CanGenerateShipmentsBecauseOfArtifacts())
    time = Duration(system.GetNumSecondsForNextJobsRefresh());
  else if (system.IsWhiteStar() && relics)
    time = Loc("TID_MORE_RELICS_TIMER") + " " +
           Duration(system.client_ConvertTicksToRemainingTimeInSeconds(relics->m_ticksRemainingForNextRelic));
  m_timerArea.Show(!time.empty());
  m_timer.SetText(time);
  if (m_refresh.Shown()) m_refreshPrice.SetText(Amount(GetRefreshPrice(owner)));
}

void TradeDialog::OnRefreshJobsNowClicked() {
  const auto* const owner = FindObject<LogicStaticObject>(m_ownerId);
  if (!owner) return;
  if (!HasRoomFor(1, *owner)) return Refuse("TID_CMD_FAIL_CANNOT_UNLOAD_SHIPMENT");
  const bool losesOthers = !HasRoomFor(Globals().ManualShipmentRefreshPeriods, *owner);
  const auto make = [id = m_ownerId]() -> CommandRef {
    const auto* const object = FindObject<LogicStaticObject>(id);
    return object ? std::make_shared<LogicRefreshTradeJobsNowCommand>(*object, *LocalPlayer()) : nullptr;
  };
  const CommandRef order = make();
  if (!order || !CheckCommandValidity(*order)) return;
  PlaceOrder({.Make = make,
              .Question = Loc(losesOthers ? "TID_TRADE_DLG_CONFIRM_REFRESH_OLDEST" : "TID_TRADE_DLG_CONFIRM_REFRESH"),
              .AsksAlways = losesOthers});
}

// One shipment

N JobItem::View() {
  N where = col(txt("", "strong").size(32).fit(28).as(m_name), txt("", "small").size(28).as(m_where)).grow();
  N number = row(gap(), img(c_resources[0].Icon, 32).tint("mist").as(m_numberIcon),
                 txt("", "number").size(30).fit(28).as(m_number))
                 .gap(10);
  N face = row(img("icons/cargo", 44).as(m_icon), std::move(where), txt("", "small").size(28).as(m_slots),
               number.w(150), img("icons/check", 32).tint("green").as(m_state));
  N loading = N().h(8).frame("frame/bar").off().as(m_loading);
  return btn([this] { OnPressed(); }, col(face.gap(18).h(80), std::move(loading)).gap(8).pad(20, 8))
      .frame("frame/row")
      .name("shipment")
      .each();
}

/// After a press the next shipment takes this row. Who presses twice quickly means only the first, and who goes on
/// means all.
void JobItem::OnPressed() {
  const int clicks = Stage::The().QuickClicks();
  if (clicks == 2) return;
  if (clicks == 3) TradeDialog::Instance->MoveNext(*this);
  Move();
}

void JobItem::Move() const {
  TradeDialog& dialog = *TradeDialog::Instance.Get();
  if (m_job.IsLoaded) dialog.UnloadJob(m_job.Item, m_job.IsPending);
  else dialog.LoadJob(m_job.Item, m_job.IsPending);
}

void JobItem::SetJob(const Job& job) {
  m_job = job;
  const LogicTransportItem& item = job.Item;
  const bool isShipment = !item.IsArtifactOrRelic();
  Root.SetTint(FindColour(job.IsLoaded ? "own" : "edge"));
  Root.SetAlpha(job.IsAvailable ? 1 : 0.5f);
  m_icon.SetLook(item.Artifact  ? "artifacts/" + item.Artifact->Model
                 : item.IsRelic ? Globals().RelicModel
                                : "icons/cargo");
  m_icon.SetTint(isShipment ? FindColour(job.IsLoaded ? "own" : "mist") : Colour());
  m_name.SetText(isShipment && !job.Destination.empty() ? job.Destination : Loc(item.GetTID()));
  m_where.SetText(!isShipment ? item.ArtifactYieldBonus >= 1 ? "+ " + std::to_string(item.ArtifactYieldBonus) + "%" : ""
                  : job.IsLoaded ? Loc(item.GetTID())
                                 : Loc("TID_TRADE_DLG_ITEM_DISTANCE", job.Distance));
  m_where.Show(isShipment || item.ArtifactYieldBonus >= 1);
  const int slots = item.GetSlotsUsed();
  m_slots.SetText(slots == 1 ? Loc("TID_TRADE_DLG_ITEM_WEIGHT_1") : Loc("TID_TRADE_DLG_ITEM_WEIGHT", slots));
  if (isShipment) ShowNumber(c_resources[std::clamp(item.ShipmentResourceType, 0, 2)].Icon, Amount(job.Reward));
  m_state.SetLook(job.IsPending ? "waiting" : "icons/check");
  m_state.SetAlpha(job.IsPending || (job.IsLoaded && item.LoadingTimerTicks < 1) ? 1 : 0);
  ShowLoading(item);
}

void JobItem::ShowNumber(std::string_view icon, const std::string& number) const {
  m_numberIcon.SetLook(icon);
  m_numberIcon.Show(!number.empty());
  m_number.Show(!number.empty());
  m_number.SetText(number);
}

static int GetSecondsToLoad(const LogicTransportItem& item) {
  return item.Artifact ? item.Artifact->TimeToLoad
                       : CurrentSolarSystem()->ConvertTicksToSeconds(item.GetTimeToLoadInTicks());
}

/// An artifact or a relic brings no reward: its time stands there.
void JobItem::ShowLoading(const LogicTransportItem& item) {
  const LogicSolarSystem& system = *CurrentSolarSystem();
  const bool isLoading = item.LoadingTimerTicks > 0;
  const bool loadsAtOnce = Globals().AllShipmentInstaLoadYS && system.IsYellowStar();
  const int total = GetSecondsToLoad(item);
  const int left = isLoading ? system.client_ConvertTicksToRemainingTimeInSeconds(item.LoadingTimerTicks) : total;
  m_loading.Show(isLoading);
  if (isLoading) m_loading.SetFill(SmoothFill(m_loadingBar, float(left), float(total)));
  else m_loadingBar = {};
  const bool takesTime = isLoading || (!m_job.IsLoaded && !loadsAtOnce);
  if (item.IsArtifactOrRelic()) ShowNumber("icons/time", takesTime ? Duration(left) : "");
}
