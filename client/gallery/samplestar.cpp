#include "client/gallery/samplestar.h"

#include "base/clock.h"
#include "client/view/listener.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/bluestargenerator.h"
#include "logic/missions/gendata.h"
#include "logic/missions/home.h"
#include "logic/missions/redstargenerator.h"
#include "logic/missions/whitestar.h"
#include "logic/missions/whitestargenerator.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/world/planet.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "net/wire/settings.h"

static constexpr int64_t Me = 1;

/// A busy one has all its sectors revealed, and a ship of each kind at every planet, half of them on their way.
static void FillHome(LogicSolarSystem& system, SampleStar::Kinds kind, int64_t player) {
  LogicPlayerInfo owner;
  owner.PlayerID = player;
  owner.PlayerName = "Aria";
  if (kind == SampleStar::NewHome) return HomeSystem::Create(system, owner, 1000, 4);
  HomeSystem::CreateRich(system, owner, 1000, 4, kind == SampleStar::BusyHome ? 30 : 12);
  if (kind == SampleStar::RichHome) return;
  LogicPlanet& home = *system.GetHomePlanet();
  for (LogicStaticObject& object : system.SortedStaticObjects) {
    if (!dynamic_cast<LogicPlanet*>(&object)) continue;
    const LogicDataTables& tables = *LogicDataTables::Instance;
    for (const LogicCapitalShipData* row : {tables.GetTransportShip(), tables.GetMinerShip(), tables.GetBattleship()}) {
      auto ship = std::make_unique<LogicCapitalShip>(row, true);
      ship->SetOwnerPlayer(player);
      LogicCapitalShip& added = system.AddFleet(std::move(ship), false, &object);
      if (added.ObjectID % 2) added.TravelTo(home);
    }
  }
}

/// A player's ships arrive at the first gate.
static void SendShips(LogicSolarSystem& system, int64_t player) {
  LogicSpaceBuilding* gate = nullptr;
  for (LogicStaticObject& object : system.SortedStaticObjects)
    if (!gate) gate = dynamic_cast<LogicSpaceBuilding*>(&object);
  const LogicDataTables& tables = *LogicDataTables::Instance;
  for (const LogicCapitalShipData* row : {tables.GetBattleship(), tables.GetTransportShip(), tables.GetMinerShip()}) {
    auto ship = std::make_unique<LogicCapitalShip>(row, true);
    ship->UpgradeToLevel(3);
    ship->SetOwnerPlayer(player);
    system.AddFleet(std::move(ship), false, gate);
  }
}

LogicVector2 SampleStar::FindBattlefield(const LogicSolarSystem& system) {
  LogicStaticObject* best = nullptr;
  size_t most = 0;
  for (LogicStaticObject& object : system.SortedStaticObjects) {
    const LogicSector* const sector = system.HexGrid.GetSectorAtPosition(object.GetPosition());
    if (!dynamic_cast<LogicPlanet*>(&object) || !sector || sector->SortedShips.size() <= most) continue;
    best = &object, most = sector->SortedShips.size();
  }
  return best->GetPosition();
}

LogicCapitalShip& SampleStar::AddBattleship(LogicSolarSystem& system, LogicVector2 at, int64_t player,
                                            std::initializer_list<const char*> modules) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  auto ship = std::make_unique<LogicCapitalShip>(tables.GetBattleship(), true);
  ship->UpgradeToLevel(4);
  ship->SetOwnerPlayer(player);
  ship->SetPosition(at);
  LogicCapitalShip& added = system.AddFleet(std::move(ship));
  for (const char* const name : modules) {
    const LogicModuleData& row = *tables.GetModuleByName(name);
    const int slot = std::ranges::find(added.ModuleSlots, row.SlotType, &LogicModuleSlot::SlotType)->SlotIndex;
    LogicModule& module = *added.ReplaceModule(row, 5, slot);
    if (row.ActivationType == ModuleActivationType::Activated) module.ActivateModuleNow(nullptr);
  }
  return added;
}

/// The player's ships attack it from all sides, one with each weapon.
static void StartFight(LogicSolarSystem& system, int64_t player) {
  const LogicVector2 place = SampleStar::FindBattlefield(system);
  SampleStar::AddBattleship(system, place + LogicVector2{-300, -900}, player, {"Laser", "AreaShield"});
  SampleStar::AddBattleship(system, place + LogicVector2{900, -500}, player, {"Battery", "PassiveShield"});
  SampleStar::AddBattleship(system, place + LogicVector2{-1000, 300}, player, {"Barrage", "Deflector"});
  SampleStar::AddBattleship(system, place + LogicVector2{600, 700}, player, {"DualLaser", "MirrorShield"});
}

void SampleStar::Fill(LogicSolarSystem& system, Kinds kind, int64_t player) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  switch (kind) {
    case NewHome:
    case RichHome:
    case BusyHome: return FillHome(system, kind, player);
    case RedStar:
    case Fight:
      LogicRedStarSystemGenerator::GenerateSolarSystem(system, *tables.GetRedStarGenData(), 5, {1, 2}, {player, 2}, 0,
                                                       0);
      system.HexGrid.ForceEverythingVisible();
      return kind == Fight ? StartFight(system, player) : SendShips(system, player);
    case BlueStar:
      LogicBlueStarSystemGenerator::GenerateSolarSystem(system, *tables.GetBlueStarGenData(), 0, {player}, 5, {});
      return system.HexGrid.ForceEverythingVisible();
    case WhiteStar:
      LogicAllianceHeader alliances[2];
      alliances[0].m_allianceId = 1, alliances[1].m_allianceId = 2;
      alliances[0].m_allianceName = "Tidewatch", alliances[1].m_allianceName = "Ember Accord";
      LogicWhiteStarSystemGenerator::GenerateSolarSystem(system, *tables.GetSolarSystemGenDataByName("WhiteStar"), 0,
                                                         alliances[0], alliances[1], 5, 1, 0);
      return system.HexGrid.ForceEverythingVisible();
  }
}

SampleStar::SampleStar(Kinds kind) : App("LogicData", LinkSettings()) {
  static ClientSolarSystemListener s_listener;
  App.m_localPlayer = std::make_unique<LogicHumanPlayer>();
  App.m_localPlayer->Id = Me;
  App.m_localPlayer->HomeSolarSystemId = 1;
  auto system = std::make_shared<LogicSolarSystem>(kind <= BusyHome ? 1 : 2);
  Fill(*system, kind, Me);
  system->Listener = &s_listener;
  App.SetLoadedSolarSystem(system);
  App.AcknowledgeCheckpointSubtick(INT32_MAX);
  Scene = std::make_unique<StarScene>(system);
  SetZoom(0.5f);
}

vec2 SampleStar::GetPlayersPlace() const {
  if (System().OwnerPlayerId == Me) return ToWorld(System().GetHomePlanet()->GetPosition());
  vec2 sum;
  float numShips = 0;
  for (const LogicCapitalShip& ship : System().SortedShips)
    if (ship.OwnerPlayerId == Me) sum = sum + ToWorld(ship.GetPosition()), ++numShips;
  return numShips > 0 ? sum * (1 / numShips) : vec2{};
}

void SampleStar::Run(int frames) {
  for (int frame = 0; frame < frames; ++frame) {
    Clock::The().Step(1 / 60.);
    for (m_time += 1 / 60.; m_time * LogicTime::SubTicksPerSecond >= 1; m_time -= 1. / LogicTime::SubTicksPerSecond)
      System().Subtick();
    Scene->Update();
  }
}

void SampleStar::SetZoom(float zoom) {
  Scene->Zoom = zoom;
  Scene->NormalizedZoom = (zoom - 0.2f) / 0.8f;
}

Camera SampleStar::GetCamera(vec2 screen, vec2 centre) const {
  return {centre, screen, Mix(1.5f, 50.f, std::clamp(Scene->NormalizedZoom, 0.f, 1.f))};
}
