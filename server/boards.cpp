#include "server/boards.h"

#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/distinctiondata.h"
#include "net/messages/answers/boards.h"
#include "server/gameserver.h"
#include "server/inbox.h"
#include "server/stateversion.h"

static constexpr size_t MaxRows = 100;
static constexpr int SecondsOfSeason = 28 * 86400;

namespace {

/// What the places up to a last one are worth at the end of a season.
using Brackets = std::vector<std::pair<int, int>>;

const Brackets c_crystalsForBlueStars{{1, 500}, {3, 300}, {10, 150}, {25, 80}, {50, 40}, {100, 20}};
const Brackets c_creditsForRedStars{{1, 5000}, {3, 2000}, {10, 1000}};  // to each member

Brackets GetCreditsForShips() {
  const LogicGlobals& g = Globals();
  Brackets brackets;
  for (size_t i = 0; i < std::min(g.WSShipEventTopBrackets.size(), g.WSShipEventCRRewards.size()); ++i)
    brackets.push_back({g.WSShipEventTopBrackets[i], g.WSShipEventCRRewards[i]});
  return brackets;
}

/// The best first. Who has nothing to show is not on the list.
template <class Row> std::vector<Row> Rank(std::vector<Row> rows, auto getMerit) {
  std::erase_if(rows, [&](const Row& row) { return getMerit(row) <= 0; });
  std::ranges::stable_sort(rows, std::greater(), getMerit);
  if (rows.size() > MaxRows) rows.resize(MaxRows);
  return rows;
}

}  // namespace

void Boards::Io(Wire& a) {
  a(m_season, m_seasonEndsAt, m_ships, m_experienceBefore);
  IoSince(StateVersion::CountsLead, a, m_leadCountedAt);
}

// Order of places

std::vector<Player*> Boards::GetPlayersBy(int LogicHumanPlayer::*merit) const {
  return Rank(m_server.GetPlayers(), [=](const Player* player) { return player->Data.*merit; });
}

/// With the experience of this season.
std::vector<LogicShipInfo> Boards::GetShips() const {
  std::vector<LogicShipInfo> ships;
  for (const auto& [uid, known] : m_ships) {
    LogicShipInfo& ship = ships.emplace_back(known);
    if (const auto before = m_experienceBefore.find(uid); before != m_experienceBefore.end()) ship.XP -= before->second;
    if (const Player* owner = m_server.FindPlayer(ship.ownerPlayer->PlayerID))
      ship.ownerPlayer = owner->Data.CreateNewPlayerInfo();
  }
  return Rank(std::move(ships), [](const LogicShipInfo& ship) { return ship.XP; });
}

std::vector<Alliance*> Boards::GetAlliancesBy(int LogicAllianceHeader::*merit) const {
  const std::vector<Alliance*> alliances = m_server.GetAlliances();
  for (Alliance* alliance : alliances) alliance->Refresh();
  return Rank(alliances, [=](const Alliance* alliance) { return alliance->Data.m_header.*merit; });
}

void Boards::Send(Player& player, bool isOfAlliances, int mode) const {
  constexpr int ships = 2, blueStars = 3;
  if (isOfAlliances) SendAlliances(player, mode);
  else if (mode == ships) SendShips(player);
  else SendPlayers(player, mode == blueStars);
}

void Boards::SendPlayers(Player& player, bool isOfBlueStars) const {
  LogicMessagePlayerLeaderboardsList board;
  const auto merit = isOfBlueStars ? &LogicHumanPlayer::BlueStarFragments : &LogicHumanPlayer::InfluencePoints;
  for (const Player* row : GetPlayersBy(merit)) board.LeaderboardEntries.push_back({row->Data.CreateNewPlayerInfo()});
  if (isOfBlueStars) {
    board.LDBType = 1;
    board.BSSeason = m_season;
    board.BSEndTime = m_seasonEndsAt;
    for (const auto& [lastPlace, crystals] : c_crystalsForBlueStars)
      board.BSRewardParams.insert(board.BSRewardParams.end(), {lastPlace, crystals});
  }
  player.Send(std::move(board));
}

void Boards::SendShips(Player& player) const {
  LogicMessageShipLeaderboardsList board;
  board.LeaderboardEntries = GetShips();
  board.SecondsRemainingTillSeasonEnd = LogicTime::GetSecondsUntilFutureTimestamp(m_seasonEndsAt);
  player.Send(std::move(board));
}

void Boards::SendAlliances(Player& player, int mode) const {
  constexpr int LogicAllianceHeader::*merits[] = {
      &LogicAllianceHeader::m_alliancePoints, &LogicAllianceHeader::m_numRelics, &LogicAllianceHeader::m_eventScore};
  constexpr int redStars = 2;
  if (mode < 0 || mode > redStars) mode = 0;
  LogicMessageAllianceLeaderboardsList board;
  board.Mode = mode;
  for (const Alliance* row : GetAlliancesBy(merits[mode])) board.LeaderboardEntries.push_back({row->Data.m_header});
  board.TimeUntilEventEnd = LogicTime::GetSecondsUntilFutureTimestamp(m_seasonEndsAt);
  if (mode == redStars) {
    PrivateRSEventData& event = board.prsData.emplace();
    event.timeUntilEventEnds = board.TimeUntilEventEnd;
    event.eventVersion = m_season;
    for (const auto& [lastPlace, credits] : c_creditsForRedStars) {
      event.topBrackets.push_back(lastPlace);
      event.crRewards.push_back(credits);
    }
  }
  player.Send(std::move(board));
}

// Ships

void Boards::ShowShip(const LogicShipInfo& ship) {
  if (ship.XP < Globals().WSShipMinXP) return RemoveShip(ship.uid);
  m_ships[ship.uid] = ship;
}

void Boards::RemoveShip(const Guid& uid) {
  m_ships.erase(uid);
  m_experienceBefore.erase(uid);
}

// Seasons

void Boards::Update() {
  CountLead();
  if (LogicTime::GetCurrentTimestamp() < m_seasonEndsAt) return;
  if (m_season > 0) {
    GiveRewards();
    GiveMedals();
    ResetMerits();
  }
  ++m_season;
  m_seasonEndsAt = LogicTime::GetFutureTimestamp(SecondsOfSeason);
}

/// Whoever leads the list of the blue stars gets the time, also that for which the server was away.
void Boards::CountLead() {
  constexpr int secondsBetweenCounts = 60;
  const int now = std::min(LogicTime::GetCurrentTimestamp(), m_seasonEndsAt), seconds = now - m_leadCountedAt;
  if (0 <= seconds && seconds < secondsBetweenCounts) return;
  if (std::exchange(m_leadCountedAt, now) == 0 || seconds < 0) return;  // at first, and when the clock was set back
  const std::vector<Player*> players = GetPlayersBy(&LogicHumanPlayer::BlueStarFragments);
  if (players.empty()) return;
  players[0]->Data.DistinctionManager.m_topPositionHeldSeconds += seconds;
  players[0]->Push();
}

/// Pays what a place is worth, and tells him.
static void Reward(Player& player, int place, const Brackets& brackets, bool areCrystals, const char* text) {
  const auto bracket = std::ranges::find_if(brackets, [=](const auto& b) { return place <= b.first; });
  if (bracket == brackets.end()) return;
  const int amount = bracket->second;
  player.Reward(areCrystals ? 0 : amount, 0, areCrystals ? amount : 0);
  Inbox::SendNumbers(player, text, Text(place, "!", amount));
}

void Boards::GiveRewards() const {
  int place = 0;
  for (Player* player : GetPlayersBy(&LogicHumanPlayer::BlueStarFragments))
    Reward(*player, ++place, c_crystalsForBlueStars, true, "TID_INBOX_REWARD_BLUE_STARS");
  place = 0;
  for (const LogicShipInfo& ship : GetShips()) {
    ++place;
    if (Player* owner = m_server.FindPlayer(ship.ownerPlayer->PlayerID))
      Reward(*owner, place, GetCreditsForShips(), false, "TID_INBOX_REWARD_SHIPS");
  }
  place = 0;
  for (const Alliance* alliance : GetAlliancesBy(&LogicAllianceHeader::m_eventScore)) {
    ++place;
    for (Player* member : alliance->GetPlayers())
      Reward(*member, place, c_creditsForRedStars, false, "TID_INBOX_REWARD_RED_STARS");
  }
}

/// Of each kind the best that a place is worth.
static std::string NameMedal(const std::string& kind, int place) {
  return kind + (place == 1 ? "Top1" : place <= 10 ? "Top10" : "Top100");
}

void Boards::GiveMedals() const {
  std::map<const Player*, std::set<int>> earned;
  const auto give = [&](const Player* player, std::string_view medal) {
    for (const LogicDistinctionData& row : LogicDataTables::Instance->m_lstDistinctions)
      if (row.m_name == medal) earned[player].insert(row.m_dataIndex);
  };
  const auto giveAll = [&](const Alliance* alliance, const std::string& medal) {
    for (const Player* member : alliance->GetPlayers()) give(member, medal);
  };
  int place = 0;
  for (const Player* player : GetPlayersBy(&LogicHumanPlayer::BlueStarFragments))
    give(player, NameMedal("Blue", ++place));
  place = 0;
  for (const Alliance* alliance : GetAlliancesBy(&LogicAllianceHeader::m_eventScore))
    giveAll(alliance, NameMedal("Red", ++place));
  const auto champions = Rank(m_server.GetAlliances(), [](const Alliance* alliance) { return alliance->Data.WSWins; });
  if (!champions.empty()) giveAll(champions[0], "WhiteChampion");

  for (Player* player : m_server.GetPlayers()) {
    std::set<int>& held = player->Data.DistinctionManager.UnlockedDistinctions;
    if (held == earned[player]) continue;
    held = earned[player];
    player->Push();
    m_server.RefreshPlayerInfo(*player);
  }
}

/// Those who play. The natives are as good in the next season as in the last.
void Boards::ResetMerits() {
  for (Player* player : m_server.GetPlayers()) {
    if (Natives::Contains(player->Data.Id)) continue;
    player->Data.BlueStarFragments = 0;
    player->Push();
  }
  for (Alliance* alliance : m_server.GetAlliances())
    if (!alliance->IsOfNatives()) alliance->Data.m_header.m_eventScore = 0;
  for (const auto& [uid, ship] : m_ships)
    if (!Natives::Contains(ship.ownerPlayer->PlayerID)) m_experienceBefore[uid] = ship.XP;
}
