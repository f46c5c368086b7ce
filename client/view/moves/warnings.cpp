#include "client/view/moves/warnings.h"

#include "client/view/ship.h"
#include "client/view/touch/selection.h"
#include "logic/ships/ai/aihandler.h"
#include "logic/ships/modules/module.h"
#include "logic/world/staticobject.h"

namespace {

struct PlannedMove {
  const ClientCapitalShip* Ship = nullptr;
  const LogicStaticObject* Target = nullptr;  // none: into space
  vec2 End;
};

}  // namespace

/// Of the one selected ship. Without a ship, nobody plans.
static PlannedMove FindPlannedMove() {
  const ClientObject* const selected = Selected().GetSingle();
  const auto* const ship = dynamic_cast<const ClientCapitalShip*>(selected);
  if (!ship || !ship->m_moveHelper) return {};
  if (ship->Drag.IsDragging()) return {ship, ship->Drag.GetTarget(), ship->Drag.GetNextWaypointPos()};
  if (!ship->IsPreparingToDepart()) return {};
  return {ship, ship->m_moveHelper->GetFirstDestination(), ship->m_moveHelper->GetDestinationPosition()};
}

static bool IsHostile(const LogicCapitalShip& ship) { return ship.OwnerPlayerId == 0 && ship.IsCombatShip(); }

static bool CanLaunchRocket(const LogicCapitalShip& hostile, const PlannedMove& move) {
  return hostile.AIHandler && move.Target &&
         hostile.AIHandler->client_CanLaunchRocketAgainstShipAtPosition(move.Ship->Ship, *move.Target);
}

std::optional<vec2> FindRocketTarget(const ClientCapitalShip& hostile) {
  const PlannedMove move = IsHostile(hostile.Ship) ? FindPlannedMove() : PlannedMove();
  if (!move.Ship || !CanLaunchRocket(hostile.Ship, move)) return {};
  return ToWorld(move.Target->GetPosition());
}

bool ShouldShowAttackRangeIndicatorForShip(const ClientCapitalShip& hostile) {
  const LogicCapitalShip& ship = hostile.Ship;
  const PlannedMove move = IsHostile(ship) ? FindPlannedMove() : PlannedMove();
  if (!move.Ship) return false;
  if (ship.AIHandler && ship.AIHandler->IsKorvathBomber) return CanLaunchRocket(ship, move);
  const LogicModule* const weapon = ship.GetWeaponModule();
  if (!weapon) return false;
  const int radius = weapon->m_data->GetEffectRadius(weapon->FixedUpgradeLevel, ship.m_solarSystem);
  return IsCloseToWay(hostile.GetWorldPosition(), float(radius) * WorldUnitsPerLogicUnit, move.Ship->GetWorldPosition(),
                      move.End);
}

bool IsCloseToWay(vec2 place, float range, vec2 start, vec2 end) {
  const vec2 way = end - start, fromStart = place - start;
  const float length = Length(way);
  const float share = length > 0 ? std::clamp(Dot(fromStart, way) / (length * length), 0.f, 1.f) : 0;
  return Length(fromStart - way * share) < 2 * range;
}
