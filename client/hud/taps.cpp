#include "base/clock.h"
#include "client/app/game.h"
#include "client/dialogs/objectinfo.h"
#include "client/hud/hud.h"
#include "client/player/queries.h"
#include "client/view/sector.h"
#include "client/view/ship.h"
#include "client/view/spacebuilding.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"

// What a tap on the world does

void HUD::OnBackgroundClicked(vec2 pixel) {
  if (!CurrentSolarSystem()) return;
  UILayers::Instance->CloseAllPopups();
  if (m_pick) CompletePickGameObjectMode(pixel);
  else if (m_placement) PlaceBuilding(pixel);
  else SelectObjectAt(pixel);
}

/// Selects what lies there alone. What was selected alone already is let go.
void HUD::SelectObjectAt(vec2 pixel) {
  Selection& selected = Game::Instance->Selected;
  ClientObject* const object = GetObjectAtTouchPosition(pixel, false);
  selected.SetSingle(object == selected.GetSingle() ? nullptr : object);
  CheckForDoubleTap(pixel, object);
}

void HUD::CheckForDoubleTap(vec2 pixel, ClientObject* object) {
  constexpr double DoubleTapMaxTimeInterval = 0.25;
  constexpr float DoubleTapMaxPixelOffset = 20;
  const vec2 way = pixel - m_lastTapPixel;
  const double now = Clock::The().Now;
  const bool isDouble = m_lastTapTime >= 0 && now - m_lastTapTime <= DoubleTapMaxTimeInterval &&
                        std::abs(way.x) <= DoubleTapMaxPixelOffset && std::abs(way.y) <= DoubleTapMaxPixelOffset &&
                        object == m_lastObjectTappedOn.Get();
  if (isDouble && !object && SolarSystemCamera::Instance)
    SolarSystemCamera::Instance->ProcessDoubleTap(EngineUtils::screenToWorldPos(pixel));
  m_lastTapTime = isDouble ? -1 : now;
  m_lastTapPixel = pixel;
  m_lastObjectTappedOn = object;
}

ClientObject* HUD::GetObjectAtTouchPosition(vec2 pixel, bool moveDestinationOnly) const {
  const LogicSolarSystem* const system = CurrentSolarSystem();
  if (!system) return nullptr;
  const vec2 point = EngineUtils::screenToWorldPos(pixel);
  ClientObject* best = nullptr;
  int bestPriority = 0;
  float bestDistance = std::numeric_limits<float>::max();
  for (const LogicGameObject& object : system->AllObjects) {
    auto* const view = ViewOf<ClientObject>(&object);
    if (!view || !view->IsSelectable || (moveDestinationOnly && !dynamic_cast<const LogicStaticObject*>(&object)))
      continue;
    const int priority = view->GetSelectionPriority();
    if (priority < bestPriority || !view->BoundsContainsWorldPos(point)) continue;
    const float distance = Length(point - view->GetSelectionPosition());
    if (distance < bestDistance || priority > bestPriority)
      best = view, bestPriority = priority, bestDistance = distance;
  }
  if (best) return best;
  // Nothing lies there. What is not explored can be selected, too.
  const LogicSector* const sector = system->HexGrid.GetSectorAtPosition(EngineUtils::createLogicVector(point));
  const LogicHumanPlayer* const player = LocalPlayer();
  return sector && player && !sector->IsVisibleByPlayer(player->Id) ? ViewOf<ClientSector>(sector) : nullptr;
}

void HUD::OnRightMouseClick(vec2 pixel) {
  if (!CurrentSolarSystem()) return;
  if (IsInPlacementOrMovementMode()) return OnBackgroundClicked(pixel);
  UILayers::Instance->CloseAllPopups();
  bool isUsed = false;
  for (ClientObject* object : Game::Instance->Selected.GetObjects()) isUsed |= object->ApplyRightClickAction(pixel);
  ClientObject* const object = isUsed ? nullptr : GetObjectAtTouchPosition(pixel, false);
  if (!object) return;
  ShowObjectInfoDialog(*object);
  Game::Instance->Selected.SetSingle(object);
}

static ClientObjectInfoDialog* GetQuickInfo() {
  ClientObjectInfoDialog* const dialog = ClientObjectInfoDialog::Instance.Get();
  return dialog && dialog->QuickMode && !dialog->Closing ? dialog : nullptr;
}

void HUD::EnterQuickInfoMode(ClientObject* object, float pointerY) {
  InQuickInfoMode = true;
  PointerY = pointerY;
  if (!object || GetQuickInfo()) return;
  auto* const dialog = UILayers::Instance->GetDialogLayer().AddObject<ClientObjectInfoDialog>();
  dialog->QuickMode = true;
  dialog->InitClientObjectInfoDialog(*object, false);
}

void HUD::ExitQuickInfoMode(bool promoteQuickInfoDialogToOpenDialog) {
  InQuickInfoMode = false;
  HardTouchFactor = 0;
  ClientObjectInfoDialog* const dialog = GetQuickInfo();
  if (!dialog) return;
  ClientObject* const object = dialog->ObjectToShowInfoFor.Get();
  dialog->OnCancelled();
  if (promoteQuickInfoDialogToOpenDialog && object) ShowObjectInfoDialog(*object);
}

// Picks

void HUD::EnterPickGameObjectMode(std::string_view prompt, OnGameObjectPicked callback, PickObjectType objectType,
                                  OnPickModeCancelled cbCancel) {
  OnCancelPlacementButtonClicked();  // the pick that this one replaces
  m_pick = {std::move(callback), objectType, std::move(cbCancel)};
  ++m_numPicks;
  m_promptText.SetText(prompt);
  m_prompt.Show(true);
}

ClientObject* HUD::FindPick(vec2 pixel) const {
  const vec2 point = EngineUtils::screenToWorldPos(pixel);
  switch (m_pick->Type) {
    case StaticObject:
      return FindClosestObject<ClientStaticObject>(point, true);
    case Fleet:
      return FindClosestObject<ClientCapitalShip>(point, true);
    case WarpLane:
      return FindClosestObject<ClientSpaceBuilding>(point, true);
    case Sector:
      break;
  }
  return ViewOf<ClientSector>(CurrentSolarSystem()->HexGrid.GetSectorAtPosition(EngineUtils::createLogicVector(point)));
}

void HUD::CompletePickGameObjectMode(vec2 pixel) {
  ClientObject* const object = FindPick(pixel);
  if (!object) return OnCancelPlacementButtonClicked();
  const int pick = m_numPicks;
  const OnGameObjectPicked callback = m_pick->Callback;  // it may start another pick
  if (callback(*object) && pick == m_numPicks) EndPick();
}

void HUD::EndPick() {
  m_pick.reset();
  m_placement.reset();
  m_prompt.Show(false);
}

void HUD::OnCancelPlacementButtonClicked() {
  const OnPickModeCancelled cancelled = m_pick ? m_pick->Cancelled : nullptr;
  EndPick();
  if (cancelled) cancelled();
}

// Places for buildings

void HUD::ShowPlacement() {
  SolarSystemCamera& camera = *SolarSystemCamera::Instance.Get();
  const float zoom = float(Globals().PlacementModeCameraMinZoomPct) / 100;
  if (camera.GetZoomFactor() < zoom) camera.ZoomInterpolateTo(zoom, 0.1f, false);
  m_prompt.Show(true);
}

void HUD::PlaceBuilding(vec2 pixel) {
  if (m_placement->Choose(EngineUtils::createLogicVector(EngineUtils::screenToWorldPos(pixel)))) EndPick();
}
