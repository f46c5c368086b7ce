#include <doctest/doctest.h>

#include "logic/core/datatables.h"
#include "tests/data/pictures.h"

TEST_CASE("pictures stay in their folders") {
  LogicDataTables::LoadAll();
  for (const auto& [picture, row] : ListPictures()) {
    CAPTURE(row);
    CHECK(picture.find("..") == picture.npos);
    CHECK(picture.find_first_of("\\ ") == picture.npos);
    CHECK(!picture.starts_with('/'));
  }
}
