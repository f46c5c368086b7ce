#include "client/hud/topbar.h"

#include "client/dialogs/players/playerinfo.h"
#include "client/dialogs/store/store.h"
#include "client/hud/buttons.h"
#include "client/hud/matchscores.h"
#include "client/hud/preparation.h"
#include "client/hud/redstarscore.h"
#include "client/hud/resources.h"
#include "client/hud/starshortcuts.h"
#include "client/player/connectionloss.h"
#include "client/player/maintenance.h"
#include "client/player/queries.h"
#include "client/ui/freeroom.h"
#include "client/ui/hints.h"
#include "client/ui/motion.h"
#include "client/ui/sounds.h"
#include "client/view/touch/pickmode.h"
#include "client/view/transitions.h"
#include "logic/missions/bluestar.h"
#include "logic/players/humanplayer.h"
#include "logic/world/star.h"
#include "net/client/clientapplication.h"

static constexpr float c_resourceWidths[] = {232, 172, 168}, c_resourceHeight = 86;

N TopBar::View() {
  N store = btn([] { Toggle<IAPDialog>(); },
                col(gap(), img("icons/plus", 32).tint("snow"), gap()).h(c_resourceHeight).pad(14, 0));
  N resources = row(Build<ResourcePanel>(Credits).name("credits"), Build<ResourcePanel>(Hydrogen).as(HydrogenPanel),
                    Build<ResourcePanel>(Crystals).grow(),
                    WithTooltip(store.frame("frame/button").tint("green").name("store"), Loc("TID_UI_STORE")));
  N right = col(resources.gap(8).as(m_resources), row(gap(), Build<HUDButtons>()).as(m_buttons));
  return stack(Identity().place({}).as(m_left), right.gap(14).place({}).as(m_right), Notices().place({}).as(m_notices));
}

/// Who plays and where, the way home or to his missions, and how that of the shown star goes.
N TopBar::Identity() {
  N ring = Build<PlayerLevelIndicator>();
  m_level = Widget(ring.Get()).As<PlayerLevelIndicator>();
  ring.add(img("LevelUpFx").place({}).off().as(m_levelUp));
  N names = col(txt("", "strong").size(30).fit(20).as(m_playerName), txt("", "small").size(28).fit(20).as(m_starName),
                txt("", "small").size(28).fit(20).as(StarInfo));
  N player = btn([] { Toggle<PlayerInfoDialog>(); },
                 row(WithCount(m_numClaimable, std::move(ring)), names.gap(2).w(NamesWidth).as(m_names)).gap(14));
  N home = Button("icons/previous", "TID_HOME_STAR", "own", [] { ReturnHome(); }).w(330);
  return col(player.frame("frame/shadow").name("player-info").as(PlayerInfoButton),
             home.name("return-home").off().as(ReturnToHomeStarButton),
             col(Build<RedStarScoreBar>(), Build<BlueStarScoreIndicator>(), Build<WhiteStarScoreIndicator>()),
             Build<StarShortcuts>())
      .gap(16);
}

/// What concerns the whole star or the line to the server.
N TopBar::Notices() {
  N issue = row(img("icons/warning", 36), txt("TID_CONNECTION_ERROR", "small")).gap(12).pad(20, 10).frame("frame/chip");
  N maintenance = btn([this] { m_popup.Press<MaintenanceInfoPopup>(m_maintenance, [](MaintenanceInfoPopup&) {}); },
                      row(img("icons/warning", 36), txt("", "small").as(m_maintenanceTime)).gap(12).pad(20, 10));
  N destroyed = row(img("icons/warning", 36), txt("TID_STAR_DESTROYED", "strong").size(30)).gap(12).pad(24, 14);
  return col(destroyed.frame("frame/chip").off().as(m_starDestroyed),
             issue.name("connection-problem").off().as(m_connectionIssue),
             maintenance.frame("frame/chip").off().as(m_maintenance), Build<WSPreparationIndicator>())
      .gap(10);
}

void TopBar::OnUpdate() {
  const LogicHumanPlayer* const player = LocalPlayer();
  const LogicSolarSystem* const system = CurrentSolarSystem();
  // Over a replay and over another time there are only the scores and notices.
  const ClientApplication& app = *ClientApplication::Instance;
  const bool isLive = !app.CurrentReplay && !app.CurrentTimeMachine;
  m_left.Show(player && system);
  PlayerInfoButton.Show(isLive && HasChosenName());
  m_resources.Show(isLive && player && player->EconomyManager.MaxBCStorage > 0);
  for (size_t i = 0; i < std::size(c_resourceWidths); ++i)
    m_resources.Item(i).SetSize({c_resourceWidths[i] * (IsLandscape() ? 1.2f : 1), c_resourceHeight});
  m_buttons.Show(isLive && !PickMode::Instance->IsInPlacementOrMovementMode());
  if (player && system) {
    ShowPlayer(*player);
    ShowStar(*system);
  }
  ShowNotices();
  StandAtTop(m_left, Rank::Corner, 0);
  StandAtTop(m_right, Rank::Corner, 1);
  StandAtTop(m_notices, Rank::Notice);
  const float room = m_resources.GetRect().lo.x - m_names.GetRect().lo.x - 16;
  m_names.SetSize({m_resources.Shown() ? std::min(NamesWidth, room) : NamesWidth, -1});
}

void TopBar::OnPlayerLevelUp() {
  SFXManager::OnLevelUp();
  m_levelUp.SetAge(0);
  m_leveledUpAt = Clock::The().Now;
}

void TopBar::ShowPlayer(const LogicHumanPlayer& player) const {
  m_level->UpdateForLocalPlayer();
  m_level->UpdateTutorialGlow(player);
  m_levelUp.Show(Clock::The().Now < m_leveledUpAt + LevelUpTime);
  m_playerName.SetText(player.Name, Trust::Player);
  SetCount(m_numClaimable, player.AchievementManager.GetNumberOfUnclaimedAchievements());
}

/// Whose star it is, or how long it will be there.
static std::string DescribeStar(const LogicSolarSystem& system) {
  if (system.IsYellowStar()) {
    const auto owner = system.m_lstAllPlayersInThisSystem.find(system.OwnerPlayerId);
    return owner == system.m_lstAllPlayersInThisSystem.end() || IsInLocalPlayersHome()
               ? ""
               : Escape(owner->second->PlayerName);
  }
  const int ticks = system.m_star ? system.m_star->GetTicksUntilStarExplosion() : -1;
  const int seconds = ticks < 0 ? 0 : system.client_ConvertTicksToRemainingTimeInSeconds(ticks) - 1;
  return seconds < 1 ? "" : Duration(seconds);
}

void TopBar::ShowStar(const LogicSolarSystem& system) const {
  m_starName.SetText(system.m_star ? system.m_star->m_customName : "", Trust::Player);
  StarInfo.SetText(DescribeStar(system));
  StarInfo.Show(!StarInfo.GetText().empty());
  StarInfo.SetInk(FindColour(system.IsRedStar() ? "RedPreset_Light" : "BluePreset_Light"));
  const bool isMatchOver = system.BlueStarStats && system.BlueStarStats->MatchEnded;
  const float glow = isMatchOver ? Pulse(Clock::The().Now, 2, 1) : 0;
  ReturnToHomeStarButton.SetTint(Mix(FindColour("own"), FindColour("gold"), glow));
  const ClientApplication& app = *ClientApplication::Instance;
  ReturnToHomeStarButton.Show(!app.CurrentReplay && !app.CurrentTimeMachine && !IsInLocalPlayersHome() &&
                              !PickMode::Instance->IsInPlacementOrMovementMode());
}

void TopBar::ShowNotices() {
  const LogicSolarSystem* const system = CurrentSolarSystem();
  m_starDestroyed.Show(system && !system->m_star);
  // A home that has not started yet waits for its player, not for the server.
  const bool isWaiting =
      system && system->IsSimulating && ClientApplication::Instance->IsBlockedWaitingForNextCheckpoint();
  const bool hasIssue = isWaiting || ConnectionLoss::Instance->IsLost();
  m_connectionIssueTime = hasIssue ? m_connectionIssueTime + Clock::The().Dt : 0;
  m_connectionIssue.Show(m_connectionIssueTime > TimeToShow);
  m_maintenance.Show(Maintenance::IsAnnounced);
  if (Maintenance::IsAnnounced)
    m_maintenanceTime.SetText(Loc("TID_LABEL_SERVER_MAINTENANCE", Duration(Maintenance::GetSecondsUntil())));
}
