#include <doctest/doctest.h>

#include "client/dialogs/players/graph.h"
#include "client/ui/controls.h"
#include "client/ui/freeroom.h"
#include "client/ui/motion.h"
#include "client/ui/sounds.h"
#include "client/ui/texts.h"
#include "client/view/music.h"
#include "logic/core/datatables.h"
#include "logic/world/solarsystem.h"
#include "logic/world/star.h"
#include "logic/world/stardata.h"
#include "tests/screens/interface.h"

TEST_CASE("texts show what players typed, and numbers in groups") {
  CHECK(Amount(1234567) == "1\u00A0234\u00A0567");
  CHECK(Amount(-5000) == "-5\u00A0000");
  CHECK(Amount(-999) == "-999");
  CHECK((HydrogenAmount(125000) == "12.5" && HydrogenAmount(120000) == "12.0"));
  CHECK(Fraction(3, 0) == 1);
  CHECK(Fraction(0, 0) == 0);
  CHECK(Fraction(7, 5) == 1);
  CHECK(ReplaceColorBlock("<color>x</color>", {1, 0, 0, 1}) == "<color=#FF0000FF>x</color>");
  const std::string warning = Loc("TID_LABEL_SERVER_MAINTENANCE", "<size=90>");
  CHECK(ReadMarkup(warning, Trust::Ours, 30).Text.back().Size == 30);
  CHECK(ReadMarkup(Loc("TID_LABEL_SERVER_MAINTENANCE", Tagged{"<size=90>x"}), Trust::Ours, 30).Text.back().Size == 90);
}

TEST_CASE("a number counts to its new value, fast or in one second") {
  Interface ui;
  NumberDisplayAnimator number;
  number.TextField = Add(ui.Modal().Root, txt());
  const auto run = [&](int frames) {
    for (int i = 0; i < frames; ++i) ui.Run(), number.Update();
    return number.TextField.GetText();
  };
  number.SetTargetValue(1000);
  CHECK(run(1) == "1\u00A0000");
  number.SetTargetValue(1050);
  CHECK(run(15) == "1\u00A0025");
  number.SetTargetValue(1050);  // again: nothing changes
  CHECK(run(16) == "1\u00A0050");
  number.SetTargetValue(6050);
  CHECK(run(57) != "6\u00A0050");
  CHECK(run(5) == "6\u00A0050");
  number.SetTargetValue(33554433);
  CHECK(run(62) == "33\u00A0554\u00A0433");
}

TEST_CASE("a countdown's bar does not jump back to whole seconds") {
  SmoothProgressBarHelper helper;
  for (const float expected : {9.6f, 9.2f}) {
    helper.SetSecondsRemaining(10);
    helper.UpdateTime(0.4f);
    CHECK(helper.m_sec == doctest::Approx(expected));
  }
  helper.SetSecondsRemaining(5);
  CHECK(helper.m_sec == 5);
}

TEST_CASE("a counter keeps within its bounds") {
  Interface ui;
  auto* const counter = Make<NumberCounterUI>(ui.Modal().Root);
  int heard = 0;
  counter->Initialize(0, 10, 5, 8, [&](int value) { heard = value; });
  ui.Screen.Tap(counter->Root.Item(2));
  CHECK((counter->GetCurrentValue() == 8 && heard == 0));
  ui.Screen.Tap(counter->Root.Item(0));
  CHECK(heard == 3);
}

TEST_CASE("each kind of star has its music, and one fades into the next") {
  Audio audio;
  MusicPlayer player(audio);
  LogicSolarSystem home, red;
  home.OwnerPlayerId = 1;
  LogicStar star(LogicDataTables::Instance->m_lstStarData[0]);
  red.m_star = &star;
  const auto run = [&](const LogicSolarSystem& shown, int frames) {
    for (int i = 0; i < frames; ++i) Clock::The().Step(1 / 60.), player.Update(&shown), audio.Update();
  };
  player.OnLevelChanged(&home);  // it is switched off
  CHECK(!audio.Music[0].playing);
  player.StartMusic();
  run(home, 60);
  CHECK((audio.Music[0].sound == "DefaultMusic" && audio.Music[0].volume == 1));

  Clock::The().Scale = 0;  // as in a replay that waits for the player
  player.OnLevelChanged(&red);
  run(red, 30);
  CHECK(audio.Music[1].sound == "RedStarMusic");
  CHECK(audio.Music[1].volume == doctest::Approx(0.5));
  run(red, 31);
  CHECK((audio.Music[0].sound == "RedStarMusic" && !audio.Music[1].playing));
  Clock::The().Scale = 1;

  player.OnLevelChanged(&home);
  run(home, 10);
  player.OnLevelChanged(&red);  // back before the change was complete: what has begun fades out again
  run(red, 5);
  CHECK((audio.Music[1].sound == "DefaultMusic" && audio.Music[1].volume == doctest::Approx(5 / 60.)));
  run(red, 6);
  CHECK((audio.Music[0].sound == "RedStarMusic" && audio.Music[0].volume == 1 && !audio.Music[1].playing));
  player.StopMusic();
  CHECK(!audio.Music[0].playing);
  red.m_star = nullptr;
}

TEST_CASE("a graph's scale ends at a round number that no day exceeds") {
  for (const auto& [highest, top] : std::initializer_list<std::pair<int64_t, int64_t>>{{0, 100},
                                                                                       {150, 200},
                                                                                       {1000, 1000},
                                                                                       {1001, 2000},
                                                                                       {10500, 20000},
                                                                                       {123456, 200000},
                                                                                       {2147483647, 2147500000}})
    CHECK(GetScaleTop(highest) == top);
}

TEST_CASE(
    "what lies at the edges of the screen keeps clear of what came before it, and takes its room when that goes") {
  for (const vec2 screen : {vec2{1080, 1920}, vec2{1920, 1080}}) {
    Interface ui(screen);
    const auto add = [&](vec2 size) {
      return Add(ui.Layers.GetUILayer(UILayer::UILayer_HUD)->Root, N().solid().place({.AnchorMax = {}, .Size = size}));
    };
    const Widget card = add({900, 200}), left = add({350, 300}), right = add({620, 180}), prompt = add({980, 100});
    const auto stand = [&] {
      StandAtTop(card, Rank::Guide);
      StandAtTop(left, Rank::Corner, 0);
      StandAtTop(right, Rank::Corner, 1);
      StandAtTop(prompt, Rank::Prompt);
      std::vector<Rect> places{left.GetRect(), right.GetRect(), prompt.GetRect()};
      if (card.Shown()) places.insert(places.begin(), card.GetRect());
      for (size_t i = 0; i < places.size(); ++i)
        for (size_t other = 0; other < i; ++other) {
          const vec2 common = Intersect(places[i], places[other]).Size();
          CHECK(std::min(common.x, common.y) <= 0);
        }
      return Stage::The().Size().y - places.back().hi.y;  // how far down the prompt is
    };
    const bool isWide = screen.x > screen.y;
    CHECK(stand() == (isWide ? 248 : 572));
    card.Show(false);
    CHECK(stand() == (isWide ? 24 : 348));

    // A dialog at the left of a wide screen leaves the middle of what is beside it.
    const Widget page = add({float(UIReferenceWidth) - 500, 1900});
    TakeRoom(page, Edge::Left, Rank::Side);
    CHECK(FreeRoom(Rank::Hint, 400).lo.x >= page.GetRect().hi.x);
    Destroy(page);
    CHECK(FreeRoom(Rank::Hint, 400).Centre().x == Stage::The().Size().x / 2);
  }
}
