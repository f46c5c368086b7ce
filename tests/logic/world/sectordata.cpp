/*
 * Tests the random choices that sector rows make: which kind of sector is revealed next, and which
 * hostile group waits in it. Draws are repeated over many seeds or rounds, so that rules are
 * checked and not one lucky result.
 */
#include "logic/world/sectordata.h"

#include <doctest/doctest.h>

#include <utility>

#include "logic/core/datatables.h"
#include "logic/core/random.h"
#include "logic/ships/groupdata.h"

TEST_CASE("home stars reveal every kind of sector once, the lowest first, and forced ones before all others") {
  for (int seed = 0; seed < 20; ++seed) {
    LogicRandom rng(seed);
    std::set<int> existing;
    int level = 0;
    while (existing.size() < LogicDataTables::Instance->m_lstYellowStarSectors.size()) {
      const auto* sector = LogicYellowStarSectorData::GetRandomYellowStarSectorAtLowestUnusedLevel(rng, existing);
      REQUIRE(sector);
      // std::exchange hands back the level of the previous sector while storing the new one, so
      // levels may stay equal or rise but never fall.
      CHECK(sector->MinScannerLevel >= std::exchange(level, sector->MinScannerLevel));
      CHECK(existing.insert(sector->m_dataIndex).second);
    }
    CHECK(!LogicYellowStarSectorData::GetRandomYellowStarSectorAtLowestUnusedLevel(rng, existing));
  }

  LogicYellowStarSectorData& last = LogicDataTables::Instance->m_lstYellowStarSectors.back();
  // The table is shared by all tests, so the old weight is kept here and put back at the end.
  const int weight = std::exchange(last.Weight, 100);
  LogicRandom rng(0);
  CHECK(LogicYellowStarSectorData::GetRandomYellowStarSectorAtLowestUnusedLevel(rng, {}) == &last);
  last.Weight = weight;
}

TEST_CASE("a sector draws a hostile group by name or by what names begin with, and with few bombers") {
  LogicYellowStarSectorData sector;
  LogicRandom rng(0);
  CHECK(!sector.GetKorvathGroup(1, rng, true));
  sector.KorvGroup = "Rs10";
  CHECK(!sector.GetKorvathGroup(1, rng, false));
  std::set<std::string> drawn;
  for (int i = 0; i < 100; ++i) drawn.insert(sector.GetKorvathGroup(1, rng, true)->m_name);
  CHECK(drawn == std::set<std::string>{"Rs10a", "Rs10b"});
  // The last argument limits the bombers. With 0 allowed, Rs10b is never drawn.
  for (int i = 0; i < 100; ++i) CHECK(sector.GetKorvathGroup(1, rng, true, 0)->m_name == "Rs10a");
}
