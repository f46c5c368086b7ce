#include "client/view/moves/fleetclickhandler.h"

#include "client/player/queries.h"
#include "client/ui/layer.h"
#include "client/ui/screen.h"
#include "client/ui/sounds.h"
#include "client/ui/texts.h"
#include "client/view/find.h"
#include "client/view/layers.h"
#include "client/view/moves/warplanepathfinding.h"
#include "client/view/routes.h"
#include "client/view/ship.h"
#include "client/view/touch/camera.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "net/client/clientutils.h"

FleetClickHandler::~FleetClickHandler() { HideInfo(); }

// The drag

void FleetClickHandler::OnInitializePotentialDrag(Pointer& pointer) {
  m_dragStart = m_pixel = ToPixels(pointer.At);
  m_nextWaypointPos = m_fleet.GetWorldPosition();
}

void FleetClickHandler::OnDrag(Pointer& pointer) {
  m_dragging = true;
  m_pixel = ToPixels(pointer.At);
}

void FleetClickHandler::OnEndDrag(Pointer& pointer) {
  m_pixel = ToPixels(pointer.At);
  const LogicStaticObject* const target = IsDragging() ? FindTarget() : nullptr;
  m_dragging = false;
  Update();
  if (!target) return;
  for (const ClientCapitalShip* ship : FindSelectedShips()) ship->m_moveHelper->AddWaypoint(*target);
}

/// A finger that trembles does not drag.
bool FleetClickHandler::IsDragging() const {
  constexpr float DragMoveToleranceInPixels = 25;
  const vec2 way = m_pixel - m_dragStart;
  return m_dragging && std::max(std::abs(way.x), std::abs(way.y)) > DragMoveToleranceInPixels;
}

// What lies under it

/// The nearest object whose bounds, grown a little, hold the place. A ship stands for its dock.
const LogicStaticObject* FleetClickHandler::FindTarget() const {
  const vec2 place = ScreenToWorld(m_pixel);
  const auto isThere = [&](ClientObject& view) {
    const Rect bounds = view.GetCurrentScaledBounds();
    const vec2 half = bounds.Size() * (0.5f * float(Globals().DragToMoveAreaTolerance) / 100);
    return Rect{bounds.Centre() - half, bounds.Centre() + half}.Contains(place) && GetDestination(view);
  };
  ClientObject* const view = FindClosestObject<ClientObject>(place, false, isThere);
  return view ? &GetDestination(*view)->GetStaticObject() : nullptr;
}

LogicStaticObject* FleetClickHandler::GetTarget() const {
  return m_fleet.Ship.m_solarSystem->GetStaticObjectByObjectId(m_targetId);
}

// The way there

std::vector<FleetClickHandler::Course> FleetClickHandler::FindCourses(const LogicStaticObject& target) const {
  std::vector<Course> courses{{&m_fleet, m_fleet.m_moveHelper->FindLeg(target)}};
  for (ClientCapitalShip* const ship : FindSelectedShips())
    if (ship != &m_fleet) courses.push_back({ship, ship->m_moveHelper->FindLeg(target)});
  return courses;
}

void FleetClickHandler::Update() {
  if (!IsDragging()) {
    m_targetId = -1;
    m_courses.clear();
    return HideInfo();
  }
  SolarSystemCamera::Instance->UpdateAutoscroll(m_pixel);
  const LogicStaticObject* target = FindTarget();
  if (target == m_fleet.Ship.GetDockedObject()) target = nullptr;
  const int id = target ? target->ObjectID : -1;
  if (std::exchange(m_targetId, id) != id) {
    m_courses = target ? FindCourses(*target) : std::vector<Course>();
    if (target) ViewOf<ClientObject>(target)->StartSelectionAnimation(), SFXManager::OnObjectSelectionChanged();
  }
  m_nextWaypointPos = target ? ToWorld(target->GetDockPosition(0)) : ScreenToWorld(m_pixel);
  ShowInfo(target);
}

void FleetClickHandler::ShowInfo(const LogicStaticObject* target) {
  if (!m_popup) m_popup = UILayers::Instance->GetUILayer(UILayer::UILayer_HUDOverlay)->AddObject<MoveInfoPopup>();
  m_popup->ShowMove(target);
  m_popup->SetPosition(m_pixel);
  if (!target) return;
  const LogicCapitalShip& ship = m_fleet.Ship;
  const ShipMoveHelper2::Leg& leg = m_courses[0].Leg;
  int fuelCost = 0;
  for (const Course& course : m_courses) fuelCost += course.Leg.FuelCost;
  int seconds = WarpLanePathfinding::CalculateTotalTravelTime(ship, m_fleet.m_moveHelper->GetPath(leg));
  if (leg.Stops.size() == 1)
    seconds = ship.m_solarSystem->client_ConvertTicksToRemainingTimeInSeconds(seconds * LogicTime::TicksPerSecond);
  const int distance = ClientUtils::GetClientDisplayDistanceBetweenSolarSystemObjects(&ship, 0, target, 0);
  m_popup->Destination.SetText(Loc("TID_HUD_MOVETO_POPUP_DESTINATION", ClientStaticObject::GetObjectName(target)));
  m_popup->Distance.SetText(Loc("TID_HUD_MOVETO_POPUP_DISTANCE", distance));
  m_popup->TimeToReach.SetText(Duration(seconds));
  m_popup->FuelCost.SetText(Amount(fuelCost));
}

void FleetClickHandler::HideInfo() {
  if (m_popup) Destroy(m_popup->Root);
}

void FleetClickHandler::Draw(Canvas& canvas, const Xf& toScreen) const {
  if (!m_popup) return;
  static const Look* const ghost = FindLook("UI/FleetIconDragGhost");
  const Colour tint = FindColour(m_targetId == -1 ? "RedPreset_Light" : "BluePreset_Light");
  const vec2 start = ToWorld(m_fleet.Ship.GetBasePosition());
  for (const auto& [ship, leg] : m_courses) {
    if (!ship) continue;
    const auto& route = ship->GetWaypoints();
    vec2 from = ToWorld(route.empty() ? ship->Ship.GetBasePosition() : route.back().FinalPosition());
    for (const LogicStaticObject* stop : ship->m_moveHelper->GetPath(leg)) {
      const vec2 to = ToWorld(stop->GetDockPosition(0));
      DrawRoute(canvas, toScreen, from, to, tint);
      from = to;
    }
  }
  if (m_targetId == -1) DrawRoute(canvas, toScreen, start, m_nextWaypointPos, tint);
  LookArgs args;
  args.tint[0] = tint;
  const vec2 way = m_pixel - toScreen(start);
  const float degrees = GetTurnAlong(way);
  ghost->Draw(canvas, {Layers().Labels, 1}, Xf::At(m_pixel, 80 * PixelsPerUnit, degrees), args);
}
