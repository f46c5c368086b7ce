#pragma once

#include "client/core/ui/layer.h"
#include "client/core/ui/pieces.h"

/// The base of every dialog: how it comes, gives way to the tutorial, is answered once, and goes. Its View is a Window.
class ModalDialogBase : public Panel {
 public:
  using DialogConfirmCallback = std::function<void(std::string_view param)>;

  // Set by the opener
  DialogConfirmCallback OnDialogConfirm;
  bool PreventCancellation = false;      // by a press beside it
  bool SurviveLevelTransitions = false;  // it stays when another star system is shown
  bool SkipCloseSound = false;

  bool Opening = true, Closing = false;

  // An answer counts once: a closing dialog hears no other.
  void OnConfirm();
  void OnCancelled();
  virtual void OnBackButtonPressed() { OnCancelled(); }
  void FadeOut();

  /// In landscape, points at the object that the dialog is about. Without an object it points at nothing.
  void CreateHighlighter(const ClientObject* object);

  virtual std::string GetConfirmParam() const { return ""; }
  virtual bool SlideFromLeftInLandscapeMode() const { return true; }
  virtual bool IsFloatingDialog() const { return true; }  // it docks at the side in landscape
  virtual void InitializeDialog();                        // before its first frame; the opener has filled its fields
  virtual void DestroyDialog();
  virtual void HandleCancel() {}

  void OnAwake() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDestroy() override { DestroyDialog(); }

  /// How high the open tutorial panel is to which dialogs give way. It sets this itself.
  static inline float TutorialPanelHeight = 0;

 protected:
  float m_FadeInTime = 0.09f, m_HorizFadeInTime = 0.1f;  // 0: it comes and goes at once
  float TutorialVerticalOffsetFactor = 0.75f;            // of the panel's height
  bool ScaleVerticallyToFitWithTutorial = false;         // it shrinks in place of moving
  Widget TitleField, CloseButton;

  /// The frame with a title and a way out, and below each other what the dialog holds.
  template <class... Blocks> N Window(std::string_view title, Blocks&&... blocks) {
    return Frame(title, col(std::forward<Blocks>(blocks)...).gap(16));
  }

 private:
  friend class DialogHighlighter;
  N Frame(std::string_view title, N content);
  Routine Slide(bool isOut);
  void SetAlpha(float alpha, bool isForFadeOut);
  void Dock();
  void GiveWayToTutorial();

  Place m_basePlace;
  Spring m_tutorialYOffset;
  float m_yOffset = 0, m_slideAlpha = 0;
  Widget m_highlighter;
};

/// A dialog of which at most one is open.
template <class T> class Dialog : public ModalDialogBase {
 public:
  static inline Ref<T> Instance;

  void OnAwake() override {
    if (Instance) Instance->OnCancelled();
    Instance = static_cast<T*>(this);
    ModalDialogBase::OnAwake();
  }
};

/// What a button does that opens such a dialog: a second press closes it. `fill` gets the new one.
template <class T> void Toggle(auto fill) {
  T* const open = T::Instance.Get();
  if (!open || open->Closing) fill(*UILayers::Instance->GetDialogLayer().template AddObject<T>());
  else if (!open->Opening) open->OnCancelled();
}
template <class T> void Toggle() {
  Toggle<T>([](T&) {});
}
