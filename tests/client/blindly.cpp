#include <doctest/doctest.h>

#include <random>

#include "client/hud/hud.h"
#include "client/ui/texts.h"
#include "engine/ui/stage.h"
#include "tests/client/playedclient.h"
#include "tests/play/testfolder.h"
#include "tests/soak/seed.h"

/// All on the screen that can be pressed.
static void FindButtons(Node& node, const Rect& screen, std::vector<Widget>& buttons) {
  if (!node.IsShown || !node.IsTouchable) return;
  if (node.Find(Event::Click) && screen.Contains(Widget(&node).GetRect().Centre())) buttons.emplace_back(&node);
  for (const auto& child : node.Children) FindButtons(*child, screen, buttons);
}

static Widget DrawButton(std::mt19937& random) {
  Node* root = HUD::Instance->Root.Get();
  while (root->Parent) root = root->Parent;
  std::vector<Widget> buttons;
  FindButtons(*root, {{}, Stage::The().Size()}, buttons);
  return buttons[random() % buttons.size()];
}

/// Taps here and there, drags, zooms and goes back.
static void PlayBlindly(int seed, bool isRich, int steps) {
  CAPTURE(seed);
  const TestFolder folder;
  ServerProcess server(folder.Path, isRich ? std::vector<std::string>{"--seed", std::to_string(seed), "--rich-homes"}
                                           : std::vector<std::string>{"--seed", std::to_string(seed)});
  const vec2 screen = seed % 2 ? vec2{1080, 1920} : vec2{1920, 1080};
  PlayedClient client(folder.Path / "client", server, screen);
  client.Start();
  std::mt19937 random(uint32_t(seed) * 7919u);
  const auto draw = [&](float most) { return float(random() % 10000) / 10000 * most; };
  const auto somewhere = [&] { return vec2{draw(screen.x), draw(screen.y)}; };
  for (int step = 0; step < steps; ++step) {
    client.RunUntil([&] { return client.TheGame().App.m_localPlayer != nullptr; });  // a tap may have logged him out
    const int what = int(random() % 20);
    if (what < 8) client.Tap(DrawButton(random));
    else if (what < 15) client.Press(somewhere()), client.RunFrame(), client.Release();
    else if (what < 17) client.Drag(somewhere(), somewhere());
    else if (what < 19) client.Scroll(somewhere(), float(int(random() % 5)) - 2);
    else client.Press(Key::Escape);
    client.Run(0.05 + draw(0.3f));
  }
  CHECK(!client.TheGame().Connection.IsLost());
  // The back key leads out of wherever he is.
  client.RunUntil([&] { return client.IsInPlay(); });
  const auto isAsked = [&] { return client.Shows(Loc("TID_MSG_QUIT_GAME")); };
  for (int press = 0; press < 15 && !isAsked(); ++press) client.Press(Key::Escape), client.Run(1);
  CHECK(isAsked());
}

TEST_CASE("whatever a player taps, the game goes on, in step") {
  for (int seed = 1; seed <= 3; ++seed) PlayBlindly(seed, seed % 3 != 0, 100);
}

TEST_SUITE("soak" * doctest::skip()) {
  TEST_CASE("whatever many players tap, the game goes on, in step") {
    for (int player = 0; player < 40; ++player) PlayBlindly(GetFirstSeed(1) + player, player % 3 != 2, 600);
  }
}
