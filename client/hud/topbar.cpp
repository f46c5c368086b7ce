#include "client/hud/topbar.h"

#include "client/dialogs/players/playerinfo.h"
#include "client/dialogs/settings.h"
#include "client/hud/fleetlist.h"
#include "client/hud/redstarscore.h"
#include "client/hud/resources.h"
#include "client/hud/starshortcuts.h"
#include "client/hud/technologybutton.h"
#include "client/player/connectionloss.h"
#include "client/player/maintenance.h"
#include "client/player/queries.h"
#include "client/view/touch/pickmode.h"
#include "client/view/transitions.h"
#include "logic/players/humanplayer.h"
#include "logic/world/star.h"
#include "net/client/clientapplication.h"

N TopBar::View() {
  constexpr vec2 left{0, 1}, right{1, 1}, top{0.5f, 1};
  N ring = Build<PlayerLevelIndicator>();
  m_level = Widget(ring.Get()).As<PlayerLevelIndicator>();
  N names =
      col(txt("", "strong").size(30).fit(20).as(m_playerName),
          row(txt("", "small").size(24).fit(18).as(m_starName), txt("", "small").size(24).as(m_starInfo)).gap(12));
  N home = Button("icons/previous", "TID_HOME_STAR", "own", [] { ReturnHome(); }).w(330);
  N player = btn([] { Toggle<PlayerInfoDialog>(); }, row(std::move(ring), names.gap(2).w(270)).gap(14));
  N identity = col(player.frame("frame/shadow").name("player-info"), home.name("return-home").off().as(m_home),
                   Build<RedStarScoreBar>(), Build<StarShortcuts>())
                   .gap(16);

  N resources = row(Build<ResourcePanel>(Credits).name("credits").w(204), Build<ResourcePanel>(Hydrogen).w(204),
                    Build<ResourcePanel>(Crystals).w(160));

  N issue = row(img("icons/warning", 36), txt("TID_CONNECTION_ERROR", "small")).gap(12).pad(20, 10).frame("frame/chip");
  N maintenance = btn([this] { m_popup.Press<MaintenanceInfoPopup>(m_maintenance, [](MaintenanceInfoPopup&) {}); },
                      row(img("icons/warning", 36), txt("", "small").as(m_maintenanceTime)).gap(12).pad(20, 10));
  N notices = col(issue.off().as(m_connectionIssue), maintenance.frame("frame/chip").off().as(m_maintenance));
  return stack(identity.place({left, left, left, {24, -24}}).as(m_identity),
               resources.gap(10).place({right, right, right, {-24, -24}}).as(m_resources),
               col(row(gap(), IconButton("icons/settings", "edge", [] { Toggle<SettingsDialog>(); }).name("settings")),
                   row(gap(), Build<TechnologyButton>()), row(gap(), Build<FleetDisplayHUD>().name("fleet")))
                   .gap(12)
                   .place({right, right, right, {-24, -116}, {200, 0}})
                   .as(m_buttons),
               notices.gap(10).place({top, top, top, {0, -150}}));
}

void TopBar::OnUpdate() {
  const LogicHumanPlayer* const player = LocalPlayer();
  const LogicSolarSystem* const system = CurrentSolarSystem();
  m_identity.Show(player && system);
  m_resources.Show(player && player->EconomyManager.MaxBCStorage > 0);
  if (player && system) {
    ShowPlayer(*player);
    ShowStar(*system);
  }
  m_buttons.Show(!PickMode::Instance->IsInPlacementOrMovementMode());
  ShowConnection();
  m_maintenance.Show(Maintenance::IsAnnounced);
  if (Maintenance::IsAnnounced)
    m_maintenanceTime.SetText(Loc("TID_LABEL_SERVER_MAINTENANCE", Duration(Maintenance::GetSecondsUntil())));
}

void TopBar::ShowPlayer(const LogicHumanPlayer& player) const {
  m_level->UpdateForLocalPlayer();
  m_level->UpdateTutorialGlow(player);
  m_playerName.SetText(player.Name, Trust::Player);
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
  m_starInfo.SetText(DescribeStar(system));
  m_starInfo.SetInk(FindColour(system.IsRedStar() ? "RedPreset_Light" : "BluePreset_Light"));
  m_home.Show(!IsInLocalPlayersHome() && !PickMode::Instance->IsInPlacementOrMovementMode());
}

void TopBar::ShowConnection() {
  const bool hasIssue =
      ClientApplication::Instance->IsBlockedWaitingForNextCheckpoint() || ConnectionLoss::Instance->IsLost();
  m_connectionIssueTime = hasIssue ? m_connectionIssueTime + Clock::The().Dt : 0;
  m_connectionIssue.Show(m_connectionIssueTime > TimeToShow);
}
