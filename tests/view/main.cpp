#define DOCTEST_CONFIG_IMPLEMENT
#include <doctest/doctest.h>

#include "engine/draw/look.h"

int main(int count, char** arguments) {
  ReadLooks("engine/skin/base.look");
  ReadLooks("client/look");
  return doctest::Context(count, arguments).run();
}
