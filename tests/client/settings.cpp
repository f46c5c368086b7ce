#include "client/player/settings.h"

#include <doctest/doctest.h>

#include "client/app/applocale.h"
#include "client/app/newerdata.h"
#include "client/ui/sounds.h"
#include "client/ui/texts.h"
#include "logic/core/callbacks.h"
#include "logic/core/version.h"
#include "tests/client/playedclient.h"

TEST_CASE("settings: a first start has music and sounds, and a file's gaps are filled with plain values") {
  const TestFolder folder;
  std::filesystem::create_directories(folder.Path / "settings.txt");  // nothing that could be read
  CHECK(ClientSettingsManager(folder.Path).Values.MusicEnabled);
  std::filesystem::remove(folder.Path / "settings.txt");
  const ClientSettingsManager first(folder.Path);
  CHECK((first.Values.MusicEnabled && first.Values.SFXEnabled && first.Values.HighQualityRendering));
  CHECK(first.Values.LastSolarSystemId == -1);
  CHECK(first.GetFrameRate() == 60);

  const Files files(folder.Path);
  REQUIRE(files.Write("settings.txt",
                      R"({"BatterySaverMode":true,"PerStarSettings":[{"StarId":7,"LastChatMessageSeenId":9}]})"));
  ClientSettingsManager sparse(folder.Path);
  CHECK((!sparse.Values.MusicEnabled && !sparse.Values.SFXEnabled && sparse.Values.HighQualityRendering));
  CHECK(sparse.GetFrameRate() == 24);
  CHECK(sparse.GetLastStarChatSeenId(7) == 9);

  sparse.Values.LanguageCode = "de";
  sparse.SaveSettings();
  CHECK(ClientSettingsManager(folder.Path).Values.LanguageCode == "de");
}

TEST_CASE("settings: a press anywhere on a line switches it, also for the next game") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  client.Tap("settings");
  client.Run(0.5);
  REQUIRE(SFXManager::SFXEnabled);
  client.Tap(Loc("TID_SETTINGS_DLG_SFX"));
  CHECK(!SFXManager::SFXEnabled);
  LogicCallbacks::Instance->ReloadGame();
  client.RunFrame();
  client.RunUntil([&] { return client.IsInPlay(); });
  CHECK(!SFXManager::SFXEnabled);
}

TEST_CASE("settings: five stars are remembered, and a sixth takes the place of the one used least recently") {
  const TestFolder folder;
  ClientSettingsManager settings(folder.Path);
  for (const int64_t star : {1, 2, 3, 4, 5}) settings.SetLastStarChatSeenId(star, star * 10);
  for (auto& entry : settings.Values.PerStar) entry.LastUpdatedTimestamp = entry.StarId == 3 ? 5 : 50;
  CHECK(settings.GetLastStarChatSeenId(6) == -1);
  CHECK(settings.GetLastStarChatSeenId(4) == 40);
  CHECK(settings.GetLastStarChatSeenId(3) == -1);
}

TEST_CASE("newer game data go before those that came with the game, until the game has another version") {
  const TestFolder folder;
  const Files files(folder.Path);
  NewerData data(folder.Path);
  data.CheckVersion();
  data.Save("some/folder/globals.csv", "newer");
  data.Save("../settings.txt", "no data");
  CHECK((data.readAllText("LogicData/csv/globals.csv") == "newer"));
  CHECK(files.List("LogicDataOverlay/csv") == std::vector<std::string>{"globals.csv"});
  data.CheckVersion();
  CHECK(data.readAllText("globals.csv") == "newer");

  REQUIRE(files.Write("version.txt", "1.0.0"));
  data.CheckVersion();
  CHECK((data.readAllText("LogicData/csv/globals.csv") != "newer"));
  CHECK(*files.Read("version.txt") ==
        Text(LogicVersion::MAJOR, ".", LogicVersion::MINOR, ".", LogicVersion::CLIENT_REVISION));
}

TEST_CASE("a first start speaks the device's language") {
  for (const auto& [code, locale] :
       {std::pair("de", "german"), {"zh", "chinese"}, {"hr", "serbocroatian"}, {"C", "unknown"}})
    CHECK(GetAppLocale(code) == locale);
}
