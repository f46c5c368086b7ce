/*
 * Loads the game data, then reads looks and sounds while a log reader gathers each line into
 * g_faults, which a test reports once doctest runs.
 */
#define DOCTEST_CONFIG_IMPLEMENT
#include <doctest/doctest.h>

#include "base/log.h"
#include "engine/draw/look.h"
#include "engine/platform/sound.h"
#include "tests/data/load.h"
#include "tests/looks/faults.h"

int main(int count, char** arguments) {
  LoadGameData(count, arguments);
  SetLogReader([](Severity, const std::string& line) { g_faults.push_back(line); });
  ReadLooks("engine/skin/base.look");
  ReadLooks("client/look");
  ReadSounds("client/look");
  SetLogReader(nullptr);
  return doctest::Context(count, arguments).run();
}
