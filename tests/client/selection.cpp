#include "client/view/touch/selection.h"

#include <doctest/doctest.h>

#include "client/dialogs/objectinfo.h"
#include "logic/ships/capitalship.h"
#include "logic/world/planet.h"
#include "tests/client/playedclient.h"
#include "tests/play/testfolder.h"

TEST_CASE("on a wide screen, open information follows the selection") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--seed", "7", "--rich-homes"});
  PlayedClient client(folder.Path / "client", server, {1920, 1080});
  client.Start();
  const auto select = [&](const LogicGameObject& object) {
    Selected().SetSingle(ViewOf<ClientObject>(&object));
    client.Run(0.5);
  };
  const auto isShown = [](const LogicGameObject& object) {
    return ClientObjectInfoDialog::Instance &&
           ClientObjectInfoDialog::Instance->ObjectToShowInfoFor.Get() == ViewOf<ClientObject>(&object);
  };
  const LogicPlanet& home = *client.System().GetHomePlanet();
  const LogicCapitalShip& ship = *client.System().SortedShips.begin();
  select(home);
  client.Tap("info");
  client.Run(0.5);
  CHECK(isShown(home));
  select(ship);
  CHECK(isShown(ship));

  for (const LogicStaticObject& object : client.System().SortedStaticObjects) {
    const auto* const planet = dynamic_cast<const LogicPlanet*>(&object);
    if (!planet || planet == &home) continue;
    select(home);
    if (!ClientObjectInfoDialog::Instance->UpgradeMode) ToggleObjectInfo(*ViewOf<ClientObject>(&home), true);
    client.Run(0.5);
    select(*planet);
    REQUIRE(isShown(*planet));
    CHECK(ClientObjectInfoDialog::Instance->UpgradeMode == (planet->OwnerPlayerId != 0));
  }
  Selected().Clear();
  client.Run(0.5);
  CHECK(!ClientObjectInfoDialog::Instance);
}
