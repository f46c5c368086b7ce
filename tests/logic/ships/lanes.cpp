#include "logic/ships/lanes/warplanecomponent.h"
#include "logic/ships/lanes/warplanepathfinding.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "tests/logic/ships/homestar.h"

static LogicSpaceBuilding& AddHub(HomeStar& star, const LogicSector& sector) {
  auto hub = std::make_unique<LogicSpaceBuilding>(*star.Tables().GetWarpLaneHub(), true);
  hub->m_position = sector.GetCenterPosition(star.HexGrid) + LogicVector2{0, 1000};
  return star.AddStaticObject(std::move(hub));
}

static void Link(LogicSpaceBuilding& from, LogicSpaceBuilding& to, int ticks) {
  from.GetLogicComponent<LogicWarpLaneComponent>()->m_linkedObjectId = to.ObjectID;
  from.GetLogicComponent<LogicWarpLaneComponent>()->m_activationTicksRemaining = ticks;
}

TEST_CASE("lanes lead from sector to sector while they last") {
  HomeStar star;
  LogicSector &a = *star.HexGrid.GetSector(0, 0), &b = *star.HexGrid.GetSector(1, 0),
              &c = *star.HexGrid.GetSector(0, 1);
  LogicSpaceBuilding &a1 = AddHub(star, a), &b1 = AddHub(star, b), &b2 = AddHub(star, b), &c2 = AddHub(star, c);
  for (auto [from, to] : {std::pair(&a1, &b1), {&b2, &c2}}) Link(*from, *to, 100), Link(*to, *from, 100);
  const auto findPath = [&](LogicSector& from, LogicSector& to) {
    return LogicWarpLanePathfinding().FindDirectWarpLanePath(star, from, to);
  };
  const auto findSectors = [&] { return LogicWarpLanePathfinding().FindAllAccessibleSectorsFrom(star, a); };
  CHECK(findPath(a, c) == std::vector<LogicStaticObject*>{&c2, &b2, &b1, &a1});
  CHECK(findPath(a, a).empty());
  using Sectors = std::vector<const LogicSector*>;
  CHECK(findSectors() == Sectors{&a, &b, &c});

  Link(b2, c2, 0);
  CHECK(findPath(a, c).empty());
  CHECK(findSectors() == Sectors{&a, &b});
  CHECK(LogicWaypointTravelComponent::IsActiveWarpLaneSegment(b2.ObjectID, &c2));
  star.FastForwardSystem(60);
  CHECK(findSectors() == Sectors{&a});
}

TEST_CASE("a ship crosses a lane in the same time, however far it leads") {
  HomeStar star;
  LogicSpaceBuilding &near = AddHub(star, *star.HexGrid.GetSector(0, 1)),
                     &far = AddHub(star, *star.HexGrid.GetSector(0, -1));
  Link(near, far, 10000), Link(far, near, 10000);
  LogicWaypointTravelComponent& travel = *star.AddShip("Transport", near).GetWaypointTravelComponent();
  travel.AddWaypoint(&far);
  const int lane = Globals().TimeToTravelActiveWarpLaneSegmentSeconds * LogicTime::TicksPerSecond;
  CHECK(travel.GetRemainingTicksToReachNextWaypoint() == lane);
  travel.StartTravel();
  RunTicks(star, 20);
  far.GetLogicComponent<LogicWarpLaneComponent>()->m_activationTicksRemaining = -1;
  travel.OnOwnerSpeedChanged();
  CHECK(travel.GetRemainingTicksToReachNextWaypoint() == lane - 20);
  RunTicks(star, lane - 20);
  CHECK(!travel.IsTravelling());
  std::swap(near.m_position, far.m_position);
  travel.AddWaypoint(&far);
  CHECK(travel.GetRemainingTicksToReachNextWaypoint() > 1000);
}
