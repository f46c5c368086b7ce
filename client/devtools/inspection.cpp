/*
 * Puts into words what the client knows of the current star system and the selected object, and
 * finds objects, players and stars by id. GetStatsText gives the mission score for a red star and
 * otherwise the income that FindIncome adds up over all static objects. ShowFacts draws the clock,
 * the score and the selection; its text is joined from small functions that bring their own
 * separators, so one with nothing to say can return an empty string. All of it is worked out anew
 * on each call, and the typed id is kept by the caller.
 */
#include "client/devtools/inspection.h"

#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "client/view/sector.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/selection.h"
#include "client/view/transitions.h"
#include "logic/core/datatables.h"
#include "logic/missions/redstar.h"
#include "logic/players/humanplayer.h"
#include "logic/players/trade/tradejobmanager.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/ai/guardsector.h"
#include "logic/ships/capitalship.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/components/shipproductioncomponent.h"
#include "logic/world/planet.h"
#include "logic/world/sectordata.h"
#include "logic/world/spacebuilding.h"

static std::string Lines(const std::vector<std::string>& lines) {
  std::string text;
  for (const std::string& line : lines) text += line + "\n";
  return text;
}

// Statistics

static std::string DescribeRedStar(const LogicRedStarMissionStats& stats) {
  return Lines({"Red Star Stats", std::string(19, '-'), "",
                Text("Score From Artifacts: ", stats.ScoreFromArtifactsRetrieved),
                Text("Score From Korvath Kills: ", stats.ScoreFromKorvathKilled),
                Text("Total Score: ", stats.CalculateTotalScore(), " / ", stats.MaxScore),
                Text("Influence Threshold Score: ", stats.ScoreThreshold)});
}

namespace {
struct Income {
  int Credits = 0, Hydrogen = 0, Minerals = 0;  // a day
  float Crystals = 0;
  int ExistingMinerals = 0, ExistingCrystals = 0, CreditCap = 0;

  void Add(const LogicPlanet& planet, const LogicSolarSystem& system) {
    // Hourly income is brought to a day, which shipments already are: 10 an hour and 60 from
    // shipments make 300.
    Credits += planet.GetBCIncomePerHr() * 24 + planet.GetShipmentCRValuePerDay();
    Hydrogen += planet.GetFuelIncomePerHr() * 24 + planet.GetShipmentFuelValuePerDay();
    CreditCap += planet.GetBCStorage();
    const int period = Globals().ShipmentsPeriod, weight = Globals().GetCrystalsWeight(planet.m_upgradeLevel);
    // Only planets of the system's owner count, and a period of 0 must not get into the division.
    // The weight is in thousandths: with period 720 and weight 500, the mean shipment counts 1440
    // / 720 * 500 / 1000 = 1 time.
    if (planet.OwnerPlayerId == system.OwnerPlayerId && period > 0)
      Crystals += LogicTradeJobManager::GetMeanCrystalShipment() * (1440.f / float(period) * float(weight) / 1000);
  }
};
}  // namespace

static Income FindIncome(const LogicSolarSystem& system) {
  constexpr int crystals = 2;
  Income income;
  for (const LogicStaticObject& object : system.SortedStaticObjects) {
    // Jobs are counted for static objects of every kind, before the casts below tell the kinds
    // apart.
    for (const auto& job : object.m_lstTradeJobs)
      if (job->ShipmentResourceType == crystals) income.ExistingCrystals += job->ShipmentReward;
    if (const auto* const planet = dynamic_cast<const LogicPlanet*>(&object)) income.Add(*planet, system);
    else if (const auto* const building = dynamic_cast<const LogicSpaceBuilding*>(&object))
      income.Credits += building->GetCreditValueFromShipmentsPerDay();
    else if (const auto* const field = dynamic_cast<const LogicAsteroidField*>(&object))
      income.ExistingMinerals += field->GetMineralQuantityRemainingInteger();
  }
  constexpr int nobody = -1;  // sees what everybody has explored
  const auto& rows = LogicDataTables::Instance->m_lstYellowStarSectors;
  // A sector without a data row has index -1 and must be skipped before the lookup. HydrogenPerDay
  // is added to Minerals here, while Hydrogen holds only what planets bring.
  if (system.IsYellowStar())
    for (const LogicSector& sector : system.HexGrid.Sectors)
      if (sector.IsVisibleByPlayer(nobody) && sector.SectorDataIndex != -1)
        income.Minerals += rows[sector.SectorDataIndex].HydrogenPerDay;
  return income;
}

std::string GetStatsText() {
  const LogicSolarSystem* const system = CurrentSolarSystem();
  // No system gives an empty text, and a red star leaves before any income is added up.
  if (!system) return "";
  if (system->IsRedStar()) return DescribeRedStar(*system->RedStarStats);
  const Income income = FindIncome(*system);
  const auto perDay = [](std::string_view name, int amount) {
    // The hourly figure is a whole-number division, so 100 a day reads as +4 an hour.
    return Text(name, ": +", amount / 24, " / hr, +", amount, " / day");
  };
  char crystals[32];
  // Up to seven significant digits without trailing zeros, so 2.5 stays 2.5.
  std::snprintf(crystals, sizeof crystals, "%.7g", double(income.Crystals));
  std::vector<std::string> lines = {"Base Income (From Planets/Shipments/Trade Stations/Asteroids)",
                                    std::string(17, '-'),
                                    "",
                                    perDay("Credits", income.Credits),
                                    "",
                                    perDay("Hydrogen", income.Hydrogen),
                                    ""};
  if (system->IsYellowStar())
    lines.push_back(Text("Minerals: ", income.ExistingMinerals, " existing + ", income.Minerals, " / day"));
  lines.push_back(Text("Crystals: ", income.ExistingCrystals, " existing + ", crystals, " / day"));
  lines.push_back(Text("Credit Cap: ", Amount(income.CreditCap)));
  return Lines(lines);
}

// The selected object

static std::string GetSectorName(const LogicSolarSystem& system, const LogicSector& sector) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const auto find = [&](const auto& rows) {
    // As a size_t, -1 becomes the largest number there is, so it fails this test just like an
    // index past the end; both give an empty name.
    return size_t(sector.SectorDataIndex) < rows.size() ? rows[sector.SectorDataIndex].m_name : "";
  };
  // The same index means a different row in each table, so the kind of star has to be settled
  // first. Whatever is not red, white or blue is looked up among the yellow ones.
  if (system.IsRedStar()) return find(tables.m_lstRedStarSectors);
  if (system.IsWhiteStar()) return find(tables.m_lstWhiteStarSectors);
  return system.IsBlueStar() ? find(tables.m_lstBlueStarSectors) : find(tables.m_lstYellowStarSectors);
}

static std::string DescribePlace(const LogicSolarSystem& system, const LogicGameObject& object) {
  const LogicSector* const sector = system.HexGrid.GetSectorAtPosition(object.GetPosition());
  // An object outside the grid has no place to tell of.
  if (!sector) return "";
  std::string text = Text(" | Sector (", sector->q, ",", sector->r, ") ");
  // Without a data row the text ends at the coordinates, for ships and asteroid fields as well.
  if (sector->SectorDataIndex == -1) return text;
  text += GetSectorName(system, *sector);
  if (const auto* const ship = dynamic_cast<const LogicCapitalShip*>(&object))
    text += Text("\nCost: ", ship->GetShipCRValueForBlueStar(false));
  if (dynamic_cast<const LogicAsteroidField*>(&object)) {
    int hydrogen = 0;
    // Adds up all the fields of the sector, not just the selected one.
    for (const LogicAsteroidField& field : sector->SortedAsteroidFields)
      hydrogen += field.GetMineralQuantityRemainingInteger();
    text += Text("\nHydrogen in sector: ", hydrogen);
  }
  return text;
}

static std::string DescribeShipments(const LogicStaticObject& object) {
  int total = 0;
  for (const auto& job : object.m_lstTradeJobs)
    if (!job->IsArtifactOrRelic()) total += job->ShipmentReward;
  return total > 0 ? Text("\n\nTotal shipment worth: ", total) : "";
}

static std::string DescribeShipyard(LogicShipProductionComponent& yard) {
  // The numbers 0 to 2 pick the kind of ship. The total is asked of the yard itself and not added
  // up from these three lines.
  return "\n\n\n" + Lines({Text("Transports: ", yard.GetNumShipsBuilt(0)), Text("Miners: ", yard.GetNumShipsBuilt(1)),
                           Text("Battleships: ", yard.GetNumShipsBuilt(2)), std::string(11, '-'),
                           Text("Total: ", yard.GetTotalNumShipsBuilt())});
}

static std::string DescribeMind(const LogicAIHandler& mind) {
  // Only this kind of handler has the countdown; for others that part stays empty and the rest is
  // told all the same.
  const auto* const guard = dynamic_cast<const LogicAIHandlerGuardSector*>(&mind);
  const LogicVector2 sector = mind.GetBoundSectorCoords();
  return Text(guard ? Text(" | AI Update: ", guard->m_ticksRemainingForNextUpdate) : "", "\nBound sector: ", sector.x,
              ", ", sector.y, "\n", mind.GetDebugInfo());
}

static std::string Describe(const LogicSolarSystem& system, const LogicGameObject& object) {
  const LogicVector2 at = object.GetPosition();
  std::string text = Text("ObjectID: ", object.ObjectID, " | (", at.x, ", ", at.y, ") | ");
  if (object.m_data) text += " | Data: " + object.m_data->m_name;
  // Relies on ShowFacts having made sure that there is a local player.
  text += Text("\n\nPlayer WS score: ", LocalPlayer()->TechManager.CalculateWhiteStarMatchmakingScore());
  if (const auto* const place = dynamic_cast<const LogicStaticObject*>(&object)) text += DescribeShipments(*place);
  if (auto* const yard = object.GetLogicComponent<LogicShipProductionComponent>()) text += DescribeShipyard(*yard);
  text += DescribePlace(system, object);
  const auto* const ship = dynamic_cast<const LogicCapitalShip*>(&object);
  // Most parts of the text depend on what the object turns out to be; this last one needs a ship
  // that has an AI handler.
  return ship && ship->AIHandler ? text + DescribeMind(*ship->AIHandler) : text;
}

static std::string DescribeClock(const LogicSolarSystem& system) {
  // Without a tick configuration there are no ticks to count down to, so the running subtick is
  // all that can be told.
  if (!system.m_tickConfig) return Text("Subtick: ", system.CurrentSubtick);
  return Text("Tick ", system.m_tickConfig->LastSimulatedTick, ", next in ",
              Duration(system.client_ConvertTicksToRemainingTimeInSeconds(1)),
              "\nHydro: ", LocalPlayer()->EconomyManager.GetStoredFuel());
}

void ShowFacts(Quick& quick) {
  const LogicSolarSystem* const system = CurrentSolarSystem();
  // The functions called below use both without asking again.
  if (!system || !LocalPlayer()) return;
  quick.Text(DescribeClock(*system));
  if (system->IsRedStar()) {
    const LogicRedStarMissionStats& stats = *system->RedStarStats;
    quick.Text(Text("Star: ", system->SolarSystemID, "\n\nScore: ", stats.CalculateTotalScore(),
                    ", Threshold: ", stats.ScoreThreshold, ", Max: ", stats.MaxScore));
  }
  const ClientObject* const selected = Selected().GetSingle();
  // Sectors are sorted out first, as they get just the name of their data; one without a data row
  // shows nothing.
  if (const auto* const sector = dynamic_cast<const ClientSector*>(selected)) {
    if (sector->Sector.SectorDataIndex != -1) quick.Text("Sector Data: " + GetSectorName(*system, sector->Sector));
  } else if (selected) {
    quick.Text(Describe(*system, *selected->Object));
  }
}

// Search

static void Find(const std::function<bool(const LogicGameObject&, const ClientObject&)>& isWanted) {
  if (!CurrentSolarSystem()) return;
  for (const LogicGameObject& object : CurrentSolarSystem()->AllObjects) {
    auto* const view = ViewOf<ClientObject>(&object);
    // An object that is not on screen has no view and cannot be gone to, so the search moves on.
    if (!view || !isWanted(object, *view)) continue;
    // The camera goes to the object even if it cannot be selected. The search ends with the first
    // match.
    if (view->IsSelectable) Selected().SetSingle(view);
    SolarSystemCamera::Instance->ZoomInterpolateTo(0.1f, 0.25f, false);
    SolarSystemCamera::Instance->InterpolateTo(view->GetSelectionPosition(), 0.25f);
    return;
  }
}

/// The star of that id, as the player knows it.
static std::string GetStarDescr(int64_t ssid) {
  // Without a player, or for a star that is none of his, the bare number serves as the name. Home
  // is asked first, so it wins if an id fits more than one.
  const LogicHumanPlayer* const player = LocalPlayer();
  if (player && ssid == player->HomeSolarSystemId) return "Home Star";
  if (player && player->WhiteStarInfo && ssid == player->WhiteStarInfo->StarID) return "White Star";
  if (player && ssid == player->RedStarManager.CurrentStarId) return "Red Star";
  if (player && ssid == player->BlueStarManager.CurrentStarId) return "Blue Star";
  return std::to_string(ssid);
}

void ShowSearch(Quick& quick, std::string& number) {
  // Read before the field is drawn, so a newly typed number counts from the next call on. An id of
  // 0 is taken as none by the three buttons at the end.
  const int64_t id = ReadId(number);
  quick.Lines([&] {
    quick.Text("Id");
    quick.Edit(number);
    if (quick.Button("Find Object")) Find([&](auto& object, auto&) { return object.ObjectID == id; });
    // What is already selected is left out, so another press moves off the object found before
    // instead of finding it again.
    if (quick.Button("Find Player's Object"))
      Find([&](auto& object, auto& view) { return object.OwnerPlayerId == id && !view.IsSelected(); });
    // Without an id these have nowhere to go.
    if (quick.Button(id ? "Visit " + GetStarDescr(id) : "Visit Star") && id) StartTransitionToSolarSystem(id);
    // The button stands before the test of the id, as it does above and below, so it is drawn in
    // any case.
    if (quick.Button("Visit Player") && id) StartTransitionToPlayersSystem(id);
    if (quick.Button("Replay") && id) RequestReplay(id, false);
  });
}
