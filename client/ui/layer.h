#pragma once

#include <array>

#include "engine/ui/panel.h"

class ModalDialogBase;

/// One of the layers on which every screen lives. Its last child lies on top.
class UILayer : public Panel {
 public:
  enum UILayerType {  // back to front
    UILayer_Background_NonInteractive,
    UILayer_Background,
    UILayer_Foreground_NonInteractive,
    UILayer_Foreground,
    UILayer_HUD,
    UILayer_HUDOverlay,
    UILayer_Chat,
    UILayer_TutorialHint,
    UILayer_FloatingDialog,  // used in landscape
    UILayer_BlockingModalDialog,
    UILayer_Popups,
    UILayer_Messages,
    UILayer_Topmost,
    NumLayers
  };

  explicit UILayer(UILayerType type) : Type(type) {}

  const UILayerType Type;

  /// Makes a screen here. What must close for it does.
  template <class Screen> Screen* AddObject(auto&&... arguments) {
    MakeRoom();
    return Make<Screen>(Root, std::forward<decltype(arguments)>(arguments)...);
  }

  std::vector<Widget> GetScreens() const;  // without the background, from the top down
  Widget GetTopScreen() const;             // of those that are not held back
  bool HasOpenChildren() const { return bool(GetTopScreen()); }
  void CloseLastChild();  // the back key
  void CloseAllPopups(bool keepInfoSection = false);
  /// With the popups goes the topmost dialog that can be cancelled.
  void CloseAllLayerModalDialogs();
  void OnLevelTransition();  // another star system is shown

  int GetNumModalChildren() const;
  ModalDialogBase* GetBottomModalDialog() const;
  void SetBackgroundAlpha(float alpha) const { m_modalBackground.SetAlpha(alpha); }

  N View() override;
  void OnUpdate() override;

 private:
  void MakeRoom();
  void HoldBack();
  void PlaceBackground();

  Widget m_modalBackground;  // dims what a blocking dialog keeps from being pressed
  std::vector<Widget> m_heldBack;
};

/// The stack of all layers.
class UILayers {
 public:
  /// On the current stage, over what is there.
  UILayers();
  ~UILayers();
  static inline UILayers* Instance = nullptr;

  /// The player chooses something in the star: dialogs that lay hidden wait until he has.
  bool IsStarNeeded = false;

  UILayer* GetUILayer(UILayer::UILayerType type) const { return m_layers[type].Get(); }
  UILayer& GetDialogLayer() const;
  /// The window has another shape: what is open goes where it would open now.
  void FollowShape() const;
  UILayer& GetBlockingLayer() const { return *GetUILayer(UILayer::UILayer_BlockingModalDialog); }
  void CloseAllPopups(bool keepInfoSection = false) const;
  /// Something else is to be seen: all go but those that must be answered, and the server's news.
  void CloseDialogs() const;
  bool IsShowingModalContent() const;
  /// The back key. False when nothing was open.
  bool CloseTopDialog() const;
  void OnLevelTransition() const;

 private:
  std::array<Ref<UILayer>, UILayer::NumLayers> m_layers;
};

/// Dialogs dock at the sides of a wide screen.
bool IsLandscape();
