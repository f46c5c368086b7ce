#pragma once

#include "client/dialogs/players/badge.h"
#include "client/ui/dialog.h"
#include "client/ui/lists.h"
#include "client/ui/pagebeside.h"
#include "logic/players/alliance/alliance.h"

/// An alliance: what it has achieved, who may join, and its members. Beside it lie what its levels bring and how its
/// white stars ended.
class AllianceInfoPage : public Panel {
 public:
  AllianceInfoPage(int64_t allianceId, bool canGoBack) : AllianceId(allianceId), m_canGoBack(canGoBack) {}

  const int64_t AllianceId;

  void OnAllianceDataReceived(const LogicAlliance& alliance);

  N View() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  bool IsOwn() const;
  N HeadView();
  N RulesView();
  N ButtonsView();
  void ShowMembers();
  void ShowLevels();
  void ShowHistory();

  const bool m_canGoBack;
  LogicAlliance m_alliance;
  PageBeside m_pages;
  Widget m_waiting, m_ended, m_content, m_besideTitle;
  Ref<CorporationBadge> m_badge;
  Ref<ScrollArea2> m_descriptionArea, m_members, m_beside;
  Widget m_name, m_level, m_influence, m_relics, m_relicsArea, m_eventScore, m_eventScoreArea;
  Widget m_description, m_joinType, m_region, m_minInfluence, m_wins, m_history, m_historyArrow, m_numMembers;
  Widget m_join, m_leave, m_message, m_edit;
};

/// What a level of an alliance brings, beside the level before.
class AllianceLevelInfoItem : public Panel {
 public:
  void InitForLevel(int level, const LogicAllianceHeader& alliance);

  N View() override;

 private:
  Ref<CorporationBadge> m_badge;
  Widget m_stats, m_relicsArea, m_relics, m_relicsBar;
};

/// How a white star has ended.
class WhiteStarHistoricResultItem : public Panel {
 public:
  void SetHistoryItem(const LogicWhiteStarHistoricResult& result);

  N View() override;

 private:
  int64_t m_replay = 0;
  Ref<CorporationBadge> m_badge1, m_badge2;
  Widget m_name1, m_name2, m_score1, m_score2, m_age, m_viewReplay;
};

/// A message to the inboxes of all members.
class SendAllianceMessageDialog : public Dialog<SendAllianceMessageDialog> {
 public:
  N View() override;
  void InitializeDialog() override;

 private:
  void OnSendMessage();

  Widget m_message;
};
