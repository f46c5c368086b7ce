#include "client/hud/hud.h"

#include "client/hud/fleetlist.h"
#include "client/hud/matchscores.h"
#include "client/hud/redstarscore.h"
#include "client/hud/topbar.h"
#include "client/player/connectionloss.h"
#include "client/player/news.h"
#include "client/player/queries.h"
#include "client/player/settings.h"
#include "client/view/touch/pickmode.h"
#include "logic/core/time.h"
#include "logic/players/humanplayer.h"
#include "tests/screens/shown/home.h"

namespace {
/// The head-up display, of a player who has chosen his name.
class ShownHud : public Panel {
 public:
  N View() override {
    static ClientSettingsManager s_settings{std::filesystem::temp_directory_path()};
    static const NewsManager s_news;
    ClientSettingsManager::Instance = &s_settings;
    LogicHumanPlayer& player = *LocalPlayer();
    player.Name = "Aria";
    player.NumberOfTimesNameHasChanged = 1;
    player.HomeSolarSystemId = CurrentSolarSystem()->IsYellowStar() ? CurrentSolarSystem()->SolarSystemID : -1;
    LogicEconomyManager& economy = player.EconomyManager;
    economy.MaxBCStorage = 30000000, economy.m_StoredBC = 28450000;
    economy.MaxFuelStorage = economy.m_storedFuel = 128000;
    economy.ShipSlotsUsed = 16, economy.MaxFleetSlots = 19;
    player.AddPremiumCurrency(123450);
    for (LogicStarManager* const mission : {&player.RedStarManager, &player.BlueStarManager}) {
      mission->CurrentStarId = 2;
      mission->StarName = "Orion 12";
      mission->CurrentStarSupernovaTimestamp = LogicTime::GetFutureTimestamp(7000);
    }
    return stack(Build<HUD>());
  }

 private:
  ConnectionLoss m_line{LinkSettings()};
};
}  // namespace

static const Screen s_hud{"hud", [](Widget at) {
                            Make<ShownHome>(at);
                            Make<ShownHud>(at);
                            TopBar::Instance->OnPlayerLevelUp();
                          }};
static const Screen s_hudAway{"hud-away", [](Widget at) {
                                Make<ShownHome>(at, SampleStar::RedStar);
                                Make<ShownHud>(at);
                                PickMode::Instance->EnterPickGameObjectMode(
                                    Loc("TID_HUD_PICK_DRONE_TARGET"), [](ClientObject&) { return true; },
                                    PickMode::Sector);
                              }};
static const Screen s_hudVisit{"hud-visit", [](Widget at) {
                                 LogicSolarSystem& system = Make<ShownHome>(at)->Star.System();
                                 Make<ShownHud>(at);
                                 LocalPlayer()->HomeSolarSystemId = -1;
                                 auto& owner = system.m_lstAllPlayersInThisSystem[system.OwnerPlayerId];
                                 owner = std::make_unique<LogicPlayerInfo>();
                                 owner->PlayerName = "Thunderforgemaster";
                               }};
static const Screen s_fleet{"fleet", [](Widget at) {
                              Make<ShownHome>(at);
                              const int64_t home = LocalPlayer()->HomeSolarSystemId = 7;
                              for (uint8_t i = 0; i < 4; ++i)
                                LocalPlayer()->ShipInventory.AllShips.push_back(
                                    {.ShipSystemId = home + i / 3, .ObjectID = i, .ShipType = i, .KeyShortcut = i});
                              Make<ShipListPopup>(at);
                            }};

static const Screen s_score{"redstar-score", [](Widget at) {
                              LogicRedStarMissionStats& stats =
                                  *Make<ShownHome>(at, SampleStar::RedStar)->Star.System().RedStarStats;
                              stats.ScoreFromKorvathKilled = stats.MaxScore / 3;
                              stats.AddPlayerWhoContributed(LocalPlayer()->Id);
                              Make<RedStarScoreBar>(at);
                            }};

static const Screen s_blueScore{"bluestar-score", [](Widget at) {
                                  Make<ShownHome>(at, SampleStar::BlueStar);
                                  Make<BlueStarScoreIndicator>(at);
                                }};
static const Screen s_whiteScore{"whitestar-score", [](Widget at) {
                                   LogicSolarSystem& star = Make<ShownHome>(at, SampleStar::WhiteStar)->Star.System();
                                   star.WhiteStarStats->Score1 = 12;
                                   star.WhiteStarStats->Score2 = 9;
                                   Make<WhiteStarScoreIndicator>(at);
                                 }};
