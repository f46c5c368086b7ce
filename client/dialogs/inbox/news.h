#pragma once

#include "client/player/news.h"
#include "client/ui/lists.h"
#include "client/ui/popup.h"

/// The news, as soon as they and their pictures have come. It opens where the new ones begin.
class NewsPage : public Panel {
 public:
  N View() override;
  void OnAwake() override { m_numUnread = NewsManager::Instance->GetNumUnread(); }
  void OnUpdate() override;

 private:
  void AddNews();

  Ref<ScrollArea2> m_items;
  Widget m_fillBar, m_noNews;
  int m_numUnread = 0;  // when it was opened
  bool m_newsAdded = false;
};

/// A piece of news: its picture, what has happened, and links to where one can see more.
class NewsItem : public Panel {
 public:
  void SetData(const NewsManager::NewsData& data, const std::shared_ptr<Photo>& image);

  N View() override;

 private:
  void OnLinkClicked(const std::string& name);

  Widget m_icon, m_title, m_date, m_description;
  PopupToggle m_popup;
  bool m_waitingForPlayer = false;
};
