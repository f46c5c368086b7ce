#include "client/dialogs/players/actions.h"

#include "client/dialogs/alliances/alliances.h"
#include "client/dialogs/chat/window.h"
#include "client/dialogs/players/otherplayer.h"
#include "client/dialogs/players/playerinfo.h"
#include "client/player/otherplayers.h"
#include "client/player/queries.h"
#include "client/ui/commondialogs.h"
#include "client/ui/messages.h"
#include "client/view/ship.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/selection.h"
#include "client/view/transitions.h"
#include "logic/missions/whitestar.h"
#include "logic/players/alliance/alliance.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/shipdata.h"
#include "net/client/clientapplication.h"
#include "net/messages/answers/social.h"
#include "net/messages/requests/alliance.h"
#include "net/messages/requests/social.h"

namespace {

/// He and the player, as far as it decides what can be done.
struct Relation {
  Relation(const LogicPlayerInfo& other, PlayerActionsPopup::Places from)
      : Other(other), Own(LocalPlayer()->AllianceRole), From(from) {
    const LogicHumanPlayer& player = *LocalPlayer();
    IsSelf = other.PlayerID == player.Id;
    IsMate = other.AllianceID != 0 && other.AllianceID == player.AllianceId;
  }
  const LogicPlayerInfo& Other;
  const AllianceMemberRole Own;
  const PlayerActionsPopup::Places From;
  bool IsSelf, IsMate;
};

bool FightsInThisWhiteStar(const Relation& r) {
  const LogicSolarSystem* const star = CurrentSolarSystem();
  const LogicWhiteStarMissionStats* const match = star ? star->WhiteStarStats.get() : nullptr;
  return match && r.Other.AllianceID != 0 &&
         (r.Other.AllianceID == match->Alliance1.m_allianceId || r.Other.AllianceID == match->Alliance2.m_allianceId);
}

/// Strangers can be blocked: those of the global chat, and those whom chance brings into a red star.
bool CanBeBlocked(const Relation& r) {
  const LogicSolarSystem* const star = CurrentSolarSystem();
  return !r.IsSelf && (r.From == PlayerActionsPopup::GlobalChat || (star && star->IsRedStar() && !r.IsMate));
}

void Promote(int64_t playerId, bool isUp) {
  LogicMessagePromoteOrDemoteAllianceMember request;
  request.TargetPlayerId = playerId;
  request.Promote = isUp;
  ClientApplication::Instance->SendMessageToServer(request);
}

/// A co-leader who is promoted takes the leader's place. A line in the chat tells only what he was when he wrote it.
void AskAndPromote(const LogicPlayerInfo& player) {
  AskServerForPlayerInfo(player.PlayerID, [](const LogicMessagePlayerInfoResponse& answer) {
    const LogicPlayerInfo& now = answer.PlayerInfoResponse;
    const auto promote = [id = now.PlayerID](std::string_view) { Promote(id, true); };
    if (LocalPlayer()->AllianceRole != AllianceMemberRole::Leader || now.AllianceRole != AllianceMemberRole::CoLeader)
      return promote("");
    ShowConfirmDialog(Loc("TID_PLAYER_DETAILS_PROMOTE_TO_LEADER", now.PlayerName), promote);
  });
}

void AskAndKick(const LogicPlayerInfo& player) {
  ShowConfirmDialog(Loc("TID_PLAYER_DETAILS_CONFIRM_KICK", player.PlayerName),
                    [id = player.PlayerID](std::string_view) {
                      LogicMessageKickAllianceMember request;
                      request.TargetPlayerId = id;
                      ClientApplication::Instance->SendMessageToServer(request);
                    });
}

/// Each call leads to another of his ships.
void ShowShips(const LogicPlayerInfo& player) {
  bool hasShips = false;
  ClientCapitalShip* next = nullptr;
  for (const LogicCapitalShip& ship : CurrentSolarSystem()->SortedShips) {
    if (ship.OwnerPlayerId != player.PlayerID || ship.GetCapitalShipData()->IsDrone) continue;
    hasShips = true;
    ClientCapitalShip* const view = ViewOf<ClientCapitalShip>(&ship);
    if (view && (!next || !view->IsSelected())) next = view;
  }
  if (!hasShips) Refuse("TID_HUD_MSG_NO_SHIPS");
  if (!next) return;
  SolarSystemCamera::Instance->InterpolateTo(ToWorld(next->Ship.GetPosition()), 0.25f);
  SolarSystemCamera::Instance->ZoomInterpolateTo(0.2f, 0.25f, false);
  if (!IsLandscape()) {
    UILayers::Instance->GetDialogLayer().CloseAllLayerModalDialogs();
    if (ChatWindow::Instance) ChatWindow::Instance->Close();
  }
  Selected().SetSingle(next);
}

void Block(const LogicPlayerInfo& player) {
  BlockedChatMembers.insert(player.PlayerID);
  if (ChatWindow::Instance) ChatWindow::Instance->RemoveChatLinesFromPlayer(player.PlayerID);
  AddHUDMessage(Loc("TID_CHAT_POPUP_PLAYER_BLOCKED", player.PlayerName));
}

void AskAndReport(const LogicPlayerInfo& player) {
  std::string question = Loc("TID_CHAT_POPUP_REPORT_PLAYER_CONFIRM", player.PlayerName);
  if (LocalPlayer()->IsModerator) question += "\n\n" + Loc("TID_CHAT_REPORT_PLAYER_MODERATOR");
  ShowConfirmDialog(question, [id = player.PlayerID](std::string_view) {
    LogicReportPlayerMessage report;
    report.PlayerToReport = id;
    ClientApplication::Instance->SendMessageToServer(report);
    AddHUDMessage(Loc("TID_CHAT_POPUP_REPORT_SENT"));
  });
}

using Member = LogicAllianceMember;

constexpr struct {
  const char* Text;
  bool (*IsOffered)(const Relation&);
  void (*Do)(const LogicPlayerInfo&);
  const char* Tint = "edge";
  bool IsRepeated = false;  // the popup stays
} c_actions[] = {
    {"TID_PLAYER_DETAILS_VIEW", [](const Relation& r) { return !r.IsSelf; },
     [](const LogicPlayerInfo& p) { Open<OtherPlayerInfoDialog>(p.PlayerID); }, "own"},
    {"TID_PLAYER_DETAILS_VISIT", [](const Relation& r) { return !r.IsSelf; },
     [](const LogicPlayerInfo& p) { StartTransitionToPlayersSystem(p.PlayerID); }},
    {"TID_PLAYER_DETAILS_INVITE", [](const Relation& r) { return CanInviteToAlliance(r.Other); },
     [](const LogicPlayerInfo& p) { InviteToAlliance(p.PlayerID); }},
    {"TID_PLAYER_DETAILS_YOUR_PROFILE", [](const Relation& r) { return r.IsSelf; },
     [](const LogicPlayerInfo&) { Open<PlayerInfoDialog>(); }, "own"},
    {"TID_PLAYER_DETAILS_VIEWCORP",
     [](const Relation& r) {
       return r.Other.AllianceID != 0 && !(r.IsMate && r.From == PlayerActionsPopup::AllianceChat);
     },
     [](const LogicPlayerInfo& p) { ShowAlliance(p.AllianceID); }},
    {"TID_PLAYER_DETAILS_PROMOTE",
     [](const Relation& r) { return r.IsMate && Member::CanPromote(r.Own, r.Other.AllianceRole); }, AskAndPromote},
    {"TID_PLAYER_DETAILS_DEMOTE",
     [](const Relation& r) { return r.IsMate && Member::CanDemote(r.Own, r.Other.AllianceRole); },
     [](const LogicPlayerInfo& p) { Promote(p.PlayerID, false); }},
    {"TID_PLAYER_DETAILS_KICK",
     [](const Relation& r) { return r.IsMate && Member::CanKick(r.Own, r.Other.AllianceRole); }, AskAndKick, "red"},
    {"TID_CHAT_POPUP_VIEW_WS_SHIPS", FightsInThisWhiteStar, ShowShips, "edge", true},
    {"TID_CHAT_POPUP_BLOCK_PLAYER", CanBeBlocked, Block},
    {"TID_CHAT_POPUP_REPORT_PLAYER", CanBeBlocked, AskAndReport},
};

}  // namespace

N PlayerActionsPopup::View() {
  return Box(780, txt("", "strong").fit(28).as(m_name), wrap().cell(360).gap(12).as(m_buttons));
}

void PlayerActionsPopup::AddButton(std::string_view textId, std::function<void()> action, std::string_view tint) {
  Add(m_buttons, Button(textId, tint, std::move(action)).h(80).name(textId));
}

void PlayerActionsPopup::OnStart() {
  m_name.SetText(PlayerInfo.PlayerName, Trust::None);
  const Relation relation(PlayerInfo, OpenedFrom);
  for (const auto& action : c_actions) {
    if (!action.IsOffered(relation)) continue;
    const auto run = [this, &action] {
      action.Do(PlayerInfo);
      if (!action.IsRepeated) ClosePopup();
    };
    AddButton(action.Text, run, action.Tint);
  }
  PopupBase::OnStart();
}

void ShowPlayerActions(PopupToggle& popup, const Widget& owner, const LogicPlayerInfo& player,
                       PlayerActionsPopup::Places from) {
  popup.Press<PlayerActionsPopup>(owner, [&](PlayerActionsPopup& actions) {
    actions.PlayerInfo = player;
    actions.OpenedFrom = from;
  });
}
