#pragma once

#include "engine/ui/panel.h"

/// A row of tabs over their pages, of which one shows.
class TabContainer : public Panel {
 public:
  using PageClickedDelegate = std::function<void(int pageNumber, bool indexChanged)>;

  TabContainer(std::vector<std::string> titles, std::vector<N> pages);

  std::vector<Widget> Tabs, Pages;
  int CurrentTab = 0;
  bool KeepsHiddenPages = false;  // they stay in the layout and receive rows, but are seen and touched no more
  PageClickedDelegate PageClickedCallback;
  void SetCurrentPage(int index) { OnTabClicked(index, false); }

  N View() override;
  void OnStart() override { SetCurrentPage(CurrentTab); }

 private:
  void OnTabClicked(int tabIndex, bool playSound);

  std::vector<std::string> m_titles;
  std::vector<N> m_pages;
};

/// WithTabs(m_tabs, {"TID_UI_INBOX", "TID_UI_NEWS"}, List(m_messages), List(m_news))
template <class... P> N WithTabs(Ref<TabContainer>& tabs, std::vector<std::string> titles, P&&... pages) {
  std::vector<N> all;
  (all.push_back(col(std::forward<P>(pages))), ...);
  N view = Build<TabContainer>(std::move(titles), std::move(all));
  tabs = Widget(view.Get()).As<TabContainer>();
  return view.grow();
}
