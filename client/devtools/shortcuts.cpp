#include "client/devtools/shortcuts.h"

#include <span>

#include "client/devtools/commands.h"
#include "client/dialogs/chat/window.h"
#include "client/dialogs/replays/timemachine.h"
#include "client/hud/hud.h"
#include "client/tutorial/hint.h"
#include "client/ui/commondialogs.h"
#include "client/view/layers.h"
#include "client/view/shownstar.h"
#include "client/view/touch/selection.h"
#include "engine/ui/stage.h"
#include "net/client/clientapplication.h"

namespace {
struct Shortcut {
  Key Pressed;
  DebugCommandType Command;
};
}  // namespace
using enum DebugCommandType;

static constexpr Shortcut c_withoutDialog[] = {
    {Key::U, MAP_Upgrade_Selection},    {Key::Z, RESOURCES_Add_30k_XP},     {Key::X, RESOURCES_Add_1000_Of_Each},
    {Key::C, RESOURCES_Add_Crystals},   {Key::K, MAP_Kill_All_Korvath},     {Key::T, TUTORIAL_Finish_Tutorial},
    {Key::S, MAP_Remove_All_Shipments}, {Key::Delete, MAP_Delete_Selected},
};
static constexpr Shortcut c_withAlt[] = {
    {Key::F1, SHIPS_Add_Custom_1}, {Key::F2, SHIPS_Add_Custom_2}, {Key::F3, SHIPS_Add_Custom_3},
    {Key::F4, SHIPS_Add_Custom_4}, {Key::F5, SHIPS_Add_Custom_5},
};
static constexpr Shortcut c_withoutAlt[] = {
    {Key::F1, TIME_Fast_Forward_10_Sec},     {Key::F2, TIME_Fast_Forward_1_Min}, {Key::F3, TIME_Fast_Forward_10_Min},
    {Key::F4, TIME_Fast_Forward_1_Hour},     {Key::F5, TIME_Fast_Forward_1Day},  {Key::F6, SHIPS_Add_Custom_3},
    {Key::F, MISSION_Force_End_Matchmaking},
};

static void ShowHint() {
  if (const ClientObject* const selected = Selected().GetSingle()) TutorialHint::Activate({{}, selected}, "blah");
}

static void ExplodeWhiteStar() {
  if (const auto& scene = ShownStar::Instance->Scene)
    scene->LastingEffects.Play("stars/WhiteStarExplode_FX", {nullptr, Xf(), Layers().PlanetOverlays});
}

static void PressForward() {
  if (auto* const open = TimeMachineHUD::Instance.Get()) open->OnForwardPressed();
}

static void ReleaseForward() {
  if (auto* const open = TimeMachineHUD::Instance.Get()) open->OnForwardReleased();
}

/// For pictures of the star alone. Time can still be turned there: what is merely unseen gets its frames.
static void ToggleHUD() {
  const bool isShown = HUD::Instance->GetHUDAlpha() <= 0;
  HUD::Instance->SetHUDAlpha(isShown ? 1 : 0);
  const UILayers& layers = *UILayers::Instance;
  layers.GetUILayer(UILayer::UILayer_HUD)->Root.SetAlpha(isShown);  // guides of the time machine and of replays too
  if (isShown || ClientApplication::Instance->CurrentReplay)
    layers.GetUILayer(UILayer::UILayer_HUDOverlay)->Root.Show(isShown);
  layers.GetUILayer(UILayer::UILayer_Chat)->Root.Show(isShown);
}

static void ShowMessage() {
  constexpr std::string_view words = "Lorem ipsum blah de blogh fwe";
  ShowSimpleDialog("HELLO", Text(words, " ", words, " ", words, " ", words), "TID_OK");
}

static constexpr struct {
  Key Pressed;
  void (*OnDown)();
  void (*OnUp)() = [] {};
} c_actions[] = {
    {Key::F7, ShowHint},     {Key::F8, PressForward, ReleaseForward},
    {Key::F11, ShowMessage}, {Key::F9, ExplodeWhiteStar},
    {Key::F10, ToggleHUD},
};

static void HearPresses(const Keyboard& keys) {
  const auto send = [&](std::span<const Shortcut> shortcuts) {
    for (const auto& [key, command] : shortcuts)
      if (keys.WentDown(key)) SendDebugCommand(command);
  };
  if (UILayers::Instance->GetBlockingLayer().GetNumModalChildren() == 0) send(c_withoutDialog);
  if (keys.IsHeld(Key::Alt)) send(c_withAlt);
  else send(c_withoutAlt);
  for (const auto& action : c_actions)
    if (keys.WentDown(action.Pressed)) action.OnDown();
}

void RunDebugShortcuts() {
  const Keyboard& keys = Stage::The().Keys;
  if (ChatWindow::Instance && !ChatWindow::Instance->IsChatVisible()) HearPresses(keys);
  for (const auto& action : c_actions)
    if (keys.WentUp(action.Pressed)) action.OnUp();  // also when he has begun to chat meanwhile
}
