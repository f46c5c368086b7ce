#include "client/dialogs/chat/viewmessage.h"

#include "client/player/queries.h"
#include "client/ui/freeroom.h"
#include "client/ui/pieces.h"
#include "client/view/touch/camera.h"
#include "client/view/units.h"
#include "engine/ui/field.h"
#include "engine/ui/stage.h"
#include "logic/core/datatables.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/simulation.h"

N ViewMessageUI::View() {
  N cancel = Button("TID_UI_CANCEL", "edge", [this] { Close(); }).w(0).grow();
  N submit = Button(m_submit, "green", [this] { OnSubmitClicked(); }).w(0).grow();
  N message = field(Globals().MaxShareViewMessageLength).as(m_message).name("message");
  N window = col(std::move(message), row(std::move(cancel), std::move(submit)).gap(16)).gap(16).pad(24).solid();
  return window.frame("frame/panel").place({{}, {}, {}, {}, {1016, 0}}).as(m_window);
}

void ViewMessageUI::OnAwake() {
  Instance = this;
  m_message.As<Field>()->SetText(Loc(m_text));
}

void ViewMessageUI::OnUpdate() {
  Place place = m_window.GetPlace();
  place.Position = FreeRoom(Rank::Bar, place.Size.x).lo;
  m_window.SetPlace(place);
  TakeRoom(m_window, Edge::Bottom, Rank::Bar);
}

void ViewMessageUI::OnSubmitClicked() {
  if (const LogicSolarSystem* const star = CurrentSolarSystem()) Send(*star, m_message.As<Field>()->GetText());
  Close();
}

void ShareViewUI::Send(const LogicSolarSystem& star, const std::string& message) {
  LogicMessageShareStarSystemView request;
  request.SolarSystemId = star.SolarSystemID;
  request.EncodedCameraPosZoom = SolarSystemCamera::Instance->GetEncodedPositionAndZoom();
  request.ShareMessage = message;
  ClientApplication::Instance->SendMessageToServer(request);
}

/// With a sign where the mark will be.
N PingUI::View() {
  constexpr vec2 middle{0.5f, 0.5f};
  return stack(ViewMessageUI::View(),
               img("TargetHighlight", 120).tint("cyan").place({middle, middle, middle, {}, {120, 120}}));
}

/// Whoever has a message of his own need not delete ours.
void PingUI::OnUpdate() {
  ViewMessageUI::OnUpdate();
  if (!Globals().ClearInputFocusOnPingUI || m_focusEventSent || Stage::The().Selected != m_message) return;
  m_focusEventSent = true;
  m_message.As<Field>()->SetText("");
}

void PingUI::Send(const LogicSolarSystem& star, const std::string& message) {
  LogicMessageSendPing request;
  request.StarID = star.SolarSystemID;
  request.Position = ToLogic(SolarSystemCamera::Instance->GetCameraPosition());
  request.Message = message;
  ClientApplication::Instance->SendMessageToServer(request);
}
