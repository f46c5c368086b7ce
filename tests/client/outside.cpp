#include "engine/platform/outside.h"

#include <doctest/doctest.h>

#include "client/player/analytics.h"
#include "client/player/gamesservice.h"
#include "client/player/settings.h"
#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/players/achievementdata.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "net/client/clientapplication.h"
#include "tests/client/playedclient.h"

namespace {
/// A service that a test puts in place of the desktop's.
template <class Service, class Fake> struct Instead : Fake {
  Service* const Before = std::exchange(TheOnly<Service>(), this);
  ~Instead() { TheOnly<Service>() = Before; }
};

struct FakeGames : GamesService {
  bool IsIn = false;
  std::vector<std::function<void()>> Requests;
  std::map<std::string, double> Percents;
  bool IsSignedIn() const override { return IsIn; }
  std::string GetId() const override { return "g1"; }
  void SignIn(std::function<void()> whenDone) override { Requests.push_back(whenDone); }
  void SignOut() override { IsIn = false; }
  void ReportAchievement(const std::string& id, double percent) override { Percents[id] = percent; }
};
}  // namespace

TEST_CASE("whoever presses, reads on or writes stays, and who does nothing for long leaves") {
  ClientApplication app("LogicData", LinkSettings());
  Stage stage({400, 400});
  ConnectionLoss line{LinkSettings()};
  line.ResetInactivityTimer();
  const auto wait = [&] {
    Clock::The().Step(Globals().InactivityDisconnectTimeSec * 0.6);
    line.UpdateInactivityTimer();
  };
  wait();
  const std::function<void()> uses[] = {[&] { stage.Press(0, {}); }, [&] { stage.Scroll({}, 1); },
                                        [&] { stage.Press(Key::None); }, [&] { stage.Type("に", false); }};
  for (const auto& use : uses) {
    use();
    wait();
    CHECK(!line.IsLost());
  }
  wait();
  CHECK(line.IsLost());
}

TEST_CASE("the games service: one sign-in at a time, none against the player's will, and claimed levels are shown") {
  const TestFolder folder;
  ClientSettingsManager settings(folder.Path);
  ClientApplication app("LogicData", LinkSettings());
  app.m_localPlayer = std::make_unique<LogicHumanPlayer>();
  Instead<GamesService, FakeGames> service;
  GooglePlayServicesManager manager(app, settings);

  manager.Update();
  manager.StartAuthenticate(true);
  REQUIRE(service.Requests.size() == 1);
  service.IsIn = true;
  service.Requests[0]();
  manager.Update();

  const LogicAchievementData& achievement = LogicDataTables::Instance->m_lstAchievementData[0];
  const double numLevels = double(std::ranges::distance(achievement.UnlockAmounts));
  LogicAchievementManager& achievements = app.m_localPlayer->AchievementManager;
  achievements.m_lstUnlockedAchievementLevels[0] = 2;
  app.m_loggedInAccount.emplace().GooglePlayId = "g1";
  manager.RefreshLocalPlayerAchievements();
  CHECK(service.Percents.empty());
  achievements.m_lstClaimedAchievementLevels[0] = 1;
  manager.RefreshLocalPlayerAchievements();
  CHECK(service.Percents == std::map<std::string, double>{{achievement.GoogleID, 200 / numLevels}});

  manager.LogOut();
  manager.StartAuthenticate(false);
  CHECK(service.Requests.size() == 1);
  manager.StartAuthenticate(true);
  CHECK(service.Requests.size() == 2);
}

namespace {
struct FakeAnalytics : AnalyticsService {
  std::vector<std::string> Events;
  void Send(const std::string& event, const std::map<std::string, std::string>&) override { Events.push_back(event); }
};
}  // namespace

TEST_CASE("analytics hear of nothing unless the game data allow it, and never more than 40 characters") {
  const ClientApplication app("LogicData", LinkSettings());
  Instead<AnalyticsService, FakeAnalytics> service;
  bool& isAllowed = const_cast<LogicGlobals&>(Globals()).MarketingAnalyticsAndroid;
  isAllowed = false;
  GameAnalytics::OnTutorialFinish();
  CHECK(service.Events.empty());
  isAllowed = true;
  GameAnalytics::OnTutorialStepComplete(std::string(45, 'x'));
  CHECK(service.Events == std::vector<std::string>{"ts" + std::string(38, 'x')});
}

namespace {
struct FakePush : PushService {
  std::function<void(const std::string&)> WhenKnown;
  void Subscribe(std::function<void(const std::string&)> whenKnown) override { WhenKnown = std::move(whenKnown); }
};
}  // namespace

TEST_CASE("where push messages reach the player is asked when he is ready for it, and told to the server once") {
  PlayedHome home(PlayedHome::New);
  Instead<PushService, FakePush> service;
  home.Client.Run(0.1);
  CHECK(!service.WhenKnown);
  LogicHumanPlayer& player = *home.Client.TheGame().App.m_localPlayer;
  player.TutorialManager.TutorialStep = LogicTutorialStepData::GetTutorialStepToAskForNotifications();
  home.Client.Run(0.1);
  REQUIRE(service.WhenKnown);
  const auto countTold = [&] { return home.Server.Count("says LogicMessageUpdateDevicePushNotificationToken"); };
  for (const char* token : {"", "first"}) service.WhenKnown(token), home.Client.Run(0.5);
  home.Client.RunUntil([&] { return countTold() == 1; });
  service.WhenKnown("second");
  home.Client.Run(0.5);
  CHECK(countTold() == 1);
}
