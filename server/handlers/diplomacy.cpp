#include "logic/commands/jumps/serverjumps.h"
#include "logic/commands/server/server.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "server/gameserver.h"
#include "server/handlers.h"
#include "server/inbox.h"

// Links between two players, each held by one of their diplomacy buildings: asked for, answered and ended.

using Info = LogicMessageSimpleInfo;
using Letter = LogicInboxMessage::InboxMessageType;

static void WriteTo(Player& player, Letter type, const Player& about) {
  LogicInboxMessage letter;
  letter.MessageType = type;
  letter.StringParam = about.Data.Name;
  letter.LongParam = about.Data.Id;  // names change, and others may have the same
  Inbox::Send(player, letter);
}

/// The place of a centre that can hold a link: of the one he has chosen, or of another when that has found somebody or
/// is not finished; -1 = there is none. One that waits for an answer asks nobody else.
static int FindFreeCentre(const Player& player, int chosen, bool isToAsk = false) {
  const LogicDiplomacyManager& diplomacy = player.Data.DiplomacyManager;
  int found = -1;
  for (const LogicStaticObject& object : player.Server.FindHome(player)->Wake().SortedStaticObjects) {
    if (object.m_data != LogicDataTables::Instance->GetDiplomacyCenter()) continue;
    const auto& centre = static_cast<const LogicSpaceBuilding&>(object);
    const uint8_t place = centre.GetDiplomacyBuildingIndex();
    if (centre.IsUnderConstruction() || !diplomacy.IsDiplomacyBuildingFree(place) ||
        (isToAsk && diplomacy.HasOutgoingRequestForBuilding(place)))
      continue;
    if (found < 0 || place == chosen) found = place;
  }
  return found;
}

// Requests

static bool HasAsked(const Player& asker, const Player& asked) {
  return std::ranges::count(asker.Data.DiplomacyManager.m_outgoingRequests, asked.Data.Id) > 0;
}

/// With the letter that asks for an answer. Gives the building from which it was sent.
static int RemoveRequest(Player& asker, Player& asked) {
  LogicDiplomacyManager& own = asker.Data.DiplomacyManager;
  const auto index = std::ranges::find(own.m_outgoingRequests, asked.Data.Id) - own.m_outgoingRequests.begin();
  const int building = own.m_outgoingRequestBuildings[size_t(index)];
  own.m_outgoingRequests.erase(own.m_outgoingRequests.begin() + index);
  own.m_outgoingRequestBuildings.erase(own.m_outgoingRequestBuildings.begin() + index);
  std::erase(asked.Data.DiplomacyManager.m_incomingRequests, asker.Data.Id);
  std::erase_if(asked.Data.InboxManager.m_messagesList, [&](const LogicInboxMessage& letter) {
    return letter.MessageType == Letter::INCOMING_DIPLOMACY_REQUEST && letter.LongParam == asker.Data.Id;
  });
  asker.Push();
  asked.Push();
  return building;
}

// Links between homes

/// The buildings of his home show whom they are linked to. A partner he has lost takes his ships along.
static void RefreshHome(const Player& player, const Player* lost = nullptr) {
  HostedSystem& home = *player.Server.FindHome(player);
  if (lost) {
    auto goodbye = std::make_shared<LogicClearPlayerPresenceCommand>();
    goodbye->m_playerId = goodbye->playerToRemoveId = lost->Data.Id;
    home.Schedule(goodbye);
  }
  auto links = std::make_shared<LogicCommandSetPlayersInDiplomaticRelations>();
  links->m_playerId = player.Data.Id;
  links->DiplomacyContacts = player.Data.DiplomacyManager.m_diplomacyContacts;
  home.Schedule(links);
}

static void AddContact(Player& player, const Player& partner, int building) {
  DiplomacyContact contact;
  contact.playerId = partner.Data.Id;
  contact.HomeSolarSystemId = partner.Data.HomeSolarSystemId;
  contact.tsContactEstablished = LogicTime::GetCurrentTimestamp();
  contact.diplomacyBuildingIndex = uint8_t(building);
  contact.IncomeHistory.Initialize();
  player.Data.DiplomacyManager.m_diplomacyContacts.push_back(contact);
  player.Push();
  player.Server.FindHome(player)->Introduce(partner);
  RefreshHome(player);
}

static void Accept(Player& player, Player& asker, int chosenBuilding) {
  const int building = FindFreeCentre(player, chosenBuilding);
  // The request waits until he has one.
  if (building < 0) return player.NotifyInWords("TID_OTHER_PLAYER_DIPLOMACY_CANNOT_LINK_NO_BUILDING");
  const int askersBuilding = FindFreeCentre(asker, RemoveRequest(asker, player));
  if (askersBuilding < 0) return player.Notify(Info::DiplomacyRequest_OtherPlayersSlotsFull, true);
  AddContact(player, asker, building);
  AddContact(asker, player, askersBuilding);
  WriteTo(asker, Letter::DIPLOMACY_REQUEST_ACCEPTED, player);
}

// Messages

static void Handle(Player& player, LogicMessageRequestDiplomacyContact& m) {
  constexpr size_t mostRequests = 10;
  Player* asked = player.Server.FindPlayer(m.targetPlayerId);
  LogicDiplomacyManager& own = player.Data.DiplomacyManager;
  if (!asked || own.HasEstablishedDiplomaticRelationsWith(m.targetPlayerId)) return;
  LogicDiplomacyManager& others = asked->Data.DiplomacyManager;
  const auto refuse = [&](int reason) { player.Notify(reason, true); };
  if (HasAsked(*asked, player)) {  // both want it
    Accept(player, *asked, m.buildingIndex);
    if (!own.HasEstablishedDiplomaticRelationsWith(m.targetPlayerId)) return;  // he was told why
    player.Notify(Info::DiplomacyRequest_SentSuccessfully);
    return WriteTo(player, Letter::DIPLOMACY_REQUEST_ACCEPTED, *asked);
  }
  if (HasAsked(player, *asked)) return refuse(Info::DiplomacyRequest_AlreadyWaitingForResponse);
  const int centre = FindFreeCentre(player, m.buildingIndex, true);
  if (centre < 0) return player.NotifyInWords("TID_OTHER_PLAYER_DIPLOMACY_CANNOT_LINK_NO_BUILDING");
  if (FindFreeCentre(*asked, 0) < 0) return refuse(Info::DiplomacyRequest_OtherPlayersSlotsFull);
  if (others.m_incomingRequests.size() >= mostRequests) return refuse(Info::DiplomacyRequest_OtherPlayerInboxFull);
  own.m_outgoingRequests.push_back(m.targetPlayerId);
  own.m_outgoingRequestBuildings.push_back(uint8_t(centre));
  others.m_incomingRequests.push_back(player.Data.Id);
  player.Push();
  player.Notify(Info::DiplomacyRequest_SentSuccessfully);
  WriteTo(*asked, Letter::INCOMING_DIPLOMACY_REQUEST, player);
}

/// To a request of another, or about one of his own, which he takes back.
static void Handle(Player& player, LogicMessageRespondToDiplomacyRequest& m) {
  Player* other = player.Server.FindPlayer(m.requestingPlayerId);
  if (!other) return;
  if (HasAsked(*other, player)) {
    if (m.response) return Accept(player, *other, m.buildingIndex);
    RemoveRequest(*other, player);
    WriteTo(*other, Letter::DIPLOMACY_REQUEST_DENIED, player);
  } else if (HasAsked(player, *other) && !m.response) {
    RemoveRequest(player, *other);
  }
}

static void Handle(Player& player, LogicMessageRemoveDiplomacyContact& m) {
  Player* partner = player.Server.FindPlayer(m.targetPlayerId);
  if (!partner || !player.Data.DiplomacyManager.HasEstablishedDiplomaticRelationsWith(m.targetPlayerId)) return;
  const auto remove = [](Player& from, const Player& lost) {
    std::erase_if(from.Data.DiplomacyManager.m_diplomacyContacts,
                  [&](const DiplomacyContact& contact) { return contact.playerId == lost.Data.Id; });
    from.Push();
    RefreshHome(from, &lost);
  };
  remove(player, *partner);
  remove(*partner, player);
  WriteTo(*partner, Letter::DIPLOMACY_RELATIONS_ENDED, player);
}

/// Those who have room for a link, the nearest to him in experience.
static void Handle(Player& player, LogicMessageAskForRecommendedDiplomacyPlayers&) {
  constexpr size_t most = 10;
  std::vector<LogicPlayerInfo> players;
  for (const Player* other : player.Server.GetPlayers())
    if (other != &player && other->Data.DiplomacyManager.HasFreeDiplomacySlots() &&
        !player.Data.DiplomacyManager.HasEstablishedDiplomaticRelationsWith(other->Data.Id))
      players.push_back(other->Data.CreateNewPlayerInfo());
  const int experience = player.Data.XPManager.XP;
  std::ranges::stable_sort(players, {}, [=](const auto& info) { return std::abs(info.PlayerXP - experience); });
  players.resize(std::min(players.size(), most));
  LogicMessageRecommendedPlayersForDiplomacyList answer;
  answer.RecommendedDiplomacyPlayerList = std::move(players);
  player.Send(std::move(answer));
}

static const Topic s_topic(HandleMessage<Player>);
