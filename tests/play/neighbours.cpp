#include <deque>
#include <ranges>

#include "logic/commands/cargo/shipments.h"
#include "logic/commands/world/buildings.h"
#include "logic/players/trade/transportitem.h"
#include "logic/world/planet.h"
#include "tests/play/bareclient.h"
#include "tests/play/pilot.h"
#include "tests/play/testfolder.h"

// What players have to do with each other, and with the natives whom the server plays.

namespace {

/// Two who play, and read each answer. Their names hold the marks that part names in letters.
struct Company {
  TestFolder Folder;
  ServerProcess Server{Folder.Path, {"--rich-homes", "--seed", "5"}};
  HeadlessClient Loader{Folder.Path / "loader", Server};
  BareClient Host{(Loader.Load(), Server)}, Guest{Server};

  Company() {
    Host.LogIn("Host");
    Guest.LogIn("Dora|&|@");
  }
  void Listen(int milliseconds = 300) {
    Host.Listen(milliseconds);
    Guest.Listen();
    Host.Listen();
  }
  int64_t Found(LogicAlliance::AllianceJoinType who) {
    LogicMessageCreateAlliance founding;
    founding.AllianceToCreate.m_allianceName = "Home@Sea";
    founding.JoinType = uint8_t(who);
    Host.Say(std::move(founding));
    Listen();
    REQUIRE(Host.Data.AllianceId != 0);
    return Host.Data.AllianceId;
  }
  /// With what is known of the request by then.
  static const LogicStreamEntry* FindRequest(const BareClient& reader) {
    const LogicStreamEntry* found = nullptr;
    for (const auto& message : reader.Line.Received)
      if (const auto* news = dynamic_cast<LogicMessageAllianceChatEntries*>(message.get()))
        for (const LogicStreamEntry& entry : news->m_lstChatEntries)
          if (entry.EntryType == LogicStreamEntry::AllianceRequestJoin) found = &entry;
    return found;
  }
  void Answer(int64_t requestId, bool isWelcome) {
    LogicMessageRespondToAllianceJoinRequest answer;
    answer.RequestID = requestId;
    answer.Response = isWelcome;
    Host.Say(std::move(answer));
    Listen();
  }
  void Promote(int64_t playerId) {
    LogicMessagePromoteOrDemoteAllianceMember promotion;
    promotion.TargetPlayerId = playerId;
    promotion.Promote = true;
    Host.Say(std::move(promotion));
    Listen(1000);  // until the member list comes
  }
};

bool IsSorted(const auto& rows, auto getMerit) { return std::ranges::is_sorted(rows, std::greater(), getMerit); }

}  // namespace

TEST_CASE("a newcomer finds every page of the world filled") {
  Company company;
  BareClient& client = company.Host;
  CHECK(client.Ask<LogicMessageGlobalChatEntries>(LogicMessageConnectToGlobalChat()).m_lstChatEntries.size() == 10);
  CHECK(!client.Ask<LogicMessageRecommendedPlayersForDiplomacyList>(LogicMessageAskForRecommendedDiplomacyPlayers())
             .RecommendedDiplomacyPlayerList.empty());
  CHECK(client.Ask<LogicMessageRecommendedAlliances>(LogicMessageAskForRecommendedAlliances())
            .RecommendedAlliances.size() == 2);

  LogicMessageSearchForAlliance search;
  search.SearchTerm = "LANTERN";
  search.MinMembers = 1;
  search.MaxMembers = 40;
  search.MaxInfluence = Globals().CorpSearchInfluenceMax;
  const auto found = client.Ask<LogicMessageAlliancesSearchResponse>(std::move(search)).SearchResults;
  REQUIRE(found.size() == 1);
  const auto alliance = client.AskForAlliance(found[0].m_allianceId);
  CHECK(alliance->m_lstMembers.size() == found[0].m_numMembers);

  LogicMessageAskForPlayerInfo question;
  question.PlayerId = alliance->m_lstMembers[0].PlayerInfo.PlayerID;
  CHECK(!client.Ask<LogicMessagePlayerInfoResponse>(std::move(question)).AchievementStatus.empty());

  const auto ask = [&]<class Board>(Board, bool isOfAlliances, int mode) -> const Board& {
    LogicMessageAskForLeaderboards wish;
    wish.IsAllianceLeaderboards = isOfAlliances;
    wish.Mode = mode;
    return client.Ask<Board>(std::move(wish));
  };
  for (const int mode : {0, 3}) {
    const auto& board = ask(LogicMessagePlayerLeaderboardsList(), false, mode);
    CHECK(board.LDBType == (mode == 3));
    CHECK(board.BSRewardParams.size() == (mode == 3 ? 12 : 0));
    CHECK(board.LeaderboardEntries.size() > 40);
    CHECK(IsSorted(board.LeaderboardEntries, [=](const auto& row) {
      return mode == 3 ? row.PlayerInfo.BlueStarFragments : row.PlayerInfo.InfluencePoints;
    }));
  }
  const auto& ships = ask(LogicMessageShipLeaderboardsList(), false, 2);
  CHECK(ships.LeaderboardEntries.size() == 20);
  CHECK(ships.SecondsRemainingTillSeasonEnd > 0);
  CHECK(IsSorted(ships.LeaderboardEntries, &LogicShipInfo::XP));
  for (int mode = 0; mode < 3; ++mode) {
    const auto& board = ask(LogicMessageAllianceLeaderboardsList(), true, mode);
    CHECK(board.Mode == mode);
    CHECK(board.LeaderboardEntries.size() == 5);
    CHECK(board.prsData.has_value() == (mode == 2));
    const LogicAllianceHeader& last = board.LeaderboardEntries.back().AllianceInfo;
    if (mode == 0) CHECK(last.m_numMembers == last.GetMaxAllowedMembers());  // not the strongest, but full
  }
}

TEST_CASE("a player applies to an alliance, is let in, rises, and is thrown out") {
  Company company;
  BareClient &host = company.Host, &guest = company.Guest;
  const int64_t id = company.Found(LogicAlliance::AllianceJoinType::ApplyToJoin);
  LogicMessageJoinAlliance wish;
  wish.AllianceId = id;
  CHECK(guest.Ask<LogicMessageSimpleInfo>(std::move(wish)).SimpleInfoType ==
        LogicMessageSimpleInfo::AllianceJoinRequestSent);
  company.Listen();
  const LogicStreamEntry* request = company.FindRequest(host);
  REQUIRE(request);
  CHECK(request->sender->PlayerID == guest.Id);
  CHECK(request->IntParam == 0);
  const int64_t requestId = request->ID, askedAt = request->dateSent.Ticks;
  for (int line = 0; line < 60; ++line) host.Say(LogicMessageSendAllianceChatLine());  // it is still in view
  host.Listen(21000);
  company.Answer(requestId, true);
  CHECK(company.FindRequest(host)->ID == requestId);
  CHECK(company.FindRequest(host)->IntParam == 1);
  CHECK(company.FindRequest(host)->dateSent.Ticks == askedAt);
  CHECK(guest.Data.AllianceId == id);
  CHECK(guest.Data.AllianceRole == AllianceMemberRole::Member);

  for (const auto role : {AllianceMemberRole::Elder, AllianceMemberRole::CoLeader, AllianceMemberRole::Leader}) {
    company.Promote(guest.Id);
    CHECK(guest.Data.AllianceRole == role);
    LogicAlliance shown;  // without asking for it
    shown.LoadFromFB(host.Find<LogicMessageAllianceInfo>()->AllianceData);
    CHECK(shown.m_lstMembers[1].Role == role);
  }
  CHECK(host.Data.AllianceRole == AllianceMemberRole::CoLeader);  // they have changed places
  company.Promote(guest.Id);
  CHECK(host.Data.AllianceRole == AllianceMemberRole::CoLeader);

  LogicMessageGlobalChat line;
  line.m_chatLine = "Hello";
  host.Say(std::move(line));
  LogicMessageKickAllianceMember kick;
  kick.TargetPlayerId = host.Id;
  guest.Say(std::move(kick));
  company.Listen();
  CHECK(host.Data.AllianceId == 0);
  const auto& read = guest.Ask<LogicMessageGlobalChatEntries>(LogicMessageConnectToGlobalChat()).m_lstChatEntries;
  CHECK(std::ranges::any_of(read, [&](const LogicStreamEntry& entry) {  // by which he can be invited
    return entry.sender->PlayerID == host.Id && entry.sender->AllianceID == 0;
  }));
  REQUIRE(!host.Data.InboxManager.m_messagesList.empty());
  CHECK(host.Data.InboxManager.m_messagesList.back().StringParam == "Home＠Sea@Dora|&|＠");
  CHECK(host.Find<LogicMessageSimpleInfo>()->SimpleInfoType == LogicMessageSimpleInfo::AllianceLeft);

  // He asks to come back, and is invited instead. Invited, he comes whatever others have to go through. He gets one
  // letter, and another when it is gone.
  wish.AllianceId = id;
  host.Say(std::move(wish));
  const auto getInvitations = [&] {
    std::vector<LogicInboxMessage> letters = host.Data.InboxManager.m_messagesList;
    std::erase_if(letters, [](const LogicInboxMessage& letter) {
      return letter.MessageType != LogicInboxMessage::InboxMessageType::ALLIANCE_INVITE;
    });
    return letters;
  };
  for (int i = 0; i < 3; ++i) {
    if (i == 2) {
      const LogicInboxMessage letter = getInvitations()[0];
      LogicMessageDeleteEvent deletion;
      deletion.eventType = int(letter.MessageType);
      deletion.objectId = letter.ObjectId;
      deletion.timestamp = letter.Timestamp;
      host.Say(std::move(deletion));
      company.Listen();
      REQUIRE(getInvitations().empty());
    }
    LogicMessageSendAllianceInvite invitation;
    invitation.InvitedPlayerId = host.Id;
    guest.Say(std::move(invitation));
    company.Listen();
    REQUIRE(getInvitations().size() == 1);
    CHECK(getInvitations()[0].StringParam == "Dora｜&｜@|&|Home@Sea");
    CHECK(guest.Find<LogicMessageSimpleInfo>()->TID == "TID_HUD_MSG_CORP_INVITED");
  }
  LogicMessageAcceptAllianceInvite thanks;
  thanks.AllianceID = getInvitations()[0].LongParam;
  host.Say(std::move(thanks));
  company.Listen();
  CHECK(host.Data.AllianceId == id);
  CHECK(getInvitations().empty());  // it would not let him in again
  CHECK((company.FindRequest(guest)->sender->PlayerID == host.Id && company.FindRequest(guest)->IntParam == 1));
}

TEST_CASE("an alliance can choose who was away when his first white star scanner was finished, as was the server") {
  const TestFolder folder;
  const std::string scanner = "WhiteStarScanner,   50000, 8, 0, 0,,,,,,,,,,,,,,9,3,1,1,-1,,,75,,",
                    quick = "WhiteStarScanner,   0, 0, 1, 0,,,,,,,,,,,,,,1,3,1,1,-1,,,75,,";
  const std::string data = CopyData(folder.Path / "data", {{"spacebuildings.csv", scanner + "1", quick + "0"}});
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "5", "--data", data});
  auto member = std::make_unique<HeadlessClient>(folder.Path / "member", server);
  member->DataFolder = data;
  member->Start();  // his home has none
  server.Stop();
  ChangeData(data, {{"spacebuildings.csv", quick + "0", quick + "1"}});
  server.Restart();
  member->Link = server.Settings;
  member->Start();
  auto other = std::make_unique<BareClient>(server);
  other->LogIn("Other");

  const Pilot pilot{*member};
  LogicMessageCreateAlliance founding;
  founding.AllianceToCreate.m_allianceName = "Company";
  pilot.Say(std::move(founding));
  pilot.PlayUntil([&] { return pilot.Player().AllianceId != 0; }, 10);
  const int64_t id = pilot.Player().AllianceId;
  const auto mayGo = [&] { return other->AskForAlliance(id)->m_lstMembers[0].PlayerInfo.HasAccessToWhiteStars; };
  const LogicPlanet& home = *pilot.System().GetHomePlanet();
  const LogicVector2 place = home.GetPosition();
  const auto build = [&](int i) {
    return member->App->SendClientCommand(std::make_shared<LogicBuySpaceBuildingCommand>(
        home, place.x + (i % 20 - 10) * 500, place.y + (i / 20 - 10) * 500,
        *LogicDataTables::Instance->GetWhiteStarScanner()));
  };
  REQUIRE(std::ranges::any_of(std::views::iota(0, 400), build));
  member->Play(1000);
  member.reset();
  CHECK(!mayGo());
  server.Stop();
  server.Restart();
  other = std::make_unique<BareClient>(server);
  other->LogIn("Other");
  CHECK(!mayGo());
  other->Listen(70000);
  CHECK(mayGo());
}

TEST_CASE("natives join a newcomer's alliance, until it can search for a white star") {
  Company company;
  const int64_t id = company.Found(LogicAlliance::AllianceJoinType::OpenToAll);
  company.Host.Listen(90000);
  const auto* const status = company.Host.Find<LogicMessageWhiteStarStatusUpdate>();  // that nobody has asked for
  CHECK((status && status->EligibleMembers.size() == 7));
  for (const bool takesPart : {false, true}) {
    LogicMessageSetOptInToWhiteStar wish;
    wish.OptIn = takesPart;
    CHECK(company.Host.Ask<LogicMessageWhiteStarStatusUpdate>(std::move(wish)).EligibleMembers.size() == 6 + takesPart);
  }
  const auto alliance = company.Host.AskForAlliance(id);
  CHECK(alliance->m_lstMembers.size() == 7);
  LogicMessageSearchForWhiteStar search;
  search.MatchSize = 5;
  CHECK(company.Host.Ask<LogicMessageWhiteStarStatusUpdate>(std::move(search)).EligibleMembers.size() == 5);
  const auto* const news = company.Host.Find<LogicMessageAllianceChatEntries>();
  REQUIRE((news && news->m_lstChatEntries[0].sender));
  CHECK(news->m_lstChatEntries[0].sender->PlayerID == company.Host.Id);
  company.Server.Order("clock -3600000");  // a search ends nevertheless
  company.Host.Listen(33000);
  REQUIRE(company.Host.Data.WhiteStarInfo);
  CHECK(company.Host.Data.WhiteStarInfo->StarID != 0);

  // One whom the leader has thrown out does not come back.
  LogicMessageKickAllianceMember kick;
  kick.TargetPlayerId = alliance->m_lstMembers[3].PlayerInfo.PlayerID;
  company.Host.Say(std::move(kick));
  company.Host.Listen(30000);
  const auto members = company.Host.AskForAlliance(id)->m_lstMembers;
  CHECK(members.size() == 7);
  CHECK(!std::ranges::count(members, alliance->m_lstMembers[3]));

  // He stays with his star, though he leaves and founds an alliance that fights for another.
  const int64_t star = company.Host.Data.WhiteStarInfo->StarID;
  company.Host.Say(LogicMessageLeaveAlliance());
  company.Host.Listen();
  company.Found(LogicAlliance::AllianceJoinType::OpenToAll);
  company.Host.Listen(90000);
  CHECK(company.Host.Ask<LogicMessageWhiteStarStatusUpdate>(LogicMessageSearchForWhiteStar(search))
            .EligibleMembers.size() == 5);
  company.Host.Listen(33000);
  const int64_t next = company.Host.Find<LogicMessageWhiteStarStatusUpdate>()->MatchedStarId;
  CHECK((next != 0 && next != star));
  CHECK(company.Host.Data.WhiteStarInfo->StarID == star);

  // And he is paid for it, though nobody is left of his side.
  CHECK(company.Host.AskForAlliance(id)->m_lstMembers.empty());
  company.Server.Order("clock 432000000");
  company.Host.Listen(1000);
  CHECK(company.Host.Data.WhiteStarInfo->StarID == 0);
  const auto isResult = [](const LogicInboxMessage& letter) {
    return letter.StringParam.starts_with("TID_INBOX_WHITE_STAR");
  };
  CHECK(std::ranges::count_if(company.Host.Data.InboxManager.m_messagesList, isResult) == 1);
}

TEST_CASE("natives leave their places to those who play, in a white star and in the alliance, but no fight") {
  Company company;
  BareClient &host = company.Host, &guest = company.Guest;
  LogicMessageJoinAlliance wish;
  wish.AllianceId = company.Found(LogicAlliance::AllianceJoinType::OpenToAll);
  host.Listen(80000);
  guest.Say(LogicMessageJoinAlliance(wish));
  company.Listen();
  LogicMessageSearchForWhiteStar search;
  search.MatchSize = 5;
  const auto fighters = host.Ask<LogicMessageWhiteStarStatusUpdate>(std::move(search)).EligibleMembers;
  REQUIRE(fighters.size() == 5);
  CHECK(fighters[1].PlayerInfo.PlayerID == guest.Id);
  host.Listen(60000);
  REQUIRE(host.Find<LogicMessageWhiteStarStatusUpdate>()->MatchedStarId != 0);

  const auto alliance = host.AskForAlliance(wish.AllianceId);
  CHECK(alliance->m_lstMembers.size() == 8);
  std::deque<BareClient> friends;
  const int places = alliance->m_header.GetMaxAllowedMembers() - 3;  // so many of them fight
  for (int member = 3; member <= places + 1; ++member) {
    BareClient& newcomer = friends.emplace_back(company.Server);
    newcomer.LogIn();
    newcomer.Say(LogicMessageJoinAlliance(wish));
    newcomer.Listen();
    CHECK((newcomer.Data.AllianceId != 0) == (member <= places));
  }
}

TEST_CASE("whoever leaves his allies leaves their searches for stars, and has paid nothing") {
  Company company;
  BareClient &host = company.Host, &guest = company.Guest;
  LogicMessageJoinAlliance wish;
  wish.AllianceId = company.Found(LogicAlliance::AllianceJoinType::OpenToAll);
  guest.Say(std::move(wish));
  host.Listen(60000);  // natives join, too
  LogicMessageSearchForWhiteStar war;
  war.MatchSize = 5;
  REQUIRE(host.Ask<LogicMessageWhiteStarStatusUpdate>(std::move(war)).MaxSearchEndTime != -1);
  guest.Listen();
  const int hydrogen = guest.Data.EconomyManager.GetStoredFuel();
  LogicMessageSearchForRedStar search;
  search.RedStarLevel = 1;
  search.IsPrivateAllianceSearch = true;
  guest.Say(std::move(search));
  guest.Listen(300);
  REQUIRE(guest.Data.RedStarManager.Searching);

  guest.Say(LogicMessageLeaveAlliance());
  guest.Listen(300);
  host.Listen();
  CHECK(!guest.Data.RedStarManager.Searching);
  CHECK(guest.Data.EconomyManager.GetStoredFuel() == hydrogen);
  CHECK(host.Find<LogicMessageWhiteStarStatusUpdate>()->MaxSearchEndTime == -1);
  std::string redStar;  // the last that its card tells
  for (const auto& message : host.Line.Received)
    if (const auto* news = dynamic_cast<LogicMessageAllianceChatEntries*>(message.get()))
      for (const LogicStreamEntry& entry : news->m_lstChatEntries)
        if (entry.EntryType == LogicStreamEntry::RedStarSearch) redStar = entry.StringParam;
  CHECK(redStar == "2");
}

TEST_CASE("an officer who writes, invites and edits without pause leaves room for others") {
  Company company;
  BareClient &host = company.Host, &guest = company.Guest;
  LogicMessageJoinAlliance wish;
  wish.AllianceId = company.Found(LogicAlliance::AllianceJoinType::OpenToAll);
  guest.Say(std::move(wish));
  company.Listen();
  guest.Line.Received.clear();
  LogicMessageEditAlliance edit;
  edit.AllianceEditInfo = host.AskForAlliance(host.Data.AllianceId)->m_header;
  for (int i = 0; i < 100; ++i) {
    edit.AllianceEditInfo.m_allianceName = Text("Name ", i);
    host.Say(LogicMessageEditAlliance(edit));
  }
  company.Listen(2000);
  CHECK(guest.CountHeard(LogicMessageAllianceInfo::Type) <= 3);

  BareClient writer(company.Server);
  writer.LogIn("Writer");
  LogicMessageCreateAlliance founding;
  founding.AllianceToCreate.m_allianceName = "Letters";
  writer.Say(std::move(founding));
  LogicMessageSendAllianceInboxMessage letter;
  letter.Message = std::string(300, 'x');
  for (int i = 0; i < 10; ++i) writer.Say(LogicMessageSendAllianceInboxMessage(letter));
  writer.Listen(30000);
  CHECK(std::ranges::count(writer.Data.InboxManager.m_messagesList,
                           LogicInboxMessage::InboxMessageType::INBOXMESSAGE_ALLIANCEMESSAGE,
                           &LogicInboxMessage::MessageType) == 5);
}

TEST_CASE("a native asks for a link, and another one says yes") {
  Company company;
  BareClient& host = company.Host;
  const LogicDiplomacyManager& diplomacy = host.Data.DiplomacyManager;
  host.Listen(12000);
  REQUIRE(diplomacy.m_incomingRequests.size() == 1);
  const int64_t native = diplomacy.m_incomingRequests[0];
  CHECK(host.Find<LogicMessageUpdateDiplomacyPlayerInfos>()->m_lstPlayerInfos.contains(native));
  LogicMessageRespondToDiplomacyRequest refusal;
  refusal.requestingPlayerId = native;
  host.Say(std::move(refusal));
  const auto players =
      host.Ask<LogicMessageRecommendedPlayersForDiplomacyList>(LogicMessageAskForRecommendedDiplomacyPlayers())
          .RecommendedDiplomacyPlayerList;
  CHECK(diplomacy.m_incomingRequests.empty());
  constexpr int64_t lastNative = 1000;
  LogicMessageRequestDiplomacyContact wish;
  wish.targetPlayerId =
      std::ranges::find_if(players, [](const auto& info) { return info.PlayerID <= lastNative; })->PlayerID;
  const int64_t asked = wish.targetPlayerId;
  host.Say(std::move(wish));
  host.Listen(12000);
  REQUIRE(diplomacy.m_diplomacyContacts.size() == 1);
  CHECK(diplomacy.m_diplomacyContacts[0].playerId == asked);
  const auto hasOnlyAcceptance = [](const BareClient& client) {
    const std::vector<LogicInboxMessage>& letters = client.Data.InboxManager.m_messagesList;
    return letters.size() == 1 &&
           letters[0].MessageType == LogicInboxMessage::InboxMessageType::DIPLOMACY_REQUEST_ACCEPTED;
  };
  CHECK(hasOnlyAcceptance(host));

  // Who asks a native that has asked him reads of the link, too.
  BareClient& guest = company.Guest;
  guest.Listen();
  REQUIRE(guest.Data.DiplomacyManager.m_incomingRequests.size() == 1);
  LogicMessageRequestDiplomacyContact answer;
  answer.targetPlayerId = guest.Data.DiplomacyManager.m_incomingRequests[0];
  guest.Say(std::move(answer));
  guest.Listen();
  CHECK(guest.Data.DiplomacyManager.m_diplomacyContacts.size() == 1);
  CHECK(hasOnlyAcceptance(guest));
}

TEST_CASE("a native who was refused a link does not ask again, whenever the server starts") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "5"});
  HeadlessClient client(folder.Path / "client", server);
  client.Start();
  const Pilot pilot{client};
  const auto getRequests = [&] { return pilot.Player().DiplomacyManager.m_incomingRequests; };
  pilot.PlayUntil([&] { return !getRequests().empty(); }, 15);
  LogicMessageRespondToDiplomacyRequest refusal;
  refusal.requestingPlayerId = getRequests()[0];
  pilot.Say(std::move(refusal));
  pilot.PlayUntil([&] { return getRequests().empty(); }, 5);
  server.Stop();
  server.Restart();
  client.Link = server.Settings;
  client.Start();
  client.Play(15000);
  CHECK(getRequests().empty());
}

TEST_CASE("a native no longer asks for a link when its neighbour has found another") {
  Company company;
  company.Listen(12000);
  const auto isAsked = [](const BareClient& client) {
    return std::ranges::count(client.Data.InboxManager.m_messagesList,
                              LogicInboxMessage::InboxMessageType::INCOMING_DIPLOMACY_REQUEST,
                              &LogicInboxMessage::MessageType) > 0;
  };
  REQUIRE((isAsked(company.Host) && isAsked(company.Guest)));
  LogicMessageRequestDiplomacyContact wish;
  wish.targetPlayerId = company.Guest.Id;
  company.Host.Say(std::move(wish));
  company.Listen();
  LogicMessageRespondToDiplomacyRequest answer;
  answer.requestingPlayerId = company.Host.Id;
  answer.response = true;
  company.Guest.Say(std::move(answer));
  company.Listen(12000);
  CHECK(company.Host.Data.DiplomacyManager.GetContact(company.Guest.Id));
  CHECK((!isAsked(company.Host) && !isAsked(company.Guest)));
}

TEST_CASE("two neighbours link, one trades in the other's home, and the tax arrives until the link ends") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "5"});
  HeadlessClient first(folder.Path / "first", server), second(folder.Path / "second", server);
  const Pilot guest{first}, host{second};
  for (HeadlessClient* client : {&first, &second}) client->Load();
  for (HeadlessClient* client : {&first, &second}) client->LogIn();
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const auto getLink = [&](const Pilot& pilot) {
    return pilot.FindBuilding(tables.GetDiplomacyCenter()).LinkedDiplomacyPlayerId;
  };

  LogicMessageRequestDiplomacyContact request;
  request.targetPlayerId = host.Player().Id;
  guest.Say(std::move(request));
  // Who asks comes behind the request.
  host.PlayUntil([&] { return host.Player().DiplomacyManager.PlayerInfos.contains(guest.Player().Id); }, 5);
  CHECK(!host.Player().DiplomacyManager.m_incomingRequests.empty());
  LogicMessageRespondToDiplomacyRequest answer;
  answer.requestingPlayerId = guest.Player().Id;
  answer.response = true;
  answer.buildingIndex = 0;
  host.Say(std::move(answer));
  host.PlayUntil([&] { return getLink(host) && getLink(guest); }, 5);
  CHECK(getLink(host) == guest.Player().Id);
  CHECK(getLink(guest) == host.Player().Id);
  CHECK(std::ranges::none_of(host.Player().InboxManager.m_messagesList, [&](const LogicInboxMessage& letter) {
    return letter.LongParam == guest.Player().Id;  // he has answered it
  }));
  for (const char* name : {" \u3000", " Harbor "}) {  // a name of blanks is none, and takes no change
    LogicMessageChangePlayerName naming;
    naming.RequestedName = name;
    host.Say(std::move(naming));
  }
  const auto& known = guest.Player().DiplomacyManager.PlayerInfos;
  guest.PlayUntil([&] { return known.at(host.Player().Id).PlayerName == "Harbor"; }, 5);

  const LogicCapitalShipData* const transport = tables.GetTransportShip();
  LogicSpaceBuilding& gate = guest.FindBuilding(tables.GetDiplomacyCenter());
  guest.Send(transport, gate);
  guest.Jump({guest.FindShip(transport)}, gate, host.Player().HomeSolarSystemId);
  guest.Visit(host.Player().HomeSolarSystemId);
  guest.PlayUntil([&] { return guest.FindShip(transport); }, 60);

  // From the first planet that has a shipment to where it wants to go.
  LogicPlanet* origin = nullptr;
  for (LogicStaticObject& object : guest.System().SortedStaticObjects)
    if (auto* planet = dynamic_cast<LogicPlanet*>(&object); planet && !planet->m_lstTradeJobs.empty() && !origin)
      origin = planet;
  REQUIRE(origin);
  guest.Send(transport, *origin);
  LogicTransportItem& shipment = *origin->m_lstTradeJobs.front();
  const int target = shipment.ShipmentDestinationObjectId;
  guest.Order(std::make_shared<LogicLoadJobOnFleetCommand>(*guest.FindShip(transport), *origin, shipment));
  guest.PlayUntil([&] { return !guest.FindShip(transport)->m_lstCarriedJobs.empty(); }, 10);
  guest.Send(transport, *guest.System().GetStaticObjectByObjectId(target));
  host.PlayUntil([&] { return host.Player().DiplomacyManager.m_diplomacyContacts[0].totalTaxCollected > 0; }, 60);
  CHECK(guest.Player().AchievementManager.TotalTaxGivenToOtherPlayers ==
        host.Player().DiplomacyManager.m_diplomacyContacts[0].totalTaxCollected);

  // Either can end it, and the ships go home.
  LogicMessageRemoveDiplomacyContact farewell;
  farewell.targetPlayerId = guest.Player().Id;
  host.Say(std::move(farewell));
  guest.PlayUntil([&] { return !guest.FindShip(transport); }, 30);
  CHECK(guest.Player().DiplomacyManager.m_diplomacyContacts.empty());
  CHECK(getLink(host) == 0);
  guest.Visit(guest.Player().HomeSolarSystemId);
  guest.PlayUntil([&] { return guest.FindShip(transport); }, 30);
  CHECK(getLink(guest) == 0);
  CHECK(first.IsInStep(100));
}
