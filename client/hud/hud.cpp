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

/// The tutorial asks a new player for his name, once he has seen what it is for.
void HUD::CheckForChangeNameDialog() {
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!player || m_shownNameChangeDialog || !player->TutorialManager.ShouldShowNameChangeDialog() ||
      UILayers::Instance->IsShowingModalContent())
    return;
  m_shownNameChangeDialog = true;
  ShowOwnNameDialog(true);
}

void HUD::CheckForOfflineReport() {
  if (LoadingScreen::Instance && LoadingScreen::Instance->IsLoadingScreenVisible()) return;
  if (std::exchange(OfflineReportDialog::IsPending, false)) Toggle<OfflineReportDialog>();
}

void HUD::OnUpdate() {
  CheckForChangeNameDialog();
  CheckForOfflineReport();
  if (IsTransitioning && ViewMessageUI::Instance) ViewMessageUI::Instance->Close();
  const BackgroundClickHandler* const touch = BackgroundClickHandler::Instance.Get();
  const float alpha =
      (ViewMessageUI::Instance ? 0 : m_hudAlpha) * (1 - std::clamp(touch ? touch->HardTouchFactor : 0, 0.f, 1.f));
  Root.SetAlpha(alpha);
  Root.SetTouchable(alpha > 0);
}
