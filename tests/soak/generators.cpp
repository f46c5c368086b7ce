#include <doctest/doctest.h>

#include "tests/logic/missions/generatedstars.h"

TEST_CASE("a thousand red stars of each level keep the rules") { CheckRedStars(1000); }
TEST_CASE("a thousand white stars of each size keep the rules") { CheckWhiteStars(1000); }
TEST_CASE("a thousand blue stars of each strength keep the rules") { CheckBlueStars(1000); }
