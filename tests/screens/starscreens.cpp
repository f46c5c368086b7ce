/*
 * Builds named screens, each a static Screen made of a name and a function that fills a given
 * widget. Where a screen needs a star, the function first makes a ShownHome below that widget,
 * whose SampleStar supplies the system and the local player. Then the player or the star's objects
 * are brought into the wanted state and the dialog is made and shown. Where a dialog waits for an
 * answer, the builder makes one up and hands it over afterwards. The helpers work on global state
 * through LocalPlayer() and the Instance pointers, so the order of calls matters.
 */
#include "client/dialogs/alliances/alliances.h"
#include "client/dialogs/alliances/findpages.h"
#include "client/dialogs/alliances/infopage.h"
#include "client/dialogs/leaderboards/leaderboards.h"
#include "client/dialogs/missions/bluestar.h"
#include "client/dialogs/missions/redstar.h"
#include "client/dialogs/missions/whitestar.h"
#include "client/dialogs/modules/addmodule.h"
#include "client/dialogs/modules/shipmodules.h"
#include "client/dialogs/modules/technology.h"
#include "client/dialogs/objectinfo.h"
#include "client/dialogs/players/actions.h"
#include "client/dialogs/players/diplomacy.h"
#include "client/dialogs/players/playerinfo.h"
#include "client/dialogs/production.h"
#include "client/dialogs/replays/star.h"
#include "client/dialogs/research/research.h"
#include "client/dialogs/research/rewards.h"
#include "client/dialogs/research/shop.h"
#include "client/dialogs/settings.h"
#include "client/dialogs/store/store.h"
#include "client/dialogs/trade/jump.h"
#include "client/dialogs/trade/relay.h"
#include "client/dialogs/trade/trade.h"
#include "client/gallery/samplestar.h"
#include "client/hud/fleetlist.h"
#include "client/hud/hud.h"
#include "client/hud/matchscores.h"
#include "client/hud/redstarscore.h"
#include "client/hud/topbar.h"
#include "client/player/connectionloss.h"
#include "client/player/news.h"
#include "client/player/otherplayers.h"
#include "client/player/queries.h"
#include "client/player/settings.h"
#include "client/view/loadingscreen.h"
#include "client/view/shownstar.h"
#include "client/view/spacebuilding.h"
#include "client/view/touch/pickmode.h"
#include "engine/platform/screen.h"
#include "engine/ui/stage.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/artifactdata.h"
#include "logic/missions/bluestar.h"
#include "logic/players/goals/goaldata.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/modules/moduleslot.h"
#include "logic/ships/shipdata.h"
#include "logic/world/components/shipmentteleportcomponent.h"
#include "logic/world/planet.h"
#include "logic/world/spacebuilding.h"
#include "net/messages/answers/social.h"

// Screens that speak of the shown star.

namespace {
/// A rich home, or another star, for as long as the screen is there.
class ShownHome : public Panel {
 public:
  // The star is made in the constructor, before the panel builds its view, so it is ready for
  // whatever the caller does right after Make.
  explicit ShownHome(SampleStar::Kinds kind = SampleStar::RichHome) : Star(kind) {}
  // Owned here, so that references to its objects, handed to dialogs below the same widget, last
  // as long as this panel does.
  SampleStar Star;
  // The panel draws nothing; it is in the tree just to keep the star.
  N View() override { return N().off(); }

  // Walks over the system's objects and returns the first one that is of the kind and fits. Kind
  // cannot be deduced from a lambda through std::function, so callers name it. The method is
  // const, yet the object comes back changeable, which the builders use to prepare it.
  template <class Kind> Kind& Find(const std::function<bool(const Kind&)>& fits) const {
    for (LogicGameObject& object : Star.System().AllObjects)
      if (auto* const found = dynamic_cast<Kind*>(&object); found && fits(*found)) return *found;
    // A reference cannot be empty, so a sample without the object ends in an exception instead of
    // a null to check.
    throw std::logic_error("the home has no such object");
  }
  // Compares the name in the data row, not a displayed text; the first building of that name wins.
  LogicSpaceBuilding& FindBuilding(std::string_view name) const {
    return Find<LogicSpaceBuilding>([&](const LogicSpaceBuilding& b) { return b.m_data->m_name == name; });
  }
};
}  // namespace

// The dialog takes the object's view and not the logic object, so the object must already have a
// view when this is called.
static void ShowInfo(Widget at, const LogicGameObject& object, bool isUpgradeScreen) {
  Make<ClientObjectInfoDialog>(at)->Show(*ViewOf<ClientObject>(&object), isUpgradeScreen);
}

static const Screen s_ship{"info-ship", [](Widget at) {
                             const auto* const home = Make<ShownHome>(at);
                             const auto isMiner = [](const LogicCapitalShip& ship) { return ship.IsMiningFleet(); };
                             ShowInfo(at, home->Find<LogicCapitalShip>(isMiner), false);
                           }};
static const Screen s_planet{
    "info-planet", [](Widget at) { ShowInfo(at, *Make<ShownHome>(at)->Star.System().GetHomePlanet(), true); }};
static const Screen s_building{"info-building",
                               [](Widget at) { ShowInfo(at, Make<ShownHome>(at)->FindBuilding("Shipyard"), true); }};
static const Screen s_ships{"production-ships", [](Widget at) {
                              const auto* const home = Make<ShownHome>(at);
                              Make<ProductionDialog>(at)->Show(home->FindBuilding("Shipyard"));
                            }};
static const Screen s_design{"production-design", [](Widget at) {
                               const auto* const home = Make<ShownHome>(at);
                               auto* const dialog = Make<ProductionDialog>(at);
                               dialog->Show(home->FindBuilding("Shipyard"));
                               // Show has to come first: it gives the dialog the shipyard to which
                               // the design area belongs.
                               dialog->ShowUpgradeShipDesignArea(*LogicDataTables::Instance->GetMinerShip());
                             }};
static const Screen s_buildings{"production-buildings", [](Widget at) {
                                  const auto* const home = Make<ShownHome>(at);
                                  Make<ProductionDialog>(at)->Show(*home->Star.System().GetHomePlanet());
                                }};
static const Screen s_trade{"trade", [](Widget at) {
                              const auto* const home = Make<ShownHome>(at);
                              const auto isLoader = [](const LogicCapitalShip& ship) {
                                return ship.IsTransportFleet();
                              };
                              const auto& planet = *home->Star.System().GetHomePlanet();
                              Make<TradeDialog>(at)->Show(planet, &home->Find<LogicCapitalShip>(isLoader));
                            }};
/// At a red star: one artifact waits, one comes on board, one is there.
static const Screen s_tradeArtifacts{"trade-artifacts", [](Widget at) {
                                       const auto* const star = Make<ShownHome>(at, SampleStar::RedStar);
                                       // Other players may have ships at a red star, so the owner
                                       // is checked as well as the kind.
                                       auto& ship = star->Find<LogicCapitalShip>([](const LogicCapitalShip& s) {
                                         return s.IsTransportFleet() && s.OwnerPlayerId == 1;
                                       });
                                       LogicStaticObject& dock = *ship.GetDockedObject();
                                       for (const int i : {0, 1, 2}) {
                                         auto artifact = std::make_unique<LogicTransportItem>();
                                         artifact->ShipmentUID = 1000 + i;
                                         artifact->Artifact = &LogicDataTables::Instance->m_lstArtifactData[4];
                                         // Must come before the move below, after which the
                                         // pointer is empty. A third of the loading time is left:
                                         // of 300 ticks, 100. Artifact 2 keeps the timer it was
                                         // created with.
                                         if (i == 1) artifact->LoadingTimerTicks = artifact->GetTimeToLoadInTicks() / 3;
                                         // Artifact 0 stays at the dock, the other two go on
                                         // board.
                                         if (i == 0) dock.m_lstTradeJobs.push_back(std::move(artifact));
                                         else ship.AddTradeJob(std::move(artifact));
                                       }
                                       Make<TradeDialog>(at)->Show(dock, &ship);
                                     }};

/// A large transport of a player who has found all modules. Its slots are full, but for one.
static LogicCapitalShip& FindFittedTransport(const ShownHome& home) {
  auto& ship = home.Find<LogicCapitalShip>([](const LogicCapitalShip& s) { return s.IsTransportFleet(); });
  // The level is raised before the slots are asked for, since the loop below fills what the ship
  // has at that level.
  ship.UpgradeToLevel(6);
  int free = 0;
  for (const LogicModuleData& row : LogicDataTables::Instance->m_lstModuleData) {
    if (row.DoNotAward) continue;
    // The entry makes the module known to the player, whether or not the ship has a slot for it.
    // Rows marked DoNotAward get neither an entry nor a slot.
    LocalPlayer()->TechManager.m_moduleInfos[row.m_dataIndex] = {};
    const int slot = ship.GetModuleInstallSlot(row.m_dataIndex);
    // A slot of -1 means that the module does not fit; then free is not counted up either. The
    // first module that does fit is counted but not installed, as free++ yields 0. From the second
    // on, free++ yields 1 or more and the module goes in at level 0.
    if (slot != -1 && free++ > 0) ship.AddModule(row, 0, slot, true);
  }
  return ship;
}
static const Screen s_modules{"modules", [](Widget at) {
                                const auto* const home = Make<ShownHome>(at);
                                auto* const dialog = Make<ShipUpgradeDialog>(at);
                                dialog->Show(FindFittedTransport(*home));
                                dialog->SetSelectedSlot(1);
                              }};
static const Screen s_addModule{"modules-add", [](Widget at) {
                                  const auto* const home = Make<ShownHome>(at);
                                  // Needs just the slot, which is part of the ship and so lives as
                                  // long as the home.
                                  Make<AddModuleDialog>(at)->Show(FindFittedTransport(*home).ModuleSlots[0]);
                                }};

/// Some are not found yet, one is in research.
static TechnologyDialog& ShowTechnology(Widget at) {
  // The result is not kept, since the panel stays below the widget; the call is needed because
  // LocalPlayer() below is the sample's player.
  Make<ShownHome>(at);
  LogicTechManager& tech = LocalPlayer()->TechManager;
  for (const LogicModuleData& row : LogicDataTables::Instance->m_lstModuleData)
    if (const int i = row.m_dataIndex; i % 4) tech.m_moduleInfos[i] = {3 * i, i % 4 == 1 ? -1 : i % row.m_levels};
  tech.ModuleUnderResearch = &LogicDataTables::Instance->m_lstModuleData[2];
  tech.m_secondsRemainingForUpgrade = 200;
  LocalPlayer()->HasAccessToWhiteStars = LocalPlayer()->HasAccessToBlueStars = true;
  return *Make<TechnologyDialog>(at);
}
static const Screen s_technology{"technology", [](Widget at) { ShowTechnology(at); }};
static const Screen s_technologyPage{
    "technology-page", [](Widget at) {
      TechnologyDialog& dialog = ShowTechnology(at);
      const auto& rows = LogicDataTables::Instance->m_lstModuleData;
      // The row is looked up by name, so the screen does not depend on its place in the table; a
      // row of that name must exist.
      dialog.ShowUpgradePage(*std::ranges::find(rows, "Barrage", &LogicModuleData::m_name));
    }};

/// Open, reached, and over.
static void GiveGoals(LogicHumanPlayer& player) {
  // Adds a slot with a goal in it and returns the goal, so that a caller can change it further.
  // The reference is used at once, before another slot is added and might move the earlier ones.
  const auto add = [&](const char* name, int progress, int target) -> LogicPlayerGoal& {
    const auto& rows = LogicDataTables::Instance->m_lstPlayerGoals;
    LogicPlayerGoalSlot& slot = player.GoalManager.Slots.emplace_back();
    LogicPlayerGoal& goal = slot.Goal.emplace();
    // GetData() in the next line goes by this index, so it has to be set first.
    goal.DataIdx = std::ranges::find(rows, name, &LogicPlayerGoalData::m_name)->m_dataIndex;
    // A tutorial goal gets no time for a successor, so its slot keeps the default.
    if (!goal.GetData().IsTutorial()) slot.TimeForNextGoal = LogicTime::GetFutureTimestamp(93605);
    goal.Progress = progress, goal.GoalTarget = target;
    goal.CreditsReward = 15000, goal.FuelReward = 450, goal.CrystalsReward = 8;
    // Derived, so that it cannot contradict the numbers: 4 of 10 is open, 15000 of 15000 and 3 of
    // 3 are completed.
    goal.Completed = progress >= target;
    return goal;
  };
  add("TUT_DoShipments", 4, 10);
  add("EarnCredits", 15000, 15000);
  add("UpgradeShipyard", 2, 3);
  add("UpgradeShipyard", 3, 3).Claimed = true;
}

/// All ships are at the red star scanner.
static const Screen s_jump{"jump", [](Widget at) {
                             const auto* const home = Make<ShownHome>(at);
                             LocalPlayer()->RedStarManager.CurrentStarId = 2;
                             LogicSpaceBuilding& gate = home->FindBuilding("RedStarScanner");
                             for (LogicCapitalShip& ship : home->Star.System().SortedShips)
                               ship.SetDockedObjectID(gate.ObjectID);
                             const auto isLoader = [](const LogicCapitalShip& s) { return s.IsTransportFleet(); };
                             Make<JumpDialog>(at)->Show(home->Find<LogicCapitalShip>(isLoader));
                           }};

static const Screen s_jumpToWhiteStar{
    "jump-whitestar", [](Widget at) {
      const auto* const home = Make<ShownHome>(at);
      LocalPlayer()->WhiteStarInfo.emplace().StarID = 2;
      auto& ship = home->Find<LogicCapitalShip>([](const LogicCapitalShip& s) { return s.IsTransportFleet(); });
      ship.SetDockedObjectID(home->FindBuilding("WhiteStarScanner").ObjectID);
      Make<JumpDialog>(at)->Show(ship);
    }};

/// The scanner in one state of its mission.
static void ShowRedStar(Widget at, void (*prepare)(LogicHumanPlayer& player)) {
  const auto* const home = Make<ShownHome>(at);
  // Runs after the home exists, as it changes the sample's player, and before the dialog is shown.
  // A plain function pointer suffices because the lambdas given here capture nothing.
  prepare(*LocalPlayer());
  Make<RedStarDialog>(at)->Show(home->FindBuilding("RedStarScanner"));
}
static const Screen s_scan{"redstar-scan", [](Widget at) {
                             ShowRedStar(at, [](LogicHumanPlayer& player) {
                               player.HasCompletedRSTutorial = true;
                               player.RedStarManager.MaxStarLevel = 4;
                               player.InfluencePoints = 1000000;
                               player.AllianceId = 1;
                             });
                           }};
static const Screen s_score{"redstar-score", [](Widget at) {
                              LogicRedStarMissionStats& stats =
                                  *Make<ShownHome>(at, SampleStar::RedStar)->Star.System().RedStarStats;
                              // A third of the maximum, so the bar is neither empty nor full: of
                              // 300, 100.
                              stats.ScoreFromKorvathKilled = stats.MaxScore / 3;
                              stats.AddPlayerWhoContributed(LocalPlayer()->Id);
                              Make<RedStarScoreBar>(at);
                            }};
static void GiveStorages(LogicHumanPlayer& player) {
  // Raises just the limits. What is stored stays as it is, and a caller that wants full storages
  // sets that afterwards.
  player.EconomyManager.MaxBCStorage = 60000, player.EconomyManager.MaxFuelStorage = 20000;
}

namespace {
/// The head-up display, of a player who has chosen his name.
class ShownHud : public Panel {
 public:
  // Sets up the globals and the player that the display reads, and builds it last. A ShownHome
  // must already be there, since the player and the current system come from it. Values which a
  // screen wants different have to be set after this has run, or they would be overwritten.
  N View() override {
    // Static, so that Instance does not point to a dead object once the panel is gone. The
    // settings are given the directory for temporary files.
    static ClientSettingsManager s_settings{std::filesystem::temp_directory_path()};
    // Not named again; it is there for the sake of being constructed, and like the settings it
    // stays until the program ends.
    static const NewsManager s_news;
    ClientSettingsManager::Instance = &s_settings;
    LogicHumanPlayer& player = *LocalPlayer();
    player.Name = "Aria";
    player.NumberOfTimesNameHasChanged = 1;
    // At a yellow star the player is at home. Elsewhere the id is -1, so the shown system is not
    // his.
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
  // Held by the panel for as long as the display is. As a member it is constructed before this
  // View can run.
  ConnectionLoss m_line{LinkSettings()};
};
}  // namespace
static const Screen s_store{"store", [](Widget at) {
                              Make<ShownHome>(at);
                              GiveStorages(*LocalPlayer());
                              Make<IAPDialog>(at);
                            }};
static const Screen s_fullStore{"store-full", [](Widget at) {
                                  Make<ShownHome>(at);
                                  LogicHumanPlayer& player = *LocalPlayer();
                                  GiveStorages(player);
                                  player.BoosterPackExpireTime = 0;
                                  player.ClaimedDec18CrystalShipmentPack = true;
                                  player.EconomyManager.m_StoredBC = player.EconomyManager.MaxBCStorage;
                                  // Credits are full, fuel is at 70 percent. Multiplying before
                                  // dividing keeps the integer result exact: 20000 * 7 / 10 is
                                  // 14000, whereas 7 / 10 first would give 0.
                                  player.EconomyManager.m_storedFuel = player.EconomyManager.MaxFuelStorage * 7 / 10;
                                  Make<IAPDialog>(at);
                                }};
/// Two sectors are relayed, and the relay has room for more.
static const Screen s_relay{"relay", [](Widget at) {
                              const auto* const home = Make<ShownHome>(at);
                              LogicSolarSystem& system = home->Star.System();
                              auto& relay = home->FindBuilding("ShipmentRelay");
                              relay.m_upgradeLevel = 5;
                              relay.GetLogicComponent<LogicShipmentTeleportComponent>()->NumFragmentsStored = 14;
                              int relayed = 0;
                              // The first two valid sectors are started, with 100000 and then
                              // 70000, as relayed++ gives 0 and 1. Once it is 2, the remaining
                              // sectors are passed over.
                              for (LogicSector& sector : system.HexGrid.Sectors)
                                if (relayed < 2 && sector.IsValidForShipmentTeleport())
                                  sector.StartShipmentTeleport(100000 - 30000 * relayed++, 20, system);
                              Make<ShipmentRelayDialog>(at)->Show(relay);
                            }};
namespace {
// The base is constructed before the member, so the sample star exists when ShownStar is created,
// and it is destroyed after it.
struct LoadedHome : ShownHome {
  ShownStar Shown;
};
}  // namespace
static const Screen s_welcome{"welcome", [](Widget at) {
                                Make<LoadedHome>(at);
                                // The callback is empty: accepting has no effect here.
                                Make<LoadingScreen>(at)->AskToAccept(
                                    Loc("TID_INTRO_MESSAGE", Tagged{"\"privacy\""}, Tagged{"\"terms\""}), [] {});
                              }};
static const Screen s_hud{"hud", [](Widget at) {
                            Make<ShownHome>(at);
                            Make<ShownHud>(at);
                            // Instance belongs to the top bar of the display that was just built,
                            // so this cannot come earlier.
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
                                 // Must follow ShownHud, whose View sets this id to the shown
                                 // system. With -1 the same home becomes the star of somebody
                                 // else.
                                 LocalPlayer()->HomeSolarSystemId = -1;
                                 auto& owner = system.m_lstAllPlayersInThisSystem[system.OwnerPlayerId];
                                 owner = std::make_unique<LogicPlayerInfo>();
                                 owner->PlayerName = "Thunderforgemaster";
                               }};
static const Screen s_fleet{"fleet", [](Widget at) {
                              Make<ShownHome>(at);
                              const int64_t home = LocalPlayer()->HomeSolarSystemId = 7;
                              // i / 3 is 0 for the first three ships and 1 for the last, so three
                              // are in system 7 and one in system 8.
                              for (uint8_t i = 0; i < 4; ++i)
                                LocalPlayer()->ShipInventory.AllShips.push_back(
                                    {.ShipSystemId = home + i / 3, .ObjectID = i, .ShipType = i, .KeyShortcut = i});
                              Make<ShipListPopup>(at);
                            }};
static const Screen s_search{"redstar-search", [](Widget at) {
                               ShowRedStar(at, [](LogicHumanPlayer& player) {
                                 LogicStarManager& mission = player.RedStarManager;
                                 mission.Searching = true;
                                 // A negative offset lies in the past: the search has run for 40
                                 // of its 120 and has 80 to go.
                                 mission.SearchStartedTimestamp = LogicTime::GetFutureTimestamp(-40);
                                 mission.MaxSearchTimestamp = LogicTime::GetFutureTimestamp(80);
                               });
                             }};
static const Screen s_found{"redstar-found", [](Widget at) {
                              ShowRedStar(at, [](LogicHumanPlayer& player) {
                                player.RedStarManager.CurrentStarId = 2;
                                player.RedStarManager.StarName = "Orion 12";
                                player.RedStarManager.CurrentStarSupernovaTimestamp =
                                    LogicTime::GetFutureTimestamp(7000);
                                player.TutorialManager.TutorialStep = 1000;
                              });
                            }};
static const Screen s_result{
    "redstar-result", [](Widget at) {
      ShowRedStar(at, [](LogicHumanPlayer& player) {
        player.AllianceId = 1;
        // The result goes by the Last fields; no current star is set, so the mission is over.
        player.RedStarManager.LastStarId = 2;
        player.RedStarManager.LastStarScore = 120;
        player.RedStarManager.ReplayVersion = Globals().ReplayVersion;
        player.RedStarManager.LastRedStarMissionResults.emplace().PlayersWhoContributed = {player.Id};
      });
    }};

/// Two battleships are docked at the scanner, the first one with modules.
static LogicCapitalShip& DockBattleships(const ShownHome& home) {
  LogicSolarSystem& system = home.Star.System();
  LogicSpaceBuilding& scanner = home.FindBuilding("BlueStarScanner");
  LogicCapitalShip* first = nullptr;
  const LogicCapitalShipData* const row = LogicDataTables::Instance->GetBattleship();
  LogicTechManager& tech = LocalPlayer()->TechManager;
  // The player's unlocked level is set to the 4 that the ships get below, so both agree.
  tech.m_unlockededShipLevels[row->m_dataIndex] = 4;
  for (int i = 0; i < 2; ++i) {
    auto ship = std::make_unique<LogicCapitalShip>(row, true);
    ship->SetOwnerPlayer(LocalPlayer()->Id);
    ship->UpgradeToLevel(4);
    // The system takes over the ship, so from here on it is used through the returned reference.
    // The scanner is where it docks.
    LogicCapitalShip& docked = system.AddFleet(std::move(ship), false, &scanner);
    if (!first) first = &docked;
  }
  // What the ship brought along is entered as known at level 0. This runs before the loop below,
  // so that level 4 stands if a module is in both.
  for (const LogicModule& module : first->GetModules()) tech.m_moduleInfos[module.m_data->m_dataIndex] = {0, 0};
  for (const char* const name : {"AreaShield", "EMP", "Teleport"}) {
    const LogicModuleData& module = *LogicDataTables::Instance->GetModuleByName(name);
    const int slot = first->GetModuleInstallSlot(module.m_dataIndex);
    // Known even when no slot is free; the module is then just not installed.
    tech.m_moduleInfos[module.m_dataIndex] = {0, 4};
    if (slot != -1) first->AddModule(module, 4, slot, true);
  }
  return *first;
}
static void ShowBlueStar(Widget at, void (*prepare)(const ShownHome& home, LogicHumanPlayer& player)) {
  const auto* const home = Make<ShownHome>(at);
  // Unlike ShowRedStar this hands over the home as well, because some screens dock ships there
  // first.
  prepare(*home, *LocalPlayer());
  Make<BlueStarDialog>(at)->Show(home->FindBuilding("BlueStarScanner"));
}
static const Screen s_blueScan{"bluestar-scan", [](Widget at) {
                                 ShowBlueStar(at, [](const ShownHome& home, LogicHumanPlayer& player) {
                                   DockBattleships(home);
                                   player.EconomyManager.MaxFuelStorage = 20000;
                                   player.EconomyManager.MaxBCStorage = 100;
                                   player.BlueStarManager.NextBSCRRewardTs = LogicTime::GetFutureTimestamp(80000);
                                 });
                               }};
static const Screen s_blueDesigns{
    "bluestar-designs", [](Widget at) {
      ShowBlueStar(at, [](const ShownHome& home, LogicHumanPlayer&) {
        LogicCapitalShip& ship = DockBattleships(home);
        // Leaves no ship at the scanner, since -1 means docked nowhere. The ship itself stays in
        // the system with its modules, so the shipyard can still take a design from it.
        for (LogicCapitalShip* const each : home.Star.System().SortedShips.All()) each->SetDockedObjectID(-1);
        home.Star.System().GetOwnerPlayerShipyard()->AddPredeterminedShipDesignFromShip(ship);
      });
    }};
static const Screen s_blueSearch{"bluestar-search", [](Widget at) {
                                   ShowBlueStar(at, [](const ShownHome&, LogicHumanPlayer& player) {
                                     LogicStarManager& match = player.BlueStarManager;
                                     match.Searching = true;
                                     match.SearchStartedTimestamp = LogicTime::GetFutureTimestamp(-7);
                                     match.MaxSearchTimestamp = LogicTime::GetFutureTimestamp(13);
                                   });
                                 }};
static const Screen s_blueOut{"bluestar-out", [](Widget at) {
                                ShowBlueStar(at, [](const ShownHome&, LogicHumanPlayer& player) {
                                  LogicStarManager& match = player.BlueStarManager;
                                  match.CurrentStarId = 2;
                                  match.StarName = "Orion 12";
                                  match.CurrentStarSupernovaTimestamp = LogicTime::GetFutureTimestamp(780);
                                  match.NumBattleshipsSent = 1;  // and lost
                                });
                              }};
static const Screen s_blueResult{"bluestar-result", [](Widget at) {
                                   ShowBlueStar(at, [](const ShownHome&, LogicHumanPlayer& player) {
                                     LogicStarManager& match = player.BlueStarManager;
                                     player.AllianceId = 1;
                                     match.LastStarId = 2;
                                     match.LastStarScore = 2;
                                     match.ReplayVersion = Globals().ReplayVersion;
                                     match.LastMatchCRAwarded = 1240;
                                     match.LastMatchHYAwarded = 1800;
                                     match.LastMatchFRAwarded = 8;
                                   });
                                 }};

/// The scanner of an alliance of nine, of whom the second is left out.
static WhiteStarDialog& ShowWhiteStar(Widget at, void (*prepare)(LogicMessageWhiteStarStatusUpdate& status)) {
  const auto* const home = Make<ShownHome>(at);
  LocalPlayer()->AllianceId = 1;
  LocalPlayer()->AllianceRole = AllianceMemberRole::Leader;
  LogicMessageWhiteStarStatusUpdate status;
  for (int i = 1; i <= 9; ++i) {
    LogicAllianceMember& member = status.EligibleMembers.emplace_back();
    // The number of the role goes up with i and stops at 3: 1 gives 0, 2 and 3 give 1, 4 and 5
    // give 2, from 6 on it is 3.
    member.Role = AllianceMemberRole(std::min(i / 2, 3));
    member.PlayerInfo.PlayerID = i;
    member.PlayerInfo.PlayerName = i == 3 ? "Wwwwwwwwwwwwwwww" : Text("Member ", i);
    // Falls from 8300 to 2700, so the members have distinct values in falling order.
    member.PlayerInfo.InfluencePoints = 9000 - 700 * i;
  }
  // Runs after the members are in, so a screen can also cut the list.
  prepare(status);
  auto* const dialog = Make<WhiteStarDialog>(at);
  dialog->Show(home->FindBuilding("WhiteStarScanner"));
  // The dialog is shown first and given its status afterwards, the order in which an answer would
  // reach it.
  dialog->OnWhiteStarSearchStatusRetrieved(status);
  return *dialog;
}
static const Screen s_whiteReady{"whitestar-ready",
                                 [](Widget at) { ShowWhiteStar(at, [](LogicMessageWhiteStarStatusUpdate&) {}); }};
static const Screen s_whiteUnable{
    "whitestar-few", [](Widget at) {
      // Just members 1 and 2 are left, for the state in which there are too few of them.
      ShowWhiteStar(at, [](LogicMessageWhiteStarStatusUpdate& status) { status.EligibleMembers.resize(2); });
    }};
static const Screen s_whiteSearch{"whitestar-search", [](Widget at) {
                                    ShowWhiteStar(at, [](LogicMessageWhiteStarStatusUpdate& status) {
                                      status.MaxSearchEndTime = LogicTime::GetFutureTimestamp(25);
                                    });
                                  }};
static const Screen s_whiteFound{"whitestar-found", [](Widget at) {
                                   ShowWhiteStar(at, [](LogicMessageWhiteStarStatusUpdate& status) {
                                     status.MatchedStarId = 7;
                                     status.MatchedStarName = "Aurora Gate";
                                     status.MatchedStarSupernova = LogicTime::GetFutureTimestamp(400000);
                                   });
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

/// One artifact is ready, one under research, one waits.
static LogicSpaceBuilding& FillResearchStation(const ShownHome& home) {
  LogicSpaceBuilding& station = home.FindBuilding("ResearchStation");
  auto& research = *station.GetLogicComponent<LogicResearchComponent>();
  // The order matters: items are researched in the order in which they are added. Row 8 alone gets
  // a yield bonus.
  for (const int row : {4, 8, 12}) {
    LogicTransportItem artifact;
    artifact.Artifact = &LogicDataTables::Instance->m_lstArtifactData[size_t(row)];
    artifact.ArtifactYieldBonus = row == 8 ? 25 : 0;
    research.AddResearchItem(artifact);
  }
  // Completes the first item, after which the second is the one under research. So
  // GetItemUnderResearch is asked anew, and a third of that item's time is left; the third item
  // stays behind it.
  research.OnItemResearched(*research.GetItemUnderResearch());
  research.GetItemUnderResearch()->ticksLeft /= 3;
  return station;
}
static const Screen s_research{"research", [](Widget at) {
                                 const auto* const home = Make<ShownHome>(at);
                                 Make<ResearchDialog>(at)->Show(FillResearchStation(*home));
                               }};
static const Screen s_artifact{"research-artifact", [](Widget at) {
                                 const auto* const home = Make<ShownHome>(at);
                                 const LogicSpaceBuilding& station = FillResearchStation(*home);
                                 // Slot 1 holds the second artifact, the one under research.
                                 Make<ArtifactActionsPopup>(at)->SetSlot({station.ObjectID, 1});
                               }};
static const Screen s_artifactShop{"research-shop", [](Widget at) {
                                     Make<ShownHome>(at);
                                     Make<BuyArtifactDialog>(at);
                                   }};
static const Screen s_rewards{"research-rewards", [](Widget at) {
                                Make<ShownHome>(at);
                                LogicMessageArtifactRewards rewards;
                                rewards.ModuleBlueprints.push_back({0, 2, 4, 1});
                                auto* const dialog = Make<ResearchAwardsDialog>(at, false);
                                dialog->InitResearchAwardsDialog(rewards);
                                // One click is sent at once, so the screen shows the dialog as it
                                // is after that click and not as it opens.
                                dialog->Root.Tell(Event::Click);
                              }};
static const Screen s_objectives{"objectives", [](Widget at) {
                                   Make<ShownHome>(at);
                                   GiveGoals(*LocalPlayer());
                                   Make<PlayerInfoDialog>(at);
                                 }};
static const Screen s_achievements{"achievements", [](Widget at) {
                                     Make<ShownHome>(at);
                                     LogicAchievementManager& manager = LocalPlayer()->AchievementManager;
                                     // The first entry is unlocked up to 1 but claimed up to 0, so
                                     // it has something to claim. The other two are claimed as far
                                     // as they are unlocked.
                                     manager.m_lstUnlockedAchievementLevels = {{0, 1}, {1, 3}, {2, 2}};
                                     manager.m_lstClaimedAchievementLevels = {{0, 0}, {1, 3}, {2, 2}};
                                     manager.TotalNumberOfShipments = 350;
                                     manager.MaxPlanetUpgradeLevel = 17;
                                     Make<PlayerInfoDialog>(at)->m_Tabs->SetCurrentPage(1);
                                   }};
static const Screen s_ownProfile{"profile", [](Widget at) {
                                   Make<ShownHome>(at);
                                   LogicHumanPlayer& player = *LocalPlayer();
                                   player.Name = "Wwwwwwwwwwwwww";
                                   player.AllianceId = 7;
                                   player.AllianceName = "Wwwwwwwwwwwwwwwwwwww";
                                   player.DistinctionManager.UnlockedDistinctions = {0, 1, 2, 3};
                                   player.AllianceBadge = LogicBadge::GetDefaultBadge();
                                   LogicDailyNumbersReport& income = player.EconomyManager.CreditIncomePerDayReport;
                                   income.Initialize();
                                   // Values from 5100000 down to 1 and 0 in one report show how
                                   // the smallest look beside the largest.
                                   income.StoredNumbersPerPeriod = {1200000, 5100000, 4700000, 3300000, 3800000, 0, 1};
                                   Make<PlayerInfoDialog>(at)->m_Tabs->SetCurrentPage(2);
                                 }};
static const Screen s_otherProfile{"profile-other", [](Widget at) {
                                     Make<ShownHome>(at);
                                     // Asks for player 7. The answer below is made up, and carries
                                     // the same id so that it fits the question.
                                     Make<OtherPlayerInfoDialog>(at)->Show(7);
                                     LogicMessagePlayerInfoResponse answer;
                                     // Starts from the local player's own data, so fields not set
                                     // below still hold his values.
                                     answer.PlayerInfoResponse = LocalPlayer()->CreateNewPlayerInfo();
                                     answer.PlayerInfoResponse.PlayerID = 7;
                                     answer.PlayerInfoResponse.PlayerName = "Maro Vey";
                                     answer.PlayerInfoResponse.AllianceID = 5;
                                     answer.PlayerInfoResponse.AllianceName = "Wwwwwwwwwwwwwwwwwwww";
                                     answer.PlayerInfoResponse.UnlockedDistinctions = {0, 1, 2, 3, 4, 5, 6, 7};
                                     answer.AchievementStatus = {{0, 3}, {1, 2}, {4, 0}};
                                     OnPlayerInfoRetrieved(answer);
                                   }};
static const Screen s_boards{"leaderboards", [](Widget at) {
                               Make<ShownHome>(at);
                               auto* const dialog = Make<LeaderboardsDialog>(at);
                               std::vector<LogicPlayerLeaderboardEntry> entries(200);
                               for (int i = 0; i < 200; ++i) {
                                 // The local player leads the list; the others get the ids 101 to
                                 // 299.
                                 entries[size_t(i)].PlayerInfo.PlayerID = i ? 100 + i : LocalPlayer()->Id;
                                 entries[size_t(i)].PlayerInfo.PlayerName = Text("Wwwwwwwwwww", i);
                                 // Falls by 1000 per entry, from 1200000 to 1001000, so the list
                                 // arrives sorted.
                                 entries[size_t(i)].PlayerInfo.InfluencePoints = 1200000 - 1000 * i;
                               }
                               dialog->ReceiveLeaderboards(entries, 0, 0, 0, {});
                             }};
static const Screen s_shipBoard{"leaderboards-ships", [](Widget at) {
                                  Make<ShownHome>(at);
                                  auto* const dialog = Make<LeaderboardsDialog>(at);
                                  dialog->Show(LeaderboardsDialog::ByShips);
                                  LogicShipInfo ship;
                                  ship.dataIdx = LogicDataTables::Instance->GetBattleship()->m_dataIndex;
                                  ship.upgradeLevel = 3;
                                  ship.XP = 1234567;
                                  ship.ownerPlayer.emplace().PlayerName = "Maro Vey";
                                  ship.installedModules = {{1, 1}, {5, 2}, {9, 3}, {12, 4}, {7, 3}};
                                  dialog->ReceiveShipLeaderboards({ship, ship, ship, ship}, 100000);
                                }};
static const Screen s_allianceBoard{"leaderboards-alliances", [](Widget at) {
                                      Make<ShownHome>(at);
                                      auto* const dialog = Make<LeaderboardsDialog>(at);
                                      // The board's number is the sum of whose board it is and
                                      // what it ranks by.
                                      dialog->Show(LeaderboardsDialog::OfAlliances + LeaderboardsDialog::ByRedStars);
                                      std::vector<LogicAllianceLeaderboardEntry> entries(12);
                                      for (int i = 0; i < 12; ++i) {
                                        LogicAllianceHeader& header = entries[size_t(i)].AllianceInfo;
                                        header = {i + 1, "Wwwwwwwwwwwwwwwwwwww", 23, 100000, i * 100, 9000, i};
                                      }
                                      const PrivateRSEventData event{-1000, 100000, 3, {1, 10, 50}, {5000, 2000, 1000}};
                                      dialog->ReceiveAllianceLeaderboards(entries, 2, &event);
                                    }};
// Goes through the tree from the top and clicks a node with the name. It does not look below such
// a node, but goes on with its siblings, so several nodes of one name are clicked in turn. Without
// a match nothing happens.
static void PressNamed(Node& node, std::string_view name) {
  if (node.Name == name) return Widget(&node).Tell(Event::Click);
  for (const auto& child : node.Children) PressNamed(*child, name);
}
// Makes a new alliance at each call, with the local player as its first member; a home must
// therefore exist before.
static LogicAlliance MakeAlliance() {
  LogicAlliance alliance;
  alliance.m_header = {7, "Wwwwwwwwwwwwwwwwwwww", 12, 104620, 86, 3240, 4};
  alliance.m_description = "We trade by day and look for red stars in the evening. Everyone helps, nobody has to.";
  alliance.WSWins = 7;
  // The same header stands on both sides, so the alliance meets itself.
  LogicWhiteStarHistoricResult result{alliance.m_header, alliance.m_header, 12, 5, 3, Globals().ReplayVersion};
  alliance.WhiteStarHistoricResults = {result, result};
  for (int i = 0; i < 12; ++i) {
    LogicAllianceMember& member = alliance.m_lstMembers.emplace_back();
    // The first three members get the roles 0, 1 and 2, the others 3.
    member.Role = AllianceMemberRole(std::min(i, 3));
    member.PlayerInfo.PlayerID = i ? 100 + i : LocalPlayer()->Id;
    member.PlayerInfo.PlayerName = "Wwwwwwwwwwwwww";
    member.PlayerInfo.HasAccessToWhiteStars = true;
    member.PlayerInfo.InfluencePoints = 20000 - 1000 * i;
  }
  return alliance;
}
// Shows the dialog to a player of the given alliance and hands it the answers it waits for. With 7
// he belongs to the alliance that MakeAlliance returns, with 0 to none.
static AlliancesDialog& ShowAlliances(Widget at, int64_t ownAlliance) {
  Make<ShownHome>(at);
  LocalPlayer()->AllianceId = ownAlliance;
  auto& dialog = *Make<AlliancesDialog>(at);
  // Lets the new dialog have one update before its data arrives.
  Stage::The().Update();
  dialog.OnAllianceDataReceived(MakeAlliance());
  dialog.OnRecommendedAlliancesReceived({MakeAlliance().m_header, MakeAlliance().m_header});
  return dialog;
}
static const Screen s_alliance{"alliance", [](Widget at) { ShowAlliances(at, 7); }};
static const Screen s_allianceOfOthers{"alliance-of-others", [](Widget at) {
                                         AlliancesDialog& dialog = ShowAlliances(at, 0);
                                         // The player is in no alliance, so number 7 is opened as
                                         // a search result. Its data comes as a second answer,
                                         // after another update.
                                         dialog.ShowAllianceFromSearchResult(7);
                                         Stage::The().Update();
                                         dialog.OnAllianceDataReceived(MakeAlliance());
                                       }};
static const Screen s_allianceLevels{"alliance-levels", [](Widget at) {
                                       ShowAlliances(at, 7);
                                       PressNamed(*at.Get(), "levels");
                                       // Moves the clock on by one, so that what the click has set
                                       // in motion is shown further along.
                                       Clock::The().Step(1);
                                     }};
static const Screen s_allianceEdit{"alliance-edit",
                                   [](Widget at) { ShowAlliances(at, 7).ShowEditAlliance(MakeAlliance()); }};
static const Screen s_allianceSearch{"alliance-search", [](Widget at) { ShowAlliances(at, 0).ShowTab(2); }};
static const Screen s_allianceCreate{"alliance-create", [](Widget at) { ShowAlliances(at, 0).ShowTab(1); }};
static const Screen s_allianceList{"alliance-list", [](Widget at) { ShowAlliances(at, 0); }};
static const Screen s_badgeEditor{"badge-editor", [](Widget at) {
                                    ShowAlliances(at, 0).ShowTab(1);
                                    // The update comes between, so that the tab's nodes exist when
                                    // the tree is searched for the button.
                                    Stage::The().Update();
                                    PressNamed(*at.Get(), "edit-badge");
                                  }};
static const Screen s_allianceMessage{"alliance-message", [](Widget at) { Make<SendAllianceMessageDialog>(at); }};
static const Screen s_regions{"regions", [](Widget at) { Make<SelectRegionDialog>(at)->Show([](int) {}, true); }};

static void ShowStar(Widget at, SampleStar::Kinds kind, int tab) {
  LogicSolarSystem& star = Make<ShownHome>(at, kind)->Star.System();
  const LogicStaticObject& place = *star.SortedStaticObjects.begin();
  using Entry = LogicStarSystemLogEntry;
  // Adds one entry per type from FleetJumpedIn up to, but without, PlanetAbandoned. The loop needs
  // the types to be consecutive numbers.
  for (int type = Entry::FleetJumpedIn; type < Entry::PlanetAbandoned; ++type)
    star.AddLogEntry(Entry(Entry::LogEntryType(type), LocalPlayer()->Id, place.ObjectID));
  // Not every kind of star has these statistics, so the pointer is tested; a blue star is then
  // shown after its match.
  if (star.BlueStarStats) star.BlueStarStats->MatchEnded = true;
  auto& player = star.m_lstAllPlayersInThisSystem[LocalPlayer()->Id];
  // An entry that is there already is kept, and just its name is replaced below.
  if (!player) player = std::make_unique<LogicPlayerInfo>();
  player->PlayerName = "Wwwwwwwwwwwwww";
  Make<StarDialog>(at)->ShowTab(tab);
}
static const Screen s_starHome{"star", [](Widget at) { ShowStar(at, SampleStar::RichHome, 0); }};
static const Screen s_starLog{"star-events", [](Widget at) { ShowStar(at, SampleStar::RichHome, 1); }};
static const Screen s_starRed{"star-red", [](Widget at) { ShowStar(at, SampleStar::RedStar, 0); }};
static const Screen s_starBlue{"star-blue", [](Widget at) { ShowStar(at, SampleStar::BlueStar, 0); }};
static const Screen s_starWhite{"star-white", [](Widget at) { ShowStar(at, SampleStar::WhiteStar, 0); }};
/// With an ally, and with somebody who is in no alliance.
static void ShowActions(Widget at, int64_t hisAlliance) {
  Make<ShownHome>(at);
  LogicHumanPlayer& player = *LocalPlayer();
  player.AllianceId = 7;
  player.AllianceRole = AllianceMemberRole::Leader;
  auto* const popup = Make<PlayerActionsPopup>(at);
  // Begins with the local player's own data and then overwrites what makes him somebody else.
  popup->PlayerInfo = player.CreateNewPlayerInfo();
  popup->PlayerInfo.PlayerID = 7;
  popup->PlayerInfo.PlayerName = "Maro Vey";
  // With 7 it equals the alliance set for the local player above; 0 stands for none.
  popup->PlayerInfo.AllianceID = hisAlliance;
  popup->PlayerInfo.AllianceRole = AllianceMemberRole::Elder;
  // The popup is filled after it was made, so these fields are to be read later than in its
  // constructor.
  popup->OpenedFrom = PlayerActionsPopup::GlobalChat;
}
static const Screen s_actions{"player-actions", [](Widget at) { ShowActions(at, 7); }};
static const Screen s_actionsAlone{"player-actions-alone", [](Widget at) { ShowActions(at, 0); }};
static const Screen s_languages{"languages", [](Widget at) { Make<LanguageDialog>(at); }};
static const Screen s_resolutions{
    "resolutions", [](Widget at) {
      // Static, because TheOnly<Display>() keeps a pointer to it beyond this call. The list has
      // one size with two rates, and the current mode is one of the list.
      static struct : Display {
        std::vector<Mode> Modes() const override {
          return {{1920, 1080, 60}, {1920, 1080, 50}, {1366, 768, 60}, {1024, 768, 60}, {640, 480, 60}};
        }
        Mode GetMode() const override { return {1366, 768, 60}; }
      } s_desktop;
      // Has to be set before the dialog is made, which takes its modes from here.
      TheOnly<Display>() = &s_desktop;
      Make<ResolutionsDialog>(at);
    }};

// Diplomacy

static LogicDiplomacyManager& OpenDiplomacy(Widget at, bool isLinked) {
  const auto* const home = Make<ShownHome>(at);
  LogicSpaceBuilding& building = home->FindBuilding("DiplomacyCenter");
  // 0 stands for no link; 2 is the first of the players made below.
  building.LinkedDiplomacyPlayerId = isLinked ? 2 : 0;
  LogicDiplomacyManager& diplomacy = LocalPlayer()->DiplomacyManager;
  for (int id = 2; id < 6; ++id) {
    LogicPlayerInfo& info = diplomacy.PlayerInfos[id];
    info.PlayerID = id;
    info.PlayerName = "Isolde Wwwwwwww";
    info.PlayerXP = 1000 << id;
  }
  Make<DiplomacyLinkDialog>(at)->Show(building);
  // Callers add contacts or requests after the dialog is shown, so it has to pick them up later.
  return diplomacy;
}

static const Screen s_link{"diplomacy", [](Widget at) {
                             DiplomacyContact& contact = OpenDiplomacy(at, true).m_diplomacyContacts.emplace_back();
                             // Must be the id that the building is linked to, or the contact would
                             // not belong to it.
                             contact.playerId = 2;
                             contact.tsContactEstablished = LogicTime::GetCurrentTimestamp() - 2000000;
                             contact.totalTaxCollected = 1864000;
                             contact.IncomeHistory.Initialize();
                             contact.IncomeHistory.StoredNumbersPerPeriod = {4100, 8000, 9400, 7100, 6600, 5200, 7400};
                           }};
static const Screen s_linkRequests{"diplomacy-requests", [](Widget at) {
                                     LogicDiplomacyManager& diplomacy = OpenDiplomacy(at, false);
                                     // The ids 2 to 5 have a PlayerInfo from OpenDiplomacy, so a
                                     // name can be found for each request.
                                     diplomacy.m_incomingRequests = {2, 3, 4};
                                     diplomacy.m_outgoingRequests = {5};
                                     // One entry for the one outgoing request, so both lists have
                                     // the same length.
                                     diplomacy.m_outgoingRequestBuildings = {0};
                                   }};
static const Screen s_recommended{"diplomacy-recommended", [](Widget at) {
                                    std::vector<LogicPlayerInfo> players;
                                    // OpenDiplomacy returns a reference to the player's manager
                                    // and not a temporary, so the map outlasts the loop. The call
                                    // also makes the dialog, so it comes before Instance is used.
                                    for (const auto& [id, info] : OpenDiplomacy(at, false).PlayerInfos)
                                      players.push_back(info);
                                    DiplomacyLinkDialog::Instance->ReceiveRecommendedPlayersList(players);
                                  }};
