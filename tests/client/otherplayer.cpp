#include "tests/client/otherplayer.h"

#include <doctest/doctest.h>

#include <iostream>

#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "engine/ui/field.h"
#include "logic/players/humanplayer.h"

OtherPlayer::OtherPlayer(const std::filesystem::path& folder, PlayedClient& first, vec2 screen) : m_first(first) {
  std::filesystem::create_directories(folder);
  first.GetLink().Save(folder / "link.json");
  m_process.Start({"/proc/self/exe", "--no-skip", "--test-case=another player"});
  m_process.Order(Text(folder.string(), " ", int(screen.x), " ", int(screen.y)));
  first.Others.push_back(this);

  const std::string accept = Loc("TID_INTRO_MSG_ACCEPT");
  first.RunUntil([&] { return Shows(accept) || Do("is in play") == "yes"; });
  first.Run(0.5);
  if (Shows(accept)) Tap(accept);
  first.RunUntil([&] { return Do("is in play") == "yes"; });
}

OtherPlayer::~OtherPlayer() { std::erase(m_first.Others, this); }

void OtherPlayer::WaitForHim() {
  if (std::exchange(m_isPlaying, false)) m_process.ReadLine("> ");
}

void OtherPlayer::Follow(int milliseconds) {
  WaitForHim();
  m_process.Send(Text("play on:", milliseconds));
  m_isPlaying = true;
}

std::string OtherPlayer::Do(std::string_view trick, std::string_view about) {
  WaitForHim();
  return m_process.Order(Text(trick, ":", about));
}

// His side

static std::map<std::string, OtherPlayer::Trick::Function>& Tricks() {
  static std::map<std::string, OtherPlayer::Trick::Function> tricks;
  return tricks;
}

OtherPlayer::Trick::Trick(const std::string& name, Function function) { Tricks()[name] = std::move(function); }

static std::string YesOrNo(bool isSo) { return isSo ? "yes" : "no"; }

static const OtherPlayer::Trick s_usual[]{
    {"play on", [](PlayedClient& his, const std::string& about) { return his.Run(std::stoi(about) / 1000.), ""; }},
    {"is in play", [](PlayedClient& his, const std::string&) { return YesOrNo(his.IsInPlay()); }},
    {"shows", [](PlayedClient& his, const std::string& about) { return YesOrNo(his.Shows(about)); }},
    {"tap", [](PlayedClient& his, const std::string& about) { return his.Tap(about), ""; }},
    {"type", [](PlayedClient& his, const std::string& about) { return his.Type(about), ""; }},
    {"save picture", [](PlayedClient& his, const std::string& about) { return his.SavePicture(about), ""; }},
    {"tell id", [](PlayedClient&, const std::string&) { return std::to_string(LocalPlayer()->Id); }},
};

TEST_CASE("another player" * doctest::skip()) {
  std::string folder, line;
  vec2 screen;
  REQUIRE((std::cin >> folder >> screen.x >> screen.y && std::getline(std::cin, line)));
  PlayedClient client(folder, LinkSettings::Load(std::filesystem::path(folder) / "link.json"), screen);
  std::cout << "> " << std::endl;
  while (std::getline(std::cin, line)) {
    const size_t colon = line.find(':');
    const auto trick = Tricks().find(line.substr(0, colon));
    CAPTURE(line);
    REQUIRE(trick != Tricks().end());
    const std::string answer = trick->second(client, line.substr(colon + 1));
    client.TheGame().App.WaitForConnection();
    std::cout << "> " << answer << std::endl;
  }
}
