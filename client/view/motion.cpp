#include "client/view/motion.h"

#include "base/clock.h"
#include "client/view/object.h"
#include "logic/core/time.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "net/client/clientapplication.h"

void TickMotion::Start(const LogicWaypointTravelComponent& own, const LogicWaypointTravelComponent& mover) {
  const vec2 step = ToWorld(mover.GetPositionNextTick()) - ToWorld(mover.GetPosition());
  *this = {ToWorld(own.GetPosition()), step * float(LogicTime::TicksPerSecond), 0, true};
}

std::optional<vec2> TickMotion::Advance(const LogicWaypointTravelComponent& own) {
  if (!IsOn || own.IsBlockedByBarrier()) return {};
  const ClientApplication* const app = ClientApplication::Instance;
  if (!app || !app->IsBlockedWaitingForNextCheckpoint())
    Time =
        std::min(Time + Clock::The().Dt, LogicTime::GetMillisecondsPerTick() / 1000.f);  // a late tick finds it there
  return At(own.ImpulseFactor ? float(own.ImpulseFactor / 100) : 1);  // ticks are whole, also in an impulse
}
