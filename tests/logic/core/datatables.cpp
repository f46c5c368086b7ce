#include "logic/core/datatables.h"

#include <doctest/doctest.h>

#include <tuple>
#include <utility>

#include "logic/core/config.h"
#include "logic/world/projectiledata.h"

namespace {
/// Has a newer copy of one file: the packaged one with a piece replaced.
struct ChangedFile : StreamTextFileReader {
  std::string File, Piece, Replacement;
  bool IsNewerCopy = true;  // or else the packaged file itself is broken

  std::string readAllText(const std::string& fileName) override {
    std::string text = StreamTextFileReader::readAllText(fileName);
    if (!File.empty() && fileName.ends_with(File)) text.replace(text.find(Piece), Piece.size(), Replacement);
    return text;
  }
  bool DropNewerCopies() override { return IsNewerCopy && !std::exchange(File, "").empty(); }
};
}  // namespace

/// Loads the tables with a changed file, and gives the error.
static std::string Load(std::string file, std::string piece, std::string replacement, bool isNewerCopy = false) {
  auto reader = std::make_unique<ChangedFile>();
  reader->File = file, reader->Piece = piece, reader->Replacement = replacement, reader->IsNewerCopy = isNewerCopy;
  LogicConfig::CustomTextReader = std::move(reader);
  std::string error;
  try {
    LogicDataTables::LoadAll();
  } catch (const DataError& e) {
    error = e.what();
  }
  LogicConfig::CustomTextReader = std::make_unique<StreamTextFileReader>();
  return error;
}

TEST_CASE("a broken data file stops the start with its place, and leaves the tables as they were") {
  const LogicDataTables* tables = LogicDataTables::Instance.get();
  CHECK(Load("projectiles.csv", "800,120", "800,0") ==
        "projectiles.csv, row AlphaRocket, column Speed: has to be above 0");
  CHECK(Load("globals.csv", "STPeriodTicks,600", "STPeriodTicks,0") ==
        "globals.csv, row STPeriodTicks, column Value: has to be above 0");
  CHECK(Load("globals.csv", "STPeriodTicks,600", "PeriodTicks,600") == "globals.csv has no row STPeriodTicks");
  CHECK(Load("spacebuildings.csv", "Shipyard,", "Yard,") == "spacebuildings.csv has no row Shipyard");
  CHECK(Load("red_star_sectors.csv", "Mine_Risk2_Lv3", "Mine") == "Expected to find red star sector Mine_Risk2_Lv3");
  CHECK(Load("loc_strings_en.csv", "\"TID_OK\",", "\"TID_OK") == "loc_strings_en.csv: no text in \"TID_OK\"OK\"");
  CHECK(Load("loc_strings_en.csv", "TID_RETRY", "TID_OK") == "loc_strings_en.csv: there is a second TID_OK");
  CHECK(Load("planet_levels.csv", "            5,", ",") == "planet_levels.csv, line 2, column 9:  is not a number");
  const char *stars = "solar_system_gen_data.csv", *start = "solar_system_gen_data.csv, row ";
  CHECK(Load(stars, "300!300!300!300", "300!9!300!300") ==
        Text(start, "BlueStar, column CycleTicks: is under a second"));
  CHECK(Load(stars, "150!270!390", "150!270!390!510") ==
        Text(start, "BlueStar, column CollapseReductionPerCycle: is too short"));
  CHECK(Load(stars, "WhiteStar,4,4,4", "WhiteStar,4,4,2") ==
        Text(start, "WhiteStar, column HexGridMaxRadius: leaves no sector to start in"));
  CHECK(Load(stars, "2,2,2,4000,2,1,1,", "2,2,1,4000,2,1,1,") ==
        Text(start, "RedStar, column HexGridMaxRadius: leaves too few sectors"));
  CHECK(Load(stars, "4!6!8", "4!6") == Text(start, "WhiteStar, column LQPlanetsPerBracket: is too short"));
  CHECK(Load(stars, "TutorialGate", "Gate") == Text(start, "RedStar, column FixedSector: there is no such sector"));
  CHECK(Load("white_star_sectors.csv", "1800", "32") ==
        "white_star_sectors.csv, row Gate, column AsteroidBeltAxis2Size: has to be from 33 to 15311");
  CHECK(Load("modules.csv", " 4800,160", ",160") ==
        "modules.csv, row ShipmentDrone, column SpawnLifetime: invalid SpawnLifetime");
  const char* ships = "capital_ships.csv, row Battleship, column InitialModule";
  CHECK(Load("capital_ships.csv", ",Battery,0,", ",Cannon,0,") == Text(ships, ": there is no module Cannon"));
  CHECK(Load("capital_ships.csv", ",Battery,0,", ",Battery,0!1,") ==
        Text(ships, "Levels: has to give each initial module its level"));
  CHECK(LogicDataTables::Instance.get() == tables);

  CHECK(Load("projectiles.csv", "800,120", "800,0", true) == "");
  CHECK(LogicDataTables::Instance->m_lstProjectiles[0].Speed == 120);
}

TEST_CASE("texts that a newer copy lacks are those that came with the game") {
  CHECK(Load("loc_strings_en.csv", "\"TID_OK\",\"OK\"\n", "\"TID_ELSE\",\"Else\"\n", true) == "");
  const LogicDataTables& tables = *LogicDataTables::Instance;
  CHECK(tables.GetLocString("TID_ELSE") == "Else");
  CHECK(tables.GetLocString("TID_OK") == "OK");
}

TEST_CASE("the language is the chosen one, else the device's, else English") {
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"de", "french", "de"}, {"xx", "french", "fr"}, {"xx", "klingon", "en"}};
  for (auto [code, locale, language] : cases) {
    LogicConfig::LanguageCode = code;
    LogicConfig::DeviceLocale = locale;
    LogicDataTables::LoadAll();
    CHECK(LogicConfig::LanguageCode == language);
  }
  CHECK(LogicDataTables::Instance->GetLocString("TID_OK") == "OK");
  CHECK(LogicDataTables::Instance->GetLocString("TID_NO_SUCH_TEXT") == "");
}

TEST_CASE("prices in crystals rise evenly between their points and are rounded down") {
  LogicGlobals globals = Globals();
  globals.CrystalCostForCredits = {2, 10, 20, 30, 40, 50};
  const std::pair<int, int> credits[] = {{0, 0}, {1, 2}, {100, 2}, {550, 6}, {1000, 10}, {10000000, 50}};
  for (auto [amount, price] : credits) CHECK(globals.GetNumPremiumCurrencyForBC(amount) == price);

  globals.CrystalCostForCredits = {1, 8, 50, 230, 900, 3600};
  const std::pair<int, int> fortunes[] = {{55000000, 9000}, {100000000, 14400}, {2000000000, 76800}};
  for (auto [amount, price] : fortunes) CHECK(globals.GetNumPremiumCurrencyForBC(amount) == price);

  globals.m_timeToPremiumCurrencyTimeValues = {10, 100, 1000, 5000};
  globals.m_timeToPremiumCurrencyCosts = {1, 5, 50, 100};
  const std::pair<int, int> times[] = {{0, 0}, {5, 1}, {10, 1}, {30, 1}, {55, 3}, {5000, 100}};
  for (auto [seconds, price] : times) CHECK(globals.GetNumPremiumCurrencyForTime(seconds) == price);
}
