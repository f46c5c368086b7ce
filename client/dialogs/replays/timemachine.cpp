#include "client/dialogs/replays/timemachine.h"

#include "base/log.h"
#include "client/player/queries.h"
#include "client/ui/controls.h"
#include "client/ui/freeroom.h"
#include "client/ui/hints.h"
#include "client/ui/messages.h"
#include "client/view/ship.h"
#include "client/view/shownstar.h"
#include "client/view/touch/camera.h"
#include "client/view/transitions.h"
#include "engine/ui/stage.h"
#include "logic/commands/commandmanager.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/humanplayer.h"
#include "logic/world/replay.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/simulation.h"

static ClientApplication& App() { return *ClientApplication::Instance; }

// Controls and cover

N TimeMachineHUD::View() {
  return stack(N().frame("frame/othertime").touchable(false),
               N().frame("frame/cover").solid().off().alpha(0).as(m_cover), Controls(), Orders());
}

static N TimeButton(std::string_view icon, std::string_view text) {
  N face = col(row(gap(), img(icon, 52).tint("snow"), gap()), txt(text, "strong").size(30).fit(28).align(0.5f));
  return face.gap(8).pad(16).frame("frame/button").tint("edge");
}

N TimeMachineHUD::Controls() {
  const auto explain = [this] {
    m_hint.Press<SimplePopup>(m_title, [](SimplePopup& hint) { hint.Text.SetTextId("TID_TIME_MACHINE_HINT"); });
  };
  N title = btn(explain, row(img("icons/timemachine", 52).tint("cyan"),
                             txt("TID_UI_TIME_MACHINE", "title").size(40).fit(28).grow()))
                .gap(18);
  N head =
      row(title.grow().as(m_title), img("light", 28).as(m_light), txt("", "small").as(m_status),
          WithTooltip(IconButton("close", "edge", [this] { Close(); }), Loc("TID_UI_CLOSE")).name("close-time-machine"))
          .gap(14);
  N back = PressAndRelease(
      TimeButton("icons/rewind", Loc("TID_TIME_MACHINE_BACK", Globals().TimeMachineRewindIntervalSeconds / 60)),
      [this] { OnBackPressed(); }, [this] { OnBackReleased(); });
  N now = btn([this] { GoBackTo(0); }, TimeButton("icons/now", "TID_TIME_MACHINE_NOW"));
  N ahead = PressAndRelease(
      TimeButton("icons/forward", "TID_TIME_MACHINE_AHEAD"), [this] { OnForwardPressed(); },
      [this] { OnForwardReleased(); });
  N buttons = row(back.name("back").w(0).grow(1), now.name("now").w(0).grow(1),
                  ahead.tint("own").name("ahead").w(0).grow(1.4f));
  return col(std::move(head), txt("", "title").size(76).fit(48).align(0.5f).as(m_timeText), Build(m_line),
             buttons.gap(14))
      .gap(16)
      .pad(28, 20)
      .solid()
      .frame("frame/panel")
      .place({{}, {}, {}, {}, {1040, 0}})
      .as(m_controls);
}

N TimeMachineHUD::Orders() {
  return col(Heading("TID_UI_ORDERS", m_numOrders), List(m_orders))
      .gap(12)
      .pad(24, 20)
      .solid()
      .frame("frame/panel")
      .place({})
      .off()
      .as(m_ordersArea);
}

// Opening and closing

void TimeMachineHUD::Open() {
  const LogicSolarSystem* const star = CurrentSolarSystem();
  if (!star || !star->m_tickConfig || App().CurrentReplay || IsTransitioning) return;
  UILayers::Instance->CloseDialogs();
  if (Instance) return;
  UILayers::Instance->GetUILayer(UILayer::UILayer_HUD)->AddObject<TimeMachineHUD>();
}

void TimeMachineHUD::OnAwake() {
  Instance = this;
  StartFrom(App().CurrentSolarSystem);
  App().CurrentTimeMachine = m_future;
  App().GetMinScheduledTickCallback = [this] {
    return m_future->GetFirstTickToCome(int(std::ceil(m_secondsToNextTick)));
  };
  App().OnLiveCommands = [this](const auto& commands) {
    m_future->AddLiveCommands(commands);
    const auto isOwn = [](const PendingCommand& live) { return live.cmd->m_playerId == LocalPlayer()->Id; };
    if (std::ranges::any_of(commands, isOwn)) AskForOrders();  // what has run can no longer be taken back
  };
}

void TimeMachineHUD::StartFrom(std::shared_ptr<LogicSolarSystem> present) {
  m_secondsToNextTick = float((present->m_nextTickSubtick - present->CurrentSubtick) / LogicTime::SubTicksPerSecond);
  m_future = std::make_shared<LogicTimeMachine>();
  m_future->Initialize(std::move(present), {}, true);
  m_hasOrders = false;
  m_past = nullptr;  // more has happened since
  m_recording = Unknown;
  AskForOrders();
}

void TimeMachineHUD::AskForOrders() const {
  LogicMessageFutureCommandsForAllianceRequest request;
  request.StarSystemId = m_future->SS0->SolarSystemID;
  App().SendMessageToServer(request);
}

/// The live star is loaded anew: what shows here was only thought. The player looks on where he did.
void TimeMachineHUD::Close() const {
  if (IsTransitioning) return;
  SolarSystemCamera::NextEncodedZoomPos = SolarSystemCamera::Instance->GetEncodedPositionAndZoom();
  StartTransitionToSolarSystem(m_future->SS0->SolarSystemID, true);
}

void TimeMachineHUD::OnDestroy() {
  App().GetMinScheduledTickCallback = nullptr;
  App().OnLiveCommands = nullptr;
  App().NumScheduledCommands = 0;
}

// Every frame

/// A star that is made anew takes away what the player drags, and closes what he reads.
static bool IsPlayerBusy() {
  const UILayers& layers = *UILayers::Instance;
  return !Stage::The().Touches().empty() || layers.IsShowingModalContent() ||
         layers.GetDialogLayer().HasOpenChildren() || layers.GetUILayer(UILayer::UILayer_Popups)->HasOpenChildren();
}

void TimeMachineHUD::OnUpdate() {
  if (!App().CurrentTimeMachine) return Destroy(Root);  // another star has come
  m_secondsToNextTick -= Clock::The().Dt;
  if (!m_jump && !IsTransitioning) {
    if (m_isRewinding) Rewind();
    else if (m_hasPastFailed) ForgetFailedPast();
    else if (m_time >= 0 && m_future->IsOutdated() && !IsPlayerBusy()) ShowAnew();
    else Turn();
  }
  MoveCover();
  ShowTime();
  PlaceOrders();
}

void TimeMachineHUD::MoveCover() const {
  const float alpha = m_cover.Get()->Alpha + (m_jump || HidesStar() ? 1 : -1) * CoverSpeed * Clock::The().Dt;
  m_cover.SetAlpha(std::clamp(alpha, 0.f, 1.f));
  m_cover.Show(alpha > 0);
}

void TimeMachineHUD::ShowTime() const {
  const bool isFresh = m_secondsToNextTick > 0, isLong = m_time >= 3600 || m_time < -3600;
  const char* const ids[2][2] = {{"TID_TIME_MACHINE_MINUTES_INTO_FUTURE", "TID_TIME_MACHINE_HOURS_INTO_FUTURE"},
                                 {"TID_TIME_MACHINE_MINUTES_INTO_PAST", "TID_TIME_MACHINE_HOURS_INTO_PAST"}};
  m_timeText.SetText(Loc(ids[m_time < 0][isLong], Decimal(std::trunc(std::abs(m_time)) / (isLong ? 3600 : 60), 1)));
  m_light.SetTint(FindColour(isFresh ? "green" : "orange"));
  m_status.SetTextId(isFresh ? "TID_TIME_MACHINE_UP_TO_DATE" : "TID_TIME_MACHINE_OUT_OF_DATE");
  m_line->ShowTime(m_time);
  StandAtTop(m_controls, Rank::Guide, SideOfMiddle(m_controls.GetRect().Size().x));
}

/// At the foot of an upright screen, at the side of a wide one.
void TimeMachineHUD::PlaceOrders() const {
  Place place = m_ordersArea.GetPlace();
  place.Size = {IsLandscape() ? 940.f : 1040.f, 0};
  m_ordersArea.SetPlace(place);
  constexpr float handleOfChat = 76;
  if (IsLandscape()) {
    StandAtTop(m_ordersArea, Rank::Side, 0);  // below the score
    place = m_ordersArea.GetPlace();
    place.Position.x = handleOfChat;  // a dialog that opens there covers both
    return m_ordersArea.SetPlace(place);
  }
  constexpr vec2 foot{0.5f, 0};
  m_ordersArea.SetPlace({foot, foot, foot, {0, handleOfChat}, place.Size});
  TakeRoom(m_ordersArea, Edge::Bottom, Rank::Side);
}

// Ahead

void TimeMachineHUD::OnForwardPressed() {
  m_isHeld = true;
  m_pressedAt = Clock::The().Now;
  m_rate.Velocity = 0;
}

/// A short press goes on by one tick.
void TimeMachineHUD::OnForwardReleased() {
  m_isHeld = false;
  m_rate.Velocity = 0;
  if (!m_jump && Clock::The().Now - m_pressedAt <= RapidTapTime) GoAhead(float(GetTickPeriod()));
}

void TimeMachineHUD::Turn() {
  const float dt = Clock::The().Dt;
  if (m_isHeld && m_hasOrders && Clock::The().Now - m_pressedAt > RapidTapTime) m_rate.Step(MaxAdvanceRate, 1, dt);
  else m_rate.Step(0, 0.15f, dt, 0.001f);
  if (m_rate.Value > 0) GoAhead(m_rate.Value * dt);
  if (Globals().TimeMachineAffectFxSpeed) Clock::The().Scale = 20 * std::clamp(m_rate.Value / MaxAdvanceRate, 0.f, 1.f);
}

int TimeMachineHUD::GetTickPeriod() const { return m_future->SS0->m_tickConfig->TickPeriodInSec; }

int TimeMachineHUD::GetBrowsedTick() const {
  return m_future->m_initialTick + int(std::floor(m_time / float(GetTickPeriod())));
}

/// What goes off in a long step would all be seen at once.
static void AdvanceQuietly(LogicTimeMachine& machine, int tick) {
  StarScene& scene = *ShownStar::Instance->Scene;
  scene.WorldEffects.Suppressed = scene.LastingEffects.Suppressed = true;
  machine.AdvanceToFutureTick(tick);
  scene.WorldEffects.Suppressed = scene.LastingEffects.Suppressed = false;
}

/// Whoever goes on wants to see what will be, whatever kept the star as it was.
void TimeMachineHUD::GoAhead(float seconds) {
  if (m_time >= 0 && m_future->IsOutdated()) ShowAnew();
  const bool wasInPast = m_time < 0;
  m_time = std::min(m_time + seconds, float(Globals().MaxTimeMachineFutureSeconds));
  if (wasInPast && m_time >= 0) return ShowFromStart();
  LogicTimeMachine& machine = *App().CurrentTimeMachine;
  if (seconds > LongStep) AdvanceQuietly(machine, GetBrowsedTick());
  else machine.AdvanceToFutureTick(GetBrowsedTick());
}

// Back, and wherever else a machine has to start again

/// The way from the future into the past rests in the present.
void TimeMachineHUD::OnBackPressed() {
  if (m_jump || (m_recording == Known && !m_past && m_time <= 0)) return;
  const int firstTick = m_past ? m_past->m_initialTick : 0;
  m_isRewinding = true;
  m_pressedAt = Clock::The().Now;
  m_rate = {};
  m_rewind = {m_time, m_time > 0 ? 0 : float((firstTick - m_future->m_initialTick) * GetTickPeriod())};
}

/// A short press goes back by some minutes.
void TimeMachineHUD::OnBackReleased() {
  if (!std::exchange(m_isRewinding, false)) return;
  const float next = m_rewind.Start - float(Globals().TimeMachineRewindIntervalSeconds);
  GoBackTo(std::max(std::min(m_time, next), m_rewind.End));
}

bool TimeMachineHUD::HidesStar() const { return m_isRewinding && Clock::The().Now - m_pressedAt > RapidTapTime; }

/// Only the clock runs back: what was then shows when the button is let go.
void TimeMachineHUD::Rewind() {
  if (!HidesStar()) return;
  const float dt = Clock::The().Dt;
  m_time = std::max(m_time - m_rate.Step(MaxAdvanceRate, 1, dt) * dt, m_rewind.End);
  if (m_time <= m_rewind.End) OnBackReleased();  // there is no more to wait for
}

void TimeMachineHUD::GoBackTo(float time) {
  if (m_jump) return;
  if (m_time > 0) time = std::max(time, 0.f);
  m_time = time;
  m_rate = {};
  m_jump = Run(Jump());
}

/// Behind a cover. What it has to ask the server for comes when it comes: the way out lies above the cover.
Routine TimeMachineHUD::Jump() {
  while (m_cover.Get()->Alpha < 1) co_await NextFrame{};
  if (m_time < 0 && m_recording == Unknown) {
    m_recording = Asked;
    LogicMessageAskForReplayData request;
    request.SolarSystemId = m_future->SS0->SolarSystemID;
    request.IsOngoingWhiteStar = true;
    App().SendMessageToServer(request);
  }
  while (m_recording == Asked) co_await NextFrame{};
  if (m_time == 0 && m_secondsToNextTick <= 0) {
    m_isWaitingForPresent = true;
    LogicMessageVisitSolarSystem request;
    request.id = m_future->SS0->SolarSystemID;
    request.isSolarSystemId = true;
    App().SendMessageToServer(request);
    while (m_isWaitingForPresent) co_await NextFrame{};
  }
  ShowFromStart();
}

void TimeMachineHUD::ShowFromStart() {
  if (IsTransitioning) return;
  if (m_time < 0 && !m_past) {
    Refuse("TID_REPLAY_FAILED");
    m_time = 0;
  }
  if (m_past) m_time = std::max(m_time, float((m_past->m_initialTick - m_future->m_initialTick) * GetTickPeriod()));
  const auto& machine = m_time < 0 ? m_past : m_future;
  machine->ReloadInitialState();
  machine->SS0->Listener = nullptr;  // nothing shows before it is there
  AdvanceQuietly(*machine, GetBrowsedTick());
  App().CurrentTimeMachine = machine;
  ShownStar::Instance->LoadSolarSystemInstantlyForTimeMachine(machine->SS0);
}

/// More is known now. What the player has just ordered still waits for the next tick, and shows as before.
void TimeMachineHUD::ShowAnew() {
  std::map<int, std::vector<ShipMoveHelper2::PendingAction>> ordered;
  const auto visitRoutes = [](auto visit) {
    for (const LogicCapitalShip& ship : CurrentSolarSystem()->SortedShips)
      if (const auto* const view = ViewOf<ClientCapitalShip>(&ship); view && view->m_moveHelper)
        visit(ship.ObjectID, view->m_moveHelper->PendingActions());
  };
  visitRoutes([&](int id, auto& actions) { ordered[id] = actions; });
  ShowFromStart();
  visitRoutes([&](int id, auto& actions) { actions = ordered[id]; });
}

void TimeMachineHUD::OnPastReplayDataReceived(const LogicReplay* recording) {
  m_recording = Known;
  m_past = nullptr;
  if (recording) try {
      const auto past = std::make_shared<LogicTimeMachine>();
      past->InitializePast(*recording);
      past->SS0->m_commandManager->CommandFailedCallback = [self = Ref(this)](LogicCommand&) {
        if (self) self->m_hasPastFailed = true;
      };
      m_past = past;
    } catch (const std::exception& problem) {
      Warn("The past cannot be shown: ", problem.what());
    }
}

/// What has happened cannot fail, unless the recording has gone astray.
void TimeMachineHUD::ForgetFailedPast() {
  m_hasPastFailed = false;
  m_past = nullptr;
  m_recording = Unknown;
  Refuse("TID_REPLAY_ERROR");
  if (m_time < 0) GoBackTo(0);
}

bool TimeMachineHUD::IsWaitingForPresent(const LogicSolarSystem& star) const {
  return m_isWaitingForPresent && star.SolarSystemID == m_future->SS0->SolarSystemID;
}

void TimeMachineHUD::OnStarSystemReceived(std::shared_ptr<LogicSolarSystem> present) {
  m_isWaitingForPresent = false;
  StartFrom(std::move(present));
}

// Orders

/// Those of all allies run, his own are listed.
void TimeMachineHUD::SetFutureCommands(const CommandsByTick& orders) {
  m_future->SetScheduledCommands(orders);

  std::vector<CommandRef> own;
  std::vector<float> times;
  for (const auto& [when, list] : orders)
    for (const CommandRef& order : list)
      if (order->m_playerId == LocalPlayer()->Id) {
        own.push_back(order);
        times.push_back(float((when - m_future->m_initialTick) * GetTickPeriod()));
      }
  Sync<ScheduledOrderItem>(m_orders->Container, own, [this](ScheduledOrderItem& row, const CommandRef& order) {
    row.Show(order);
    row.OnCancelled = [this](int tick) { OnCommandCancelled(tick); };
  });
  constexpr float row = 96, gap = 8;
  const float mostRows = IsLandscape() ? 4 : 2;
  m_orders->Root.SetSize({-1, std::min(float(own.size()), mostRows) * (row + gap) - gap});
  if (std::exchange(m_hasOrders, true)) m_orders->ScrollToBottom(0.2f);
  m_line->ShowOrders(times);
  m_numOrders.SetText(AmountOf(int64_t(own.size()), Globals().MaxScheduledOrders));
  m_ordersArea.Show(!own.empty());
  App().NumScheduledCommands = int(own.size());
}

/// The future goes on without it from just before its tick. Before that, only the ship has to forget its way.
void TimeMachineHUD::OnCommandCancelled(int tick) {
  if (m_jump || m_time < 0) return;
  if (m_time > 0 && m_future->SS0->m_tickConfig->LastSimulatedTick + 1 >= tick)
    GoBackTo(float((tick - 2 - m_future->m_initialTick) * GetTickPeriod()));
  else ShowFromStart();
}
