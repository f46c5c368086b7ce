#include "client/view/touch/pickmode.h"

#include "client/player/queries.h"
#include "client/ui/freeroom.h"
#include "client/ui/layer.h"
#include "client/ui/pieces.h"
#include "client/ui/screen.h"
#include "client/view/find.h"
#include "client/view/sector.h"
#include "client/view/ship.h"
#include "client/view/spacebuilding.h"
#include "client/view/touch/camera.h"
#include "logic/core/datatables.h"

N PickMode::View() {
  N prompt = row(txt("", "strong").as(m_promptText).wrap().grow(),
                 Button("TID_UI_CANCEL", "RedPreset", [this] { OnCancelPlacementButtonClicked(); }).as(CancelButton));
  return prompt.gap(24).pad(28, 20).frame("frame/panel").place({{}, {}, {}, {}, {980, 0}}).off();
}

void PickMode::OnUpdate() {
  const LogicSolarSystem* const system = CurrentSolarSystem();
  if (system && !system->m_star) return OnCancelPlacementButtonClicked();  // nothing is left to pick
  StandAtTop(Root, Rank::Prompt);
  if (!m_placement) return;
  m_placement->Update();
  m_promptText.SetText(m_placement->GetPrompt());
}

void PickMode::OnTap(vec2 pixel) {
  if (m_pick) CompletePickGameObjectMode(pixel);
  else if (m_placement && m_placement->Choose(ToLogic(ScreenToWorld(pixel)))) EndPick();
}

// Picks

void PickMode::EnterPickGameObjectMode(std::string_view prompt, OnGameObjectPicked callback, PickObjectType objectType,
                                       OnPickModeCancelled cbCancel) {
  OnCancelPlacementButtonClicked();  // the pick that this one replaces
  m_pick = {std::move(callback), objectType, std::move(cbCancel)};
  ++m_numPicks;
  m_promptText.SetText(prompt);
  Show(true);
}

ClientObject* PickMode::FindPick(vec2 pixel) const {
  const vec2 point = ScreenToWorld(pixel);
  switch (m_pick->Type) {
    case StaticObject: {
      ClientObject* const closest = FindClosestObject<ClientObject>(point, true, GetDestination);
      return closest ? GetDestination(*closest) : nullptr;
    }
    case Fleet: return FindClosestObject<ClientCapitalShip>(point, true);
    case WarpLane: return FindClosestObject<ClientSpaceBuilding>(point, true);
    case Sector: break;
  }
  return ViewOf<ClientSector>(CurrentSolarSystem()->HexGrid.GetSectorAtPosition(ToLogic(point)));
}

void PickMode::CompletePickGameObjectMode(vec2 pixel) {
  ClientObject* const object = FindPick(pixel);
  if (!object) return OnCancelPlacementButtonClicked();
  const int pick = m_numPicks;
  const OnGameObjectPicked callback = m_pick->Callback;  // it may start another pick
  if (callback(*object) && pick == m_numPicks) EndPick();
}

void PickMode::Show(bool isShown) const {
  Root.Show(isShown);
  if (UILayers::Instance) UILayers::Instance->IsStarNeeded = isShown;
}

void PickMode::EndPick() {
  m_pick.reset();
  m_placement.reset();
  Show(false);
}

void PickMode::OnCancelPlacementButtonClicked() {
  const OnPickModeCancelled cancelled = m_pick ? m_pick->Cancelled : nullptr;
  EndPick();
  if (cancelled) cancelled();
}

// Places for buildings

void PickMode::ShowPlacement() {
  SolarSystemCamera& camera = *SolarSystemCamera::Instance.Get();
  const float zoom = float(Globals().PlacementModeCameraMinZoomPct) / 100;
  if (camera.GetZoomFactor() < zoom) camera.ZoomInterpolateTo(zoom, 0.1f, false);
  Show(true);
}

bool IsPlayerChoosing() {
  const PickMode* const pick = PickMode::Instance.Get();
  return (pick && pick->IsInPlacementOrMovementMode()) ||
         (UILayers::Instance && UILayers::Instance->IsShowingModalContent()) ||
         std::ranges::any_of(FindSelectedShips(), &ClientCapitalShip::IsBeingDraggedToMove);
}
