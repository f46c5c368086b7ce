#include "client/hud/hud.h"

#include "client/dialogs/chat/viewmessage.h"
#include "client/dialogs/inbox/offlinereport.h"
#include "client/dialogs/players/playerinfo.h"
#include "client/hud/topbar.h"
#include "client/player/queries.h"
#include "client/ui/layer.h"
#include "client/ui/pieces.h"
#include "client/ui/sounds.h"
#include "client/view/loadingscreen.h"
#include "client/view/touch/background.h"
#include "client/view/touch/pickmode.h"
#include "client/view/transitions.h"
#include "logic/players/humanplayer.h"

N HUD::View() { return stack(Build<TopBar>(), Build<PickMode>()); }

/// The tutorial asks a new player for his name, once he has seen what it is for, and again when the server has not got
/// it: much of the game waits for it.
void HUD::CheckForChangeNameDialog() {
  constexpr float mostTimeOfServer = 10;
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!player || !player->TutorialManager.ShouldShowNameChangeDialog() || UILayers::Instance->IsShowingModalContent())
    return;
  m_timeToAskForName -= Clock::The().Dt;
  if (m_timeToAskForName > 0) return;
  m_timeToAskForName = mostTimeOfServer;
  ShowOwnNameDialog(true);
}

void HUD::CheckForOfflineReport() {
  if (LoadingScreen::Instance && LoadingScreen::Instance->IsLoadingScreenVisible()) return;
  if (std::exchange(OfflineReportDialog::IsPending, false)) Open<OfflineReportDialog>();
}

void HUD::OnUpdate() {
  CheckForChangeNameDialog();
  CheckForOfflineReport();
  UncoverSelected();
  if (IsTransitioning && ViewMessageUI::Instance) ViewMessageUI::Instance->Close();
  const BackgroundClickHandler* const touch = BackgroundClickHandler::Instance.Get();
  Root.SetAlpha((ViewMessageUI::Instance ? 0 : m_hudAlpha) *
                (1 - std::clamp(touch ? touch->HardTouchFactor : 0, 0.f, 1.f)));
}
