/*
 * Runs the checks of generated stars with 100 seeds for each level or bracket, and tries one call
 * that the blue star generator has to refuse.
 */
#include <doctest/doctest.h>

#include "logic/core/datatables.h"
#include "logic/missions/bluestargenerator.h"
#include "logic/world/solarsystem.h"
#include "tests/logic/missions/generatedstars.h"

TEST_CASE("red stars have the planets, mines and gates of their level, and few bombers near them") {
  CheckRedStars(100);
}
TEST_CASE("white stars are fair to both alliances, and grow with them") { CheckWhiteStars(100); }
TEST_CASE("blue stars have a place for everyone, and bots where players are missing") { CheckBlueStars(100); }

TEST_CASE("a blue star for more players than it has places is not made") {
  LogicSolarSystem star;
  // Six players are too many, and the refusal must come before anything is put into the star, grid
  // included.
  LogicBlueStarSystemGenerator::GenerateSolarSystem(star, *LogicDataTables::Instance->GetBlueStarGenData(), 0,
                                                    {1, 2, 3, 4, 5, 6}, 3, {});
  CHECK((star.AllObjects.size() == 0 && star.HexGrid.Sectors.empty()));
}
