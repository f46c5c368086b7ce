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

  const auto pass = [&](double seconds) { Clock::The().Step(seconds), audio.Update(), audio.Mix(moments); };
  Source &now = audio.Music[0], &next = audio.Music[1];
  now = {"Music", 1, 15 + 96, true};
  pass(0.1);
  CHECK((FindLoudest(moments) > 0.02f && FindLoudest(moments) < 0.1f));
  for (int i = 0; i < 10; ++i) pass(0.1);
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

TEST_CASE("pitches follow one another, and a sound is the same however many moments of it are asked for at once") {
  const TestFolder folder;
  std::ofstream(folder.Path / "test.tone") << "[Steps] gain=.5\ntone 300,600>900 .2 step=.5\n";
  ReadSounds(folder.Path / "test.tone");
  const Sound& sound = *FindSound("Steps");
  CHECK(sound.Length == doctest::Approx(0.7));
  std::vector<vec2> whole(Sound::Rate), pieces(Sound::Rate);
  sound.Add(0, whole);
  for (size_t at = 0; at < pieces.size(); at += 1001)
    sound.Add(double(at) / Sound::Rate, std::span(pieces).subspan(at, std::min<size_t>(1001, pieces.size() - at)));
  float difference = 0;
  for (size_t i = 0; i < whole.size(); ++i) difference = std::max(difference, Length(whole[i] - pieces[i]));
  CHECK(difference < 0.01f);
  // 300 hertz are 160 moments: the wave goes up through zero at each.
  for (const size_t start : {160, 1600, 8000}) CHECK((whole[start - 10].x < 0 && whole[start + 10].x > 0));
  const auto loudest = [&](double from, double to) {
    return FindLoudest({whole.begin() + int(from * Sound::Rate), whole.begin() + int(to * Sound::Rate)});
  };
  CHECK(loudest(0, 0.2) == doctest::Approx(loudest(0.5, 0.7)).epsilon(0.1));
  CHECK((loudest(0, 0.2) > 0.3f && loudest(0.21, 0.49) == 0 && loudest(0.71, 1) == 0));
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
