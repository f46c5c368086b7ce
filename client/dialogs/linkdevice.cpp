#include "client/dialogs/linkdevice.h"

#include "engine/platform/outside.h"
#include "engine/ui/field.h"
#include "engine/ui/stage.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/login.h"

N LinkDeviceDialog::View() {
  constexpr int longestCode = 15;
  const auto choose = [](std::string_view text, std::function<void()> click) {
    return btn(std::move(click), txt(text, "strong").wrap().align(0.5f).pad(30, 36)).frame("frame/button").tint("own");
  };
  N pages[NumPages];
  pages[FirstPage] = col(choose("TID_LINK_DEVICE_THIS_IS_OLD", [this] { OnThisIsOldDeviceClicked(); }),
                         choose("TID_LINK_DEVICE_THIS_IS_NEW", [this] {
                           SetActivePage(EnterCodePage);
                           Stage::The().Select(m_enterCodeInputField);
                         }));
  pages[PlatformSelectionPage] =
      col(choose("TID_LINK_DEVICE_TYPE_ANDROID", [this] { SetActivePage(LinkInfo); }),
          choose("TID_LINK_DEVICE_TYPE_OTHER", [this] { OnOtherDeviceTypeButtonClicked(); }));
  pages[LinkInfo] = col(txt("TID_LINK_DEVICE_SAME_TYPE_INFO").wrap());
  pages[ViewCodePage] = col(txt("TID_LINK_DEVICE_VIEW_CODE").wrap(),
                            txt("", "title").size(64).align(0.5f).name("code").as(m_viewCodeField),
                            txt("", "small").align(0.5f).as(m_secondsRemainingText));
  N input = field(longestCode).name("enter-code").as(m_enterCodeInputField);
  pages[EnterCodePage] = col(txt("TID_LINK_DEVICE_ENTER_CODE").wrap(),
                             input.on(Event::Submit, [this](const Pointer&) { OnSubmitCodeClicked(); }),
                             Button("TID_OK", "green", [this] { OnSubmitCodeClicked(); }).name("submit-code"));
  N all = stack();
  for (int i = 0; i < NumPages; ++i) all.add(pages[i].gap(20).as(m_pages[size_t(i)]));
  return Window("TID_SETTINGS_DLG_LINK_DEVICE", all.h(320).grow(),
                Button("TID_UI_BACK", "edge", [this] { OnBackButtonClicked(); }));
}

void LinkDeviceDialog::InitializeDialog() {
  Dialog::InitializeDialog();
  SetActivePage(m_page);
}

void LinkDeviceDialog::SetActivePage(Pages page) {
  m_page = page;
  for (int i = 0; i < NumPages; ++i) m_pages[size_t(i)].Show(i == page);
}

/// Only a games service could bring a game along without a code.
void LinkDeviceDialog::OnThisIsOldDeviceClicked() {
  if (TheOnly<GamesService>()->IsAvailable()) SetActivePage(PlatformSelectionPage);
  else OnOtherDeviceTypeButtonClicked();
}

/// Also when a code has expired: the one that shows can always be entered.
void LinkDeviceDialog::OnOtherDeviceTypeButtonClicked() {
  LogicMessageRequestNewLinkCode request;
  request.Platform = 1;
  ClientApplication::Instance->SendMessageToServer(request);
  SetCode("", 0);
  SetActivePage(ViewCodePage);
}

void LinkDeviceDialog::OnBackButtonClicked() {
  if (m_page == FirstPage) OnCancelled();
  else SetActivePage(m_page == LinkInfo ? PlatformSelectionPage : FirstPage);
}

/// In groups of four.
void LinkDeviceDialog::SetCode(std::string_view code, int secondsRemaining) {
  std::string text(code);
  for (const size_t place : {8, 4})
    if (text.size() > place) text.insert(place, " ");
  m_viewCodeField.SetText(text, Trust::None);
  m_secondsRemaining = secondsRemaining;
}

void LinkDeviceDialog::OnUpdate() {
  Dialog::OnUpdate();
  if (m_page != ViewCodePage) return;
  m_secondsRemaining -= Clock::The().Dt;
  if (m_secondsRemaining <= 0 && !m_viewCodeField.GetText().empty()) OnOtherDeviceTypeButtonClicked();
  m_secondsRemainingText.Show(m_secondsRemaining > 0);
  m_secondsRemainingText.SetText(Loc("TID_LINK_DEVICE_CODE_VALID", Duration(int(m_secondsRemaining))));
}

void LinkDeviceDialog::OnSubmitCodeClicked() const {
  LogicMessageLinkToDeviceWithCode message;
  for (const char c : m_enterCodeInputField.As<Field>()->GetText())
    if (c != ' ') message.Code += char(std::tolower(uint8_t(c)));
  ClientApplication::Instance->SendMessageToServer(message);
}
