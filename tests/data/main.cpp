#define DOCTEST_CONFIG_IMPLEMENT
#include <doctest/doctest.h>

#include <cstdio>
#include <cstring>

#include "tests/data/load.h"
#include "tests/data/pictures.h"

/// Checks the game's data. With --pictures it prints all that the data names, and the rows that name it.
int main(int argc, char** argv) {
  LogicConfig::LoadSteamPrices = true;
  LoadGameData(argc, argv);
  if (argc < 2 || std::strcmp(argv[1], "--pictures") != 0) return doctest::Context(argc, argv).run();
  for (const auto& [picture, row] : ListPictures()) std::printf("%-50s %s\n", picture.c_str(), row.c_str());
}
