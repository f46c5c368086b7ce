#include "client/ui/lists.h"

#include <doctest/doctest.h>

#include "client/player/purchaseguard.h"
#include "client/ui/tabs.h"
#include "tests/screens/interface.h"

static Ref<ScrollArea2> MakeList(Interface& ui, int rows, float rowHeight) {
  Ref<ScrollArea2> list;
  Add(ui.Modal().Root, List(list, 0).place({{}, {}, {}, {100, 100}, {600, 250}}));
  for (int i = 0; i < rows; ++i) Add(list->Container, N().h(rowHeight));
  ui.Run();
  return list;
}

TEST_CASE("the bar beside a list tells which part is in view") {
  Interface ui;
  const Ref<ScrollArea2> list = MakeList(ui, 10, 100);
  list->ScrollTo(300, 0);
  ui.Run();
  const Place bar = Find(list->Root, "range").GetPlace();
  CHECK(bar.High().y == doctest::Approx(-75));
  CHECK(bar.Low().y == doctest::Approx(112.5));
  CHECK(list->GetUnitsScrolledOffBottom() == doctest::Approx(450));
}

TEST_CASE("a list glides to a row, and no further than its end") {
  Interface ui;
  const Ref<ScrollArea2> list = MakeList(ui, 10, 100);
  list->ScrollToItem(4, 0.25f);
  ui.Run(40);
  CHECK(list->GetScrollPosY() == doctest::Approx(400));
  list->ScrollToItem(9, 0.25f);
  ui.Run(40);
  CHECK(list->GetScrollPosY() == doctest::Approx(750));
  CHECK((list->IsItemVisible(9) && !list->IsItemVisible(6) && !list->IsItemVisible(10)));
}

TEST_CASE("what a list leaves in view of a row can be bought") {
  Interface ui;
  const Ref<ScrollArea2> list = MakeList(ui, 2, 100);
  const Widget row = Add(list->Container, PurchaseGuard::Around(btn([] {}, txt("5"))).h(120));
  ui.Run(40);
  CHECK(PurchaseGuard::LetsThrough(row));
}

TEST_CASE("a long list loads as it is scrolled") {
  Interface ui;
  const Ref<ScrollArea2> list = MakeList(ui, 0, 0);
  std::vector<int> ends;
  GraduallyLoadingScrollList loading(20, 45, [&](int start, int end) {
    for (int i = start; i < end; ++i) Add(list->Container, N().h(100));
    ends.push_back(end);
  });
  for (int frame = 0; frame < 200; ++frame) {
    loading.Update(*list.Get());
    list->ScrollTo(list->GetScrollPosY() + 30, 0);
    ui.Run();
    if (frame == 20) CHECK(ends == std::vector{20});
  }
  CHECK(ends == std::vector{20, 40, 45});
}

TEST_CASE("one page shows, and the dialog hears which") {
  Interface ui;
  Ref<TabContainer> tabs;
  Add(ui.Modal().Root, WithTabs(tabs, {"One", "Two"}, txt("First"), txt("Second")));
  std::string heard;
  tabs->PageClickedCallback = [&](int page, bool isChanged) {
    heard += std::to_string(page) + (isChanged ? '+' : '-');
  };
  tabs->SetCurrentPage(1);  // before its first frame
  ui.Run();
  CHECK((tabs->Pages[1].Shown() && !tabs->Pages[0].Shown()));
  for (int tap = 0; tap < 2; ++tap) ui.Screen.Tap(tabs->Tabs[0]), ui.Run(30);
  CHECK((tabs->Pages[0].Shown() && !tabs->Pages[1].Shown()));
  CHECK(heard == "1+1-0+0-");
}
