#include "client/hud/hud.h"

#include "client/hud/topbar.h"
#include "client/player/queries.h"
#include "client/ui/pieces.h"
#include "client/ui/sounds.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/login.h"

N HUD::View() {
  constexpr vec2 top{0.5f, 1};
  N prompt = row(txt("", "strong").as(m_promptText).wrap().grow(),
                 Button("TID_UI_CANCEL", "RedPreset", [this] { OnCancelPlacementButtonClicked(); }).w(220));
  return stack(
      Build<TopBar>(),
      prompt.gap(24).pad(28, 20).frame("frame/panel").place({top, top, top, {0, -150}, {980, 0}}).off().as(m_prompt));
}

/// The tutorial asks a new player for his name, once he has seen what it is for.
void HUD::CheckForChangeNameDialog() {
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!player || m_shownNameChangeDialog || !player->TutorialManager.ShouldShowNameChangeDialog() ||
      UILayers::Instance->IsShowingModalContent())
    return;
  m_shownNameChangeDialog = true;
  const auto send = [](std::string_view name) {
    LogicMessageChangePlayerName request;
    request.RequestedName = name;
    ClientApplication::Instance->SendMessageToServer(request);
  };
  ShowNameChangeDialog(Loc("TID_CHANGE_NAME_PROMPT"), "", player->Name, false, send, Globals().MaxPlayerNameLength);
}

void HUD::OnUpdate() {
  CheckForChangeNameDialog();
  if (m_placement) {
    m_placement->Update();
    m_promptText.SetText(m_placement->GetPrompt());
  }
  const float alpha = m_hudAlpha * (1 - std::clamp(HardTouchFactor, 0.f, 1.f));
  Root.SetAlpha(alpha);
  Root.SetTouchable(alpha > 0);
}

void HUD::OnPlayerLevelUp() { SFXManager::OnLevelUp(); }
