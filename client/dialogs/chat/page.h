#pragma once

#include "client/dialogs/chat/entry.h"
#include "client/ui/lists.h"

/// A page of the chat: its lines, the oldest first, and a field to write in. Whoever reads the end follows what comes;
/// for all others nothing moves.
class ChatContainer : public Panel {
 public:
  enum Pages { LocalStar, Alliance, Global, NumPages };
  explicit ChatContainer(Pages page) : Page(page) {}

  const Pages Page;
  bool IsOpen = false;  // the player sees it
  int UnreadMessages = 0;

  /// An entry that is there already is replaced. Before there is a star, they wait.
  void AddMessage(const LogicStreamEntry& entry, bool showPing);
  void ClearAllMessages();
  void InitForStarSystem(const LogicSolarSystem& ss);
  void RemoveChatLinesFromPlayer(int64_t playerId);
  void DoScrollToBottom() { Run(ScrollToBottom(0)); }
  void OnPageClicked(bool indexChanged);

  // For its rows
  const LogicPlayerInfo* FindLatestInfo(int64_t playerId) const;
  void OnRowOpened(const StreamEntryItem& row) const;

  N View() override;
  void OnUpdate() override;

 private:
  std::vector<StreamEntryItem*> GetRows() const;
  StreamEntryItem* FindRow(int64_t entryId) const;
  void AddInfo(std::string_view textId);
  void MakeRoom();
  bool CountsAsUnread(const LogicStreamEntry& entry) const;

  bool Initialize();
  void ShowObstacle();
  bool IsViewingLatestMessage() const;
  void MarkAllMessagesAsRead();
  int64_t GetHighestChatEntryId() const;
  Routine ScrollToBottom(float timeToReach);

  void OnSendButtonClicked();

  Ref<ScrollArea2> m_list;
  Widget m_content, m_chatInputField, m_empty, m_newMessages, m_newCount;
  Widget m_notice, m_reason, m_viewAlliances;  // in place of the content
  std::vector<LogicStreamEntry> m_waiting;
  bool m_initialized = false, m_scrolledToBottom = false;
};
