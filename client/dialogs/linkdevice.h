#pragma once

#include <array>

#include "client/ui/dialog.h"

/// Takes the player's game to another device: the old one shows a code, and the new one asks for it.
class LinkDeviceDialog : public Dialog<LinkDeviceDialog> {
 public:
  /// From the server, while this is open.
  void SetCode(std::string_view code, int secondsRemaining);

  N View() override;
  void OnUpdate() override;

 protected:
  bool SlideFromLeftInLandscapeMode() const override { return false; }
  void InitializeDialog() override;

 private:
  enum Pages { FirstPage, PlatformSelectionPage, LinkInfo, ViewCodePage, EnterCodePage, NumPages };
  void SetActivePage(Pages page);

  void OnThisIsOldDeviceClicked();
  void OnOtherDeviceTypeButtonClicked();
  void OnSubmitCodeClicked() const;
  void OnBackButtonClicked();

  Pages m_page = FirstPage;
  std::array<Widget, NumPages> m_pages;
  Widget m_viewCodeField, m_secondsRemainingText, m_enterCodeInputField;
  double m_secondsRemaining = 0;
};
