#include "logic/world/hexgridmap.h"

#include <doctest/doctest.h>

#include "logic/core/random.h"

static LogicHexGridMap MakeGrid(int edgeSize, int radius, int sizeX, int sizeY) {
  LogicHexGridMap grid;
  grid.GenerateSectors(edgeSize, radius, sizeX, sizeY);
  return grid;
}

TEST_CASE("a grid lists its sectors from left to right, within its borders") {
  std::vector<std::pair<int, int>> cells;
  for (const LogicSector& sector : MakeGrid(1000, 1, 1, 1).Sectors) cells.emplace_back(sector.q, sector.r);
  CHECK(cells == std::vector<std::pair<int, int>>{{-1, 0}, {-1, 1}, {0, -1}, {0, 0}, {0, 1}, {1, -1}, {1, 0}});
  CHECK(MakeGrid(1000, 2, 2, 2).Sectors.size() == 19);
  CHECK(MakeGrid(1000, 2, 2, 1).Sectors.size() == 13);
}

TEST_CASE("points lie in the sector with the nearest centre") {
  LogicHexGridMap grid = MakeGrid(1000, 2, 2, 2);
  CHECK(grid.GetSector(1, 0)->GetCenterPosition(grid) == LogicVector2{1500, 866});
  CHECK(grid.GetSector(0, 1)->GetCenterPosition(grid) == LogicVector2{0, 1732});
  LogicRandom random(1);
  for (const LogicSector& sector : grid.Sectors)
    for (int i = 0; i < 20; ++i) {
      const LogicVector2 center = sector.GetCenterPosition(grid);
      CHECK(grid.GetSectorAtPosition(sector.GetRandomPositionInSector(center, grid, random, 20)) == &sector);
    }
  CHECK(grid.GetSectorAtPosition({0, 9000}) == nullptr);
  CHECK(grid.GetClosestCell({0, 9000}) == grid.GetSector(0, 2));
}

TEST_CASE("sectors are found by their distance and by who sees them") {
  LogicHexGridMap grid = MakeGrid(1000, 2, 2, 2);
  std::vector<LogicSector*> ring, all, visible;
  grid.CopyAllNonStarSectorsToList(ring, 1);
  grid.CopyAllNonStarSectorsToList(all);
  CHECK((ring.size() == 6 && ring[0] == grid.GetSector(-1, 0) && all.size() == 18));
  CHECK(grid.GetAdjacentSectors(*grid.GetSector(2, 0)).size() == 3);

  grid.GetSector(0, 0)->SetVisibleForPlayer(0);
  grid.GetSector(1, 0)->SetVisibleForPlayer(0);
  grid.GetSector(0, 1)->SetVisibleForPlayer(7);
  grid.CopyAllValidRandomTeleportSectorsToList(visible, nullptr);
  CHECK(visible == std::vector{grid.GetSector(1, 0)});
  CHECK((grid.IsPointVisibleByPlayer(7, {0, 1732}) && !grid.IsPointVisibleByPlayer(8, {0, 1732})));
}

TEST_CASE("a sector is known by its letter and number") {
  CHECK(LogicSector(0, 0).CalculateDisplayName() == "H-5");
  CHECK(LogicSector(-2, 1).CalculateDisplayName() == "F-6");
}

TEST_CASE("a sector's view hears once who can see it") {
  struct View : LogicSectorListener {
    int Visibility = 0, Explorations = 0;
    void OnVisibilityChanged() override { ++Visibility; }
    void OnExplorationStatusChanged(bool, int64_t) override { ++Explorations; }
  } view;
  LogicSector sector;
  sector.Listener = &view;
  sector.SetVisibleForPlayer(3);
  sector.SetVisibleForPlayer(3);
  CHECK((view.Visibility == 1 && view.Explorations == 2 && sector.ExploredByPlayers.size() == 1));
}
