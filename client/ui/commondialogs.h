#pragma once

#include "base/clock.h"
#include "client/ui/controls.h"
#include "client/ui/dialog.h"

// The small dialogs that serve the whole client, and the calls that open them.

/// Two answers side by side, equally wide.
N Answers(N no, N yes);

/// Yes or no.
class ConfirmDialog : public ModalDialogBase {
 public:
  using SimpleCallback = std::function<void()>;

  ConfirmDialog() { OnlyFadesUpright = true; }
  SimpleCallback OnDialogDestroyed;  // however it ended
  /// Whether it was asked the same in this very frame.
  bool IsJustAsking(std::string_view text) const { return m_askedAt == Clock::The().Now && m_question == text; }
  void InitConfirmDialog(std::string_view text, DialogConfirmCallback cb, SimpleCallback onNoPressed = nullptr,
                         std::string_view titleTextTID = "");

  N View() override;

 protected:
  bool IsFloatingDialog() const override { return false; }
  void DestroyDialog() override;

  Widget ToggleArea, ConfirmButton;

 private:
  void HandleNoButtonPress();

  SimpleCallback m_onNoPressed;
  Widget m_text;
  std::string m_question;
  double m_askedAt = -1;
};

/// The same; one can say yes only while a box is ticked.
class ConfirmDialogWithToggle : public ConfirmDialog {
 public:
  ConfirmDialogWithToggle() { ComesAtOnce = true; }
  void SetToggleText(std::string_view text) const { m_toggleText.SetText(text); }

 protected:
  void OnAwake() override;
  void OnUpdate() override;
  void InitializeDialog() override {}

 private:
  Ref<Checkbox> m_toggle;
  Widget m_toggleText;
};

/// A message with one button. Its callback hears of the end, also when the dialog is cancelled.
class SimpleDialog : public ModalDialogBase {
 public:
  /// Without a text id for it there is no button.
  void InitSimpleDialog(std::string_view title, std::string_view text, std::string_view buttonTID,
                        DialogConfirmCallback cb);

  N View() override;

 protected:
  bool IsFloatingDialog() const override { return false; }
  void HandleCancel() override;

 private:
  Widget m_text, m_confirm;
};

/// Asks for a name, and gives it to the callback.
class ChangeNameDialog : public ModalDialogBase {
 public:
  /// The text and the warning are final. Without a warning, its place is gone.
  void InitChangeNameDialog(std::string_view text, std::string_view warningText, std::string_view oldName,
                            int minLength, int maxLength, DialogConfirmCallback cb, bool allowCancel);

  N View() override;

 protected:
  bool IsFloatingDialog() const override { return false; }
  std::string GetConfirmParam() const override;
  void HandleCancel() override;

 private:
  bool HasName() const;
  void ConfirmName();

  int m_minLength = 1;
  std::string m_oldName;
  Widget m_warning, m_error, m_name, m_cancel;
};

// Questions. Texts are final, but for titles and buttons: those are ids.

SimpleDialog* ShowSimpleDialog(std::string_view title, std::string_view text, std::string_view buttonTextId = "",
                               ModalDialogBase::DialogConfirmCallback callback = nullptr,
                               bool surviveLevelTransition = false);
void ShowConfirmDialog(std::string_view text, ModalDialogBase::DialogConfirmCallback callback,
                       std::function<void()> cb_NoPressed = nullptr, std::function<void()> cb_destroyed = nullptr,
                       std::string_view titleTID = "", bool survivesAreaTransition = false);
void ShowNameChangeDialog(std::string_view text, std::string_view warningText, std::string_view oldName,
                          bool allowCancellation, ModalDialogBase::DialogConfirmCallback callback, int minLength,
                          int maxLength);
