#include "benchmarks/economy/robot.h"

#include "logic/commands/server/server.h"
#include "logic/core/time.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/spacebuilding.h"
#include "server/handlers.h"
#include "server/steadytime.h"

static int64_t s_now = 800'000'000'000;  // milliseconds since the year 2000

static GameServer::Options TakeClock(const TestFolder& folder, int homeSeed) {
  GetSteadyTime = LogicTime::LocalClock = [] { return s_now; };
  GameServer::Options options;
  options.StateFolder = folder.Path;
  options.HomeSeed = homeSeed;
  return options;
}

Robot::Robot(const Habits& habits, int homeSeed)
    : m_habits(habits),
      m_server(TakeClock(m_folder, homeSeed)),
      m_player(m_server.AddPlayer(5'000'000, habits.Name)),
      m_home(*m_server.FindHome(m_player)) {
  m_home.Wake();
  m_home.TakeOrder(m_player, std::make_shared<LogicCommandStartSimulation>());
}

// Time

void Robot::SkipTime(int seconds) {
  s_now += seconds * 1000LL;
  m_home.SkipTime(seconds);
  m_home.Subtick();  // runs what was ordered
  m_player.Update();
}

/// Time that is skipped knows no fights.
void Robot::Wait(int seconds) {
  const auto isFighting = [this](const LogicCapitalShip* ship) {
    return IsOwn(*ship) && ship->m_sector && ship->m_sector->HasKorvath();
  };
  for (; seconds > 0 && std::ranges::any_of(GetHome().SortedShips.All(), isFighting); --seconds)
    for (int i = 0; i < LogicTime::SubTicksPerSecond; ++i) {
      s_now += LogicTime::MillisecondsPerSubtick;
      m_home.Subtick();
    }
  SkipTime(seconds);
}

void Robot::Visit(int minutes) {
  if (m_habits.FliesRedStars || !GetData().HasCompletedRSTutorial) FlyRedStar();
  UseModules();
  for (int minute = 0; minute < minutes; ++minute) {
    m_lacksHydrogen = false;
    ClaimRewards();
    Spend();
    SendBattleships();
    SendMiners();
    for (int i = 0; i < 3; ++i) {
      SendTransports();
      Wait(20);
    }
    ++Notes.Minutes;
    Notes.MinutesWithoutHydrogen += m_lacksHydrogen;
    Notes.Stored += double(GetEconomy().GetStoredFuel()) / GetEconomy().MaxFuelStorage;
    Notes.LongestWait = std::max(Notes.LongestWait, ++m_minutesWaited);
  }
}

void Robot::PlayDay() {
  constexpr int hour = 3600, hoursAwake = 15;
  const int64_t end = s_now + 24 * hour * 1000LL;
  for (int i = 0; i < m_habits.VisitsPerDay; ++i) {
    Visit(m_habits.MinutesPerVisit);
    SkipTime(hoursAwake * hour / m_habits.VisitsPerDay - m_habits.MinutesPerVisit * 60);
  }
  SkipTime(int((end - s_now) / 1000));
}

// What he says to the server

bool Robot::Give(const CommandRef& order) {
  order->m_playerId = GetData().Id;
  const LogicTutorialStepData* step = GetData().TutorialManager.GetTutorialStepData();
  if ((step && !order->IsValidCommandForTutorialStep(*step, GetHome())) ||
      !order->IsValidCommandForSolarSystem(GetHome(), GetData().Id))
    return false;
  m_home.TakeOrder(m_player, order);
  m_home.Subtick();
  return true;
}

bool Robot::Ask(ClientToServerMessage&& request) {
  m_player.RefreshCountdowns();
  if (!request.ValidateParameters(GetData())) return false;
  HandleRequest(m_player, request);
  return true;
}

// What he has

bool Robot::HasHydrogen(int price) {
  const bool isEnough = price <= GetEconomy().GetStoredFuel();
  m_lacksHydrogen |= !isEnough;
  return isEnough;
}

LogicSpaceBuilding* Robot::GetBuilding(const LogicSpaceBuildingData* row) const {
  LogicSpaceBuilding* building = GetHome().GetOwnerPlayerBuilding(*row);
  return building && building->m_upgradeLevel >= 0 ? building : nullptr;
}

Robot::Ships Robot::GetIdleShips(const LogicCapitalShipData* kind) const {
  Ships ships;
  for (LogicCapitalShip& ship : GetHome().SortedShips)
    if (IsOwn(ship) && ship.m_data == kind && !ship.IsMoving() &&
        ship.GetWaypointTravelComponent()->m_waypoints.empty())
      ships.push_back(&ship);
  return ships;
}

std::set<int> Robot::GetDestinations(const LogicCapitalShipData* kind) const {
  std::set<int> objects;
  for (const LogicCapitalShip& ship : GetHome().SortedShips)
    if (const auto& way = ship.GetWaypointTravelComponent()->m_waypoints; ship.m_data == kind && !way.empty())
      objects.insert(way.back().FinalWaypointObjectId());
  return objects;
}
