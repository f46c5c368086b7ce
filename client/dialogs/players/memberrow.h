#pragma once

#include "client/dialogs/players/playerlevel.h"
#include "client/ui/popup.h"
#include "logic/players/alliance/alliance.h"

std::string_view GetAllianceRoleDescription(AllianceMemberRole role);  // a text id
std::string_view GetAllianceRoleImage(AllianceMemberRole role);

/// A member of an alliance, in a list of its members. A press shows what can be done with him.
class AllianceMemberItem : public Panel {
 public:
  /// The counter and the cap tell who of the list can still take part in a white star; each such row counts one on.
  virtual void SetElement(int index, const LogicAllianceMember& entry, int& whiteStarParticipantCounter,
                          int whiteStarCap);

  N View() override;

 protected:
  LogicAllianceMember m_entry;
  Ref<PlayerLevelIndicator> m_level;
  Widget m_position, m_role, m_name, m_whiteStar, m_influence;

 private:
  PopupToggle m_actions;
};
