#include "logic/commands/cargo/shipments.h"
#include "logic/commands/modules/ships.h"
#include "logic/commands/server/server.h"
#include "logic/commands/world/buildings.h"
#include "logic/commands/world/planets.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/korvathstation.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/planet.h"
#include "tests/play/pilot.h"
#include "tests/play/testfolder.h"

namespace {

/// A new player who does what each step of the tutorial asks for, and trades meanwhile.
struct Newcomer : Pilot {
  const LogicDataTables& Tables = *LogicDataTables::Instance;

  template <class Object> std::vector<Object*> Find(auto isWanted) const {
    std::vector<Object*> found;
    for (LogicStaticObject& object : System().SortedStaticObjects)
      if (auto* candidate = dynamic_cast<Object*>(&object); candidate && isWanted(*candidate))
        found.push_back(candidate);
    return found;
  }
  bool IsOwn(const LogicStaticObject& object) const { return object.OwnerPlayerId == Player().Id; }
  LogicPlanet& Home() const { return *System().GetHomePlanet(); }

  void Try(const CommandRef& order) const { Client.App->SendClientCommand(order); }
  void SendOnce(const LogicCapitalShipData* row, const LogicStaticObject* target) const {
    const LogicCapitalShip* ship = FindShip(row);
    if (ship && target && !ship->IsMoving() && ship->DockedObjectID() != target->ObjectID)
      Try(GetOrderToMove(*ship, *target));
  }

  void Trade() const;
  void DoStep(const LogicTutorialStepData& step) const;
  void Build(const LogicSpaceBuildingData& row) const;
};

}  // namespace

void Newcomer::Trade() const {
  const LogicCapitalShip* ship = FindShip(Tables.GetTransportShip());
  const LogicStaticObject* dock = ship ? ship->GetDockedObject() : nullptr;
  if (!dock || ship->IsMoving() || ship->IsLoadingShipment()) return;
  if (!dock->m_lstTradeJobs.empty() && ship->HasTransportCapacity(dock->m_lstTradeJobs[0]->GetSlotsUsed()))
    return Try(std::make_shared<LogicLoadJobOnFleetCommand>(*ship, *dock, *dock->m_lstTradeJobs[0]));
  if (!ship->m_lstCarriedJobs.empty())
    return SendOnce(ship->GetCapitalShipData(),
                    System().GetStaticObjectByObjectId(ship->m_lstCarriedJobs[0]->ShipmentDestinationObjectId));
  const auto sources = Find<LogicStaticObject>([&](const auto& o) { return IsOwn(o) && !o.m_lstTradeJobs.empty(); });
  if (!sources.empty()) SendOnce(ship->GetCapitalShipData(), sources[0]);
}

/// Anywhere in the home's sector that has room.
void Newcomer::Build(const LogicSpaceBuildingData& row) const {
  const LogicSector& sector = *System().HexGrid.GetSectorAtPosition(Home().GetPosition());
  const LogicVector2 center = sector.GetCenterPosition(System().HexGrid);
  for (int angle = 0; angle < 360; angle += 30)
    for (int distance = 0; distance < System().HexGrid.EdgeSize; distance += 500) {
      const LogicVector2 place = center + LogicMath::VectorFromPolarCoords(angle, distance);
      const auto order = std::make_shared<LogicBuySpaceBuildingCommand>(Home(), place.x, place.y, row);
      order->m_playerId = Player().Id;
      if (order->IsValidCommandForSolarSystem(System(), Player().Id)) return Try(order);
    }
}

void Newcomer::DoStep(const LogicTutorialStepData& step) const {
  const LogicSpaceBuildingData* building = Tables.GetSpaceBuildingByName(step.NameParam);
  const auto own = [&](const LogicSpaceBuilding& b) { return IsOwn(b) && b.m_data == building; };
  switch (step.MissionType) {
    case MissionType::ColonizePlanet:
      for (const LogicPlanet* planet : Find<LogicPlanet>([&](const auto& p) { return !IsOwn(p); })) {
        SendOnce(Tables.GetTransportShip(), planet);
        return Try(std::make_shared<LogicColonizePlanetCommand>(*planet, Player()));
      }
      return;
    case MissionType::UpgradePlanet:
      return Try(std::make_shared<LogicUpgradePlanetCommand>(Home(), Home().GetNextUpgradeCost()));
    case MissionType::ConstructBuilding: return Build(*building);
    case MissionType::UpgradeBuilding:
      for (const LogicSpaceBuilding* b : Find<LogicSpaceBuilding>(own))
        Try(std::make_shared<LogicUpgradeBuildingCommand>(*b, b->GetUpgradeCost()));
      return;
    case MissionType::RevealSector:
      for (const LogicSector& sector : System().HexGrid.Sectors)
        if (const auto* scanner =
                LogicUnlockSectorCommand::GetAvailableScannerToRevealSector(System(), Player().Id, sector))
          return Try(std::make_shared<LogicUnlockSectorCommand>(sector, *scanner));
      return;
    case MissionType::ConstructFleet: {
      const LogicCapitalShipData& row = *Tables.GetShipByName(step.NameParam);
      return Try(std::make_shared<LogicCommandProduceShip>(FindBuilding(Tables.GetShipyard()), row,
                                                           LogicCommandProduceShip::GetShipCost(row, Player()),
                                                           Player().TechManager.GetShipUnlockedLevel(row)));
    }
    case MissionType::DefeatAINearStartingPlanet:
      for (const LogicSector& sector : System().HexGrid.Sectors)
        if (sector.HasKorvath() && sector.SortedPlanetsAndMoons.size() != 0)
          return SendOnce(Tables.GetBattleship(), sector.SortedPlanetsAndMoons.All()[0]);
      return;
    case MissionType::DoMining:
      for (const LogicAsteroidField* field : Find<LogicAsteroidField>([](const auto&) { return true; }))
        return SendOnce(Tables.GetMinerShip(), field);
      return;
    case MissionType::ViewObjectives: return Try(std::make_shared<LogicCommandFinishViewObjectivesTutorialStep>());
    default: return;
  }
}

TEST_CASE("a new player plays the tutorial to its end") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--seed", "5"});
  HeadlessClient client(folder.Path / "client", server);
  client.Start();
  client.App->EnsureCurrentSolarSystemIsSimulating();
  const Newcomer player{{client}};
  std::vector<std::string> steps, allSteps;
  player.PlayUntil([&] {
    const LogicTutorialStepData* step = player.Player().TutorialManager.GetTutorialStepData();
    if (!step) return true;
    if (steps.empty() || steps.back() != step->m_name) steps.push_back(step->m_name);
    player.DoStep(*step);
    player.Trade();
    return false;
  });
  for (const LogicTutorialStepData& step : player.Tables.m_lstTutorialData) allSteps.push_back(step.m_name);
  CHECK(steps == allSteps);  // each is celebrated by itself
  CHECK(player.Player().GoalManager.Slots.size() == 1);
  CHECK(client.IsInStep(100));
}
