#include <doctest/doctest.h>

#include "tests/client/playedclient.h"
#include "tests/play/testfolder.h"

TEST_CASE("a new player accepts the terms and sees his home star live") {
  const TestFolder folder;
  ServerProcess server(folder.Path);
  PlayedClient client(folder.Path / "client", server);
  client.RunUntil([&] { return client.Shows("Welcome"); });
  CHECK(!client.System().IsSimulating);
  client.Run(0.5);
  client.Tap("Accept");
  client.RunUntil([&] { return client.System().IsSimulating; });
  client.Run(5);
  CHECK(client.System().CurrentSubtick > 70);
}
