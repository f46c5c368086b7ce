#pragma once

#include "client/dialogs/chat/cards.h"
#include "client/dialogs/players/playerlevel.h"
#include "client/ui/popup.h"

class ChatContainer;

/// A row of the chat: what somebody has written, or what has happened and what can be done about it. The server sends
/// an entry again when it changes.
class StreamEntryItem : public Panel {
 public:
  StreamEntryItem(const ChatContainer& page, LogicStreamEntry entry);

  const LogicStreamEntry& GetEntry() const { return m_entry; }
  void SetEntry(const LogicStreamEntry& entry);
  /// Marks the place that a ping is about.
  void ShowPing(bool centerCamera) const;

  N View() override;
  void OnAwake() override;
  void OnUpdate() override;

 private:
  void Refresh();
  std::string DescribeSender() const;
  void ShowAge() const;
  void OnInfoPressed();
  void CloseOutdatedActions() const;
  void GoToSharedPlace() const;

  const ChatContainer& m_page;
  LogicStreamEntry m_entry;
  float m_timeToRefresh = 0;
  Widget m_title, m_time, m_message;
  Ref<PlayerLevelIndicator> m_level;
  Ref<JoinRequestCard> m_request;
  Ref<RedStarCard> m_redStar;
  PopupToggle m_actions;
};
