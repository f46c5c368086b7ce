#include "client/ui/texts.h"
#include "client/view/layers.h"
#include "client/view/moves/warnings.h"
#include "client/view/moves/warplanepathfinding.h"
#include "client/view/scene.h"
#include "client/view/sector.h"
#include "client/view/ship.h"
#include "client/view/staticobject.h"
#include "client/view/touch/pickmode.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/ships/ai/bomber.h"
#include "logic/ships/modules/module.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/solarsystem.h"

// Where a ship is going, and how far it can fire

const std::vector<LogicWaypoint>& ClientCapitalShip::GetWaypoints() const {
  return m_moveHelper ? m_moveHelper->EvaluatedPredictedWaypoints() : Ship.GetWaypointTravelComponent()->m_waypoints;
}

bool ClientCapitalShip::IsTravelling() const {
  return m_moveHelper ? m_moveHelper->IsTravelling() : Ship.GetWaypointTravelComponent()->IsTravelling();
}

bool ClientCapitalShip::IsPreparingToDepart() const {
  return m_moveHelper ? m_moveHelper->IsPreparingToDepart() : Ship.GetWaypointTravelComponent()->IsPreparingToDepart();
}

bool ClientCapitalShip::HasRoomForMoreWaypoints() const {
  return int(GetWaypoints().size()) < Ship.GetWaypointTravelComponent()->GetMaxWaypoints();
}

int ClientCapitalShip::GetRemainingTicksToDepart() const {
  return m_moveHelper ? m_moveHelper->GetRemainingTicksToDepart()
                      : Ship.GetWaypointTravelComponent()->GetRemainingTicksToDepart();
}

int ClientCapitalShip::GetFirstWaypointObjectId() const {
  const auto& route = GetWaypoints();
  return route.empty() ? -1 : route[0].NextWaypointObjectId();
}

std::string ClientCapitalShip::GetDestinationName() const {
  const auto& route = GetWaypoints();
  const LogicStaticObject* const target =
      route.empty() ? nullptr : Scene.System->GetStaticObjectByObjectId(route[0].FinalWaypointObjectId());
  return target ? ClientStaticObject::GetObjectName(target) : Loc("TID_OBJ_EMPTY_SPACE");
}

bool ClientCapitalShip::CanBeMovedByCurrentPlayer() const {
  return IsOwn() && !Ship.GetCapitalShipData()->IsDrone && !Ship.GetModuleInPrep(true) && !Ship.PendingJump;
}

/// One that is on its way already gets its next waypoints by the action bar.
bool ClientCapitalShip::CanStartDrag() const {
  return !PickMode::Instance->IsInPlacementOrMovementMode() && IsSelected() && CanBeMovedByCurrentPlayer() &&
         m_moveHelper && GetWaypoints().empty();
}

bool ClientCapitalShip::ApplyRightClickAction(vec2 pixel) { return m_moveHelper && m_moveHelper->OnRightClick(pixel); }

void ClientCapitalShip::UpdateRoute() {
  const vec2 start = Ship.DockedObjectID() == -1 ? GetWorldPosition() : ToWorld(Ship.GetBasePosition());
  m_route.Update(start, Ship.client_InUnpredictableTimeMachineMode ? std::vector<RouteLines::Stop>() : GetStops(),
                 m_isRouteKnown && IsOwn());
  m_isRouteKnown = true;
}

const std::vector<LogicWaypoint>& ClientCapitalShip::GetShownWaypoints() const {
  return Globals().ClientMovePrediction ? GetWaypoints() : Ship.GetWaypointTravelComponent()->m_waypoints;
}

/// All stops that are still before it. Until it departs, those of the first order tell how long they will take.
std::vector<RouteLines::Stop> ClientCapitalShip::GetStops() const {
  const auto& route = GetShownWaypoints();
  std::vector<RouteLines::Stop> stops;
  for (const LogicWaypoint& way : route) {
    const bool isWaiting = &way == &route[0] && IsPreparingToDepart();
    for (int stop = way.CompositeWaypointIdx; stop < way.GetNumPositions(); ++stop)
      stops.push_back({ToWorld(way.GetPosition(stop)), isWaiting ? GetTimeToStop(way, stop) : ""});
  }
  return stops;
}

/// From the stop before it, or from where the ship is.
std::string ClientCapitalShip::GetTimeToStop(const LogicWaypoint& way, int stop) const {
  const bool isFirst = stop == way.CompositeWaypointIdx;
  const LogicSolarSystem& system = *Scene.System;
  const LogicStaticObject* const target = system.GetStaticObjectByObjectId(way.GetWaypointId(stop));
  if (!target) return "";
  const LogicStaticObject* const from =
      isFirst ? Ship.GetDockedObject() : system.GetStaticObjectByObjectId(way.GetWaypointId(stop - 1));
  const LogicVector2 start = isFirst ? Ship.GetBasePosition() : way.GetPosition(stop - 1);
  const int seconds = WarpLanePathfinding::CalculateTravelTime(Ship, from, start, *target, way.FinalWaypointObjectId());
  return Duration(isFirst ? GetSeconds(seconds * LogicTime::TicksPerSecond) : seconds);
}

void ClientCapitalShip::DrawPaths(Canvas& canvas, const Xf& toScreen) const {
  Drag.Draw(canvas, toScreen);
  DrawAims(canvas, toScreen);
  m_moduleEffects.DrawPaths(canvas, toScreen);
  const auto& route = GetShownWaypoints();
  if (m_hidden || route.empty()) return;
  const bool isWaiting = IsPreparingToDepart();
  const bool isRed = isWaiting || Ship.GetWaypointTravelComponent()->IsBlockedByBarrier();
  Colour rest = FindColour("BluePreset"), first = isRed ? FindColour("RedPreset") : rest;
  first.a = rest.a = IsSelected() ? 0.5f : 0.2f;
  const int numFirst = isWaiting ? route[0].GetNumPositions() : 1;
  m_route.Draw(canvas, toScreen, first, rest, size_t(numFirst));
}

// What it could reach

void ClientCapitalShip::ShowDispatchIndicator(const LogicStaticObject& planet, std::string_view dispatchTimeDisplay) {
  m_aim.DispatchPlanetId = planet.ObjectID;
  m_aim.DispatchTime.SetText(dispatchTimeDisplay);
}

void ClientCapitalShip::DrawAims(Canvas& canvas, const Xf& toScreen) const {
  const vec2 start = GetWorldPosition();
  if (m_rocketTarget) DrawRoute(canvas, toScreen, start, *m_rocketTarget, FindColour("RedPreset_Light"), -1, true);
  if (m_aim.LeapTarget)
    DrawRoute(canvas, toScreen, start, m_aim.LeapTarget->GetWorldPosition(), FindColour("GreenPreset"));
  const LogicStaticObject* const planet = Scene.System->GetStaticObjectByObjectId(m_aim.DispatchPlanetId);
  if (!planet) return;
  const vec2 end = ToWorld(planet->GetDockPosition(0));
  DrawRoute(canvas, toScreen, start, end, FindColour("snow"));
  DrawTime(canvas, toScreen, start, end, m_aim.DispatchTime, FindColour("snow"));
}

void ClientCapitalShip::MarkAttackedSectors(bool marked) const {
  for (const LogicSector* sector : m_attackedSectors)
    if (auto* const view = ViewOf<ClientSector>(sector)) view->SetSectorAttackIndicatorVisible(marked);
}

/// Circles, or the sectors that a bomber reaches. Hostile ships show theirs while the player plans a way near them.
void ClientCapitalShip::UpdateRanges() {
  const auto keepCircle = [this](Ref<Effect>& circle, int radius, const char* look, Colour tint) {
    const vec2 base = ToWorld(Ship.GetBasePosition()) - GetWorldPosition();
    Scene.WorldEffects.Keep(circle, radius > 0, look,
                            {&Root, Xf::At(base, float(radius) * WorldUnitsPerLogicUnit), Layers().PlanetOverlays},
                            tint);
    if (circle) circle->Where.offset.at = base;
  };
  keepCircle(m_abilityRange, m_aim.Range, "FleetModuleRangeIndicatorTemplate", FindColour("BluePreset"));
  m_rocketTarget = FindRocketTarget(*this);
  const bool isShown = IsSelected() || ShouldShowAttackRangeIndicatorForShip(*this);
  if (const auto* const bomber = dynamic_cast<const LogicBomberAIHandler*>(Ship.AIHandler.get())) {
    MarkAttackedSectors(false);
    m_attackedSectors.clear();
    LogicSector* const centre = isShown ? bomber->GetCenterSectorToFireAt() : nullptr;
    if (!centre) return;
    m_attackedSectors = Scene.System->HexGrid.GetAdjacentSectors(*centre);
    m_attackedSectors.push_back(centre);
    return MarkAttackedSectors(true);
  }
  const LogicModule* const weapon = isShown ? Ship.GetWeaponModule() : nullptr;
  const int radius = weapon ? weapon->m_data->GetEffectRadius(weapon->FixedUpgradeLevel, Scene.System.get()) : 0;
  keepCircle(m_attackRange, radius, "FleetAttackRangeIndicatorTemplate",
             FindColour(Ship.OwnerPlayerId == 0 ? "RedPreset" : "BluePreset"));
}
