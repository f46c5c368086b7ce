#include "base/clock.h"
#include "client/dialogs/objectinfo.h"
#include "client/hud/hud.h"
#include "client/hud/selectionbar.h"
#include "client/player/queries.h"
#include "client/ui/layer.h"
#include "client/ui/screen.h"
#include "client/view/arrival.h"
#include "client/view/find.h"
#include "client/view/sector.h"
#include "client/view/ship.h"
#include "client/view/spacebuilding.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/pickmode.h"
#include "client/view/touch/selection.h"
#include "engine/ui/stage.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"

// What a tap on the world does

bool HUD::Tap::IsFollowedBy(vec2 pixel) const {
  constexpr double DoubleTapMaxTimeInterval = 0.25;
  constexpr float DoubleTapMaxPixelOffset = 20;
  const vec2 way = pixel - Pixel;
  return Time >= 0 && Clock::The().Now - Time <= DoubleTapMaxTimeInterval &&
         std::abs(way.x) <= DoubleTapMaxPixelOffset && std::abs(way.y) <= DoubleTapMaxPixelOffset;
}

void HUD::OnBackgroundClicked(vec2 pixel) {
  if (!CurrentSolarSystem()) return;
  UILayers::Instance->CloseAllPopups();
  PickMode& pick = *PickMode::Instance.Get();
  if (pick.IsInPlacementOrMovementMode()) {
    m_lastPick = {Clock::The().Now, pixel};
    pick.OnTap(pixel);
    // Near a ship there may be nothing else to send it to. A double tap there zooms the map.
    if (pick.IsPicking(PickMode::StaticObject)) CheckForDoubleTap(pixel, GetObjectAtTouchPosition(pixel, false));
    return;
  }
  // Who taps a destination twice still means the ship.
  if (!m_lastPick.IsFollowedBy(pixel)) SelectObjectAt(pixel);
}

/// With a key held, the player's ships join those that are selected, or leave them.
static bool JoinsSelection(const ClientObject* object) {
  const Keyboard& keys = Stage::The().Keys;
  const auto canJoin = [](const ClientObject* view) { return view->CanBeMultiSelected(); };
  return (keys.IsHeld(Key::Shift) || keys.IsHeld(Key::Control)) && object && canJoin(object) &&
         std::ranges::all_of(Selected().GetObjects(), canJoin);
}

/// Selects what lies there alone. What was selected alone already is let go, unless this ends a double tap.
void HUD::SelectObjectAt(vec2 pixel) {
  Selection& selected = Selected();
  ClientObject* const object = GetObjectAtTouchPosition(pixel, false);
  const bool isDouble = CheckForDoubleTap(pixel, object);
  if (JoinsSelection(object)) selected.SetObjectSelected(object, !selected.Contains(object));
  else if (object != selected.GetSingle()) selected.SetSingle(object);
  else if (!isDouble) selected.SetSingle(nullptr);
}

bool HUD::CheckForDoubleTap(vec2 pixel, ClientObject* object) {
  const bool isDouble = m_lastTap.IsFollowedBy(pixel) && object == m_lastObjectTappedOn.Get();
  if (isDouble && !object && SolarSystemCamera::Instance)
    SolarSystemCamera::Instance->ProcessDoubleTap(ScreenToWorld(pixel));
  m_lastTap = {isDouble ? -1 : Clock::The().Now, pixel};
  m_lastObjectTappedOn = object;
  return isDouble;
}

static const ClientObject* FindNextStop(const ClientObject* view) {
  const auto* const ship = dynamic_cast<const ClientCapitalShip*>(view);
  return ship ? ViewOf<ClientObject>(FindObject<LogicStaticObject>(ship->GetFirstWaypointObjectId())) : nullptr;
}

/// The bar that tells of an object must not hide it, nor where it is sent. When it has come to rest, and the camera
/// too, that is seen to once.
void HUD::UncoverSelected() {
  const RadialSelectionBar* const bar = RadialSelectionBar::Instance.Get();
  if (!bar) return;
  const Rect place = bar->Root.GetRect();
  const bool rests = std::exchange(m_barPlace, place) == place;
  if (!bar->IsOpen()) m_mayBeCovered = true;
  if (bar->IsOpen() && rests && SolarSystemCamera::Instance->IsAtRest() && std::exchange(m_mayBeCovered, false))
    UncoverSelected(place);
}

void HUD::UncoverSelected(const Rect& cover) const {
  const ClientObject* const selected = Selected().GetSingle();
  if (!selected || dynamic_cast<const ClientSector*>(selected)) return;
  const Camera& camera = SolarSystemCamera::Instance->GetCamera();
  const auto isIn = [&](const Rect& part, const ClientObject* view) {
    return view &&
           Overlap(view->GetUnscaledBounds(), {camera.ToWorld(ToPixels(part.lo)), camera.ToWorld(ToPixels(part.hi))});
  };
  const Rect screen{{}, Stage::The().Size()};
  const ClientObject* const stop = FindNextStop(selected);
  if (isIn(screen, selected) && (isIn(cover, selected) || isIn(cover, stop)))
    ShowWhole(*selected, isIn(screen, stop) ? stop : nullptr, camera.Centre);
}

void HUD::OnRightMouseClick(vec2 pixel) {
  if (!CurrentSolarSystem()) return;
  if (PickMode::Instance->IsInPlacementOrMovementMode()) return OnBackgroundClicked(pixel);
  UILayers::Instance->CloseAllPopups();
  bool isUsed = false;
  for (ClientObject* object : Selected().GetObjects()) isUsed |= object->ApplyRightClickAction(pixel);
  ClientObject* const object = isUsed ? nullptr : GetObjectAtTouchPosition(pixel, false);
  if (!object) return;
  Open<ClientObjectInfoDialog>(*object, false);
  Selected().SetSingle(object);
}

static ClientObjectInfoDialog* GetQuickInfo() {
  ClientObjectInfoDialog* const dialog = ClientObjectInfoDialog::Instance.Get();
  return dialog && dialog->QuickMode && !dialog->Closing ? dialog : nullptr;
}

void HUD::EnterQuickInfoMode(vec2 pixel) {
  if (GetQuickInfo() || UILayers::Instance->IsShowingModalContent()) return;
  ClientObject* const object = GetObjectAtTouchPosition(pixel, false);
  if (!object) return;
  auto* const dialog = UILayers::Instance->GetDialogLayer().AddObject<ClientObjectInfoDialog>();
  dialog->QuickMode = true;
  dialog->Show(*object, false);
}

void HUD::ExitQuickInfoMode(bool promoteQuickInfoDialogToOpenDialog) {
  ClientObjectInfoDialog* const dialog = GetQuickInfo();
  if (!dialog) return;
  ClientObject* const object = dialog->ObjectToShowInfoFor.Get();
  dialog->OnCancelled();
  if (promoteQuickInfoDialogToOpenDialog && object) Open<ClientObjectInfoDialog>(*object, false);
}
