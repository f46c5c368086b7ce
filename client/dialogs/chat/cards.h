#pragma once

#include "client/player/spendbutton.h"
#include "net/messages/answers/social.h"

// What can be answered in a row of the chat

/// Somebody asks to join the alliance.
class JoinRequestCard : public Panel {
 public:
  void SetEntry(const LogicStreamEntry& entry);

  N View() override;
  void OnUpdate() override;

 private:
  void Respond(bool isYes) const;

  int64_t m_requestId = 0;
  bool m_isWaiting = false;
  Widget m_answers, m_outcome;
};

/// Allies search for a red star or are in it, and others can join them. What is over is folded.
class RedStarCard : public Panel {
 public:
  explicit RedStarCard(const LogicStreamEntry& entry);

  std::function<void()> OnOpened;
  void SetEntry(const LogicStreamEntry& entry);
  void Toggle();
  bool IsFolded() const { return m_isFolded; }

  N View() override;
  void OnUpdate() override;

 private:
  void Visit() const;
  void ShowState() const;
  const char* FindObstacleToJoin() const;
  bool MayJoin() const;
  void Slide();

  LogicStreamEntry m_entry;
  bool m_isFolded;
  Spring m_height;  // of what shows, while it folds or unfolds
  Widget m_content, m_search, m_state, m_timer, m_players, m_fill, m_visit, m_done, m_score, m_replay;
  Ref<SpendButton> m_join;
};
