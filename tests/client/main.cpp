#define DOCTEST_CONFIG_IMPLEMENT
#include <doctest/doctest.h>

#include "engine/draw/look.h"
#include "engine/platform/sound.h"
#include "logic/core/config.h"

int main(int count, char** arguments) {
  LogicConfig::NamesValues = true;
  ReadLooks("engine/skin/base.look");
  ReadLooks("client/look");
  ReadSounds("client/look");
  return doctest::Context(count, arguments).run();
}
