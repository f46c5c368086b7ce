#include "client/dialogs/missions/whitestar.h"

#include "client/player/purchaseguard.h"
#include "client/player/queries.h"
#include "client/ui/commondialogs.h"
#include "client/view/highlighter.h"
#include "client/view/staticobject.h"
#include "client/view/transitions.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/whitestar.h"
#include "logic/players/humanplayer.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/stardata.h"
#include "net/client/clientapplication.h"

static const std::vector<int>& Sizes() { return Globals().WSBucketSizes; }  // of matches, rising
static bool IsOfficer() { return LogicAllianceMember::CanStartWhiteStarSearch(LocalPlayer()->AllianceRole); }

N WhiteStarDialog::View() {
  const auto star = [] { return img("grand/White", 860).place(InMiddle); };
  N join = LayOutPage(stack(star()), col(txt("TID_ROW_BLD_WHITESTARSCANNER_DESCR").wrap().align(0.5f)), col());
  N found = LayOutPage(stack(star()), col(m_star.View(), txt().wrap().align(0.5f).as(m_starInfo)), col());
  N action = PurchaseGuard::Around(Button("TID_UI_SEARCH", "own", [this] { OnActionClicked(); }));
  return Window("", Build(m_pages, stack(std::move(join), MembersView(), std::move(found))).h(1240).grow(), OptInView(),
                stack(action.name("action").off().as(m_action)).h(88));
}

N WhiteStarDialog::MembersView() {
  N star = stack(img("grand/White", 560).place(InMiddle).as(m_picture),
                 img("scan", 400).place(InMiddle).tint("snow").off().as(m_progress));
  N hint = Build<SearchHint>("TID_WHITE_STAR_SEARCH_HINT_", Globals().WhiteStarHintCount, Globals().WhiteStarHintTimer);
  return col(star.h(360), txt("", "number").size(64).fit(40).align(0.5f).as(m_title),
             txt("", "small").ink("snow").wrap().align(0.5f).as(m_info), hint.as(m_hint),
             Heading("TID_UI_PARTICIPANTS", m_numMembers), List(m_members).grow())
      .gap(12);
}

N WhiteStarDialog::OptInView() {
  N texts = col(txt("TID_WS_OPT_IN", "strong").fit(28), txt("TID_WS_OPT_IN_DESCR", "small").fit(28)).gap(4);
  return WithSwitch(std::move(texts), m_optIn).name("opt-in").as(m_optInArea);
}

void WhiteStarDialog::Show(const LogicSpaceBuilding& scanner) {
  TitleField.SetText(ClientStaticObject::GetObjectName(&scanner), Trust::Player);
  m_optIn->OnToggleChanged = [this](bool) { OnOptInClicked(); };
  CreateHighlighter(Root, ViewOf<ClientObject>(&scanner));
}

void WhiteStarDialog::OnWhiteStarSearchStatusRetrieved(const LogicMessageWhiteStarStatusUpdate& status) {
  if (!m_status || m_status->MaxSearchEndTime != status.MaxSearchEndTime)
    m_searchSeenSince = LogicTime::GetCurrentTimestamp();
  m_status = status;
  m_askedForSearchStatusMessage = false;
  m_pages->SetDim(false);
  const std::vector<int64_t> excluded = GetSearch().ExclusionList;
  int counter = 0, position = 0;
  Sync<WhiteStarParticipantItem>(m_members->Container, status.EligibleMembers,
                                 [&](WhiteStarParticipantItem& row, const LogicAllianceMember& member) {
                                   row.SetElement(++position, member, counter, 1000);
                                   if (std::ranges::count(excluded, member.PlayerInfo.PlayerID) > 0) row.Exclude();
                                 });
}

WhiteStarDialog::States WhiteStarDialog::GetState() const {
  if (LocalPlayer()->AllianceId == 0) return NoAlliance;
  if (!m_status) return Waiting;
  if (m_status->MatchedStarId != 0) return InProgress;
  if (m_status->MaxSearchEndTime != -1) return Searching;
  return IsOfficer() && std::ssize(m_status->EligibleMembers) >= Sizes()[0] ? ReadyToSearch : CannotSearch;
}

void WhiteStarDialog::OnUpdate() {
  Dialog::OnUpdate();
  ShowOptIn();
  const States state = GetState();
  if (state == Waiting) return AskForSearchStatusMessageIfNeeded();
  m_pages->SetShown(state == NoAlliance ? JoinPage : state == InProgress ? StarPage : MembersPage);
  if (state == InProgress) ShowStar();
  else if (state != NoAlliance) ShowMembers(state);
  ShowAction(state);
}

void WhiteStarDialog::AskForSearchStatusMessageIfNeeded() {
  m_action.SetTouchable(false);
  if (std::exchange(m_askedForSearchStatusMessage, true)) return;
  ClientApplication::Instance->SendMessageToServer(LogicMessageAskForWhiteStarStatus());
}

// Before the match

std::vector<WhiteStarParticipantItem*> WhiteStarDialog::GetRows() const {
  std::vector<WhiteStarParticipantItem*> rows;
  for (int i = 0; i < m_members->ItemCount(); ++i)
    rows.push_back(m_members->Container.Item(size_t(i)).As<WhiteStarParticipantItem>());
  return rows;
}

int WhiteStarDialog::GetNumActiveParticipants() const {
  return int(std::ranges::count_if(GetRows(), &WhiteStarParticipantItem::IsIncluded));
}

void WhiteStarDialog::ShowMembers(States state) const {
  const bool isSearching = state == Searching;
  m_picture.SetAlpha(isSearching ? 0.5f : 1);
  m_progress.Show(isSearching);
  m_hint.Show(isSearching);
  m_title.Show(state != CannotSearch);
  if (state == ReadyToSearch) return ShowPlannedMatch();
  m_numMembers.SetText(std::to_string(m_members->ItemCount()));
  if (!isSearching) {
    const bool hasEnough = m_members->ItemCount() >= Sizes()[0];
    return m_info.SetText(hasEnough ? Loc("TID_WS_CANTSCAN_REASON_NOT_OFFICER")
                                    : Loc("TID_WS_CANTSCAN_REASON_MEMBERS", Sizes()[0]));
  }
  const int end = m_status->MaxSearchEndTime;
  Countdown(m_title, end);
  m_progress.SetFill(
      Fraction(float(LogicTime::GetCurrentTimestamp() - m_searchSeenSince), float(end - m_searchSeenSince)));
  m_info.SetText(Loc("TID_WS_SCAN_TIME_HINT", LogicDataTables::Instance->GetWhiteStar()->PreparationTimeHours));
}

/// Of those who are switched on, the first take part: as many as the largest match has places that they can fill.
void WhiteStarDialog::ShowPlannedMatch() const {
  const int numActive = GetNumActiveParticipants(), size = LogicAlliance::GetNumWhiteStarParticipants(numActive);
  const auto next = std::ranges::upper_bound(Sizes(), size);
  m_title.SetText(numActive < size ? "" : Loc("TID_WS_VERSUS_BRACKET", size));
  m_info.SetText(numActive < Sizes()[0]  ? Loc("TID_WS_CANTSCAN_REASON_MEMBERS", Sizes()[0])
                 : next == Sizes().end() ? ""
                                         : Loc("TID_WS_NEXT_PARTICIPANT_LEVEL", *next));
  m_numMembers.SetText(AmountOf(std::min(numActive, size), m_members->ItemCount()));
  int position = 0;
  for (WhiteStarParticipantItem* const row : GetRows())
    row->ShowPlanned(row->IsIncluded() && position < size ? ++position : 0);
}

LogicMessageSearchForWhiteStar WhiteStarDialog::GetSearch() const {
  LogicMessageSearchForWhiteStar search;
  search.MatchSize = LogicAlliance::GetNumWhiteStarParticipants(GetNumActiveParticipants());
  for (const WhiteStarParticipantItem* const row : GetRows())
    if (!row->IsIncluded()) search.ExclusionList.push_back(row->GetPlayerId());
  return search;
}

// The star

void WhiteStarDialog::ShowStar() const {
  const auto& info = LocalPlayer()->WhiteStarInfo;
  const bool takesPart = info && info->StarID == m_status->MatchedStarId && info->ParticipationStatus == 0;
  m_star.Show(m_status->MatchedStarName, m_status->MatchedStarSupernova);
  m_starInfo.SetTextId(takesPart ? "TID_WHITE_STAR_FOUND_HINT" : "TID_WHITE_STAR_SPECTATOR_INFO");
  m_starInfo.SetInk(FindColour(takesPart ? "BluePreset_Light" : "RedPreset_Light"));
}

// What there is to do

void WhiteStarDialog::ShowAction(States state) const {
  const bool isShown = state == Searching       ? IsOfficer()
                       : state == ReadyToSearch ? GetNumActiveParticipants() >= Sizes()[0]
                                                : state != CannotSearch;
  m_action.Show(isShown);
  m_action.SetTouchable(true);
  const char* const action = state == NoAlliance   ? "TID_ROW_GOAL_JOINALLIANCE_DESCR"
                             : state == InProgress ? "TID_OBJECT_ACTION_VISIT_STAR"
                             : state == Searching  ? "TID_UI_CANCEL"
                                                   : "TID_UI_SEARCH";
  SetButtonText(m_action, action);
  PurchaseGuard::SetPurchase(m_action, action);  // a double click on one must not reach the next
  m_action.SetTint(FindColour(state == Searching ? "edge" : "own"));
}

void WhiteStarDialog::OnActionClicked() {
  switch (GetState()) {
    case NoAlliance: return FollowLink("__joincorp");
    case ReadyToSearch: ClientApplication::Instance->SendMessageToServer(GetSearch()); return AwaitNewStatus();
    case Searching:
      return ShowConfirmDialog(Loc("TID_WS_CANCEL_SEARCH_CONFIRM"), [](std::string_view) {
        ClientApplication::Instance->SendMessageToServer(LogicMessageCancelWhiteStarSearch());
        if (Instance) Instance->AwaitNewStatus();
      });
    case InProgress: return StartTransitionToSolarSystem(m_status->MatchedStarId);
    default: return;
  }
}

/// One press sends one search: until the server has answered, there is nothing to press.
void WhiteStarDialog::AwaitNewStatus() {
  m_status.reset();
  m_pages->SetDim(true);
}

// Whether the player can be sent

void WhiteStarDialog::ShowOptIn() {
  const bool optIn = LocalPlayer()->OptInToWhiteStars;
  if (m_targetOptInStatus == optIn) {
    m_targetOptInStatus.reset();
    m_status.reset();  // he comes to the members, or leaves them
  }
  m_optIn->SetChecked(optIn);
  m_optIn->Root.SetAlpha(m_targetOptInStatus ? 0.25f : 1);
  m_optInArea.Show(LocalPlayer()->AllianceId != 0);
}

void WhiteStarDialog::OnOptInClicked() {
  if (m_targetOptInStatus) return;
  if (!LocalPlayer()->OptInToWhiteStars) return SetOptIn(true);
  ShowConfirmDialog(Loc("TID_WSDIALOG_OPTOUT_CONFIRM"), [](std::string_view) {
    if (Instance) Instance->SetOptIn(false);
  });
}

void WhiteStarDialog::SetOptIn(bool optIn) {
  m_targetOptInStatus = optIn;
  LogicMessageSetOptInToWhiteStar wish;
  wish.OptIn = optIn;
  ClientApplication::Instance->SendMessageToServer(wish);
}

// The members

N WhiteStarParticipantItem::View() {
  return AllianceMemberItem::View().gap(12).add(Build(m_include).name("include").off());
}

void WhiteStarParticipantItem::SetElement(int index, const LogicAllianceMember& entry, int& whiteStarParticipantCounter,
                                          int whiteStarCap) {
  AllianceMemberItem::SetElement(index, entry, whiteStarParticipantCounter, whiteStarCap);
  m_include->SetChecked(true, true);
  m_include->Root.Show(false);  // until a match is planned
  m_position.Show(true);
  Root.SetAlpha(1);
}

void WhiteStarParticipantItem::ShowPlanned(int position) {
  m_position.SetText(std::to_string(position));
  m_position.Show(position > 0);
  Root.SetAlpha(position > 0 ? 1 : 0.5f);
  m_include->Root.Show(true);  // in the place of the sign
  m_whiteStar.Show(false);
  m_name.SetFit(28);
}
