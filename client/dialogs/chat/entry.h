#pragma once

#include "client/dialogs/players/playerlevel.h"
#include "client/player/spendbutton.h"
#include "client/ui/popup.h"
#include "net/messages/answers/social.h"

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
  N RequestView();
  N RedStarView();
  void Refresh();
  std::string DescribeSender() const;
  void ShowAge() const;
  void OnPressed();
  void OnInfoPressed();
  void GoToSharedPlace() const;

  // A request to join the alliance
  void ShowRequest() const;
  void Respond(bool isYes) const;

  // A search for a red star. What is over is folded.
  void ShowRedStar() const;
  const char* FindObstacleToJoin() const;
  bool MayJoin() const;
  void UpdateFold();

  const ChatContainer& m_page;
  LogicStreamEntry m_entry;
  float m_timeToRefresh = 0;
  Widget m_title, m_time, m_message;
  Ref<PlayerLevelIndicator> m_level;
  PopupToggle m_actions;

  Widget m_answers, m_status;

  Widget m_body, m_content, m_search, m_timer, m_players, m_fill, m_visit, m_score;
  Ref<SpendButton> m_join;
  bool m_isFolded = false;
  Spring m_fold;  // the height of what shows
};
