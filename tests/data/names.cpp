#include <doctest/doctest.h>

#include <set>

#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/missions/artifactdata.h"
#include "logic/players/achievementdata.h"
#include "logic/players/distinctiondata.h"
#include "logic/players/goals/goaldata.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/stationdata.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "logic/world/planetdata.h"
#include "logic/world/projectiledata.h"
#include "logic/world/spacebuildingdata.h"
#include "logic/world/stardata.h"
#include "net/wire/compression.h"
#include "tests/data/pictures.h"

static CsvTable Load(const std::string& file) { return CsvTable::Load(LogicConfig::GetFilePath(file)); }

TEST_CASE("a server loads the same files, and small enough ones to send") {
  LogicConfig::IsServer = true;
  LogicDataTables::LoadAll();
  LogicConfig::IsServer = false;
  for (std::string_view file : LogicDataTables::s_csvFilenames) {
    const std::string text = LogicConfig::CustomTextReader->readAllText(LogicConfig::GetFilePath(file));
    CHECK(Compression::Compress({reinterpret_cast<const uint8_t*>(text.data()), text.size()}).size() < 65517);
  }
}

TEST_CASE("cells that name a row find it") {
  const struct {
    std::string File, Column, NamedFile;
  } references[] = {
      {"iap.csv", "SteamPrice", "steam_prices.csv"},
      {"modules.csv", "WeaponFx", "projectiles.csv"},
      {"capital_ships.csv", "InitialModule", "modules.csv"},
      {"capital_ships.csv", "OnDestroySpawn", "capital_ships.csv"},
      {"korvath_stations.csv", "ShipToSpawn", "capital_ships.csv"},
      {"solar_system_gen_data.csv", "Star", "stars.csv"},
      {"solar_system_gen_data.csv", "FixedSector", "red_star_sectors.csv"},
      {"artifacts.csv", "DirectModuleRefs", "modules.csv"},
      {"yellow_star_sectors.csv", "PlanetTypes", "planets.csv"},
      {"red_star_sectors.csv", "PlanetTypes", "planets.csv"},
      {"white_star_sectors.csv", "PlanetTypes", "planets.csv"},
      {"yellow_star_sectors.csv", "BaseType", "korvath_stations.csv"},
      {"red_star_sectors.csv", "BaseType", "korvath_stations.csv"},
  };
  for (const auto& [file, column, namedFile] : references) {
    std::set<std::string, std::less<>> names;
    for (const CsvRow& row : Load(namedFile).Rows) names.insert(row.Name);
    for (const CsvRow& row : Load(file).Rows) {
      REQUIRE(row.Columns.contains(column));
      if (column == "WeaponFx" && row.GetText("WeaponEffectType") != "projectile") continue;
      for (int level = 0; level < row.NumLevels; ++level) {
        std::vector<std::string> cells;
        row.Get(column, cells, level);
        for (const std::string& name : cells) {
          INFO(file, ", row ", row.Name, ", column ", column, ": ", name);
          CHECK(names.contains(name));
        }
      }
    }
  }
}

TEST_CASE("rows that the game calls by name or place are there") {
#define ROW(Row, Getter, name) CHECK(LogicDataTables::Instance->Getter());
  NAMED_ROWS(ROW)
#undef ROW
  const std::pair<std::string, std::vector<std::string>> rows[] = {
      {"modules.csv", {"TransportCapacity", "ShipmentComputer", "Battery", "DartLauncher", "PassiveShield", "Salvage"}},
      {"solar_system_gen_data.csv", {"Home", "RedStar", "WhiteStar", "BlueStar"}},
      {"player_goals.csv",
       {"TUT_ExpandSector", "TUT_DoShipments", "TUT_DoRedStar", "TUT_DoResearch", "TUT_InstallModule"}},
      {"player_default_names.csv", {"Commander"}},
      {"regions.csv", {"International"}}};
  for (const auto& [file, names] : rows) {
    std::set<std::string> found;
    for (const CsvRow& row : Load(file).Rows) found.insert(row.Name);
    for (const std::string& name : names) CHECK_MESSAGE(found.contains(name), file, " has no row ", name);
  }
  CHECK(Load("modules.csv").Rows[0].Name == "TransportCapacity");
  CHECK(Load("modules.csv").Rows[1].Name == "ShipmentComputer");
}

TEST_CASE("everything that players meet has a name and a portrait") {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const auto check = [](const auto& rows, bool hasPortrait) {
    for (const LogicData& row : rows) {
      CAPTURE(row.m_name);
      CHECK(!row.TID.empty());
      CHECK((!hasPortrait || !row.ConceptImage.empty()));
    }
  };
  check(tables.m_lstStarData, true), check(tables.m_lstPlanetData, true), check(tables.m_lstSpaceBuildingData, true);
  check(tables.m_lstShipData, true), check(tables.m_lstKorvathStationData, true), check(tables.m_lstModuleData, false);
  check(tables.m_lstProjectiles, false), check(tables.m_lstArtifactData, false), check(tables.m_lstTutorialData, false);
  check(tables.m_lstPlayerGoals, false), check(tables.m_lstAchievementData, false);
  check(tables.m_lstDistinctions, false);
}

TEST_CASE("pictures stay in their folders") {
  for (const auto& [picture, row] : ListPictures()) {
    CAPTURE(row);
    CHECK(picture.find("..") == picture.npos);
    CHECK(picture.find_first_of("\\ ") == picture.npos);
    CHECK(!picture.starts_with('/'));
  }
}
