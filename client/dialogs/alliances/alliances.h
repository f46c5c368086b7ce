#pragma once

#include "client/dialogs/players/badge.h"
#include "client/ui/dialog.h"
#include "client/ui/tabs.h"

struct LogicAllianceHeader;
class LogicAlliance;

/// Where a player finds, founds and looks after alliances. On each of its tabs a page can open another one over itself,
/// which leads back.
class AlliancesDialog : public Dialog<AlliancesDialog> {
 public:
  void Show(int64_t allianceId) { m_startingAllianceId = allianceId; }

  void ShowTab(int tab) const { m_tabs->SetCurrentPage(tab); }

  // Over the page on show
  void ShowAllianceFromSearchResult(int64_t allianceId);
  void ShowEditAlliance(const LogicAlliance& alliance);
  void GoBack();

  /// Nobody is in it when it has ended.
  void OnAllianceDataReceived(int64_t allianceId, const LogicAlliance& alliance);
  void OnRecommendedAlliancesReceived(const std::vector<LogicAllianceHeader>& alliances);
  void OnSearchResultsRetrieved(const std::vector<LogicAllianceHeader>& alliances);

  N View() override;
  void OnUpdate() override;

 protected:
  void InitializeDialog() override;

 private:
  Widget OpenPage();
  void ShowPages();
  template <class Page> void ForEach(auto tell) const;

  int64_t m_startingAllianceId = 0;  // 0 = the player's own, if he has one
  int64_t m_ownAllianceId = 0;       // for which the pages were made
  Ref<TabContainer> m_tabs;
  Widget m_content;
};

/// Whether the player has the level for one. If not, he is told.
bool MayHaveAlliance();

/// The way back, above a page that lies over another one.
N BackRow();

/// In the dialog that is seen, or in a new one.
void ShowAlliance(int64_t allianceId);

/// A line of a list of alliances. A press opens its page.
class AllianceItem : public Panel {
 public:
  void SetElement(const LogicAllianceHeader& entry);

  N View() override;

 private:
  int64_t m_allianceId = 0;
  Ref<CorporationBadge> m_badge;
  Widget m_name, m_members, m_relics, m_relicsArea;
};
