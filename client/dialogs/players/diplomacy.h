#pragma once

#include "client/dialogs/players/graph.h"
#include "client/dialogs/players/playerlevel.h"
#include "client/ui/dialog.h"
#include "client/ui/lists.h"

class LogicSpaceBuilding;

/// What one of the player's diplomacy buildings does: the link that it holds, else the requests for one, else with whom
/// there could be one. It follows what the server tells.
class DiplomacyLinkDialog : public Dialog<DiplomacyLinkDialog> {
 public:
  void Show(const LogicSpaceBuilding& building);
  bool IsAbout(const LogicGameObject& building) const;
  void ReceiveRecommendedPlayersList(const std::vector<LogicPlayerInfo>& players);

  /// How messages name the building that is open.
  uint8_t GetBuildingIndex() const;

  N View() override;
  void OnUpdate() override;

 private:
  enum Areas { NoArea, LinkArea, RequestsArea, NoDiplomacyArea, NumAreas };
  Areas FindArea(const LogicSpaceBuilding& building) const;
  N LinkView();

  void RefreshExistingLinkDisplay(int64_t partnerId);
  void RefreshIncomingAndOutgoingDisplay();
  void OnEndRelationsClicked() const;

  int m_buildingId = -1;
  Areas m_area = NoArea;
  Widget m_areas[NumAreas];

  // The link
  LogicPlayerInfo m_partner;
  PopupToggle m_actions;
  Ref<PlayerLevelIndicator> m_partnerLevel;
  Widget m_partnerStrip, m_partnerName, m_duration, m_totalCredits;
  Ref<Timegraph2> m_income;

  // The players in the lists
  Ref<ScrollArea2> m_incoming, m_recommended;
  Widget m_line, m_outgoing, m_nobody;
  std::vector<int64_t> m_incomingIds, m_outgoingIds;
};
