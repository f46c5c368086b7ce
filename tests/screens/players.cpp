#include <doctest/doctest.h>

#include "client/dialogs/inbox/inbox.h"
#include "client/dialogs/players/actions.h"
#include "client/dialogs/players/memberrow.h"
#include "client/gallery/samplestar.h"
#include "client/player/queries.h"
#include "logic/players/humanplayer.h"
#include "tests/screens/interface.h"

using Role = AllianceMemberRole;

TEST_CASE("what one can do with another player depends on both ranks and on where one meets him") {
  const SampleStar star(SampleStar::RichHome);
  Interface ui;
  LocalPlayer()->AllianceId = 7;
  const auto countActions = [&](Role own, int64_t hisAlliance, Role his, PlayerActionsPopup::Places from) {
    LocalPlayer()->AllianceRole = own;
    auto* const popup = ui.Popups().AddObject<PlayerActionsPopup>();
    popup->PlayerInfo.PlayerID = 99;
    popup->PlayerInfo.PlayerName = "Maro Vey";
    popup->PlayerInfo.AllianceID = hisAlliance;
    popup->PlayerInfo.AllianceRole = his;
    popup->OpenedFrom = from;
    ui.Run(2);
    const Widget box = popup->Root;
    size_t count = 0;
    for (size_t i = 0; i < box.ItemCount(); ++i) count = std::max(count, box.Item(i).ItemCount());
    Destroy(popup->Root);
    ui.Run();
    return count;
  };
  CHECK(countActions(Role::Elder, 7, Role::Member, PlayerActionsPopup::Elsewhere) == 5);
  CHECK(countActions(Role::Elder, 7, Role::Member, PlayerActionsPopup::AllianceChat) == 4);
  CHECK(countActions(Role::Elder, 7, Role::Member, PlayerActionsPopup::GlobalChat) == 7);
  CHECK(countActions(Role::Leader, 7, Role::CoLeader, PlayerActionsPopup::Elsewhere) == 6);
  CHECK(countActions(Role::Member, 0, Role::Leader, PlayerActionsPopup::Elsewhere) == 2);
  CHECK(countActions(Role::Elder, 0, Role::Leader, PlayerActionsPopup::Elsewhere) == 3);
  CHECK(countActions(Role::Leader, 8, Role::Member, PlayerActionsPopup::Elsewhere) == 3);
}

TEST_CASE("what one can do with another player keeps its columns while it hangs from his row") {
  const SampleStar star(SampleStar::RichHome);
  Interface ui({1366, 749});
  auto* const popup = ui.Popups().AddObject<PlayerActionsPopup>();
  popup->PlayerInfo.PlayerID = 99;
  popup->OwnerTransform = Add(ui.Modal().Root, N().place({{}, {}, {}, {200, 900}, {600, 90}}));
  ui.Run(30);
  const auto getFoot = [&](std::string_view action) { return Find(popup->Root, action).GetRect().lo.y; };
  CHECK(getFoot("TID_PLAYER_DETAILS_VIEW") == getFoot("TID_PLAYER_DETAILS_VISIT"));
}

TEST_CASE("what one can do with an ally is gone once his row is another's") {
  const SampleStar star(SampleStar::RichHome);
  Interface ui;
  AllianceMemberItem& row = *Make<AllianceMemberItem>(ui.Modal().Root);
  const auto countPopups = [&](int64_t ally) {
    LogicAllianceMember member;
    member.PlayerInfo.PlayerID = ally;
    int participants = 0;
    row.SetElement(1, member, participants, 5);
    if (ally == 98) row.Root.Tell(Event::Click);
    ui.Run(30);
    return ui.Popups().Root.ItemCount();
  };
  CHECK((countPopups(98) == 1 && countPopups(99) == 0));
}

TEST_CASE("an invitation stays until the player is a member") {
  const SampleStar star(SampleStar::RichHome);
  Interface ui;
  LogicInboxMessage letter;
  letter.MessageType = LogicInboxMessage::InboxMessageType::ALLIANCE_INVITE;
  letter.LongParam = 5;
  LocalPlayer()->AllianceId = 7;
  InboxItem& item = *Make<InboxItem>(ui.Modal().Root);
  item.SetMessage(letter);
  Find(item.Root, Loc("TID_UI_ACCEPT")).Tell(Event::Click);
  ui.Run(60);
  CHECK(!InboxItem::IsDeleted(letter));
  LocalPlayer()->AllianceId = letter.LongParam;
  ui.Run();
  CHECK(InboxItem::IsDeleted(letter));
}

TEST_CASE("a rank of which only a newer server knows has neither name nor sign") {
  CHECK(GetAllianceRoleDescription(Role::Elder) == "TID_CORP_ELDER_DESCR");
  CHECK((GetAllianceRoleDescription(Role(4)).empty() && GetAllianceRoleImage(Role(200)).empty()));
}
