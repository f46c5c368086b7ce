#include <doctest/doctest.h>

#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "net/client/clientutils.h"

TEST_CASE("durations show what matters of them") {
  LogicConfig::initialize(false, "LogicData");
  LogicDataTables::LoadAll();
  const struct {
    int Seconds;
    bool ShowSeconds, Condense, Entire;
    std::string_view Expected;  // with a letter for each unit
  } durations[] = {
      {0, true, false, false, "0S"},         {0, false, false, false, ""},
      {45, true, false, false, "45S"},       {60, true, false, false, "1M "},
      {61, true, false, false, "1M 1S"},     {3661, true, false, false, "1H 1M "},
      {3600, true, false, true, "1H 0M 0S"}, {90061, true, false, false, "1D 1H 1M "},
      {93605, true, true, true, "1D 2H 5S"}, {270000, true, true, false, "3D "},
      {262740, true, true, false, "3D "},
  };
  for (const auto& d : durations) {
    std::string expected;
    for (const char c : d.Expected)
      expected += c == 'D'   ? LogicDataTables::Instance->GetLocString("TID_DAY_ABBREVIATION")
                  : c == 'H' ? LogicDataTables::Instance->GetLocString("TID_HOUR_ABBREVIATION")
                  : c == 'M' ? LogicDataTables::Instance->GetLocString("TID_MINUTE_ABBREVIATION")
                  : c == 'S' ? LogicDataTables::Instance->GetLocString("TID_SECOND_ABBREVIATION")
                             : std::string(1, c);
    CHECK(ClientUtils::getFormattedTime(d.Seconds, d.ShowSeconds, d.Condense, d.Entire) == expected);
  }
}

TEST_CASE("fractions have the language's own point") {
  LogicConfig::initialize(false, "LogicData");
  for (const auto& [language, expected] : {std::pair("de", "x0,05"), {"en", "x0.05"}}) {
    LogicConfig::LanguageCode = language;
    LogicDataTables::LoadAll();
    CHECK(ClientUtils::getFormattedPct(5) == expected);
  }
}
