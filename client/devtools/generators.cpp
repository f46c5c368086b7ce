#include "client/devtools/generators.h"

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

static constexpr int64_t c_systemId = 2000, c_otherPlayers = 500;

static bool HasLevel(const LogicSolarSystemGenData& row, int level) { return level >= 0 && level < row.m_levels; }

/// The local one and made-up others, as many as have access.
static std::vector<int64_t> MakePlayers(const LogicSolarSystemGenData& row, int level) {
  std::vector<int64_t> players = {LocalPlayer()->Id};
  for (int i = 1; i < row.NumPlayersWithAccess[level]; ++i) players.push_back(c_otherPlayers + i);
  return players;
}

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
    if (sector.SortedPlanetsAndMoons.begin() == sector.SortedPlanetsAndMoons.end()) continue;
    const auto* const planet = dynamic_cast<const LogicPlanet*>(&*sector.SortedPlanetsAndMoons.begin());
    const auto* const row = planet ? dynamic_cast<const LogicPlanetData*>(planet->m_data) : nullptr;
    if (row && row->RedStarDisplayLevel > highLevel && sector.SortedShips.size() <= fewShips) return true;
  }
  return false;
}

static void ReportBombers(const LogicSolarSystem& system, const LogicSolarSystemGenData& row, int level) {
  int planetCover = 0, gateCover = 0, numBombers = 0;
  system.GetBomberCoverageStats(planetCover, gateCover, numBombers);
  const int fewest = row.MinBombers[level], mostAtPlanets = row.MaxPlanetBomberCoverage[level],
            mostAtGates = row.MaxGateBomberCoverage[level];
  const bool isTooFew = numBombers < fewest;
  const bool isPlanetCovered = planetCover > mostAtPlanets, isGateCovered = gateCover > mostAtGates;
  const bool isBad = isTooFew || isPlanetCovered || isGateCovered;
  WriteLog(Severity::Information, Text(isBad ? "!!INVALID!!" : "[OK]", " NumBombers: ", numBombers, "/", fewest,
                                       ", MaxPlanetCover: ", planetCover, "/", mostAtPlanets,
                                       ", MaxGateCover: ", gateCover, "/", mostAtGates));
  const bool isUnguarded = HasUnguardedPlanet(system);
  if (isUnguarded) Warn("Found high level planet with missing korvath ships, seed=");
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
  for (size_t i = 0; i < players.size(); ++i) origins.push_back(c_systemId + int64_t(i));
  auto system = std::make_shared<LogicSolarSystem>(c_systemId);
  LogicRedStarSystemGenerator::GenerateSolarSystem(*system, row, level, origins, players, 0, 0);
  ReportBombers(*system, row, level);
  ShowSystem(std::move(system), players);
}

// White and blue stars

void ShowGeneratedWhiteStar(uint8_t sizeBucket) {
  const LogicSolarSystemGenData& row = *LogicDataTables::Instance->GetWhiteStarGenData();
  if (!LocalPlayer() || sizeBucket >= row.PlayerNumberBrackets.size()) return;
  LogicAllianceHeader alliances[2];
  alliances[0].m_allianceId = 1, alliances[0].m_allianceName = "Offliance1";
  alliances[1].m_allianceId = 2, alliances[1].m_allianceName = "Offliance2";
  auto system = std::make_shared<LogicSolarSystem>(c_systemId);
  const int seed = int(Clock::The().Utc() % INT32_MAX);
  LogicWhiteStarSystemGenerator::GenerateSolarSystem(*system, row, 0, alliances[0], alliances[1], sizeBucket * 5 + 5,
                                                     seed, sizeBucket);
  ShowSystem(std::move(system));
}

void ShowGeneratedBlueStar(int redStarLevel) {
  const LogicSolarSystemGenData& row = *LogicDataTables::Instance->GetBlueStarGenData();
  if (!LocalPlayer() || redStarLevel < 0) return;
  const std::vector<int64_t> players = MakePlayers(row, 0);
  auto system = std::make_shared<LogicSolarSystem>(c_systemId);
  LogicBlueStarSystemGenerator::GenerateSolarSystem(*system, row, 0, players, redStarLevel, {1});
  ShowSystem(std::move(system), players);
}

// The panel of the generators

void StarGeneratorPanel::Show(Quick& quick) {
  constexpr float top = 400, width = 340;  // pixels
  const vec2 screen = Stage::The().Size() * Stage::The().PixelsPerUnit;
  quick.Area({screen.x - width, top}, {width, screen.y - top}, [&] {
    if (quick.Button("Toggle Progression System")) m_showProgressionSystemGen = !m_showProgressionSystemGen;
    if (!m_showProgressionSystemGen) return;
    quick.Row([&] {
      quick.Text("Level");
      std::string typed = std::to_string(m_starLevel);
      quick.Edit(typed);
      m_starLevel = ParseNumber(typed).value_or(m_starLevel);
    });
    quick.Edit(m_starName);
    if (quick.Button("Generate Star")) GenerateStar();
  });
}

void StarGeneratorPanel::GenerateStar() const {
  const LogicSolarSystemGenData* const row = LogicDataTables::Instance->GetSolarSystemGenDataByName(m_starName);
  if (!row || !HasLevel(*row, m_starLevel)) return;
  auto system = std::make_shared<LogicSolarSystem>(-1);
  LogicRedStarSystemGenerator::GenerateSolarSystem(*system, *row, m_starLevel, {}, {}, 0, 0);
  ShowSystem(std::move(system));
}
