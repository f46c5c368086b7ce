#include <doctest/doctest.h>

#include "client/ui/screen.h"
#include "engine/platform/screen.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "net/client/clientapplication.h"

/// Those with the longest texts and the widest letters. A screen that has room for them has room for all.
TEST_CASE("every screen fits, upright and wide, in the longest languages") {
  for (const std::string language : {"de", "ru", "jp"}) {
    LogicConfig::LanguageCode = ClientApplication::AppLanguage = language;
    LogicDataTables::LoadAll();
    Node::MayTextShrink = !LogicConfig::OverrideBestFit;
    for (const Screen* screen : Screen::All())
      for (const vec2 size : {vec2{1080, 1920}, {3413, 1920}, {2915, UILeastHeight}}) {
        INFO(screen->Name, " in ", language, ", ", size.x, " x ", size.y);
        CHECK(screen->FindFault(size) == "");
      }
  }
  LogicConfig::LanguageCode = ClientApplication::AppLanguage = "en";
  LogicDataTables::LoadAll();
  Node::MayTextShrink = true;
}
