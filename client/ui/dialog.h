#pragma once

#include "client/ui/layer.h"
#include "client/ui/pieces.h"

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
  Widget CloseButton;

  // An answer counts once: a closing dialog hears no other.
  void OnConfirm();
  void OnCancelled();
  virtual void OnBackButtonPressed() { OnCancelled(); }
  void FadeOut();

  virtual bool IsFloatingDialog() const { return true; }  // it docks at a side in landscape

  /// How high the open tutorial panel is to which dialogs give way. The panel sets it.
  static inline float TutorialPanelHeight = 0;

 protected:
  virtual std::string GetConfirmParam() const { return ""; }
  virtual bool SlideFromLeftInLandscapeMode() const { return true; }
  virtual void InitializeDialog();                        // before its first frame; the opener has filled its fields
  virtual void DestroyDialog();
  virtual void HandleCancel() {}

  void OnAwake() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDestroy() override { DestroyDialog(); }

  bool ComesAtOnce = false;                       // it neither slides nor fades in
  bool OnlyFadesUpright = false;                  // and does not give way
  float TutorialVerticalOffsetFactor = 0.75f;     // of the panel's height
  bool ScaleVerticallyToFitWithTutorial = false;  // it shrinks in place of moving
  Widget TitleField;

  /// The frame with a title and a way out, and below each other what the dialog holds.
  template <class... Blocks> N Window(std::string_view title, Blocks&&... blocks) {
    return Frame(title, col(std::forward<Blocks>(blocks)...).gap(16));
  }

 private:
  N Frame(std::string_view title, N content);
  Place Dock() const;
  Place GiveWayToTutorial();
  void Slide(bool isOut);
  void SetAlpha(float alpha, bool isForFadeOut) const;

  Place m_basePlace;
  float m_offset = 0;  // from there: down, or to the side in landscape
  Spring m_tutorialYOffset;
  Ref<RunningRoutine> m_slide;
  bool m_isFadingOut = false;
};

/// A dialog of which at most one is open.
template <class T> class Dialog : public ModalDialogBase {
 public:
  static inline Ref<T> Instance;

 protected:
  void OnAwake() override {
    if (Instance) Instance->OnCancelled();
    Instance = static_cast<T*>(this);
    ModalDialogBase::OnAwake();
  }
};

/// The dialog of a class, unless it is closed already.
template <class T> T* GetOpen() {
  T* const dialog = T::Instance.Get();
  return dialog && !dialog->Closing ? dialog : nullptr;
}

/// What hides it, if anything does: dialogs lie on one another, and each can be open without being seen.
ModalDialogBase* FindDialogOver(const ModalDialogBase& dialog);
/// The topmost in a layer that hides a place, of those above `lowest`.
ModalDialogBase* FindDialogOver(const Rect& place, const Widget& layer, const Widget& lowest = {});

/// Opens such a dialog, in place of one that is about something else. Its Show gets what it is about.
template <class T> void Open(auto&&... about) {
  T* const dialog = UILayers::Instance->GetDialogLayer().template AddObject<T>();
  if constexpr (sizeof...(about) > 0) dialog->Show(std::forward<decltype(about)>(about)...);
}

/// What a button does that opens such a dialog: a second press closes it, once it is seen.
template <class T> void Toggle(auto&&... about) {
  T* const open = GetOpen<T>();
  if (!open || !open->Root.Shown() || FindDialogOver(*open)) return Open<T>(std::forward<decltype(about)>(about)...);
  if (!open->Opening) open->OnCancelled();
}
