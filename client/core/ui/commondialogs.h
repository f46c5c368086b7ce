#pragma once

#include "client/core/ui/dialog.h"
#include "engine/ui/field.h"

// The small dialogs that serve the whole client. Their openers fill them; the HUD's launchers open most of them.

/// Yes or no.
class ConfirmDialog : public ModalDialogBase {
 public:
  using SimpleCallback = std::function<void()>;

  SimpleCallback OnDialogDestroyed;  // however it ended
  void InitConfirmDialog(std::string_view text, DialogConfirmCallback cb, SimpleCallback onNoPressed = nullptr,
                         std::string_view titleTextTID = "");

  N View() override;
  void OnUpdate() override {}  // it stands still for the tutorial
  bool IsFloatingDialog() const override { return false; }
  void DestroyDialog() override;

 protected:
  Widget TextField, ConfirmButton;

 private:
  void HandleNoButtonPress();

  SimpleCallback m_onNoPressed;
};

/// The same; "yes" shows only while a box is ticked.
class ConfirmDialogWithToggle : public ConfirmDialog {
 public:
  void SetToggleText(std::string_view text) { m_toggleText.SetText(text); }

  N View() override;
  void OnUpdate() override;

 private:
  Ref<class Checkbox> m_toggle;
  Widget m_toggleText;
};

/// Asks before credits, hydrogen or crystals are spent, and tells how long it takes.
class ConfirmCurrencySpendDialog : public ModalDialogBase {
 public:
  void InitConfirmDialog(int resourceType, int resourceAmount, int timeInSeconds, std::string_view text,
                         DialogConfirmCallback cb, std::string_view titleTextTID = "");

  N View() override;
  bool IsFloatingDialog() const override { return false; }

 private:
  Widget m_text, m_logo, m_amount, m_time, m_confirm;
};

/// A message with one button. Its callback hears of the end, also when the dialog is cancelled.
class SimpleDialog : public ModalDialogBase {
 public:
  void InitSimpleDialog(std::string_view title, std::string_view text, std::string_view buttonTID,
                        DialogConfirmCallback cb);
  void HideCloseButton() { CloseButton.Show(false); }

  N View() override;
  bool IsFloatingDialog() const override { return false; }
  void HandleCancel() override;

 private:
  Widget m_text, m_confirm;
};

/// Asks for a name, and gives it to the callback.
class ChangeNameDialog : public ModalDialogBase {
 public:
  void InitChangeNameDialog(std::string_view text, std::string_view warningText, std::string_view oldName,
                            int maxLength, DialogConfirmCallback cb, bool allowCancel);

  N View() override;
  bool IsFloatingDialog() const override { return false; }
  std::string GetConfirmParam() const override;

 private:
  Widget m_text, m_warning, m_name, m_cancel;
};

/// Everybody who made the game, rolling by.
class CreditsScreenDialog : public ModalDialogBase {
 public:
  N View() override;
  bool IsFloatingDialog() const override { return false; }
  void InitializeDialog() override;
  void OnUpdate() override;

 private:
  Widget m_lines;
  float m_scrolled = 0;
};
