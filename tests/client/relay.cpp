#include "client/dialogs/trade/relay.h"

#include "client/view/sector.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/pickmode.h"
#include "logic/core/datatables.h"
#include "logic/ships/shipdata.h"
#include "logic/world/spacebuildingdata.h"
#include "tests/client/traveller.h"

TEST_CASE("a player has a sector relayed, once he has picked one that can be") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  const Traveller player{client};
  const auto pick = [&](const LogicSector& sector) {
    const ClientObject& view = *ViewOf<ClientObject>(&sector);
    LookAt(client, view, 0.5f);
    client.TapWorld(view.GetWorldPosition());
    client.Run(0.5);
  };
  const auto& sectors = client.System().HexGrid.Sectors;
  const LogicSector& sector = *std::ranges::find_if(sectors, &LogicSector::IsValidForShipmentTeleport);
  const LogicSector& empty = *std::ranges::find_if_not(sectors, &LogicSector::IsValidForShipmentTeleport);

  player.Select(FindBuilding(LogicDataTables::Instance->GetShipmentRelay()));
  player.Tap("TID_OBJECT_ACTION_RELAY_STATUS");
  client.Tap("relay-sector");
  pick(empty);
  CHECK((client.Shows(Loc("TID_ERR_SECTOR_NO_SHIPMENTS")) && PickMode::Instance->IsInPlacementOrMovementMode()));
  pick(sector);
  CHECK(!PickMode::Instance->IsInPlacementOrMovementMode());
  client.RunUntil([&] { return sector.ShipmentTeleportTicksRemaining > 0; });
  client.Run(0.5);
  REQUIRE(ShipmentRelayDialog::Instance);
  CHECK(Find(ShipmentRelayDialog::Instance->Root, sector.CalculateDisplayName()));
  CHECK(home.Server.Stop() == 0);
}
