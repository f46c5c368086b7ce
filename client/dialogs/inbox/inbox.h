#pragma once

#include <set>

#include "client/ui/dialog.h"
#include "client/ui/lists.h"
#include "client/ui/tabs.h"
#include "logic/players/inbox.h"

/// The letters that the server has written to the player, and beside them the news of the game.
class InboxDialog : public Dialog<InboxDialog> {
 public:
  N View() override;
  void OnUpdate() override;

 protected:
  bool SlideFromLeftInLandscapeMode() const override { return false; }
  void InitializeDialog() override;

 private:
  Ref<TabContainer> m_tabs;
  Widget m_unread;
};

/// The newest letter comes first. Only while they are seen, they count as read.
class LettersPage : public Panel {
 public:
  N View() override;
  void OnUpdate() override;

 private:
  Ref<ScrollArea2> m_items;
  Widget m_noMessages;
};

/// A letter, with a way to delete it, and to accept what it offers.
class InboxItem : public Panel {
 public:
  void SetMessage(const LogicInboxMessage& message);

  /// By these the server knows a letter.
  using Key = std::tuple<LogicInboxMessage::InboxMessageType, int, int>;
  static Key GetKey(const LogicInboxMessage& message) {
    return {message.MessageType, message.ObjectId, message.Timestamp};
  }
  Key GetKey() const { return GetKey(m_message); }
  /// What he has deleted stays away, whatever comes before the server has heard of it.
  static bool IsDeleted(const LogicInboxMessage& message) { return s_deleted.contains(GetKey(message)); }
  bool IsDeleted() const { return IsDeleted(m_message); }

  N View() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  bool IsInvitation() const { return m_message.MessageType == LogicInboxMessage::InboxMessageType::ALLIANCE_INVITE; }
  void OnDeleteButtonClicked();
  void OnAcceptButtonClicked();
  void OnLinkClicked(const std::string& name) const;
  Routine FadeOutAndDelete();

  static inline std::set<Key> s_deleted;

  LogicInboxMessage m_message;
  Widget m_icon, m_from, m_description, m_timestamp, m_accept;
};
