#include "logic/core/datatables.h"

#include <tuple>
#include <utility>

#include "logic/core/callbacks.h"
#include "logic/core/config.h"
#include "logic/core/creditsdata.h"
#include "logic/core/languagedata.h"
#include "logic/core/time.h"
#include "logic/missions/artifactdata.h"
#include "logic/missions/gendata.h"
#include "logic/players/achievementdata.h"
#include "logic/players/alliancedata.h"
#include "logic/players/distinctiondata.h"
#include "logic/players/goals/goaldata.h"
#include "logic/players/storedata.h"
#include "logic/ships/groupdata.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/stationdata.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "logic/world/planetdata.h"
#include "logic/world/projectiledata.h"
#include "logic/world/sectordata.h"
#include "logic/world/spacebuildingdata.h"
#include "logic/world/stardata.h"
#include "logic/world/staticobjectnamesdata.h"

const std::vector<std::string_view> LogicDataTables::s_csvFilenames = {
    "iap.csv",
    "stars.csv",
    "badge_icons.csv",
    "badge_colors.csv",
    "spacebuildings.csv",
    "capital_ships.csv",
    "planets.csv",
    "modules.csv",
    "solar_system_gen_data.csv",
    "achievements.csv",
    "static_object_names.csv",
    "tutorial.csv",
    "artifacts.csv",
    "korvath_stations.csv",
    "globals.csv",
    "xp_levels.csv",
    "planet_levels.csv",
    "colonize_prices.csv",
    "yellow_star_sectors.csv",
    "red_star_sectors.csv",
    "white_star_sectors.csv",
    "credits.csv",
    "player_default_names.csv",
    "distinctions.csv",
    "languages.csv",
    "loc_strings_en.csv",
    "loc_strings_fr.csv",
    "loc_strings_de.csv",
    "loc_strings_it.csv",
    "loc_strings_es.csv",
    "loc_strings_ru.csv",
    "regions.csv",
    "projectiles.csv",
    "loc_strings_pt.csv",
    "loc_strings_ko.csv",
    "loc_strings_jp.csv",
    "player_goals.csv",
    "alliance_levels.csv",
    "steam_prices.csv",
    "loc_strings_zh-si.csv",
    "korv_groups.csv",
    "blue_star_sectors.csv",
};

std::unique_ptr<LogicDataTables> LogicDataTables::Instance;

LogicDataTables::LogicDataTables() = default;
LogicDataTables::~LogicDataTables() = default;

void LogicDataTables::LoadAll() {
  std::unique_ptr<LogicDataTables> old = std::exchange(Instance, nullptr);
  const auto load = [] {
    Instance = std::make_unique<LogicDataTables>();
    Instance->LoadRows();
    Instance->LoadLevels();
    if (!LogicConfig::IsServer) Instance->ChooseLanguage(), Instance->LoadTexts();
    Instance->CheckRows();
    Instance->BuildIndexes();
  };
  try {
    try {
      load();
    } catch (const DataError& error) {
      if (!LogicConfig::CustomTextReader->DropNewerCopies()) throw;
      LogicCallbacks::Instance->debug_error(error.what());
      load();
    }
  } catch (...) {
    Instance = std::move(old);
    throw;
  }
}

template <class Row> static void LoadFile(std::string_view fileName, std::vector<Row>& rows) {
  const CsvTable table = CsvTable::Load(LogicConfig::GetFilePath(fileName));
  rows.reserve(table.Rows.size());  // so that later rows can point to earlier ones
  for (const CsvRow& csvRow : table.Rows) {
    Row row;
    row.m_dataIndex = csvRow.Index;
    row.Load(csvRow);
    rows.push_back(std::move(row));
  }
}

/// In an order in which rows may refer to those of files before theirs.
void LogicDataTables::LoadRows() {
  if (LogicConfig::IsServer || LogicConfig::LoadSteamPrices) LoadFile("steam_prices.csv", m_lstSteamPrices);
  LoadFile("korv_groups.csv", m_lstKorvathGroups);
  LoadFile("iap.csv", m_lstInAppPurchases);
  LoadFile("stars.csv", m_lstStarData);
  LoadFile("badge_icons.csv", m_lstBadgeIconData);
  LoadFile("badge_colors.csv", m_lstBadgeColorData);
  LoadFile("spacebuildings.csv", m_lstSpaceBuildingData);
  LoadFile("planets.csv", m_lstPlanetData);
  LoadFile("projectiles.csv", m_lstProjectiles);
  LoadFile("modules.csv", m_lstModuleData);
  LoadFile("capital_ships.csv", m_lstShipData);
  LoadFile("korvath_stations.csv", m_lstKorvathStationData);
  LoadFile("solar_system_gen_data.csv", m_lstSolarSystemGenData);
  LoadFile("achievements.csv", m_lstAchievementData);
  LoadFile("static_object_names.csv", m_lstStaticObjectNamesData);
  LoadFile("player_default_names.csv", m_lstPlayerDefaultNamesData);
  LoadFile("tutorial.csv", m_lstTutorialData);
  LoadFile("artifacts.csv", m_lstArtifactData);
  LoadFile("yellow_star_sectors.csv", m_lstYellowStarSectors);
  LoadFile("red_star_sectors.csv", m_lstRedStarSectors);
  LoadFile("blue_star_sectors.csv", m_lstBlueStarSectors);
  LoadFile("white_star_sectors.csv", m_lstWhiteStarSectors);
  LoadFile("distinctions.csv", m_lstDistinctions);
  LoadFile("regions.csv", m_lstRegions);
  LoadFile("alliance_levels.csv", m_lstAllianceLevels);
  LoadFile("player_goals.csv", m_lstPlayerGoals);
  Globals.Load(CsvTable::Load(LogicConfig::GetFilePath("globals.csv"), true));
  if (LogicConfig::NamesValues) Globals.DebugChecksumMode = 2;
  LoadFile("languages.csv", m_lstLanguages);
  LoadFile("credits.csv", m_lstGameCredits);
}

/// The numbers of a file without named rows, line by line: what a cell holds depends on its place alone.
static std::vector<std::vector<int>> LoadNumbers(std::string_view fileName, size_t numColumns, bool hasTitles = true) {
  const std::vector<std::string> lines = LogicConfig::ReadLines(LogicConfig::GetFilePath(fileName));
  std::vector<std::vector<int>> table;
  for (size_t i = hasTitles; i < lines.size(); ++i) {
    std::vector<std::string_view> cells = Split(lines[i], ",");
    cells.resize(std::max(cells.size(), numColumns));
    std::vector<int>& numbers = table.emplace_back();
    for (size_t column = 0; column < numColumns; ++column) {
      const std::optional<int> number = ParseNumber(cells[column]);
      if (!number)
        throw DataError(fileName, ", line ", i + 1, ", column ", column + 1, ": ", cells[column], " is not a number");
      numbers.push_back(*number);
    }
  }
  return table;
}

void LogicDataTables::LoadLevels() {
  for (const auto& n : LoadNumbers("xp_levels.csv", 1)) m_xpTable.push_back({n[0]});
  for (const auto& n : LoadNumbers("planet_levels.csv", 10))
    m_planetLevelsTable.push_back({n[0], n[1], n[2], n[3], n[4], n[5], n[6], n[7], n[8], n[9]});
  for (const auto& n : LoadNumbers("colonize_prices.csv", 1, false)) m_colonizePricesTable.push_back(n[0]);
}

/// The language that was asked for, else the device's, else English.
void LogicDataTables::ChooseLanguage() const {
  std::string& code = LogicConfig::LanguageCode;
  const auto isChosen = [&](const LogicLanguageData& language) { return language.Code == code; };
  if (std::ranges::none_of(m_lstLanguages, isChosen)) {
    const auto ofDevice =
        std::ranges::find(m_lstLanguages, LogicConfig::DeviceLocale, &LogicLanguageData::EngineLocale);
    code = ofDevice == m_lstLanguages.end() ? "" : ofDevice->Code;
    if (code.empty()) code = "en";
  }
  LogicConfig::OverrideBestFit = false;
  for (const LogicLanguageData& language : m_lstLanguages)
    if (isChosen(language)) LogicConfig::OverrideBestFit = language.OverrideBestFit;
}

using LocTable = std::map<std::string, std::string, std::less<>>;

/// A line is "KEY","text" with \n for line breaks, or a comment. Nothing else is special inside a text.
static LocTable ReadTexts(const std::string& file, ITextFileReader& reader) {
  LocTable texts;
  for (const std::string& line : LogicConfig::ReadLines(LogicConfig::GetFilePath(file), reader)) {
    if (line.starts_with("//")) continue;
    const size_t keyEnd = line.find("\",");
    if (keyEnd == line.npos || keyEnd + 4 > line.size()) throw DataError(file, ": no text in ", line);
    const std::string key = line.substr(1, keyEnd - 1);
    std::string text = line.substr(keyEnd + 3);
    text.pop_back();
    for (size_t at = 0; (at = text.find("\\n", at)) != text.npos;) text.replace(at, 2, "\n");
    if (!texts.emplace(key, std::move(text)).second) throw DataError(file, ": there is a second ", key);
  }
  return texts;
}

/// An older server's copy lacks texts that this game has come to show. They are as they came with it.
void LogicDataTables::LoadTexts() {
  const std::string file = Text("loc_strings_", LogicConfig::LanguageCode, ".csv");
  StreamTextFileReader packaged;
  m_locTable = ReadTexts(file, *LogicConfig::CustomTextReader);
  m_locTable.merge(ReadTexts(file, packaged));
}

template <class Row> static const Row* FindByName(const std::vector<Row>& rows, std::string_view name) {
  const auto row = std::ranges::find(rows, name, &Row::m_name);
  return row == rows.end() ? nullptr : &*row;
}

#define FIND(Row, Getter, rows) \
  const Row* LogicDataTables::Getter(std::string_view name) const { return FindByName(rows, name); }
FIND(LogicProjectileData, GetProjectileByName, m_lstProjectiles)
FIND(LogicSpaceBuildingData, GetSpaceBuildingByName, m_lstSpaceBuildingData)
FIND(LogicKorvathStationData, GetKorvathStationByName, m_lstKorvathStationData)
FIND(LogicStarData, GetStarByName, m_lstStarData)
FIND(LogicPlanetData, GetPlanetByName, m_lstPlanetData)
FIND(LogicSolarSystemGenData, GetSolarSystemGenDataByName, m_lstSolarSystemGenData)
FIND(LogicModuleData, GetModuleByName, m_lstModuleData)
FIND(LogicRedStarSectorData, GetRedStarSectorByName, m_lstRedStarSectors)
FIND(LogicSteamPricesData, GetSteamPricesByName, m_lstSteamPrices)

const LogicCapitalShipData* LogicDataTables::GetShipByName(std::string_view name) const {
  const auto lower = [](char c) { return 'A' <= c && c <= 'Z' ? char(c + 32) : c; };
  for (const LogicCapitalShipData& ship : m_lstShipData)
    if (std::ranges::equal(ship.m_name, name, {}, lower, lower)) return &ship;
  return nullptr;
}

template <class Row> static const Row* FindByIndex(const std::vector<Row>& rows, int index) {
  return 0 <= index && index < int(rows.size()) ? &rows[index] : nullptr;
}

const LogicSpaceBuildingData* LogicDataTables::GetSpaceBuildingByIndex(int index) const {
  return FindByIndex(m_lstSpaceBuildingData, index);
}
const LogicCapitalShipData* LogicDataTables::GetShipByIndex(int index) const {
  return FindByIndex(m_lstShipData, index);
}

namespace {
template <class Row> struct FileWithNamedRows {
  std::string_view File;
  const std::vector<Row>& Rows;

  const Row* Get(std::string_view name) const {
    if (const Row* row = FindByName(Rows, name)) return row;
    throw DataError(File, " has no row ", name);
  }
};
}  // namespace

/// What follows from rows of several files.
void LogicDataTables::BuildIndexes() {
  const std::tuple files{FileWithNamedRows{"spacebuildings.csv", m_lstSpaceBuildingData},
                         FileWithNamedRows{"capital_ships.csv", m_lstShipData},
                         FileWithNamedRows{"stars.csv", m_lstStarData},
                         FileWithNamedRows{"solar_system_gen_data.csv", m_lstSolarSystemGenData},
                         FileWithNamedRows{"modules.csv", m_lstModuleData},
                         FileWithNamedRows{"iap.csv", m_lstInAppPurchases},
                         FileWithNamedRows{"planets.csv", m_lstPlanetData}};
#define ROW(Row, Getter, name) m_##Getter = std::get<FileWithNamedRows<Row>>(files).Get(name);
  NAMED_ROWS(ROW)
#undef ROW

  if (!m_lstAllianceLevels.empty()) MaxCorpMembers = m_lstAllianceLevels.back().MaxMembers;
  for (int level = 1; level <= Globals.MaxRedStarLevel(); ++level) {
    m_planetSectors.push_back(GetRedStarSectorByName(Text("ArtifactPlanet_Lv", level)));
    for (int risk = 0; risk <= 2; ++risk) {
      const std::string name = Text("Mine_Risk", risk, "_Lv", level);
      m_miningSectors[risk].push_back(GetRedStarSectorByName(name));
      if (!m_miningSectors[risk].back()) throw DataError("Expected to find red star sector ", name);
    }
  }

  // From here on nothing is refused, for these hold for the whole process.
  LogicTime::Initialize(Globals.TicksPerSecond, Globals.SubticksPerTick, Globals.SubTicksPerTurn,
                        Globals.SubticksPerCheckpoint);
  LogicPlayerGoalData::MaxTutorialIdx = 0;
  for (const LogicPlayerGoalData& goal : m_lstPlayerGoals) {
    if (goal.Weight >= 1)
      LogicPlayerGoalData::MaxTutorialIdx = std::max(goal.TutorialIdx, LogicPlayerGoalData::MaxTutorialIdx);
    if (goal.Weight >= 10000 && LogicConfig::IsServer) m_lstServerHighPriorityGoals.push_back(&goal);
  }

  LogicModuleData::Cached_VengeanceActivateHealth = 0;
  for (const LogicModuleData& module : m_lstModuleData) {
    if (!module.DoNotAward) ModulesPerAwardLevel[module.AwardLevel].push_back(&module);
    if (int& health = LogicModuleData::Cached_VengeanceActivateHealth; !health) health = module.AutoActivateHealth;
  }

  LogicYellowStarSectorData::SectorWithBSAnomaly = nullptr;
  const auto findAnomaly = [](const auto& sectors) {
    for (const auto& sector : sectors)
      if (sector.BSAnomaly) LogicYellowStarSectorData::SectorWithBSAnomaly = &sector;
  };
  findAnomaly(m_lstYellowStarSectors), findAnomaly(m_lstRedStarSectors), findAnomaly(m_lstWhiteStarSectors);
}

/// What rules that run rely on, and no file can tell alone: they divide by it, count to it or wait for it.
void LogicDataTables::CheckRows() const {
  const auto check = [](bool isSound, std::string_view file, const LogicData& row, std::string_view column,
                        std::string_view reason) {
    if (!isSound) throw DataError(file, ", row ", row.m_name, ", column ", column, ": ", reason);
  };
  const auto needs = [](size_t count, size_t least, std::string_view file) {
    if (count < least) throw DataError(file, ": needs ", least, " rows or more");
  };
  needs(m_xpTable.size(), 2, "xp_levels.csv");
  needs(m_planetLevelsTable.size(), 1, "planet_levels.csv");
  needs(m_colonizePricesTable.size(), 1, "colonize_prices.csv");
  needs(m_lstTutorialData.size(), 1, "tutorial.csv");
  needs(m_lstBlueStarSectors.size(), 1, "blue_star_sectors.csv");
  needs(m_lstWhiteStarSectors.size(), 5, "white_star_sectors.csv");

  for (size_t level = 0; level < m_planetLevelsTable.size(); ++level)
    if (m_planetLevelsTable[level].TimeToUpgrade < 1)  // the planet would be stuck for good
      throw DataError("planet_levels.csv, level ", level, ", column TimeToUpgrade: has to be above 0");
  for (const LogicStarData& star : m_lstStarData)
    check(star.TimeSlowdownFactor == 0 || star.TimeSlowdownFactor >= Globals.TicksPerSecond, "stars.csv", star,
          "TimeSlowdownFactor", "has to be 0, or TicksPerSecond and more");
  for (const LogicYellowStarSectorData& sector : m_lstYellowStarSectors)
    check(sector.AsteroidsMax > 0, "yellow_star_sectors.csv", sector, "AsteroidsMax", "has to be above 0");
  for (int kind : {3, 4})
    check(!m_lstWhiteStarSectors[kind].PlanetTypes.empty(), "white_star_sectors.csv", m_lstWhiteStarSectors[kind],
          "PlanetTypes", "needs a planet");
  for (const LogicWhiteStarSectorData& sector : m_lstWhiteStarSectors)
    for (const std::string& name : sector.PlanetTypes) {
      const LogicPlanetData* planet = GetPlanetByName(name);
      check(planet->TicksPerRelic > 0, "planets.csv", *planet, "TicksPerRelic", "has to be above 0");
      check(planet->HydrogenForRelic > 0, "planets.csv", *planet, "HydrogenForRelic", "has to be above 0");
    }
  for (const LogicSolarSystemGenData& star : m_lstSolarSystemGenData) star.Check();
}

const LogicRedStarSectorData* LogicDataTables::GetRedStarMiningSectorByRisk(int risk, int level) const {
  if (risk < 0 || risk > 2 || level < 1) return nullptr;
  return m_miningSectors[risk][std::min(level, Globals.MaxRedStarLevel()) - 1];
}

const LogicRedStarSectorData* LogicDataTables::GetRedStarPlanetSectorByLevel(int level) const {
  return level < 1 || level > Globals.MaxRedStarLevel() ? nullptr : m_planetSectors[level - 1];
}

const LogicBlueStarSectorData& LogicDataTables::GetBlueStarSector(int distanceFromSun) const {
  return m_lstBlueStarSectors[std::min(distanceFromSun, int(m_lstBlueStarSectors.size()) - 1)];
}

const LogicWhiteStarSectorData& LogicDataTables::GetWhiteStarSector(int kind) const {
  return m_lstWhiteStarSectors[kind];
}

std::string LogicDataTables::GetLocString(std::string_view key, const std::vector<std::string>& replacements) const {
  const auto text = m_locTable.find(key);
  return text == m_locTable.end() ? "" : Format(text->second, replacements);
}
