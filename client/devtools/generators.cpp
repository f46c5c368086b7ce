/*
 * Makes star systems on the client with the game's own generators and shows them in place of the
 * current one. Each path first checks its input, then generates, and ends in ShowSystem, which
 * opens the system up and passes it to the callback for received systems. Red stars made by level
 * are measured against the bomber limits of their row on the way. StarGeneratorPanel does the same
 * for a named row or for m_params, whose numbers it edits in place. CustomSystemGenData::List
 * names the columns once, for both the editor and the saved file.
 */
#include "client/devtools/generators.h"

#include "base/files.h"
#include "base/log.h"
#include "client/player/queries.h"
#include "client/ui/messages.h"
#include "engine/ui/quick.h"
#include "engine/ui/stage.h"
#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/missions/bluestargenerator.h"
#include "logic/missions/gendata.h"
#include "logic/missions/redstargenerator.h"
#include "logic/missions/whitestargenerator.h"
#include "logic/players/humanplayer.h"
#include "logic/world/planet.h"
#include "logic/world/planetdata.h"
#include "logic/world/stardata.h"

static constexpr int64_t c_systemId = 2000, c_otherPlayers = 500;

// Has to hold before a per-level value is read at that level; 0 to m_levels - 1 are good.
static bool HasLevel(const LogicSolarSystemGenData& row, int level) { return level >= 0 && level < row.m_levels; }

/// The local one and made-up others, as many as have access.
static std::vector<int64_t> MakePlayers(const LogicSolarSystemGenData& row, int level) {
  std::vector<int64_t> players = {LocalPlayer()->Id};
  // The count includes the local player, so the loop starts at 1: an access count of 3 gives the
  // local id, 501 and 502, while 0 or 1 gives the local id alone.
  for (int i = 1; i < row.NumPlayersWithAccess[level]; ++i) players.push_back(c_otherPlayers + i);
  return players;
}

// Takes the system over. Whatever else is to be done with it must come before the last line, which
// moves it away.
static void ShowSystem(std::shared_ptr<LogicSolarSystem> system, const std::vector<int64_t>& players = {}) {
  system->HexGrid.ForceEverythingVisible();
  for (const int64_t player : players) system->AddAccessToPlayer(player, 0);
  system->VisitSolarSystem(0);
  LogicCallbacks::Instance->OnSolarSystemDataReceived(std::move(system));
}

// Red stars

/// A planet of a high level that hardly anyone guards.
static bool HasUnguardedPlanet(const LogicSolarSystem& system) {
  constexpr int highLevel = 7, fewShips = 2;
  for (const LogicSector& sector : system.HexGrid.Sectors) {
    // An empty list has no first entry to look at below.
    if (sector.SortedPlanetsAndMoons.begin() == sector.SortedPlanetsAndMoons.end()) continue;
    // Only the first entry of the sector is judged; if it is not a planet, the sector is passed
    // over.
    const auto* const planet = dynamic_cast<const LogicPlanet*>(&*sector.SortedPlanetsAndMoons.begin());
    const auto* const row = planet ? dynamic_cast<const LogicPlanetData*>(planet->m_data) : nullptr;
    // That is a display level of 8 or more with at most 2 ships in the sector, whoever owns them.
    if (row && row->RedStarDisplayLevel > highLevel && sector.SortedShips.size() <= fewShips) return true;
  }
  return false;
}

static void ReportBombers(const LogicSolarSystem& system, const LogicSolarSystemGenData& row, int level) {
  int planetCover = 0, gateCover = 0, numBombers = 0;
  system.GetBomberCoverageStats(planetCover, gateCover, numBombers);
  const int fewest = row.MinBombers[level], mostAtPlanets = row.MaxPlanetBomberCoverage[level],
            mostAtGates = row.MaxGateBomberCoverage[level];
  // Reaching a limit is still good: with a minimum of 4, 4 bombers pass and 3 do not. For the two
  // covers it is the other way round, and only more than the maximum counts.
  const bool isTooFew = numBombers < fewest;
  const bool isPlanetCovered = planetCover > mostAtPlanets, isGateCovered = gateCover > mostAtGates;
  const bool isBad = isTooFew || isPlanetCovered || isGateCovered;
  WriteLog(Severity::Information, Text(isBad ? "!!INVALID!!" : "[OK]", " NumBombers: ", numBombers, "/", fewest,
                                       ", MaxPlanetCover: ", planetCover, "/", mostAtPlanets,
                                       ", MaxGateCover: ", gateCover, "/", mostAtGates));
  const bool isUnguarded = HasUnguardedPlanet(system);
  if (isUnguarded) Warn("Found high level planet with missing korvath ships, seed=");
  // There is just one run, so a share is all or nothing. An unguarded planet sets all four to 0,
  // while the log line above keeps its verdict.
  const auto percent = [&](bool isFault) { return isFault && !isUnguarded ? "100.00%" : "0.00%"; };
  const std::string report = Text(
      "Sim complete, too few bombers: ", percent(isTooFew), ", too big planet coverage: ", percent(isPlanetCovered),
      ", too big jumpgate coverage: ", percent(isGateCovered), ", bad systems: ", percent(isBad), " ");
  AddHUDMessage(report);
  WriteLog(Severity::Information, report);
}

void ShowGeneratedRedStar(int level) {
  const LogicSolarSystemGenData& row = *LogicDataTables::Instance->GetRedStarGenData();
  if (!LocalPlayer() || !HasLevel(row, level)) return;
  const std::vector<int64_t> players = MakePlayers(row, level);
  std::vector<int64_t> origins;
  // One origin for each player, in the same order: 2000, 2001 and so on, the first being equal to
  // the system's own id.
  for (size_t i = 0; i < players.size(); ++i) origins.push_back(c_systemId + int64_t(i));
  auto system = std::make_shared<LogicSolarSystem>(c_systemId);
  LogicRedStarSystemGenerator::GenerateSolarSystem(*system, row, level, origins, players, 0, 0);
  // Must come before ShowSystem, after which this function no longer holds the system.
  ReportBombers(*system, row, level);
  ShowSystem(std::move(system), players);
}

// White and blue stars

void ShowGeneratedWhiteStar(uint8_t sizeBucket) {
  const LogicSolarSystemGenData& row = *LogicDataTables::Instance->GetWhiteStarGenData();
  // The bucket is unsigned, so only its upper end needs a check.
  if (!LocalPlayer() || sizeBucket >= row.PlayerNumberBrackets.size()) return;
  LogicAllianceHeader alliances[2];
  alliances[0].m_allianceId = 1, alliances[0].m_allianceName = "Offliance1";
  alliances[1].m_allianceId = 2, alliances[1].m_allianceName = "Offliance2";
  auto system = std::make_shared<LogicSolarSystem>(c_systemId);
  // The remainder fits an int, and since it follows the clock, a later press can give another
  // star.
  const int seed = int(Clock::The().Utc() % INT32_MAX);
  // Bucket 0 passes 5, bucket 1 passes 10 and bucket 2 passes 15.
  LogicWhiteStarSystemGenerator::GenerateSolarSystem(*system, row, 0, alliances[0], alliances[1], sizeBucket * 5 + 5,
                                                     seed, sizeBucket);
  ShowSystem(std::move(system));
}

void ShowGeneratedBlueStar(int redStarLevel) {
  const LogicSolarSystemGenData& row = *LogicDataTables::Instance->GetBlueStarGenData();
  // The row is read at level 0, while the red star level goes to the generator as a number of its
  // own; that is why HasLevel is not asked here.
  if (!LocalPlayer() || redStarLevel < 0) return;
  const std::vector<int64_t> players = MakePlayers(row, 0);
  auto system = std::make_shared<LogicSolarSystem>(c_systemId);
  LogicBlueStarSystemGenerator::GenerateSolarSystem(*system, row, 0, players, redStarLevel, {1});
  ShowSystem(std::move(system), players);
}

// A kind of star of one's own

static std::string ToCell(int number) { return std::to_string(number); }
static std::string ToCell(bool isSo) { return isSo ? "True" : "False"; }
// Finds the name by its position, so the values of MissionType must run from 0 without gaps.
static std::string ToCell(MissionType type) { return std::string(Split(GetNames(type), ", ")[size_t(type)]); }
static std::string ToCell(const std::string& text) { return text; }
static std::string ToCell(const LogicStarData* star) { return star->m_name; }
// Numbers 1, 2 and 3 become 1!2!3, and an empty list an empty cell. The overloads for plain and
// standard types must stand above this template, since its call finds only those declared before
// it.
template <class Item> static std::string ToCell(const std::vector<Item>& list) {
  std::string cell;
  for (const Item& item : list) cell += (cell.empty() ? "" : "!") + ToCell(item);
  return cell;
}
// Level 0 is enough for a custom row, which has just one.
template <class T> static std::string ToCell(const PerLevel<T>& levels) { return ToCell(levels[0]); }

namespace {
struct CellWriter {
  std::string Titles, Values;
  // Both loops keep the order of the columns, so each value lands under its title. The last cell
  // is followed by a comma too, in both lines.
  void GetAll(const std::vector<std::string_view>& titles, const auto&... members) {
    for (const std::string_view title : titles) Titles += Text(title, ",");
    ((Values += ToCell(members) + ","), ...);
  }
};

/// A field for each number.
struct NumberEditor {
  Quick& Controls;
  void GetAll(const std::vector<std::string_view>& titles, auto&... members) {
    // Moves on for every member, even one that gets no field; otherwise the names after it would
    // slip onto the wrong numbers. There must be at least as many titles as members.
    auto title = titles.begin();
    (UpdateParam(*title++, members), ...);
  }
  void UpdateParam(std::string_view description, int& number) const {
    Controls.Row([&] {
      Controls.Text(description);
      Controls.Edit(number);
    });
  }
  void UpdateParam(std::string_view description, PerLevel<int>& levels) const {
    // Edits a copy of level 0 and writes back only a changed number, so levels that nobody touches
    // keep all they held.
    int number = levels[0];
    UpdateParam(description, number);
    if (number != levels[0]) levels = number;
  }
  // The two overloads above fit better for numbers, so this one takes the rest, such as flags,
  // texts and lists, and draws nothing.
  void UpdateParam(std::string_view, auto&) const {}
};
}  // namespace

// Starts as a copy of the first row, so the tables must be loaded and hold at least one. This goes
// for the panel too, as it has such a row as a member.
CustomSystemGenData::CustomSystemGenData()
    : LogicSolarSystemGenData(LogicDataTables::Instance->m_lstSolarSystemGenData.front()) {
  m_name = LogicDataTables::Instance->GetRedStarGenData()->m_name;  // it is made as one, and checked as one
  m_levels = 1;
}

void CustomSystemGenData::List(auto& fields) {
  COLUMNS(fields, MissionType, HexGridSizeX, HexGridSizeY, HexGridMaxRadius, HexCellEdgeSize, NumPlayersWithAccess,
          MinPlayers, MaxBattleshipsPerPlayer, Stars, IsHome, Lifetime, HydrogenSearchCost, FixedSectors,
          DestroyersToSpawn, NumMaxPlanets, NumLowerPlanetsMin, NumLowerPlanetsMax, LowerPlanetsMinLevel,
          MedRiskMining_Min, MedRiskMining_Max, HighRiskMining_Min, HighRiskMining_Max, Influence_Min, Influence_Max,
          InfluenceThreshold_Min, InfluenceThreshold_Max, InfluenceDiff_Min, InfluenceDiff_Max, PlayerNumberBrackets,
          HQPlanetsPerBracket, LQPlanetsPerBracket, MinBombers, MaxPlanetBomberCoverage, MaxGateBomberCoverage,
          CollapseAreaSize, CollapseReductionPerCycle, CycleTicks, StageStartSec, StarSectorDPS, TID, TID_Description,
          ConceptImage);
}

void CustomSystemGenData::SaveParams() {
  CellWriter cells;
  List(cells);
  const std::string file = cells.Titles + "\n" + cells.Values;
  // If writing fails it ends without a word, so the message below stands for a file that was
  // written.
  if (!Files(GetDocumentsFolder()).Write("Vellmoor/solar_system_gen_params.csv", file)) return;
  constexpr const char* report = "solar system params saved";
  AddHUDMessage(report);
  WriteLog(Severity::Information, report);
}

// The panel of the generators

static void ShowStarOf(const LogicSolarSystemGenData& row, int level) {
  // Needs no local player, as it passes neither players nor origins. The red star generator is
  // used whatever kind of row this is, and the caller answers for the level.
  auto system = std::make_shared<LogicSolarSystem>(-1);
  LogicRedStarSystemGenerator::GenerateSolarSystem(*system, row, level, {}, {}, 0, 0);
  ShowSystem(std::move(system));
}

void StarGeneratorPanel::Show(Quick& quick) {
  constexpr float top = 400, width = 340;  // pixels
  const vec2 screen = Stage::The().Size() * Stage::The().PixelsPerUnit;
  // The stage is measured in units and the area in pixels, hence the factor above. On 1920 by 1080
  // pixels the area begins at 1580, 400 and is 340 by 680.
  quick.Area({screen.x - width, top}, {width, screen.y - top}, [&] {
    if (quick.Button("Toggle Progression System")) m_showProgressionSystemGen = !m_showProgressionSystemGen;
    if (m_showProgressionSystemGen) {
      NumberEditor{quick}.UpdateParam("Level", m_starLevel);
      quick.Row([&] { quick.Edit(m_starName); });
      if (quick.Button("Generate Star")) GenerateStar();
    }
    if (quick.Button("Toggle Custom System Gen")) m_showCustomSystemGen = !m_showCustomSystemGen;
    if (!m_showCustomSystemGen) return;
    quick.Lines([&] {
      if (quick.Button("Generate")) GenerateNewSolarSystem();
      if (quick.Button("Save")) m_params.SaveParams();
    });
    NumberEditor editor{quick};
    // The fields write straight into m_params. They come after the buttons, so Generate and Save
    // work with the numbers of the pass before.
    m_params.List(editor);
  });
}

void StarGeneratorPanel::GenerateStar() const {
  const LogicSolarSystemGenData* const row = LogicDataTables::Instance->GetSolarSystemGenDataByName(m_starName);
  // An unknown name or a level that the row lacks does nothing.
  if (row && HasLevel(*row, m_starLevel)) ShowStarOf(*row, m_starLevel);
}

/// Or tells why no star can be made of these numbers.
void StarGeneratorPanel::GenerateNewSolarSystem() try {
  constexpr int farthest = 10;  // more sectors than anybody looks at
  // Corrected in place, so the fields show the numbers really used: 50 becomes 10, and -3 becomes
  // 0.
  for (PerLevel<int>* const size : {&m_params.HexGridSizeX, &m_params.HexGridSizeY, &m_params.HexGridMaxRadius})
    *size = std::clamp((*size)[0], 0, farthest);
  m_params.HexCellEdgeSize = std::max(1, m_params.HexCellEdgeSize[0]);
  // Comes after the corrections, so that it judges the numbers the generator will get. An
  // exception from here or from the generator ends in the handler below.
  m_params.Check();
  ShowStarOf(m_params, 0);
} catch (const std::exception& error) {
  const std::string_view reason = error.what();
  const size_t column = reason.find("column ");  // before it stands the file, from which these numbers are not
  // A reason without that word is shown whole.
  AddHUDMessage(reason.substr(column == reason.npos ? 0 : column), true);
}
