#include "client/hud/shareview.h"

#include "client/hud/hud.h"
#include "client/player/queries.h"
#include "client/ui/pieces.h"
#include "client/view/star.h"
#include "client/view/touch/camera.h"
#include "engine/ui/field.h"
#include "logic/core/datatables.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/simulation.h"

N ShareViewUI::View() {
  N cancel = Button("TID_UI_CANCEL", "edge", [this] { CloseSharedViewUI(); }).w(0).grow();
  N submit = Button("TID_UI_SHARE", "green", [this] { OnSubmitClicked(); }).w(0).grow();
  N message = field(Globals().MaxShareViewMessageLength).as(m_message).name("message");
  N window = col(std::move(message), row(std::move(cancel), std::move(submit)).gap(16)).gap(16).pad(24).solid();
  return window.frame("frame/panel").place({{0.5f, 0}, {0.5f, 0}, {0.5f, 0}, {0, 32}, {1016, 0}});
}

void ShareViewUI::OnAwake() {
  Instance = this;
  m_message.As<Field>()->SetText(Loc("TID_SHARE_VIEW_DEFAULT_MSG"));
  if (HUD::Instance) HUD::Instance->SetHUDAlpha(0);
}

void ShareViewUI::OnDestroy() {
  if (HUD::Instance) HUD::Instance->SetHUDAlpha(1);
}

void ShareViewUI::OnSubmitClicked() {
  if (const LogicSolarSystem* const ss = CurrentSolarSystem()) {
    LogicMessageShareStarSystemView request;
    request.SolarSystemId = ss->SolarSystemID;
    request.EncodedCameraPosZoom = SolarSystemCamera::Instance->GetEncodedPositionAndZoom();
    request.ShareMessage = m_message.As<Field>()->GetText();
    ClientApplication::Instance->SendMessageToServer(request);
  }
  CloseSharedViewUI();
}

N SupernovaWarning::View() { return N().frame("frame/supernova").touchable(false).alpha(0); }
void SupernovaWarning::OnUpdate() { Root.SetAlpha(IsSupernovaImminent()); }
