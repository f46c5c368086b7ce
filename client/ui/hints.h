#pragma once

#include "client/ui/popup.h"

/// Shows hints over a dialog, which it dims. It is the last piece of the dialog's layout: WithHints(m_hints, Window(…))
class InfoPopupWithDim : public Panel {
 public:
  void ShowHintText(std::string_view text, std::string_view title);
  void ClosePopup(std::string_view title);  // if that is the one

  N View() override;
  void OnUpdate() override;

 private:
  Ref<StatInfoPopup> m_popup;
};
N WithHints(Ref<InfoPopupWithDim>& hints, N window);

/// A line of an info panel: a name, a value, and a hint for whoever presses it.
class StatItem : public Panel {
 public:
  Widget StatName, StatValue;
  Ref<InfoPopupWithDim> PopupContainer;
  void SetHintText(std::string_view text) { m_hintText = text; }
  void SetResourceIcon(int index);  // 0 credits, 1 hydrogen, 2 crystals, 3 fragments, else none

  N View() override;
  void OnUpdate() override;

 private:
  std::string m_hintText;
  Widget m_icon, m_hintMark;
};

/// Lets a piece tell what it is while the mouse is over it.
N WithTooltip(N piece, std::string_view text);
N WithTooltip(N piece, std::function<std::string()> text);  // as it is then
