#include "client/dialogs/inbox/news.h"

#include <charconv>

#include "client/dialogs/players/actions.h"
#include "client/player/otherplayers.h"
#include "net/messages/answers/social.h"

N NewsPage::View() {
  return stack(List(m_items, 16), Bar(m_fillBar).place({{0, 0.5f}, {1, 0.5f}, {}, {60, 0}, {-120, 20}}),
               txt("TID_NEWS_EMPTY").align(0.5f).pad(20).off().as(m_noNews));
}

/// Only while it is seen: then they count as read.
void NewsPage::OnUpdate() {
  NewsManager& news = *NewsManager::Instance;
  news.MarkAsRead();
  if (m_newsAdded) return;
  float progress = 0;
  m_newsAdded = news.IsDoneDownloading(progress);
  m_fillBar.SetFill(progress);
  if (m_newsAdded) AddNews();
}

void NewsPage::AddNews() {
  const auto& items = NewsManager::Instance->GetItems();
  for (const NewsManager::NewsData& item : items)
    Make<NewsItem>(m_items->Container)->SetData(item, NewsManager::Instance->GetImage(item.ImageAddress));
  m_fillBar.Show(false);
  m_noNews.Show(items.empty());
  if (m_numUnread > 0) m_items->ScrollToItem(int(items.size()) - m_numUnread, 0);
}

N NewsItem::View() {
  N text =
      txt().wrap().as(m_description).on(Event::Click, [this](const Pointer& pointer) { OnLinkClicked(pointer.Link); });
  return col(N().h(320).as(m_icon),
             col(row(txt("", "strong").wrap().as(m_title).grow(), txt("", "small").as(m_date)).gap(16), std::move(text))
                 .gap(8)
                 .pad(22, 16))
      .frame("frame/row")
      .tint("edge");
}

void NewsItem::SetData(const NewsManager::NewsData& data, const std::shared_ptr<Photo>& image) {
  m_icon.SetPhoto(image);
  m_icon.Show(image != nullptr);
  m_title.SetText(data.Title, Trust::None);
  m_date.Show(data.Month >= 1 && data.Month <= 12);
  m_date.SetText(Loc(Text("TID_MONTH_", data.Month), data.Day));
  m_description.SetText(ReplaceSingleQuotesWithDoubleQuotes(data.Description));
}

void NewsItem::OnLinkClicked(const std::string& name) {
  constexpr std::string_view player = "_player:";
  if (!name.starts_with(player)) return FollowLink(name);
  int64_t id = 0;
  const char* const end = name.data() + name.size();
  const auto [last, error] = std::from_chars(name.data() + player.size(), end, id);
  if (error != std::errc() || last != end || std::exchange(m_waitingForPlayer, true)) return;
  AskServerForPlayerInfo(id, [item = Ref(this)](const LogicMessagePlayerInfoResponse& answer) {
    if (!item) return;
    item->m_waitingForPlayer = false;
    ShowPlayerActions(item->m_popup, item->m_description, answer.PlayerInfoResponse);
  });
}
