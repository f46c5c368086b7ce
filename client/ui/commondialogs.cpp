#include "client/ui/commondialogs.h"

#include "client/ui/layer.h"
#include "client/ui/sounds.h"
#include "engine/ui/field.h"
#include "engine/ui/stage.h"
#include "logic/core/text.h"
#include "logic/players/names.h"

static std::string GetTitle(std::string_view id) { return Loc(id.empty() ? "TID_CONFIRM_DLG_TITLE" : id); }

N Answers(N no, N yes) { return row(no.w(0).grow(), yes.w(0).grow()).gap(16); }

// Yes or no

N ConfirmDialog::View() {
  N no = Button("TID_UI_NO", "edge", [this] { HandleNoButtonPress(); }).name("no");
  N yes = Button("TID_UI_YES", "green", [this] { OnConfirm(); }).name("yes").as(ConfirmButton);
  return Window("", txt().wrap().pad(0, 12).as(m_text), row().gap(20).off().as(ToggleArea),
                Answers(std::move(no), std::move(yes)));
}

void ConfirmDialog::InitConfirmDialog(std::string_view text, DialogConfirmCallback cb, SimpleCallback onNoPressed,
                                      std::string_view titleTextTID) {
  TitleField.SetText(GetTitle(titleTextTID));
  m_text.SetText(text);
  m_question = text;
  m_askedAt = Clock::The().Now;
  OnDialogConfirm = std::move(cb);
  m_onNoPressed = std::move(onNoPressed);
}

void ConfirmDialog::HandleNoButtonPress() {
  if (!Closing && m_onNoPressed) m_onNoPressed();
  OnCancelled();
}

void ConfirmDialog::DestroyDialog() {
  ModalDialogBase::DestroyDialog();
  if (OnDialogDestroyed) OnDialogDestroyed();
}

void ConfirmDialogWithToggle::OnUpdate() {
  ConfirmDialog::OnUpdate();
  ConfirmButton.Show(m_toggle->IsChecked());
}

void ConfirmDialogWithToggle::OnAwake() {
  ConfirmDialog::OnAwake();
  ToggleArea.Show(true);
  m_toggle = Make<Checkbox>(ToggleArea);
  const auto toggle = [this](const Pointer&) { m_toggle->Root.Tell(Event::Click); };
  m_toggleText = Add(ToggleArea, txt("", "strong").wrap().grow().on(Event::Click, toggle));
}

// Messages

N SimpleDialog::View() {
  return Window("", LinkText(m_text).pad(0, 12),
                Button("TID_OK", "own", [this] { OnConfirm(); }).as(m_confirm).name("confirm"));
}

void SimpleDialog::InitSimpleDialog(std::string_view title, std::string_view text, std::string_view buttonTID,
                                    DialogConfirmCallback cb) {
  TitleField.SetText(title);
  m_text.SetText(text);
  m_confirm.Show(!buttonTID.empty());
  SetButtonText(m_confirm, buttonTID);
  OnDialogConfirm = std::move(cb);
}

void SimpleDialog::HandleCancel() {
  if (OnDialogConfirm) OnDialogConfirm("");
}

// Names

N ChangeNameDialog::View() {
  N no = Button("TID_UI_CANCEL", "edge", [this] { OnCancelled(); }).w(0).grow().as(m_cancel);
  N yes = Button("TID_OK", "green", [this] { ConfirmName(); }).w(0).grow().name("confirm");
  N name = field(0)
               .name("name")
               .as(m_name)
               .on(Event::Submit, [this](const Pointer&) { ConfirmName(); })
               .on(Event::Change, [this](const Pointer&) { m_error.Show(false); });
  N error = txt("TID_ERROR_NAME_TOO_SHORT", "small").ink("RedPreset_Light").wrap().off().as(m_error);
  return Window("", std::move(name), txt("", "small").wrap().as(m_warning), std::move(error),
                row(std::move(no), std::move(yes)).gap(16));
}

void ChangeNameDialog::InitChangeNameDialog(std::string_view text, std::string_view warningText,
                                            std::string_view oldName, int minLength, int maxLength,
                                            DialogConfirmCallback cb, bool allowCancel) {
  m_minLength = minLength;
  m_oldName = oldName;
  SurviveLevelTransitions = PreventCancellation = !allowCancel;
  TitleField.SetText(text);
  m_warning.SetText(warningText);
  m_warning.Show(!warningText.empty());
  m_name.As<Field>()->Limit = maxLength;
  m_name.As<Field>()->SetText(oldName);
  OnDialogConfirm = std::move(cb);
  m_cancel.Show(allowCancel);
  CloseButton.Show(allowCancel);
  Stage::The().Select(m_name);  // to be typed over at once
  m_name.As<Field>()->SelectAll();
}

void ChangeNameDialog::ConfirmName() {
  if (HasName()) return OnConfirm();
  m_error.Show(true);
  SFXManager::OnError();
}

/// Much of the game waits for a new player's name: who leaves with the back key keeps the one that is suggested.
void ChangeNameDialog::HandleCancel() {
  if (PreventCancellation && OnDialogConfirm) OnDialogConfirm(HasName() ? GetConfirmParam() : m_oldName);
}

std::string ChangeNameDialog::GetConfirmParam() const { return std::string(TrimName(m_name.As<Field>()->GetText())); }

bool ChangeNameDialog::HasName() const { return GetUtf16Length(GetConfirmParam()) >= m_minLength; }

// The calls that open them

using DialogConfirmCallback = ModalDialogBase::DialogConfirmCallback;

SimpleDialog* ShowSimpleDialog(std::string_view title, std::string_view text, std::string_view buttonTextId,
                               DialogConfirmCallback callback, bool surviveLevelTransition) {
  SimpleDialog* const dialog = UILayers::Instance->GetBlockingLayer().AddObject<SimpleDialog>();
  dialog->InitSimpleDialog(title, text, buttonTextId, std::move(callback));
  dialog->SurviveLevelTransitions = surviveLevelTransition;
  return dialog;
}

/// What several ships ask that are sent together, the player answers once.
static bool JoinQuestion(std::string_view text, const DialogConfirmCallback& callback) {
  auto* const open = UILayers::Instance->GetBlockingLayer().GetTopScreen().As<ConfirmDialog>();
  if (!open || !open->IsJustAsking(text)) return false;
  open->OnDialogConfirm = [first = open->OnDialogConfirm, callback](std::string_view answer) {
    first(answer);
    callback(answer);
  };
  return true;
}

void ShowConfirmDialog(std::string_view text, DialogConfirmCallback callback, std::function<void()> cb_NoPressed,
                       std::function<void()> cb_destroyed, std::string_view titleTID, bool survivesAreaTransition) {
  if (!cb_NoPressed && !cb_destroyed && JoinQuestion(text, callback)) return;
  ConfirmDialog* const dialog = UILayers::Instance->GetBlockingLayer().AddObject<ConfirmDialog>();
  dialog->InitConfirmDialog(text, std::move(callback), std::move(cb_NoPressed), titleTID);
  dialog->OnDialogDestroyed = std::move(cb_destroyed);
  dialog->SurviveLevelTransitions = survivesAreaTransition;
}

void ShowNameChangeDialog(std::string_view text, std::string_view warningText, std::string_view oldName,
                          bool allowCancellation, DialogConfirmCallback callback, int minLength, int maxLength) {
  UILayers::Instance->GetBlockingLayer().AddObject<ChangeNameDialog>()->InitChangeNameDialog(
      text, warningText, oldName, minLength, maxLength, std::move(callback), allowCancellation);
}
