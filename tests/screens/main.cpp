#define DOCTEST_CONFIG_IMPLEMENT
#include <doctest/doctest.h>

#include <cstring>

#include "engine/draw/look.h"
#include "engine/platform/screen.h"
#include "engine/platform/sound.h"
#include "engine/ui/stage.h"
#include "logic/core/config.h"
#include "net/client/clientapplication.h"
#include "tests/data/load.h"

/// screenstests --png FOLDER [LANGUAGE] saves a picture of each screen in place of testing.
int main(int count, char** arguments) {
  const bool savesPictures = count > 2 && !std::strcmp(arguments[1], "--png");
  if (savesPictures && count > 3) ClientApplication::AppLanguage = arguments[3];
  LogicConfig::LanguageCode = ClientApplication::AppLanguage;
  LoadGameData(count, arguments);
  ReadLooks("engine/skin/base.look");
  ReadLooks("client/look");
  ReadSounds("client/look");
  Stage::Localise = [](std::string_view id) { return LogicDataTables::Instance->GetLocString(id); };
  Node::MayTextShrink = !LogicConfig::OverrideBestFit;
  if (savesPictures) return SaveScreens(arguments[2]), 0;
  return doctest::Context(count, arguments).run();
}
