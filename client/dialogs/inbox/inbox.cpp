#include "client/dialogs/inbox/inbox.h"

#include <charconv>

#include "client/dialogs/inbox/news.h"
#include "client/player/queries.h"
#include "client/ui/hints.h"
#include "client/ui/messages.h"
#include "logic/players/humanplayer.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/alliance.h"
#include "net/messages/requests/social.h"

using Kind = LogicInboxMessage::InboxMessageType;

// A letter

N InboxItem::View() {
  N text =
      txt().wrap().as(m_description).on(Event::Click, [this](const Pointer& pointer) { OnLinkClicked(pointer.Link); });
  N foot = row(txt("", "small").as(m_timestamp).grow(),
               Button("TID_UI_ACCEPT", "green", [this] { OnAcceptButtonClicked(); }).w(270).h(80).off().as(m_accept));
  return row(img("icons/inbox", 56).as(m_icon),
             col(txt("", "strong").off().as(m_from), std::move(text), std::move(foot)).gap(6).grow(),
             WithTooltip(btn([this] { OnDeleteButtonClicked(); }, stack(img("icons/delete", 48).tint("mist")).pad(12)),
                         Loc("TID_UI_DELETE"))
                 .name("delete"))
      .gap(20)
      .pad(20, 14)
      .frame("frame/row")
      .clip();
}

/// The numbers of a text, parted by exclamation marks. What is no number is shown as it is.
static std::vector<TextArgument> ReadNumbers(std::string_view list) {
  std::vector<TextArgument> numbers;
  for (size_t end; !list.empty(); list.remove_prefix(std::min(end + 1, list.size()))) {
    end = std::min(list.find('!'), list.size());
    const std::string_view part = list.substr(0, end);
    int number = 0;
    const auto [rest, error] = std::from_chars(part.data(), part.data() + part.size(), number);
    const bool isNumber = error == std::errc() && rest == part.data() + part.size();
    numbers.emplace_back(isNumber ? Amount(number) : std::string(part));
  }
  return numbers;
}

/// Names and what players write are shown as they were typed.
static std::string Describe(const LogicInboxMessage& message) {
  const std::string& text = message.StringParam;
  const auto split = [&](std::string_view mark) {
    const size_t at = text.find(mark);
    return at == text.npos ? std::pair(text, std::string())
                           : std::pair(text.substr(0, at), text.substr(at + mark.size()));
  };
  switch (message.MessageType) {
    case Kind::INCOMING_DIPLOMACY_REQUEST: return Loc("TID_INBOX_INCOMING_DIPLOMACY_REQUEST", text);
    case Kind::DIPLOMACY_REQUEST_ACCEPTED: return Loc("TID_INBOX_DIPLOMACY_REQUEST_ACCEPTED", text);
    case Kind::DIPLOMACY_REQUEST_DENIED: return Loc("TID_INBOX_DIPLOMACY_REQUEST_REJECTED", text);
    case Kind::DIPLOMACY_RELATIONS_ENDED: return Loc("TID_INBOX_DIPLOMACY_TERMINATED", text);
    case Kind::INBOXMESSAGE_CUSTOMTID:
      if (message.TIDParam.empty()) return Loc(text);
      return message.IntParam == 1 ? Loc(text, message.TIDParam) : Loc(text, Tagged{Loc(message.TIDParam)});
    case Kind::INBOXMESSAGE_CUSTOMTEXT: return text;
    case Kind::INBOXMESSAGE_ALLIANCEMESSAGE: return Escape(text);
    case Kind::KICKED_FROM_ALLIANCE: {
      const auto [alliance, player] = split("@");
      return Loc("TID_INBOX_KICKED", player, alliance);
    }
    case Kind::ALLIANCE_INVITE: {
      const auto [player, alliance] = split("|&|");
      return Format(ReplaceSingleQuotesWithDoubleQuotes(Loc("TID_INBOX_ALLIANCE_INVITE")),
                    {Escape(player), Escape(alliance)});
    }
    case Kind::INBOXMESSAGE_CUSTOMTID_RESOURCES:
      return ReplaceSingleQuotesWithDoubleQuotes(InkAmounts(LocText(text, ReadNumbers(message.TIDParam))));
  }
  return "";
}

static std::string_view GetIcon(Kind kind) {
  switch (kind) {
    case Kind::INCOMING_DIPLOMACY_REQUEST:
    case Kind::DIPLOMACY_REQUEST_ACCEPTED:
    case Kind::DIPLOMACY_REQUEST_DENIED:
    case Kind::DIPLOMACY_RELATIONS_ENDED: return "icons/diplomacy";
    case Kind::KICKED_FROM_ALLIANCE:
    case Kind::ALLIANCE_INVITE: return "icons/alliance";
    default: return "icons/inbox";
  }
}

void InboxItem::SetMessage(const LogicInboxMessage& message) {
  m_message = message;
  m_icon.SetLook(GetIcon(message.MessageType));
  m_description.SetText(Describe(message));
  m_from.Show(message.MessageType == Kind::INBOXMESSAGE_ALLIANCEMESSAGE && message.CustomPlayerInfo);
  if (m_from.Shown()) m_from.SetText(message.CustomPlayerInfo->PlayerName, Trust::None);
  m_accept.Show(IsInvitation());
  Root.SetTint(FindColour(message.Unread ? "own" : "edge"));
  m_icon.SetTint(FindColour(message.Unread ? "cyan" : "mist"));
}

void InboxItem::OnUpdate() {
  const std::string age = Age(m_message.Timestamp);
  if (IsInvitation() && LocalPlayer()->AllianceId == m_message.LongParam) OnDeleteButtonClicked();
  m_timestamp.SetText(age.empty() ? Loc("TID_INBOX_MSG_JUST_ARRIVED") : Loc("TID_INBOX_TIMESTAMP", age));
}

void InboxItem::OnDeleteButtonClicked() {
  if (s_deleted.insert(GetKey()).second) Run(FadeOutAndDelete());
}

/// The letter stays until he is a member: he may have to leave his alliance first, or there may be no room.
void InboxItem::OnAcceptButtonClicked() {
  if (IsDeleted()) return;
  if (LocalPlayer()->AllianceId != 0) return Refuse("TID_HUD_MSG_CORP_CANTJOIN_LEAVE_FIRST");
  LogicMessageAcceptAllianceInvite acceptance;
  acceptance.AllianceID = m_message.LongParam;
  ClientApplication::Instance->SendMessageToServer(acceptance);
}

void InboxItem::OnLinkClicked(const std::string& name) const {
  FollowLink(name == "corp" ? Text("_corp:", m_message.LongParam) : name);
}

Routine InboxItem::FadeOutAndDelete() {
  const vec2 size = Root.GetRect().Size();
  for (float alpha = 1; (alpha -= 4 * Clock::The().Dt) > 0;) {
    Root.SetAlpha(alpha);
    Root.SetSize({size.x, alpha * size.y});
    co_await NextFrame{};
  }
  Destroy(Root);
}

/// However its row has ended.
void InboxItem::OnDestroy() {
  if (!IsDeleted()) return;
  LogicMessageDeleteEvent deletion;
  deletion.eventType = int(m_message.MessageType);
  deletion.objectId = m_message.ObjectId;
  deletion.timestamp = m_message.Timestamp;
  ClientApplication::Instance->SendMessageToServer(deletion);
}

// All of them

N InboxDialog::View() {
  N pages = WithTabs(m_tabs, {"TID_UI_INBOX", "TID_UI_NEWS"}, Build<LettersPage>().h(1250).grow(),
                     Build<NewsPage>().h(1250).grow());
  Add(m_tabs->Tabs[0], Count(m_unread));
  return Window("TID_UI_INBOX", std::move(pages));
}

void InboxDialog::InitializeDialog() {
  Dialog::InitializeDialog();
  if (NewsManager::Instance->GetNumUnread() > 0) m_tabs->SetCurrentPage(1);
}

/// Letters may wait behind the news.
void InboxDialog::OnUpdate() {
  Dialog::OnUpdate();
  SetCount(m_unread, LocalPlayer()->InboxManager.GetNumUnread());
}

N LettersPage::View() { return stack(List(m_items), txt("TID_INBOX_EMPTY").align(0.5f).pad(20).as(m_noMessages)); }

/// The rows are made anew when other letters are there. Those that are just going do not count.
void LettersPage::OnUpdate() {
  std::vector<LogicInboxMessage> messages = LocalPlayer()->InboxManager.m_messagesList;
  std::erase_if(messages, [](const LogicInboxMessage& message) { return InboxItem::IsDeleted(message); });
  std::ranges::stable_sort(messages, std::greater(), &LogicInboxMessage::Timestamp);
  m_noMessages.Show(messages.empty());

  std::vector<InboxItem::Key> shown, wanted;
  for (size_t i = 0; i < m_items->Container.ItemCount(); ++i)
    if (const auto* const item = m_items->Container.Item(i).As<InboxItem>(); !item->IsDeleted())
      shown.push_back(item->GetKey());
  for (const LogicInboxMessage& message : messages) wanted.push_back(InboxItem::GetKey(message));
  if (shown == wanted) return;
  m_items->DeleteAllItems();
  for (const LogicInboxMessage& message : messages) Make<InboxItem>(m_items->Container)->SetMessage(message);
  if (std::ranges::any_of(messages, &LogicInboxMessage::Unread))
    ClientApplication::Instance->SendMessageToServer(LogicMessageMarkEventsAsRead());
}
