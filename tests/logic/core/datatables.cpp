#include "logic/core/datatables.h"

#include <doctest/doctest.h>

#include "logic/core/config.h"
#include "logic/ships/shipdata.h"

TEST_CASE("the game's data loads on both sides") {
  for (bool isServer : {true, false}) {
    LogicConfig::initialize(isServer, "LogicData");
    LogicDataTables::LoadAll();
    CHECK(LogicDataTables::Instance->GetShipByName("transport") == LogicDataTables::Instance->GetTransportShip());
    CHECK(Globals().TicksPerSecond == 10);
  }
}
