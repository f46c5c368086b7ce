#pragma once

#include "client/ui/controls.h"
#include "client/ui/dialog.h"
#include "client/ui/lists.h"

struct LogicAllianceHeader;

/// A region's name, or that it may be any.
std::string GetRegionName(int region);

/// The player chooses one of the regions.
class SelectRegionDialog : public Dialog<SelectRegionDialog> {
 public:
  /// The answer is a row, or -1 for any.
  void Show(std::function<void(int region)> callback, bool showAnyOption);

  N View() override;

 protected:
  void HandleCancel() override;

 private:
  void AddEntry(int region, std::string_view ink);

  std::function<void(int)> m_callback;
  Ref<ScrollArea2> m_regions;
  static inline float s_scrollPosition = 0;
};

/// The alliances that an answer names, and while it is awaited, that it is.
class AllianceList : public Panel {
 public:
  void Wait();
  void Show(const std::vector<LogicAllianceHeader>& alliances);

  N View() override;

 private:
  Ref<ScrollArea2> m_list;
  Widget m_waiting, m_none;
};

/// Alliances that the server proposes, of any region or of one.
class RecommendedAlliancesPage : public Panel {
 public:
  void OnRecommendedAlliancesRetrieved(const std::vector<LogicAllianceHeader>& alliances) {
    m_results->Show(alliances);
  }

  N View() override;
  void OnStart() override { Ask(-1); }

 private:
  void Ask(int region);

  Ref<AllianceList> m_results;
  Widget m_region;
};

/// Alliances by name, region, size and influence.
class SearchAlliancesPage : public Panel {
 public:
  void OnSearchResultsRetrieved(const std::vector<LogicAllianceHeader>& alliances);

  N View() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  bool CanStartSearch() const;
  void OnSearchClicked();

  Ref<AllianceList> m_results;
  Ref<NumberCounterUI> m_minMembers, m_maxMembers, m_minInfluence, m_maxInfluence;
  Widget m_term, m_region, m_search;
  int m_regionRow = -1;
  bool m_searching = false;
};
