#pragma once

#include "client/ui/layer.h"
#include "client/ui/pieces.h"

/// A small panel at the control that asked for it. It hangs from its owner and follows it, and closes when that moves
/// away, when another one opens and when a dialog comes or goes. Its View is a Box.
class PopupBase : public Panel {
 public:
  Widget OwnerTransform;       // set by the opener. Without one, the popup stays where its View puts it
  bool IsInfoSection = false;  // it stays when others of its layer have to go for something small

  void ClosePopup();

 protected:
  template <class... Blocks> N Box(float width, Blocks&&... blocks) {
    return Frame(width, col(std::forward<Blocks>(blocks)...).gap(12));
  }
  /// The middle of its top, in units.
  virtual vec2 FindPlace() const;

  void OnStart() override;
  void OnUpdate() override;

 private:
  static N Frame(float width, N content);
  void Slide(bool isOut);

  Ref<RunningRoutine> m_slide;
  bool m_isShown = false, m_hasOwner = false, m_closing = false;
  float m_origPopupPosY = 0, m_offset = 0;
};

/// The popup of a control: the first press opens it, the second closes it.
struct PopupToggle {
  Ref<PopupBase> Open;

  /// `fill` gets a new popup.
  template <class Popup> void Press(const Widget& owner, auto fill) {
    if (PopupBase* const open = std::exchange(Open, nullptr).Get()) return open->ClosePopup();
    Popup* const popup = UILayers::Instance->GetUILayer(UILayer::UILayer_Popups)->template AddObject<Popup>();
    popup->OwnerTransform = owner;
    fill(*popup);
    Open = popup;
  }
};

/// A text that explains something.
class SimplePopup : public PopupBase {
 public:
  Widget Text;
  N View() override;
};

/// The same with a title. A press closes it.
class StatInfoPopup : public PopupBase {
 public:
  Widget Title, DescriptionText;
  N View() override;
};

/// What players are told before the servers rest.
class MaintenanceInfoPopup : public PopupBase {
 public:
  N View() override;
};
