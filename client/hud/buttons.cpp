#include "client/hud/buttons.h"

#include "client/dialogs/inbox/inbox.h"
#include "client/dialogs/leaderboards/leaderboards.h"
#include "client/dialogs/modules/technology.h"
#include "client/dialogs/replays/star.h"
#include "client/dialogs/settings.h"
#include "client/hud/fleetlist.h"
#include "client/player/news.h"
#include "client/player/queries.h"
#include "client/ui/hints.h"
#include "logic/players/humanplayer.h"
#include "logic/world/star.h"
#include "logic/world/stardata.h"

// What the buttons tell of the player

/// How far the research of a module is.
static float GetResearch(const LogicHumanPlayer& player) {
  const LogicTechManager& tech = player.TechManager;
  const LogicModuleData* const module = tech.ModuleUnderResearch;
  const int seconds = module ? tech.Client_GetSecondsRemainingForResearch() : 0;
  if (seconds < 1) return 0;
  return 1 - Fraction(float(seconds), float(module->UnlockTime[tech.GetModuleUnlockLevel(module->m_dataIndex) + 1]));
}

/// Modules that wait for research, until he has seen them.
static int CountUpgradeableModules(const LogicHumanPlayer& player) {
  return GetResearch(player) > 0 ? 0 : TechnologyDialog::CountNewUpgrades(player);
}

/// Letters, and the news of the game.
static int CountUnread(const LogicHumanPlayer& player) {
  return player.InboxManager.GetNumUnread() + NewsManager::Instance->GetNumUnread();
}

// The buttons

static constexpr struct {
  Widget HUDButtons::*Button;
  const char *Icon, *Name, *Tooltip;
  void (*Open)();
  int (*CountNew)(const LogicHumanPlayer&) = nullptr;       // for its badge
  float (*GetProgress)(const LogicHumanPlayer&) = nullptr;  // for the ring around it
} c_buttons[] = {
    {&HUDButtons::StarButton, "Stars/YellowStar", "star", "TID_UI_STAR", [] { Toggle<StarDialog>(); }},
    {&HUDButtons::LeaderboardsButton, "icons/leaderboards", "leaderboards", "TID_UI_LEADERBOARDS",
     [] { Toggle<LeaderboardsDialog>(LeaderboardsDialog::ByInfluence); }},
    {&HUDButtons::EventsButton, "icons/inbox", "events", "TID_UI_INBOX", [] { Toggle<InboxDialog>(); }, CountUnread},
    {&HUDButtons::TechnologyButton, "icons/technology", "technology", "TID_MODULE_BLUEPRINTS_DLG_TITLE",
     [] { Toggle<TechnologyDialog>(); }, CountUpgradeableModules, GetResearch},
    {&HUDButtons::SettingsButton, "icons/settings", "settings", "TID_UI_SETTINGS", [] { Toggle<SettingsDialog>(); }},
};

N HUDButtons::View() {
  m_marks.resize(std::size(c_buttons));
  N buttons = row().gap(10);
  for (size_t i = 0; i < std::size(c_buttons); ++i) {
    const auto& button = c_buttons[i];
    N view = IconButton(button.Icon, "edge", button.Open).name(button.Name).off().as(this->*button.Button);
    view.add(img("ring").tint("cyan").place({}).off().as(m_marks[i].Progress));
    buttons.add(WithTooltip(WithCount(m_marks[i].Count, std::move(view)), Loc(button.Tooltip)));
  }
  return buttons.add(Build<FleetDisplayHUD>().name("fleet"));
}

/// A player without a name has only the settings.
void HUDButtons::OnUpdate() {
  const LogicHumanPlayer* const player = LocalPlayer();
  const LogicSolarSystem* const system = CurrentSolarSystem();
  for (size_t i = 0; i < std::size(c_buttons); ++i) {
    const auto& button = c_buttons[i];
    const Widget& view = this->*button.Button;
    view.Show(player && system && (HasChosenName() || view == SettingsButton));
    if (!view.Shown()) continue;
    SetCount(m_marks[i].Count, button.CountNew ? button.CountNew(*player) : 0);
    const float progress = button.GetProgress ? button.GetProgress(*player) : 0;
    m_marks[i].Progress.Show(progress > 0);
    m_marks[i].Progress.SetFill(progress);
  }
  if (system && system->m_star) ShowStar(*system->m_star);
}

/// It has the face of the star that is shown.
void HUDButtons::ShowStar(const LogicStar& star) const {
  const Widget picture = StarButton.Item(0).Item(0);
  picture.SetLook("Stars/" + star.GetStarData().Icon);
  picture.SetTint(FindColour("white"));
}
