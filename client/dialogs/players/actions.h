#pragma once

#include "client/ui/popup.h"
#include "logic/players/records.h"

/// What one can do with another player: it hangs from the row or the name that was pressed.
class PlayerActionsPopup : public PopupBase {
 public:
  LogicPlayerInfo PlayerInfo;
  enum Places { Elsewhere, AllianceChat, GlobalChat } OpenedFrom = Elsewhere;

  /// An action of the opener's own, which comes before the usual ones.
  void AddButton(std::string_view textId, std::function<void()> action, std::string_view tint = "edge");

  N View() override;
  void OnStart() override;

 private:
  Widget m_name, m_buttons;
};

/// Opens it with a press on a row, and closes it with the next one.
void ShowPlayerActions(PopupToggle& popup, const Widget& owner, const LogicPlayerInfo& player,
                       PlayerActionsPopup::Places from = PlayerActionsPopup::Elsewhere);
