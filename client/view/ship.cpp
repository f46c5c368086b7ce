#include "client/view/ship.h"

#include "base/clock.h"
#include "client/player/queries.h"
#include "client/view/planet.h"
#include "client/view/scene.h"
#include "logic/core/datatables.h"
#include "logic/ships/ai/aihandler.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/solarsystem.h"
#include "net/client/clientapplication.h"

ClientCapitalShip::ClientCapitalShip(StarScene& scene, const LogicCapitalShip& ship)
    : ClientObject(scene, &ship),
      Ship(ship),
      m_moveHelper(IsOwn() && !ClientApplication::Instance->CurrentReplay && !IsBrowsingPast()
                       ? std::make_unique<ShipMoveHelper2>(*this)
                       : nullptr),
      m_rushLevel(ship.client_GetRushEffectLevel()) {
  ResetPosition();
  m_heading = GetHeading();
  m_route.TimesAt = 0.35f + 0.15f * float(ship.m_data->m_dataIndex % 3);  // kinds that fly side by side differ in time
  LoadPicture();
}

ClientCapitalShip::~ClientCapitalShip() { MarkAttackedSectors(false); }

void ClientCapitalShip::Update() {
  const vec2 place = GetPlace();
  const float turn = m_heading += std::remainder(GetHeading() - m_heading, 360.f) * std::min(1.f, Clock::The().Dt * 10);
  const float scale = GetPop() * float(Ship.GetCapitalShipData()->ModelScale) / 100 * Scene.GetShipSize();
  Root.at = Xf::At(place);
  ScaleRoot.at = Xf::At(place, scale);
  Picture.at = Xf::At(place, scale, turn);
  Picture.shown = !m_hidden;
  ClientObject::Update();
  UpdateRoute();
  Drag.Update();
  UpdateRanges();
  UpdateLook();
}

// Motion

/// Sets out for the place that the next tick will bring.
void ClientCapitalShip::OnTickComplete() {
  m_motion.IsOn = false;
  if (Scene.System->m_tickConfig) return;  // its ticks are far apart: ships go in steps
  const LogicCapitalShip* const puller =
      Scene.System->GetCapitalShipByObjectId(Ship.GetWaypointTravelComponent()->PulledByObjectId);
  const LogicCapitalShip& mover = puller ? *puller : Ship;
  const LogicWaypointTravelComponent& travel = *mover.GetWaypointTravelComponent();
  if (mover.DockedObjectID() != -1 || mover.IsDisabled() || !travel.IsTravelling()) return;
  m_motion.Start(*Ship.GetWaypointTravelComponent(), travel);
}

void ClientCapitalShip::ResetPosition() {
  m_position = ToWorld(Ship.GetPosition());
  m_dockSlide = m_position;
  m_dockX = m_dockY = {};
  Root.at = Xf::At(m_position);
}

/// Where it shows now: between two ticks, in its dock, or on the way into it.
vec2 ClientCapitalShip::GetPlace() {
  const Clock& clock = Clock::The();
  m_position = ToWorld(Ship.GetPosition());
  if (Ship.DockedObjectID() != -1) {
    // Planet and ships grow when one looks from afar: the berths spread with them, at once.
    const vec2 berth = m_position;
    const auto* const planet = ViewOf<ClientPlanet>(FindObject<LogicPlanet>(Ship.DockedObjectID()));
    const vec2 middle = planet ? planet->GetWorldPosition() : berth;
    const float spread = planet ? std::max(planet->GetScaleFromAfar(), Mix(1.f, 4.f, Scene.GetFarness())) : 1;
    constexpr float DockPosInterpolateTime = 0.2f;
    const vec2 from = m_dockSlide.value_or(middle + (GetWorldPosition() - middle) * (1 / spread));
    m_dockX.Value = from.x, m_dockY.Value = from.y;
    m_dockSlide = vec2{m_dockX.Step(berth.x, DockPosInterpolateTime, clock.Dt),
                       m_dockY.Step(berth.y, DockPosInterpolateTime, clock.Dt)};
    m_position = middle + (berth - middle) * spread;
    m_leavesDock = true;
    return middle + (*m_dockSlide - middle) * spread;
  }
  const vec2 place = m_motion.Advance(*Ship.GetWaypointTravelComponent()).value_or(m_position);
  if (std::exchange(m_leavesDock, false)) m_apart = GetWorldPosition() - place;  // all set out from the first berth
  m_dockSlide.reset();
  m_dockX = m_dockY = {};
  m_apart = Mix(m_apart, SeparationVector, std::min(1.f, clock.Dt * 4));
  return place + m_apart;
}

/// Degrees from the upright picture: along its way, towards whom it fights, or at rest as all others.
float ClientCapitalShip::GetHeading() const {
  constexpr float AtRest = -55;
  const auto& route = GetWaypoints();
  if (route.empty()) return m_fire.IsEmpty() ? AtRest : GetTurnAlong(m_fire.GetAim() - GetWorldPosition());
  const vec2 way = ToWorld(route[0].NextPosition() - Ship.GetPosition());
  if (Length(way) < 0.01f) return m_heading;
  return GetTurnAlong(way);
}
