#pragma once

#include "client/dialogs/missions/pages.h"
#include "client/dialogs/players/memberrow.h"
#include "client/ui/controls.h"
#include "client/ui/dialog.h"
#include "client/ui/lists.h"
#include "net/messages/answers/stars.h"
#include "net/messages/requests/stars.h"

class WhiteStarParticipantItem;

/// The white star scanner: the leaders of an alliance search for a match and choose who takes part, everybody sees who
/// can, and goes to the star once there is one.
class WhiteStarDialog : public Dialog<WhiteStarDialog> {
 public:
  void Show(const LogicSpaceBuilding& scanner);
  void OnWhiteStarSearchStatusRetrieved(const LogicMessageWhiteStarStatusUpdate& status);

  std::vector<WhiteStarParticipantItem*> GetRows() const;
  /// The search as the switches stand: those within the match's size, without those who are switched off.
  LogicMessageSearchForWhiteStar GetSearch() const;

  N View() override;
  void OnUpdate() override;

 private:
  enum States { NoAlliance, Waiting, CannotSearch, ReadyToSearch, Searching, InProgress };
  enum Pages { JoinPage, MembersPage, StarPage };
  States GetState() const;
  N MembersView();
  N OptInView();

  void AskForSearchStatusMessageIfNeeded();
  void AwaitNewStatus();

  int GetNumActiveParticipants() const;
  void ShowMembers(States state) const;
  void ShowPlannedMatch() const;
  void ShowStar() const;

  void ShowAction(States state) const;
  void OnActionClicked();

  void ShowOptIn();
  void OnOptInClicked();
  void SetOptIn(bool optIn);

  std::optional<LogicMessageWhiteStarStatusUpdate> m_status;  // none until the server has answered
  bool m_askedForSearchStatusMessage = false;
  int m_searchSeenSince = 0;                // the server tells only when it ends
  std::optional<bool> m_targetOptInStatus;  // what the player has chosen and the server not confirmed yet

  Ref<FadingPages> m_pages;
  Widget m_picture, m_progress, m_title, m_info, m_hint, m_numMembers;
  Ref<ScrollArea2> m_members;
  FoundStar m_star;
  Widget m_starInfo, m_optInArea, m_action;
  Ref<Checkbox> m_optIn;
};

/// A member who can take part in a white star. Leaders switch off whom they leave out.
class WhiteStarParticipantItem : public AllianceMemberItem {
 public:
  void SetElement(int index, const LogicAllianceMember& entry, int& whiteStarParticipantCounter,
                  int whiteStarCap) override;
  /// His place in the match that a leader plans. 0: he stays out of it.
  void ShowPlanned(int position);
  bool IsIncluded() const { return m_include->IsChecked(); }
  void Exclude() const { m_include->SetChecked(false, true); }
  int64_t GetPlayerId() const { return m_entry.PlayerInfo.PlayerID; }

  N View() override;

 private:
  Ref<Checkbox> m_include;
};
