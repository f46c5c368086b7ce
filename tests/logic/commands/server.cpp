#include "logic/commands/server/server.h"

#include <doctest/doctest.h>

#include "logic/core/datatables.h"
#include "logic/missions/home.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/world/components/shipmentteleportcomponent.h"
#include "logic/world/components/shipproductioncomponent.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"

TEST_CASE("the server's orders change what they name, and nothing else") {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  LogicPlayerInfo owner;
  owner.PlayerID = 5;
  LogicSolarSystem home(77);
  HomeSystem::CreateRich(home, owner, 1000, 1);

  LogicCommandSetShipsUpgradeLevel designs;
  designs.PlayerId = owner.PlayerID;
  designs.UpgradeLevels = {{tables.GetTransportShip()->m_dataIndex, 2}, {tables.GetMinerShip()->m_dataIndex, 0}};
  designs.ExecuteForSolarSystem(home);
  for (const LogicCapitalShip& ship : home.SortedShips) {
    const bool isNamed = ship.OwnerPlayerId == owner.PlayerID && ship.m_data == tables.GetTransportShip();
    if (ship.OwnerPlayerId != 0) CHECK(ship.ShipUpgradeLevel == (isNamed ? 2 : 0));
  }

  LogicCommandSetPlayersInDiplomaticRelations links;
  links.DiplomacyContacts.resize(2);
  links.DiplomacyContacts[0].playerId = 8;  // both at building 0: the first holds
  links.DiplomacyContacts[1].playerId = 9;
  links.ExecuteForSolarSystem(home);
  const LogicSpaceBuilding* center = home.GetOwnerPlayerBuilding(*tables.GetDiplomacyCenter());
  CHECK(center->LinkedDiplomacyPlayerId == 8);
  links.DiplomacyContacts.clear();
  links.ExecuteForSolarSystem(home);
  CHECK(center->LinkedDiplomacyPlayerId == 0);

  LogicCommandAddStarFragmentsToRelay fragments;
  fragments.m_fragmentsToAdd = 1000000;
  fragments.ExecuteForSolarSystem(home);
  const auto* relay =
      home.GetOwnerPlayerBuilding(*tables.GetShipmentRelay())->GetLogicComponent<LogicShipmentTeleportComponent>();
  CHECK((relay->NumFragmentsStored > 0 && relay->NumFragmentsStored == relay->GetMaxFragments()));

  LogicCommandAdminAdjustShipCount count;
  count.ShipDataIdx = tables.GetMinerShip()->m_dataIndex;
  const int numShips = home.GetOwnerPlayerShipyard()->GetTotalNumShipsBuilt();
  for (auto [adjustment, expected] : {std::pair(5, numShips + 1), {0, numShips}}) {
    count.Adjustment = adjustment;
    count.ExecuteForSolarSystem(home);
    CHECK(home.GetOwnerPlayerShipyard()->GetTotalNumShipsBuilt() == expected);
  }

  LogicCommandAddPlayerInfosToSolarSystem infos;
  infos.playerInfoList = {owner};
  CHECK(!infos.IsNeededForReplay(home));
  infos.playerInfoList.emplace_back().PlayerID = 99;
  CHECK(infos.IsNeededForReplay(home));
  infos.ExecuteForSolarSystem(home);
  CHECK(home.m_lstAllPlayersInThisSystem.contains(99));
  CHECK(!LogicCommandStartSimulation().IsValidCommandForSolarSystem(home, owner.PlayerID));  // it lives already
}
