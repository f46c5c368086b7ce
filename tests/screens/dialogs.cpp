#include <doctest/doctest.h>

#include "client/dialogs/alliances/editpage.h"
#include "client/dialogs/modules/shipmodules.h"
#include "client/dialogs/production.h"
#include "client/dialogs/settings.h"
#include "client/ui/commondialogs.h"
#include "client/ui/freeroom.h"
#include "client/ui/hints.h"
#include "client/ui/layer.h"
#include "client/ui/tooltip.h"
#include "engine/ui/field.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/modules/moduleslot.h"
#include "logic/world/planet.h"
#include "tests/screens/interface.h"
#include "tests/screens/shown/home.h"

namespace {
/// Counts how it ends.
class TestDialog : public Dialog<TestDialog> {
 public:
  int* Ends = nullptr;
  N View() override {
    return Window("Test", txt("Text"), Button("Yes", "green", [this] { OnConfirm(); }));
  }

 protected:
  void HandleCancel() override {
    if (Ends) ++*Ends;
  }
};
}  // namespace

/// What stands in the middle of the screen, from there.
static float GetY(const Widget& root) { return root.GetRect().Centre().y - 960; }

TEST_CASE("the dim closes only the upper of two dialogs, and only for the left button") {
  Interface ui;
  int ends[2] = {};
  const Ref<ConfirmDialog> lower = ui.Modal().AddObject<ConfirmDialog>();
  lower->InitConfirmDialog("Lower", nullptr);
  ui.Run(30);
  const Ref<TestDialog> upper = ui.Modal().AddObject<TestDialog>();
  upper->Ends = &ends[0];
  ui.Run(30);
  const auto press = [&](int button) {
    ui.Press(button, {20, 20});
    ui.Release(button);
    ui.Run(30);
  };
  press(-2);
  CHECK(upper);
  press(-1);
  CHECK((!upper && lower && ends[0] == 1));
  CHECK(Find(ui.Modal().Root, "dim").Shown());
  press(-1);
  CHECK((!lower && !Find(ui.Modal().Root, "dim").Shown()));
  ui.Run(30);
  press(-1);
  CHECK(ui.Taps.size() == 1);  // the world again
}

TEST_CASE("a dialog that must be answered lets the one below it close, and stays over a star change") {
  Interface ui;
  const Ref<TestDialog> below = ui.Modal().AddObject<TestDialog>();
  const Ref<ChangeNameDialog> name = ui.Modal().AddObject<ChangeNameDialog>();
  name->InitChangeNameDialog("Name", "", "Pioneer", 1, 14, nullptr, false);
  CHECK((ui.Screen.Selected && ui.Screen.Selected.As<Field>()->GetSelected() == "Pioneer"));
  ui.Modal().CloseAllLayerModalDialogs();
  ui.Run(30);
  CHECK((!below && name));
  const Ref<TestDialog> others[] = {ui.Modal().AddObject<TestDialog>(), ui.Modal().AddObject<TestDialog>()};
  ui.Layers.CloseDialogs();
  ui.Run(30);
  CHECK((!others[0] && !others[1] && name));
  ui.Layers.OnLevelTransition();
  CHECK(name);
  CHECK(ui.Layers.CloseTopDialog());  // the back key still closes it
  ui.Run(30);
  CHECK((!name && !ui.Layers.CloseTopDialog()));
}

TEST_CASE("a name that is too short is refused with the reason, and the back key keeps the old one") {
  Interface ui;
  std::string name;
  const auto open = [&](std::string_view typed) {
    auto* const dialog = ui.Modal().AddObject<ChangeNameDialog>();
    dialog->InitChangeNameDialog(
        "Name", "", "Pioneer", 1, 14, [&](std::string_view answer) { name = answer; }, false);
    ui.Screen.Selected.As<Field>()->SetText(typed);
    ui.Run(30);
    return Ref<ChangeNameDialog>(dialog);
  };
  const auto dialog = open(" \u00A0");
  ui.Screen.Tap(Find(ui.Modal().Root, "confirm"));
  ui.Run(30);
  CHECK((dialog && name.empty()));
  CHECK(Find(ui.Modal().Root, Loc("TID_ERROR_NAME_TOO_SHORT")).Shown());
  dialog->OnBackButtonPressed();
  CHECK(name == "Pioneer");
  ui.Run(30);
  open(" Nova Prime ");
  ui.Screen.Tap(Find(ui.Modal().Root, "confirm"));
  CHECK(name == "Nova Prime");
}

TEST_CASE("when the window takes another shape, what is open goes along, and a question stays on top") {
  Interface ui({1920, 1080});
  const auto resize = [&](vec2 size) {
    FitStage(size);
    ui.Layers.FollowShape();
    ui.Run(30);
  };
  const Ref<TestDialog> dialog = ui.Layers.GetDialogLayer().AddObject<TestDialog>();
  const Ref<ConfirmDialog> question = ui.Modal().AddObject<ConfirmDialog>();
  question->InitConfirmDialog("Spend it?", nullptr);
  ui.Run(30);
  for (int i = 0; i < 2; ++i) {
    resize({540, 960});
    CHECK(dialog->Root.GetRect().Centre().x == doctest::Approx(540));
    CHECK(FreeRoom(Rank::Star, 1080).lo.x < 100);  // the side is free again
    CHECK(ui.Modal().GetNumModalChildren() == 2);
    CHECK(ui.Modal().GetBottomModalDialog() == dialog.Get());
    resize({1920, 1080});
    CHECK(dialog->Root.GetRect().lo == vec2{});
    CHECK(ui.Modal().GetBottomModalDialog() == question.Get());
  }
}

TEST_CASE("a dialog that lay at the side dims what it lies on in an upright window") {
  Interface ui({1920, 1080});
  auto* const question = ui.Modal().AddObject<ConfirmDialog>();
  ui.Run(30);
  question->OnCancelled();  // with it the dim has gone
  ui.Layers.GetDialogLayer().AddObject<TestDialog>();
  ui.Run(60);
  FitStage({540, 960});
  ui.Layers.FollowShape();
  ui.Run(30);
  CHECK(Find(ui.Modal().Root, "dim").Get()->Alpha == 1);
}

TEST_CASE("an answer counts once, however often the button is pressed") {
  Interface ui;
  std::string answers;
  const auto open = [&] {
    auto* const dialog = ui.Modal().AddObject<ConfirmDialog>();
    dialog->InitConfirmDialog(
        "Spend it?", [&](std::string_view) { answers += 'y'; }, [&] { answers += 'n'; });
    dialog->OnDialogDestroyed = [&] { answers += '.'; };
    ui.Run(30);
    return Ref<ConfirmDialog>(dialog);
  };
  for (const char* button : {"yes", "no"}) {
    const Ref<ConfirmDialog> dialog = open();
    const Widget control = Find(dialog->Root, button);
    ui.Screen.Press(-2, control.GetRect().Centre());
    ui.Release(-2);
    CHECK(!dialog->Closing);  // the right button answers nothing
    for (int i = 0; i < 3; ++i) ui.Screen.Tap(control), ui.Run();
    control.Tell(Event::Click);
    dialog->OnCancelled();
    ui.Run(30);
    CHECK(!dialog);
  }
  open()->OnBackButtonPressed();
  ui.Run(30);
  CHECK(answers == "y.n..");
}

TEST_CASE("a dialog that is closed while it comes leaves nothing behind") {
  for (const vec2 screen : {vec2{1080, 1920}, {1920, 1080}})
    for (int frames = 0; frames < 6; ++frames) {
      CAPTURE(frames);
      Interface ui(screen);
      const Ref<TestDialog> dialog = ui.Layers.GetDialogLayer().AddObject<TestDialog>();
      ui.Run(frames);
      dialog->OnCancelled();
      ui.Run(60);
      CHECK((!dialog && !ui.Layers.IsShowingModalContent()));
    }
}

TEST_CASE("a dialog comes from below and gives way to the tutorial") {
  Interface ui;
  const Ref<TestDialog> dialog = ui.Modal().AddObject<TestDialog>();
  ui.Run();
  CHECK(GetY(dialog->Root) == doctest::Approx(-100));
  CHECK(dialog->Root.Get()->Alpha == 0);
  ui.Run(30);
  CHECK(GetY(dialog->Root) == doctest::Approx(0));
  CHECK((dialog->Root.Get()->Alpha == 1 && !dialog->Opening));
  ModalDialogBase::TutorialPanelHeight = 300;
  ui.Run(60);
  CHECK(GetY(dialog->Root) == doctest::Approx(-225));
  ModalDialogBase::TutorialPanelHeight = 0;
}

TEST_CASE("in landscape dialogs dock at the side, and a second press closes them") {
  Interface ui({1920, 1080});
  Toggle<TestDialog>();
  ui.Run();
  const Ref<TestDialog> dialog = TestDialog::Instance;
  Toggle<TestDialog>();  // it is still opening
  ui.Run(60);
  REQUIRE(dialog);
  CHECK(dialog->Root.GetRect().lo == vec2{});
  CHECK(dialog->Root.GetRect().Size().y == doctest::Approx(1920));
  Toggle<TestDialog>();
  ui.Run(60);
  CHECK((!dialog && !TestDialog::Instance));
}

namespace {
/// Others may be open beside it.
class PlainDialog : public ModalDialogBase {
 public:
  N View() override { return Window("Plain", txt("Text")); }
};
}  // namespace

TEST_CASE("while the player chooses a place, what lay beneath a dialog that closes does not come out") {
  Interface ui({1920, 1080});
  const auto open = [&] {
    const Ref<PlainDialog> dialog = ui.Layers.GetDialogLayer().AddObject<PlainDialog>();
    ui.Run(30);
    return dialog;
  };
  const auto close = [&](const Ref<PlainDialog>& dialog) {
    dialog->OnCancelled();
    ui.Run(30);
  };
  const Ref<PlainDialog> lowest = open(), middle = open(), top = open();
  ui.Layers.IsStarNeeded = true;
  ui.Run(30);
  CHECK(top->Root.Shown());  // it was in view
  close(top);
  CHECK((!middle->Root.Shown() && !lowest->Root.Shown()));
  CHECK(!ui.Layers.CloseTopDialog());  // the back key ends the choice
  close(middle);
  CHECK(!middle);
  ui.Layers.IsStarNeeded = false;
  ui.Run();
  CHECK(lowest->Root.Shown());
}

namespace {
/// As high as the popup of which the rule speaks.
class TestPopup : public PopupBase {
 public:
  N View() override { return Box(400, N().h(252)); }
};
}  // namespace

TEST_CASE("a popup finds room, follows its owner a little, and makes way for the next") {
  Interface ui;
  const Widget row =
      Add(ui.Layers.GetUILayer(UILayer::UILayer_HUD)->Root, N().place({{}, {}, {}, {400, 60}, {200, 80}}));
  const auto moveTo = [&](float y) { row.SetPlace({{}, {}, {}, {400, y}, {200, 80}}), ui.Run(30); };
  PopupToggle toggle;
  toggle.Press<TestPopup>(row, [](TestPopup&) {});
  ui.Run(30);
  const Ref<PopupBase> popup = toggle.Open;
  CHECK(popup->Root.GetRect().hi.y == doctest::Approx(300));
  moveTo(100);
  CHECK(popup);
  moveTo(101);
  CHECK(!popup);

  toggle.Press<TestPopup>(row, [](TestPopup&) {});
  ui.Run(30);
  toggle.Press<TestPopup>(row, [](TestPopup&) {});
  ui.Run(30);
  CHECK(ui.Popups().Root.ItemCount() == 0);
  toggle.Press<TestPopup>(row, [](TestPopup&) {});
  ui.Layers.CloseAllPopups();  // before it came into view
  ui.Run(30);
  CHECK(ui.Popups().Root.ItemCount() == 0);
  toggle.Press<TestPopup>(row, [](TestPopup&) {});
  ui.Run(30);
  ui.Modal().AddObject<TestDialog>();
  ui.Run(30);
  CHECK(ui.Popups().Root.ItemCount() == 0);
}

TEST_CASE("what explains a line never covers it") {
  for (const float y : {20.f, 900.f}) {
    Interface ui;
    const Widget line =
        Add(ui.Layers.GetUILayer(UILayer::UILayer_HUD)->Root, N().place({{}, {}, {}, {400, y}, {200, 80}}));
    auto* const hint = ui.Popups().AddObject<StatInfoPopup>();
    hint->OwnerTransform = line;
    hint->IsInfoSection = true;
    hint->DescriptionText.SetText("How fast it flies");
    ui.Run(30);
    CHECK(!Overlap(hint->Root.GetRect(), line.GetRect()));
  }
}

TEST_CASE("a line of an info panel explains itself, but only when there is something to say") {
  for (const bool hasHint : {true, false}) {
    Interface ui;
    const Widget place = ui.Layers.GetUILayer(UILayer::UILayer_HUD)->Root;
    auto* const line = Make<StatItem>(place);
    line->PopupContainer = Make<InfoPopupWithDim>(place);
    if (hasHint) line->SetHintText("How fast it flies");
    ui.Run();
    ui.Screen.Tap(line->Root);
    CHECK(ui.Popups().Root.ItemCount() == hasHint);
  }
}

TEST_CASE("the influence that an alliance asks for stays as it was, until its leader steps on to one of today's") {
  for (const auto& [before, button, after] : {std::tuple(50, "more-influence", 100),
                                              {50, "less-influence", 0},
                                              {100, "less-influence", 0},
                                              {950, "more-influence", 1000},
                                              {1000, "more-influence", 2000},
                                              {1000, "less-influence", 900},
                                              {9000, "more-influence", 10000},
                                              {10000, "more-influence", 10000},
                                              {0, "less-influence", 0}}) {
    Interface ui;
    LogicAlliance alliance;
    alliance.MinInfluenceToJoin = before;
    auto* const page = Make<CreateOrEditAlliancePage>(ui.Layers.GetUILayer(UILayer::UILayer_HUD)->Root, &alliance);
    const auto shows = [&](int influence) {
      return bool(Find(page->Root, Loc("TID_CORP_INFO_MININFLUENCE_VAL", Amount(influence))));
    };
    ui.Run();
    CHECK(shows(before));
    ui.Screen.Tap(Find(page->Root, button));
    CHECK(shows(after));
  }
}

TEST_CASE("where all is explored, no scanner is sold, and the player hears why") {
  Interface ui;
  const Widget place = ui.Layers.GetUILayer(UILayer::UILayer_HUD)->Root;
  const auto* const home = Make<ShownHome>(place);
  auto* const dialog = Make<ProductionDialog>(place);
  dialog->Show(*home->Star.System().GetHomePlanet());
  const Widget row = Find(dialog->Root, "ShortRangeScanner");
  const auto isPale = [&] {
    ui.Run();
    return row.Get()->Alpha < 1;
  };
  CHECK(!isPale());
  for (LogicSector& sector : home->Star.System().HexGrid.Sectors) sector.SetVisibleForPlayer(0);
  CHECK(isPale());
  ui.Screen.Tap(row);
  ui.Run();
  const Widget messages = ui.Layers.GetUILayer(UILayer::UILayer_Topmost)->Root;
  CHECK(Find(messages, Loc("TID_HUD_PLACE_LOCATION_INVALID_NO_NEED_FOR_SRS")));
}

TEST_CASE("a star change clears what belongs to the star, and keeps the rest") {
  Interface ui;
  for (int type = 0; type < UILayer::NumLayers; ++type)
    if (UILayer* const layer = ui.Layers.GetUILayer(UILayer::UILayerType(type))) Add(layer->Root, N().name("screen"));
  ui.Layers.OnLevelTransition();
  std::vector<int> kept;
  for (int type = 0; type < UILayer::NumLayers; ++type)
    if (UILayer* const layer = ui.Layers.GetUILayer(UILayer::UILayerType(type)); layer && layer->HasOpenChildren())
      kept.push_back(type);
  CHECK(kept == std::vector{4, 5, 6, 7, 11, 12});
}

TEST_CASE("the mouse is told what it is over, within the screen") {
  Interface ui({1920, 1080});
  const Widget near =
      Add(ui.Modal().Root, WithTooltip(N().place({{1, 0}, {1, 0}, {1, 0}, {}, {50, 50}}), "What it is"));
  const auto show = [&](vec2 units) { ui.Screen.Move(-1, units), ui.Run(20); };
  show(near.GetRect().Centre());
  const Widget tooltip = MouseTooltip::Instance->Root;
  CHECK((tooltip.Shown() && tooltip.Get()->Alpha == 1));
  CHECK(tooltip.GetRect().hi.x == doctest::Approx(ui.Screen.Size().x));
  CHECK(tooltip.GetRect().lo.y > near.GetRect().Centre().y);  // no room below
  show({10, 900});
  CHECK(!tooltip.Shown());
  show(near.GetRect().Centre());
  ui.Screen.Press(-1, near.GetRect().Centre());
  ui.Run(20);
  CHECK(!tooltip.Shown());
  ui.Screen.Release(-1);
  show({10, 900});
  show(near.GetRect().Centre());
  Destroy(near);
  ui.Run(20);
  CHECK(!tooltip.Shown());
}

TEST_CASE("each size of the screen is offered once, and a press takes it") {
  static struct : Display {
    Mode Current{800, 600, 60};
    std::vector<Mode> Modes() const override {
      return {{1920, 1080, 75}, {1920, 1080, 50}, {800, 600, 60}, {799, 600, 60}};
    }
    Mode GetMode() const override { return Current; }
    void SetMode(const Mode& mode) override { Current = mode; }
  } s_desktop;
  Display* const none = std::exchange(TheOnly<Display>(), &s_desktop);
  Interface ui;
  const auto& dialog = *ui.Modal().AddObject<ResolutionsDialog>();
  ui.Run(30);
  const Widget rows = Find(dialog.Root, "1920 x 1080").Get()->Parent->Parent;
  CHECK(rows.ItemCount() == 2);
  ui.Screen.Tap(rows.Item(0));
  CHECK((s_desktop.Current.Width == 1920 && s_desktop.Current.Rate == 75));
  TheOnly<Display>() = none;
}

TEST_CASE("the only weapon of a new ship can be raised to what has been researched") {
  Interface ui;
  const auto* const home = Make<ShownHome>(ui.Modal().Root);
  const auto& ship = home->Find<LogicCapitalShip>([](const LogicCapitalShip& s) { return s.IsCombatShip(); });
  const LogicModule& weapon = *ship.ModuleSlots[0].Module;
  auto* const dialog = Make<ShipUpgradeDialog>(ui.Modal().Root);
  dialog->Show(ship);
  dialog->SetSelectedSlot(0);
  for (const int better : {0, 1}) {
    LocalPlayer()->TechManager.m_moduleInfos = {{weapon.m_data->m_dataIndex, {0, weapon.FixedUpgradeLevel + better}}};
    ui.Run();
    CHECK(Find(dialog->Root, "install").Shown() == bool(better));
  }
}
