#include "client/dialogs/chat/page.h"

#include <ranges>

#include "client/dialogs/chat/emoji.h"
#include "client/dialogs/chat/headers.h"
#include "client/player/otherplayers.h"
#include "client/player/queries.h"
#include "client/player/settings.h"
#include "client/ui/hints.h"
#include "engine/ui/field.h"
#include "logic/core/datatables.h"
#include "logic/missions/whitestar.h"
#include "logic/players/humanplayer.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/alliance.h"
#include "net/messages/requests/social.h"

N ChatContainer::View() {
  constexpr vec2 foot{0.5f, 0};
  N arrow = img("icons/next", 36);
  arrow.Get()->Turn = -90;
  N newMessages = btn([this] { Run(ScrollToBottom(0.2f)); },
                      row(std::move(arrow), txt("", "number").size(30).as(m_newCount)).gap(10).pad(24, 12));
  newMessages.frame("frame/button").tint("own").name("new lines").off().place({foot, foot, foot, {0, 12}});
  N empty = col(gap(), txt("TID_CHAT_EMPTY", "small").wrap().align(0.5f).pad(60, 0).as(m_empty), gap());
  N list = stack(List(m_list, 6), std::move(empty), newMessages.as(m_newMessages));
  N input = row(field(Globals().MaxChatLineLength / 4).as(m_chatInputField).name("chat line").grow(),
                WithTooltip(IconButton("icons/send", "own", [this] { OnSendButtonClicked(); }), Loc("TID_UI_SEND"))
                    .name("send"))
                .gap(12);
  m_chatInputField.As<Field>()->Hint = Loc("TID_CHAT_LINE_HINT");
  m_chatInputField.Get()->Handlers.emplace_back(Event::Submit, [this](const Pointer&) { OnSendButtonClicked(); });
  N content = col().gap(12);
  if (Page == LocalStar) content.add(Build<StarChatHeader>());
  if (Page == Alliance) content.add(Build<AllianceInfoChatHeader>());
  N notice = col(gap(), txt("", "body").wrap().align(0.5f).as(m_reason),
                 Button("TID_UI_ALLIANCES", "own", [] { FollowLink("__joincorp"); }).as(m_viewAlliances), gap());
  return stack(content.add(list.grow()).add(std::move(input)).as(m_content),
               notice.gap(24).pad(60, 0).off().as(m_notice));
}

// Its rows. Notes are plain texts among them.

std::vector<StreamEntryItem*> ChatContainer::GetRows() const {
  std::vector<StreamEntryItem*> rows;
  for (size_t i = 0; i < m_list->Container.ItemCount(); ++i)
    if (auto* const row = m_list->Container.Item(i).As<StreamEntryItem>()) rows.push_back(row);
  return rows;
}

StreamEntryItem* ChatContainer::FindRow(int64_t entryId) const {
  const std::vector<StreamEntryItem*> rows = GetRows();
  const auto row = std::ranges::find(rows, entryId, [](const StreamEntryItem* r) { return r->GetEntry().ID; });
  return row == rows.end() || entryId == -1 ? nullptr : *row;
}

const LogicPlayerInfo* ChatContainer::FindLatestInfo(int64_t playerId) const {
  const std::vector<StreamEntryItem*> rows = GetRows();
  for (const StreamEntryItem* const row : rows | std::views::reverse)
    if (const auto& sender = row->GetEntry().sender; sender && sender->PlayerID == playerId) return &*sender;
  return nullptr;
}

/// At the end of the page, what has opened would lie out of view.
void ChatContainer::OnRowOpened(const StreamEntryItem& row) const {
  if (m_list->Container.Item(m_list->Container.ItemCount() - 1) == row.Root) m_list->ScrollToBottom(0.1f);
}

void ChatContainer::AddInfo(std::string_view textId) {
  Add(m_list->Container, txt(textId, "small").wrap().align(0.5f).pad(40, 16));
}

/// The oldest row goes, and those in view stay where they are.
void ChatContainer::MakeRoom() {
  if (m_list->ItemCount() < Globals().MaxChatMessages) return;
  const auto getHeight = [this] { return m_list->Container.GetRect().Size().y; };
  const float before = getHeight();
  m_list->DeleteFirstItem();
  m_list->AdjustScrollPos(getHeight() - before);
}

// New lines

static bool IsFrom(const LogicStreamEntry& entry, int64_t playerId) {
  return entry.sender && entry.sender->PlayerID == playerId;
}

bool ChatContainer::CountsAsUnread(const LogicStreamEntry& entry) const {
  if (Page == Global) return true;
  const int64_t seen =
      Page == Alliance ? LocalPlayer()->LastAllianceStreamEntrySeen
                       : ClientSettingsManager::Instance->GetLastStarChatSeenId(CurrentSolarSystem()->SolarSystemID);
  return !IsFrom(entry, LocalPlayer()->Id) && entry.ID > seen;
}

void ChatContainer::AddMessage(const LogicStreamEntry& entry, bool showPing) {
  if (!Initialize()) return m_waiting.push_back(entry);
  const bool isOwn = IsFrom(entry, LocalPlayer()->Id);
  StreamEntryItem* const shown = FindRow(entry.ID);  // what others do with it he sees, whomever he has blocked since
  if (!shown && !isOwn && entry.sender && BlockedChatMembers.contains(entry.sender->PlayerID)) return;
  if (CountsAsUnread(entry)) ++UnreadMessages;
  if (shown) return shown->SetEntry(entry);

  const bool follows = isOwn || IsViewingLatestMessage();
  MakeRoom();
  const auto* const row = Make<StreamEntryItem>(m_list->Container, *this, entry);
  if (follows && !m_list->IsDragging()) Run(ScrollToBottom(0.2f));
  if (showPing && entry.EntryType == LogicStreamEntry::Ping) row->ShowPing(false);
}

void ChatContainer::ClearAllMessages() {
  m_list->DeleteAllItems();
  UnreadMessages = 0;
}

void ChatContainer::InitForStarSystem(const LogicSolarSystem& ss) {
  if (ss.IsWhiteStar()) AddInfo("TID_CHAT_WHITESTAR_INFO");
}

void ChatContainer::RemoveChatLinesFromPlayer(int64_t playerId) {
  for (const StreamEntryItem* const row : GetRows())
    if (IsFrom(row->GetEntry(), playerId)) Destroy(row->Root);
}

bool ChatContainer::Initialize() {
  if (m_initialized || !LocalPlayer() || !CurrentSolarSystem()) return m_initialized;
  m_initialized = true;
  if (Page == Global) AddInfo("TID_CHAT_GLOBAL_INFO");
  for (const LogicStreamEntry& entry : std::exchange(m_waiting, {})) AddMessage(entry, false);
  DoScrollToBottom();
  return true;
}

// Reading

/// The new rows are laid out before the list moves.
Routine ChatContainer::ScrollToBottom(float timeToReach) {
  co_await NextFrame{};
  co_await NextFrame{};
  m_list->ScrollToBottom(timeToReach);
}

void ChatContainer::OnPageClicked(bool indexChanged) {
  if (!std::exchange(m_scrolledToBottom, true)) DoScrollToBottom();
  else if (!indexChanged) Run(ScrollToBottom(0.1f));
}

/// Or is on the way there: lines may come faster than the list moves.
bool ChatContainer::IsViewingLatestMessage() const {
  return m_list->IsGliding() || m_list->GetUnitsScrolledOffBottom() < float(Globals().BrowsingLatestChatMsgThreshold);
}

/// A note at the end has no id.
int64_t ChatContainer::GetHighestChatEntryId() const {
  if (m_list->ItemCount() == 0) return -1;
  const auto* const last = m_list->Container.Item(m_list->Container.ItemCount() - 1).As<StreamEntryItem>();
  return last ? last->GetEntry().ID : 0;
}

void ChatContainer::MarkAllMessagesAsRead() {
  UnreadMessages = 0;
  const int64_t id = GetHighestChatEntryId();
  if (id <= 0 || Page == Global) return;
  if (Page == LocalStar) {
    ClientSettingsManager& settings = *ClientSettingsManager::Instance;
    const int64_t star = CurrentSolarSystem()->SolarSystemID;
    if (settings.GetLastStarChatSeenId(star) != id) settings.SetLastStarChatSeenId(star, id);
  } else if (std::exchange(LocalPlayer()->LastAllianceStreamEntrySeen, id) != id) {
    LogicMessageSetLastAllianceStreamEntrySeen seen;
    seen.LastStreamEntryId = id;
    ClientApplication::Instance->SendMessageToServer(seen);
  }
}

void ChatContainer::OnUpdate() {
  if (!Initialize() || !IsOpen) return;
  ShowObstacle();
  if (m_notice.Shown() || IsViewingLatestMessage()) MarkAllMessagesAsRead();
  m_empty.Show(m_list->ItemCount() == 0);
  m_newMessages.Show(UnreadMessages > 0);
  m_newCount.SetText(std::to_string(UnreadMessages));
}

// Writing

/// In a star only those can write who have a part in it. A match has no chat.
static const char* FindObstacleInStar(const LogicSolarSystem& star) {
  if (star.IsBlueStar()) return "TID_LOCAL_STAR_CHAT_DISABLED";
  const LogicHumanPlayer& player = *LocalPlayer();
  const LogicWhiteStarMissionStats* const match = star.WhiteStarStats.get();
  const bool takesPart =
      match ? player.AllianceId == match->Alliance1.m_allianceId || player.AllianceId == match->Alliance2.m_allianceId
            : !star.IsSpectator(player.Id, player.AllianceId);
  return takesPart && !ClientApplication::Instance->CurrentReplay ? nullptr : "TID_CHAT_LOCAL_LOCKED_INFO";
}

void ChatContainer::ShowObstacle() {
  const LogicHumanPlayer& player = *LocalPlayer();
  const int unlockLevel = Globals().AlliancesUnlockLevel;
  const bool lacksAlliance = Page == Alliance && player.AllianceId == 0;
  const bool isUnlocked = player.XPManager.GetLevel() >= unlockLevel - 1;
  const char* const inStar = Page == LocalStar ? FindObstacleInStar(*CurrentSolarSystem()) : nullptr;
  m_notice.Show(lacksAlliance || inStar);
  m_content.Show(!m_notice.Shown());
  m_viewAlliances.Show(lacksAlliance && isUnlocked);
  m_reason.SetText(inStar       ? Loc(inStar)
                   : isUnlocked ? Loc("TID_CHAT_ALLIANCE_INFO")
                                : Loc("TID_CORP_UNLOCK_INFO", unlockLevel));
}

/// False when the server would refuse it: pictures make a line longer than it looks.
template <class Message> static bool Send(const std::string& line) {
  Message message;
  message.m_chatLine = line;
  if (!message.ValidateParameters(*LocalPlayer())) return false;
  ClientApplication::Instance->SendMessageToServer(message);
  return true;
}

static std::string_view Trim(std::string_view text) {
  constexpr std::string_view spaces[] = {" ", "\u3000"};  // the wide one is that of Chinese and Japanese keyboards
  const auto cut = [&](std::string_view space) {
    if (text.starts_with(space)) return text.remove_prefix(space.size()), true;
    if (text.ends_with(space)) return text.remove_suffix(space.size()), true;
    return false;
  };
  while (std::ranges::any_of(spaces, cut)) continue;
  return text;
}

void ChatContainer::OnSendButtonClicked() {
  static constexpr bool (*c_send[NumPages])(const std::string&) = {
      Send<LogicMessageSendSolarSystemChatLine>, Send<LogicMessageSendAllianceChatLine>, Send<LogicMessageGlobalChat>};
  Field& input = *m_chatInputField.As<Field>();
  const std::string line = ReplaceEmojis(Trim(input.GetText()));
  if (line.empty() || c_send[Page](line)) input.SetText("");
}
