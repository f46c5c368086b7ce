#include <doctest/doctest.h>

#include "tests/play/threecopies.h"

TEST_CASE("a home lives on the same after every save, and in its recording") {
  // Whether a ship comes home damaged is a matter of luck, and no rocket of a home can be redirected.
  for (const auto& [type, count] : PlayInThreeCopies(5, 10, 500)) {
    CAPTURE(type);
    CHECK((count > 0 || type == 73 || type == 88));
  }
}
