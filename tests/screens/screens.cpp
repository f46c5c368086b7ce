#include <doctest/doctest.h>

#include "client/ui/screen.h"
#include "engine/platform/screen.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/core/languagedata.h"
#include "net/client/clientapplication.h"

TEST_CASE("every screen fits, upright and wide, in all languages") {
  std::vector<std::string> languages;
  for (const LogicLanguageData& language : LogicDataTables::Instance->m_lstLanguages)
    languages.push_back(language.Code);
  for (const std::string& language : languages) {
    LogicConfig::LanguageCode = ClientApplication::AppLanguage = language;
    LogicDataTables::LoadAll();
    Node::MayTextShrink = !LogicConfig::OverrideBestFit;
    for (const Screen* screen : Screen::All()) {
      INFO(screen->Name, " in ", language);
      CHECK(screen->FindFault({{1080, 1920}, {3413, 1920}, {2915, UILeastHeight}}) == "");
    }
  }
  LogicConfig::LanguageCode = ClientApplication::AppLanguage = "en";
  LogicDataTables::LoadAll();
  Node::MayTextShrink = true;
}
