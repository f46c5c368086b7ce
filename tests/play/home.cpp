#include <doctest/doctest.h>

#include "tests/play/headlessclient.h"
#include "tests/play/orders.h"
#include "tests/play/testfolder.h"

TEST_CASE("a new player's home runs in step for ten minutes") {
  const TestFolder folder;
  ServerProcess server(folder.Path);
  HeadlessClient client(folder.Path / "client", server);
  client.Start();
  CHECK(client.App->IsNewAccount);
  client.App->EnsureCurrentSolarSystemIsSimulating();
  for (int second = 0; second < 600; second += 5) client.Play(5000);
  CHECK(client.App->CurrentSolarSystem->IsSimulating);
  CHECK(client.IsInStep(599));
}

TEST_CASE("a rich home stays in step under all kinds of orders") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "5"});
  HeadlessClient client(folder.Path / "client", server);
  client.Start();
  OrderGiver giver(5);
  for (int i = 0; i < 300; ++i) {
    if (const CommandRef order = giver.Next(*client.App->CurrentSolarSystem, *client.App->m_localPlayer))
      client.App->SendClientCommand(order);
    client.Play(2000);
  }
  CHECK(client.IsInStep(599));
  // Whether a ship comes home damaged is a matter of luck, and no rocket of a home can be redirected.
  for (const auto& [type, count] : giver.Given) {
    CAPTURE(type);
    CHECK((count > 0 || type == 73 || type == 88));
  }
}
