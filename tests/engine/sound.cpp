#include <doctest/doctest.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "base/clock.h"
#include "base/log.h"
#include "engine/platform/address.h"
#include "engine/platform/audio.h"
#include "tests/play/testfolder.h"

static float FindLoudest(const std::vector<vec2>& moments) {
  float loudest = 0;
  for (const vec2 moment : moments) loudest = std::max({loudest, std::abs(moment.x), std::abs(moment.y)});
  return loudest;
}

TEST_CASE("sounds are as loud as written, however often at once, and music rises and goes on from where it is told") {
  const TestFolder folder;
  const std::string path = folder.Path / "test.tone";
  std::ofstream(path) << "[Click] gain=.2\ntone 880 .07 // short\ntone 440>587 .03 gain=.4 at=.02\ntone 880\nbell 1 1\n"
                         "[Music] gain=.5 loop=96\npad 73.4 32 every=48 pan=-1\n[Other] loop=3\npad 100 3\n";
  std::vector<std::string> lines;
  SetLogReader([&](Severity, const std::string& line) { lines.push_back(line.substr(path.size())); });
  ReadSounds(path);
  SetLogReader(nullptr);
  CHECK(lines == std::vector<std::string>{":4: no tone: tone", ":5: no tone: bell"});

  Audio audio;
  std::vector<vec2> moments(4800);
  audio.Play("Click");
  audio.Mix(moments);
  CHECK((FindLoudest(moments) > 0.13f && FindLoudest(moments) <= 0.2f));
  for (int i = 0; i < 20; ++i) audio.Play("Click");  // at the same time: as loud as one
  audio.Mix(moments);
  CHECK(FindLoudest(moments) <= 0.2f);
  audio.Mix(moments);
  CHECK(FindLoudest(moments) == 0);

  const Sound& other = *FindSound("Other");
  CHECK(other(0.5).x == doctest::Approx(other(3.5).x / 4));
  const auto pass = [&](double seconds) { Clock::The().Step(seconds), audio.Update(), audio.Mix(moments); };
  Source &now = audio.Music[0], &next = audio.Music[1];
  now = {"Music", 1, 16 + 96, true};
  pass(0.1);
  CHECK((FindLoudest(moments) > 0.4f && moments[99].y == 0 && now.position == doctest::Approx(112.1)));
  next = {"Other", 0.5f, 1.5, true};
  now.playing = false;
  pass(0.1);
  pass(0.1);
  CHECK((now.position == doctest::Approx(112.1) && next.position == doctest::Approx(1.7) && moments[99].y != 0));
  // The next track takes the place of the last without a jump.
  const vec2 last = moments.back();
  now = {"Other", 0.5f, next.position, true};
  next = {};
  pass(0);
  CHECK(Length(moments[0] - last) < 0.02f);
}

TEST_CASE("only pages and letters are opened, and no shell reads their addresses") {
  const TestFolder testFolder;
  const std::filesystem::path& folder = testFolder.Path;
  std::ofstream(folder / "xdg-open") << "#!/bin/sh\nprintf '%s|' \"$@\" >> '" << folder.string() << "/opened'\n";
  std::filesystem::permissions(folder / "xdg-open", std::filesystem::perms::owner_all);
  const std::string before = std::getenv("PATH");
  setenv("PATH", (folder.string() + ":" + before).c_str(), 1);
  SetLogReader([](Severity, const std::string&) {});
  CHECK((OpenAddress("https://a.b/?c=$(date)&d='e f'") && OpenAddress("MAILTO:a@b.c")));
  for (const char* refused : {"file:///etc/passwd", "javascript:1", "http", "", "/bin/sh", "--help", " http://a"}) {
    CAPTURE(refused);
    CHECK(!OpenAddress(refused));
  }
  SetLogReader(nullptr);
  setenv("PATH", before.c_str(), 1);
  std::string opened;
  for (int i = 0; i < 1000 && std::ranges::count(opened, '|') < 2; ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    std::getline(std::ifstream(folder / "opened"), opened);
  }
  CHECK((opened == "https://a.b/?c=$(date)&d='e f'|MAILTO:a@b.c|" ||
         opened == "MAILTO:a@b.c|https://a.b/?c=$(date)&d='e f'|"));
}
