#include "logic/core/state.h"

#include <doctest/doctest.h>

#include "logic/core/wire.h"

TEST_CASE("a step's values travel in their order") {
  ChecksumDebugger values;
  values.addParam("NEXTOBJID", 5);
  Writer bytes;
  bytes(values);
  CHECK(bytes.m_bytes == std::vector<uint8_t>{1, 0, 0, 0, 9, 'N', 'E', 'X', 'T', 'O', 'B', 'J', 'I', 'D', 5, 0, 0, 0});
  values.addParam(std::string(200, 'x'), -1);
  CHECK_THROWS_WITH(values.addParam("NEXTOBJID", 6), "Key NEXTOBJID already added to checksum");

  Writer both;
  both(values);
  Reader reader(both.m_bytes);
  ChecksumDebugger copy;
  reader(copy);
  CHECK(copy.FirstDifference(values) == "");
  Reader again(both.m_bytes);
  CHECK_THROWS_AS(again(copy), DataError);
}
