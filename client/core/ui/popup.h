#pragma once

#include "client/core/ui/layer.h"
#include "client/core/ui/pieces.h"

/// A small panel at the control that asked for it. It follows its owner, and closes when that moves away, when another
/// one opens and when a dialog comes or goes. Its View is a Box.
class PopupBase : public Panel {
 public:
  Widget OwnerTransform;       // set by the opener. Without one, the popup stays where its View puts it
  bool IsInfoSection = false;  // it stays when others of its layer are closed for something small

  void ClosePopup();

  void OnStart() override;
  void OnUpdate() override { UpdatePosition(false); }

 protected:
  float m_FadeInTime = 0.05f;
  bool DisableVerticalMovement = false;

  template <class... Blocks> N Box(Blocks&&... blocks) { return Frame(col(std::forward<Blocks>(blocks)...).gap(16)); }
  virtual void UpdatePosition(bool initialPos);

 private:
  static N Frame(N content);
  Routine Slide(bool isOut);
  void Place(vec2 position);

  Ref<RunningRoutine> m_fadeInRoutine;
  bool m_closing = false;
  float m_origPopupPosY = 0, m_yOffset = 0;
  vec2 m_position;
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

/// Shows hints over a dialog, which it dims. A dialog puts it behind its last block.
class InfoPopupWithDim : public Panel {
 public:
  void ShowHintText(std::string_view text, std::string_view title);
  void ClosePopup(std::string_view title);  // if that is the one

  N View() override;
  void OnUpdate() override;

 private:
  Ref<StatInfoPopup> m_popup;
};

/// A line of an info panel: a name, a value that may refresh itself, and a hint for whoever presses it.
class StatItem : public Panel {
 public:
  Widget StatName, StatValue;
  Ref<InfoPopupWithDim> PopupContainer;
  std::function<std::string()> RefreshValueFunc;  // is asked twice a second
  void SetHintText(std::string_view text);
  void SetResourceIcon(int index);  // credits, hydrogen, crystals

  N View() override;
  void OnUpdate() override;

 private:
  void OnButtonPressed();

  std::string m_hintText;
  float m_refreshTimer = 0;
  Widget m_icon;
};

/// Makes a piece of a layout tell the mouse what it is.
N WithTooltip(N piece, std::string_view text);
