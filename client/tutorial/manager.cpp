#include "client/tutorial/manager.h"

#include "client/dialogs/chat/window.h"
#include "client/hud/chatbutton.h"
#include "client/hud/hud.h"
#include "client/player/analytics.h"
#include "client/player/objectives.h"
#include "client/player/queries.h"
#include "client/tutorial/guides/guides.h"
#include "client/ui/dialog.h"
#include "client/ui/freeroom.h"
#include "client/ui/layer.h"
#include "client/ui/screen.h"
#include "client/ui/texts.h"
#include "client/view/arrival.h"
#include "client/view/find.h"
#include "client/view/layers.h"
#include "client/view/loadingscreen.h"
#include "client/view/sector.h"
#include "client/view/ship.h"
#include "client/view/shownstar.h"
#include "client/view/staticobject.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/pickmode.h"
#include "client/view/touch/selection.h"
#include "client/view/transitions.h"
#include "engine/ui/stage.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/combat/combatcomponent.h"
#include "logic/world/planet.h"
#include "net/client/clientapplication.h"

static const Input s_shape("shape");

N ClientTutorialManager::View() {
  N section = Build<TutorialSection>();
  m_section = Widget(section.Get()).As<TutorialSection>();
  N box = N().frame("TutorialBox").touchable(false).off().as(m_box);
  N arrow =
      btn([this] { FocusOnHintObject(); }, img("TutorialOffscreenIndicator", 110)).name("lead-there").off().as(m_arrow);
  N room = N().touchable(false).off().as(m_room);
  return stack(std::move(section), box.place({}), arrow.place({}), room.place({{}, {}, {}, {}, {SideWidth, 0}}));
}

void ClientTutorialManager::OnAwake() {
  Instance = this;
  ShowObjectiveTutorial = false;
}

TutorialTarget ClientTutorialManager::GetTarget() const {
  if (!m_helper || !m_section->Root.Shown() || !m_section->IsOpenAndShowing()) return {};
  const TutorialTarget& target = m_helper->HighlightObject;
  return target.Control && !target.Control.Get()->IsActive() ? TutorialTarget() : target;
}

static ModalDialogBase* FindDialogOf(const Widget& control) {
  for (Node* node = control.Get(); node; node = node->Parent)
    if (auto* const dialog = Widget(node).As<ModalDialogBase>()) return dialog;
  return nullptr;
}

/// Dialogs lie over everything else, and questions over them. The panel is of no use there, but for what it marks in the
/// topmost.
static bool IsInDialog(const Widget& control) {
  const UILayers& layers = *UILayers::Instance;
  const UILayer& top = layers.IsShowingModalContent() ? layers.GetBlockingLayer() : layers.GetDialogLayer();
  if (const ModalDialogBase* const dialog = FindDialogOf(control))
    return dialog->Root.Get()->Parent == top.Root.Get() && !FindDialogOver(*dialog);
  const Node* node = control.Get();
  while (node && node != layers.GetUILayer(UILayer::UILayer_Popups)->Root.Get()) node = node->Parent;
  return node;
}

void ClientTutorialManager::OnUpdate() {
  const LogicHumanPlayer* const player = LocalPlayer();
  const LogicSolarSystem* const system = CurrentSolarSystem();
  const auto& scene = ShownStar::Instance->Scene;
  if (!player || !system || !scene) return;
  if (!player->TutorialManager.IsAnyTutorialActive()) {
    GameAnalytics::OnTutorialFinish();
    Rest();
    return Destroy(Root);
  }
  const bool isForeign = system->OwnerPlayerId != 0 && system->OwnerPlayerId != player->Id;
  m_box.Show(false);
  m_arrow.Show(false);
  UpdateStep();
  if (!m_helper) Rest();
  else if (isForeign || IsTransitioning || LoadingScreen::Instance->IsLoadingScreenVisible() || !system->IsSimulating)
    m_section->Root.Show(false), m_room.Show(false);
  else ShowAction();
}

void ClientTutorialManager::StartNewGameAnimation() {
  constexpr vec2 belowPlanet{0, -0.5f};
  SolarSystemCamera& camera = *SolarSystemCamera::Instance.Get();
  if (const LogicPlanet* const home = CurrentSolarSystem()->GetHomePlanet())
    camera.SetCameraPosition(ToWorld(home->GetPosition()) + belowPlanet, false);
  camera.ZoomInterpolateTo(0.06f, 0.8f, false);
  Run(LetShipsArrive());
}

Routine ClientTutorialManager::LetShipsArrive() {
  std::vector<Ref<ClientCapitalShip>> ships;
  for (const LogicCapitalShip& ship : CurrentSolarSystem()->SortedShips)
    if (auto* const view = ViewOf<ClientCapitalShip>(&ship); view && ship.OwnerPlayerId != 0) ships.emplace_back(view);
  const auto forEach = [&](auto act) {
    for (const Ref<ClientCapitalShip>& ship : ships)
      if (ship) act(*ship.Get());
  };
  if (!ships.empty()) {
    forEach([](ClientCapitalShip& ship) { ship.SetHidden(true); });
    co_await Seconds{1};
    forEach([](ClientCapitalShip& ship) { ship.OnJumpedIntoNewSystem(true); });
    co_await Seconds{1};
    forEach([](ClientCapitalShip& ship) { ship.SetHidden(false); });
  }
  ClientApplication::Instance->EnsureCurrentSolarSystemIsSimulating();
}

void ClientTutorialManager::UpdateStep() {
  const LogicHumanPlayer& player = *LocalPlayer();
  const LogicTutorialStepData* step = player.TutorialManager.GetTutorialStepData();
  if (!step && ShowObjectiveTutorial) {
    const auto& slots = player.GoalManager.Slots;
    if (!m_helper && !slots.empty() && slots[0].Goal) m_objective = MakeTutorialStep(*slots[0].Goal);
    step = m_objective ? &*m_objective : nullptr;
  }
  if (!step) m_helper = nullptr;
  if (!step || (m_helper && &m_helper->Step == step)) return;
  if (m_helper) GameAnalytics::OnTutorialStepComplete(m_helper->Step.m_name);
  m_helper = std::make_unique<ClientTutorialHelper>(*step);
  m_section->SetStep(m_helper->GetTitleText(), Loc(step->TID_Description), step->BCReward, step->FuelReward);
}

void ClientTutorialManager::Rest() {
  m_section->SetSuggestedOpenState(false);
  m_section->Root.Show(false);
  m_room.Show(false);
  ModalDialogBase::TutorialPanelHeight = 0;
  MarkInWorld(nullptr);
}

/// In landscape, dialogs leave the star in reach, but may hide the next thing to touch. Objects come out by themselves
/// from under one that stands at the side.
static ModalDialogBase* FindDialogOver(const TutorialTarget& target) {
  if (!IsLandscape() || !target) return nullptr;
  Rect place = target.Control.GetRect();
  if (const ClientObject* const view = target.View.Get()) {
    place.lo = place.hi = ToUnits(SolarSystemCamera::Instance->GetCamera().ToScreen(view->GetSelectionPosition()));
    if (!FreeRoom(Rank::Star, Stage::The().Size().x).Contains(place.lo)) return nullptr;
  }
  return FindDialogOver(place, UILayers::Instance->GetDialogLayer().Root);
}

/// One into which it has led is in the way as soon as it leads on. What the player has opened himself is so only where
/// it covers the next thing to touch; upright that may be a question, which he answers.
ModalDialogBase* ClientTutorialManager::FindDialogToLeave() {
  const TutorialTarget& target = m_helper->HighlightObject;
  std::erase_if(m_dialogs, [](const Ref<ModalDialogBase>& dialog) { return !dialog || dialog->Closing; });
  if (ModalDialogBase* const dialog = FindDialogOf(target.Control)) {
    m_dialogs.emplace_back(dialog);
    return IsLandscape() ? FindDialogOver(*dialog) : nullptr;
  }
  if (!target || IsInDialog(target.Control)) return nullptr;
  if (ModalDialogBase* const dialog = FindDialogOver(target)) return dialog;
  return m_dialogs.empty() || target.IsDestination ? nullptr : m_dialogs.back().Get();
}

/// While the player looks for a place, taps do nothing else, but in windows. It may be for something that he has begun
/// himself.
static bool IsPickInTheWay(const TutorialTarget& target) {
  return target && !target.IsDestination && !FindDialogOf(target.Control) &&
         PickMode::Instance->IsInPlacementOrMovementMode();
}

/// A ship that is under way gets further stops, and goes on: that is in nobody's way.
static bool IsAddingWaypoint() {
  const std::vector<ClientCapitalShip*> ships = FindSelectedShips();
  return PickMode::Instance->IsPicking(PickMode::StaticObject) && !ships.empty() &&
         std::ranges::all_of(ships, &ClientCapitalShip::IsTravelling);
}

/// Beside an open chat, objects come out by themselves. Upright it hides the star.
static bool IsUnderChat(const TutorialTarget& target) {
  const ChatWindow& chat = *ChatWindow::Instance.Get();
  if (!target || !chat.IsChatVisible() || IsInDialog(target.Control)) return false;
  return target.View ? !IsLandscape() : Overlap(target.Control.GetRect(), chat.Root.GetRect());
}

void ClientTutorialManager::ShowAction() {
  std::string action = m_helper->GetCurrentAction();
  if (IsAddingWaypoint()) action = m_helper->Hide();
  else if (const ModalDialogBase* const dialog = FindDialogToLeave()) action = m_helper->Close(*dialog);
  else if (IsPickInTheWay(m_helper->HighlightObject))
    action = m_helper->PointAt(PickMode::Instance->CancelButton, "TID_UI_CANCEL");
  else if (IsUnderChat(m_helper->HighlightObject))
    action = m_helper->PointAt(ChatButton::Instance->Handle, "TID_TUT_CLOSE_WINDOW_GENERIC");
  const TutorialTarget& target = m_helper->HighlightObject;
  const bool isInDialog = IsInDialog(target.Control), isDialogOpen = UILayers::Instance->IsShowingModalContent();
  m_section->SetAction(action);
  m_section->SetWait(action.empty() ? m_helper->GetWait() : "");
  if (action.empty()) WatchFight();
  m_section->SetSuggestedOpenState(!m_helper->IsMissionComplete() && m_helper->IsTextVisible && !action.empty());
  // What it marks in a dialog that has just come is known a frame later.
  const bool isOfUse = isInDialog || !isDialogOpen;
  m_section->Root.Show(std::exchange(m_wasOfUse, isOfUse) || isOfUse);

  HoldRoom(isInDialog);
  const TutorialTarget marked = GetTarget();
  if (marked.Control) MarkControl(marked.Control);
  MarkInWorld(marked.View.Get());
}

/// Upright, windows and buttons stand below the open panel. They keep their places while it folds, and until the next
/// step opens it again.
void ClientTutorialManager::HoldRoom(bool isInDialog) {
  const bool isDialogOpen = UILayers::Instance->IsShowingModalContent();
  m_room.Show(!IsLandscape());
  if (m_section->IsOpenAndShowing()) {
    Place place = m_room.GetPlace();
    const float height = m_section->GetOpenHeight();
    const bool isNew = !isDialogOpen && std::exchange(m_roomIsFor, &m_helper->Step) != &m_helper->Step;
    place.Size.y = isNew ? height : std::max(place.Size.y, height);
    m_room.SetPlace(place);
  }
  if (!IsLandscape()) StandAtTop(m_room, Rank::Guide);
  if (!isDialogOpen) ModalDialogBase::TutorialPanelHeight = 0;
  else if (isInDialog) ModalDialogBase::TutorialPanelHeight = Stage::The().Size().y - m_room.GetRect().lo.y;
}

void ClientTutorialManager::MarkInWorld(const ClientObject* view) {
  const bool isSector = dynamic_cast<const ClientSector*>(view);
  if (view && WantedObject.Get() != view) Run(Uncover(view));
  WantedObject = view;
  if (view) MarkView(*view);
  Effects& effects = ShownStar::Instance->Scene->WorldEffects;
  effects.Keep(m_frame, view && !isSector, "TutorialBoxOverWorld", {&m_seat, {}, Layers().Labels});
  effects.Keep(m_sector, isSector, "TutorialSectorHighlight", {&m_seat, {}, Layers().Labels});
}

void ClientTutorialManager::MarkControl(const Widget& control) const {
  const Rect rect = control.GetRect();
  const vec2 size = rect.Size();
  const float shape = size.x / std::max(size.y, 1.f), inset = shape > 1.5f ? 0 : std::min(size.y * 0.1f, 20.f);
  m_box.Show(size.x > 0);
  m_box.Set(s_shape, shape > 2 ? 2 : shape > 1.5f ? 1 : 0);
  m_box.SetPlace({{}, {}, {}, rect.lo - vec2{inset, inset}, size + vec2{2 * inset, 2 * inset}});
}

/// An arrow at the edge of what is free leads to what lies beyond. What is only covered comes out by itself.
void ClientTutorialManager::MarkView(const ClientObject& view) {
  const Rect bounds = view.GetCurrentScaledBounds(), room = FreeRoom(Rank::Star, Stage::The().Size().x);
  const bool isSector = dynamic_cast<const ClientSector*>(&view);
  m_seat.at = Xf::At(bounds.Centre(), isSector ? view.Root.at.Scale() : bounds.Size().x + 0.2f);
  const vec2 at = ToUnits(SolarSystemCamera::Instance->GetCamera().ToScreen(bounds.Centre())), way = at - room.Centre();
  m_arrow.Show(!room.Contains(at));
  const vec2 half = room.Size() * 0.5f;
  const float share = 0.8f / std::max({std::abs(way.x) / half.x, std::abs(way.y) / half.y, 0.001f});
  m_arrow.SetPlace({{}, {}, {0.5f, 0.5f}, room.Centre() + way * share, {110, 110}});
  m_arrow.SetTurn(GetTurnAlong(way));
}

/// Waits until all that slides in has come to rest, and the camera has arrived.
Routine ClientTutorialManager::Uncover(Ref<const ClientObject> view) {
  co_await Seconds{0.5f};
  while (m_fight || SolarSystemCamera::Instance->IsZoomInterpolating()) co_await NextFrame{};
  if (!view || WantedObject.Get() != view.Get()) co_return;
  const SolarSystemCamera& camera = *SolarSystemCamera::Instance.Get();
  const Rect screen{ScreenToWorld({}), ScreenToWorld(ScreenSize)}, bounds = view->GetCurrentScaledBounds();
  if (Overlap(bounds, screen) && !camera.Shows(bounds))
    ShowWhole(*view.Get(), Selected().GetSingle(), camera.GetCameraPosition());
}

void ClientTutorialManager::FocusOnHintObject() const {
  const ClientObject* const view = m_helper ? m_helper->HighlightObject.View.Get() : nullptr;
  const SolarSystemCamera& camera = *SolarSystemCamera::Instance.Get();
  if (!view) return;
  const vec2 lookAt = camera.FindViewOf(view->GetUnscaledBounds().Centre(), camera.GetZoomFactor());
  ShowWhole(*view, Selected().GetSingle(), lookAt);
}

/// Where a ship fights: at its target, to which it still flies when the first shots fall.
static std::optional<vec2> FindFight(const ClientCapitalShip* ship) {
  const auto* const combat = ship ? ship->Ship.GetLogicComponent<LogicCombatComponent>() : nullptr;
  const auto* const target = combat ? ViewOf<ClientObject>(combat->GetTarget(0)) : nullptr;
  return target ? std::optional(target->GetWorldPosition()) : std::nullopt;
}

/// The first fights are worth a closer look, unless the player is busy with something else.
void ClientTutorialManager::WatchFight() {
  const auto* const fighter = dynamic_cast<const ClientCapitalShip*>(m_helper->GetAwaited());
  const ClientObject* const selected = Selected().GetSingle();
  const bool isBusy = selected && selected != fighter;
  if (!m_fight && !isBusy && FindFight(fighter)) m_fight = Run(Watch(fighter));
}

/// What the player does with the camera meanwhile counts, and so does what he has begun.
Routine ClientTutorialManager::Watch(Ref<const ClientCapitalShip> fighter) {
  constexpr float near = 0.25f, time = 0.6f;
  SolarSystemCamera& camera = *SolarSystemCamera::Instance.Get();
  const float before = camera.GetZoomFactor(), zoom = std::min(before, near);
  const bool isShown = camera.ShowEvent(camera.FindViewOf(*FindFight(fighter.Get()), zoom), zoom, time);
  while (FindFight(fighter.Get())) co_await NextFrame{};
  co_await Seconds{1.5f};  // until the wreck is gone
  if (!isShown || before <= near || std::abs(camera.GetZoomFactor() - near) >= 0.01f) co_return;
  camera.ShowEvent(camera.GetCameraPosition(), before, time);
  co_await Seconds{time};
}
