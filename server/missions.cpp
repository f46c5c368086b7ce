#include "server/missions.h"

#include "logic/commands/jumps/serverjumps.h"
#include "logic/commands/server/server.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/bluestar.h"
#include "logic/missions/bluestargenerator.h"
#include "logic/missions/gendata.h"
#include "logic/missions/redstargenerator.h"
#include "logic/savedata/savebuffer.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/capitalship.h"
#include "logic/world/star.h"
#include "logic/world/stardata.h"
#include "net/messages/answers/session.h"
#include "net/messages/requests/stars.h"
#include "server/absence.h"
#include "server/gameserver.h"
#include "server/steadytime.h"

static constexpr int SecondsOfRedStarSearch = 30, SecondsOfBlueStarSearch = 20, SecondsPerDay = 86400;
static constexpr int MillisecondsBetweenLooks = 1000;

static void StartSearch(LogicStarManager& manager, int seconds) {
  manager.Searching = true;
  manager.SearchStartedTimestamp = LogicTime::GetCurrentTimestamp();
  manager.MaxSearchTimestamp = LogicTime::GetFutureTimestamp(seconds);
}

bool IsSearchOver(const LogicStarManager& search) {
  const int now = LogicTime::GetCurrentTimestamp();
  return now >= search.MaxSearchTimestamp || now < search.SearchStartedTimestamp;
}

static std::vector<int64_t> GetIds(const std::vector<Player*>& players) {
  std::vector<int64_t> ids;
  for (const Player* player : players) ids.push_back(player->Data.Id);
  return ids;
}

static std::vector<uint8_t> Save(LogicStar& star) {
  SaveFields f(false);
  LogicStarSaveDataT data;
  star.Fields(f, data);
  return PackSave(data);
}

void Missions::Update() {
  MatchRedStars();
  MatchBlueStars();
  EndDesertedStars();
}

/// At home he sees it open. Elsewhere, and in a replay, he would miss a match that does not wait.
static void TellWhoIsAbroad(Player& player, const LogicStar& star) {
  if (player.Shown && player.Shown->Id == player.Data.HomeSolarSystemId) return;
  LogicMessageSimpleInfo news;
  news.SimpleInfoType = LogicMessageSimpleInfo::PushNotification;
  news.TID = "TID_MSG_STAR_FOUND";
  news.Param = Text(star.GetStarData().TID, "!!!", star.m_customName);
  player.Send(std::move(news));
}

void Missions::Open(HostedSystem& host, const Players& players, int lifetime,
                    LogicStarManager LogicHumanPlayer::*manager) {
  host.StartMission(players, lifetime);
  for (Player* player : players) {
    LogicStarManager& mission = player->Data.*manager;
    mission.Searching = false;
    mission.CurrentStarId = host.Id;
    mission.CurrentStarSupernovaTimestamp = LogicTime::GetFutureTimestamp(lifetime);
    mission.StarData = Save(*host.Wake().m_star);
    mission.NumBattleshipsSent = mission.NumTransportsSent = 0;
    player->Push();
    TellWhoIsAbroad(*player, *host.Wake().m_star);
  }
}

/// Who searches longest comes first.
Missions::Players Missions::GetSearchers(LogicStarManager LogicHumanPlayer::*manager) const {
  Players players = m_server.GetPlayers();
  std::erase_if(players, [=](const Player* player) { return !(player->Data.*manager).Searching; });
  std::ranges::stable_sort(players, {},
                           [=](const Player* player) { return (player->Data.*manager).SearchStartedTimestamp; });
  return players;
}

// Red stars

/// Allies read of a common search in one line, from who has begun it to its result. Until there is a star, its id is 0.
static void TellAllies(GameServer& server, int64_t allianceId, int level, int64_t starUntilNow, int64_t star,
                       size_t numPlayers, const std::string& state, const Player* searcher = nullptr) {
  Alliance* alliance = server.FindAlliance(allianceId);
  if (!alliance) return;
  const LogicStreamEntry* earlier = alliance->FindEntry([&](const LogicStreamEntry& e) {
    return e.EntryType == LogicStreamEntry::RedStarSearch && (e.IntParam & 255) == level &&
           e.LongParam == starUntilNow && !e.StringParam.starts_with('2');
  });
  LogicStreamEntry entry = earlier ? *earlier : LogicStreamEntry();
  if (!earlier && searcher) entry.sender = searcher->Data.CreateNewPlayerInfo();
  entry.EntryType = LogicStreamEntry::RedStarSearch;
  entry.IntParam = level + 256 * int(numPlayers);
  entry.StringParam = state;
  entry.LongParam = star;
  alliance->Tell(entry);
}

/// The same for a star that is there.
static void TellAllies(GameServer& server, const LogicSolarSystem& star, const std::string& state) {
  const auto numPlayers = star.PlayersWithAccess.size() - size_t(std::ranges::count(star.PlayersWithAccess, 0));
  const int64_t id = star.SolarSystemID;
  TellAllies(server, star.RedStarStats->PrivateAllianceId, star.SolarSystemGenLevel, id, id, numPlayers, state);
}

/// Those of an alliance who search for a star of this level together.
static std::vector<Player*> GetSearchingAllies(const Player& player, int level) {
  std::vector<Player*> allies = player.Server.GetPlayers();
  std::erase_if(allies, [&](const Player* other) {
    const LogicStarManager& mission = other->Data.RedStarManager;
    return !mission.Searching || mission.CurrentStarLevel != level || !other->SearchesWithAlliance ||
           other->AwaitsRunningStar || other->Data.AllianceId != player.Data.AllianceId;
  });
  return allies;
}

/// Who searches alone tells nobody. A search of allies lasts until the first of them has waited long enough, or the
/// last has gone.
static void TellAlliesOfSearch(Player& player) {
  if (!player.SearchesWithAlliance) return;
  const int level = player.Data.RedStarManager.CurrentStarLevel;
  const std::vector<Player*> allies = GetSearchingAllies(player, level);
  int end = INT_MAX;
  for (const Player* ally : allies) end = std::min(end, ally->Data.RedStarManager.MaxSearchTimestamp);
  TellAllies(player.Server, player.Data.AllianceId, level, 0, 0, allies.size(), allies.empty() ? "2" : Text("0|", end),
             &player);
}

static bool IsUnderWay(HostedSystem* star, int level) {
  return star && star->IsRunning() && !star->IsOver() && star->Wake().RedStarStats &&
         star->Wake().SolarSystemGenLevel == level;
}

int GetRedStarSearchCost(int level) {
  return LogicDataTables::Instance->GetRedStarGenData()->HydrogenSearchCost[level];
}

static void RefuseToJoin(Player& player) {
  player.NotifyInWords("TID_CHAT_CANNOT_JOIN_RED_STAR_TOO_LATE");
  player.Push();
}

void Missions::SearchRedStar(Player& player, const LogicMessageSearchForRedStar& wish) {
  LogicStarManager& mission = player.Data.RedStarManager;
  if (mission.Searching || mission.CurrentStarId != 0) return player.Push();
  const int level = wish.RedStarLevel;
  const bool joinsMatch = wish.ExistingMatchToJoin != 0;
  HostedSystem* const star = m_server.FindSystem(wish.ExistingMatchToJoin);
  if (joinsMatch ? !IsUnderWay(star, level)
                 : wish.JoinExistingAllianceSearch && GetSearchingAllies(player, level).empty())
    return RefuseToJoin(player);
  if (!player.PayHydrogen(GetRedStarSearchCost(level))) return;
  StartSearch(mission, SecondsOfRedStarSearch);
  mission.CurrentStarLevel = wish.RedStarLevel;
  player.SearchesWithAlliance = wish.IsPrivateAllianceSearch;
  if (!joinsMatch) return TellAlliesOfSearch(player);
  auto join = std::make_shared<LogicAddNewRedStarPlayerCommand>();
  join->m_playerId = player.Data.Id;
  join->m_incomingPlayer = player.Data.CreateNewPlayerInfo();
  join->m_playerHomeSystemId = player.Data.HomeSolarSystemId;
  join->m_allianceId = player.Data.AllianceId;
  join->m_redStarLevel = mission.GetMaxRedStarMissionLevel();
  star->Schedule(join);
  player.AwaitsRunningStar = true;
}

/// As if he had never begun it.
static void EndSearch(Player& player) {
  LogicStarManager& mission = player.Data.RedStarManager;
  player.AwaitsRunningStar = mission.Searching = false;
  player.GiveBackHydrogen();
}

/// The last place was taken, or the star has exploded. He has paid nothing, and searches for nothing else.
void Missions::OnJoinFailed(Player& player) {
  EndSearch(player);
  RefuseToJoin(player);
}

void Missions::LeaveAllies(Player& player) {
  if (!player.Data.RedStarManager.Searching || !player.SearchesWithAlliance || player.AwaitsRunningStar) return;
  EndSearch(player);
  TellAlliesOfSearch(player);
}

/// Those who search the same: a level, alone or with their alliance. The tutorial's star is for one.
void Missions::MatchRedStars() {
  const LogicSolarSystemGenData& rules = *LogicDataTables::Instance->GetRedStarGenData();
  std::map<std::pair<int, int64_t>, Players> searches;
  for (Player* player : GetSearchers(&LogicHumanPlayer::RedStarManager)) {
    const LogicStarManager& mission = player->Data.RedStarManager;
    if (player->AwaitsRunningStar) {
      if (IsSearchOver(mission)) OnJoinFailed(*player);  // the star has failed and does not answer
      continue;
    }
    if (mission.CurrentStarLevel == 0) CreateRedStar({player}, 0);
    else
      searches[{mission.CurrentStarLevel, player->SearchesWithAlliance ? player->Data.AllianceId : 0}].push_back(
          player);
  }
  for (auto& [search, players] : searches) {
    const size_t wanted = size_t(std::max(rules.NumPlayersWithAccess[search.first], 1));
    const bool isOver =
        std::ranges::any_of(players, [](const Player* p) { return IsSearchOver(p->Data.RedStarManager); });
    if (players.size() < wanted && !isOver) continue;
    const Players late(players.begin() + ptrdiff_t(std::min(players.size(), wanted)), players.end());
    players.resize(players.size() - late.size());
    CreateRedStar(players, search.first);
    if (!late.empty()) TellAlliesOfSearch(*late.front());  // who go on
  }
}

void Missions::CreateRedStar(const Players& players, int level) {
  const LogicSolarSystemGenData& rules = *LogicDataTables::Instance->GetRedStarGenData();
  std::vector<int64_t> homes;
  for (const Player* player : players) homes.push_back(player->Data.HomeSolarSystemId);
  const Player& first = *players.front();
  const int64_t allianceId = first.SearchesWithAlliance ? first.Data.AllianceId : 0;
  HostedSystem& host = m_server.AddSystem();
  LogicRedStarSystemGenerator::GenerateSolarSystem(host.Wake(), rules, level, homes, GetIds(players), allianceId,
                                                   first.Data.AllianceLevel);
  for (const Player* player : players) host.Wake().AddAccessToPlayer(player->Data.Id, player->Data.HomeSolarSystemId);
  Open(host, players, rules.Lifetime[level], &LogicHumanPlayer::RedStarManager);
  TellAllies(m_server, allianceId, level, 0, host.Id, players.size(),
             Text("1|", LogicTime::GetFutureTimestamp(rules.Lifetime[level])));
  for (int i = 0; i < rules.DestroyersToSpawn[level]; ++i)
    host.Schedule(std::make_shared<LogicCommandAddKorvathDestroyer>(),
                  m_server.Draw(Globals().MinDestroyerSpawnTime, Globals().MaxDestroyerSpawnTime));
}

void Missions::OnJoinedRedStar(int64_t playerId, HostedSystem& host) {
  Player* player = m_server.FindPlayer(playerId);
  if (!player) return;
  LogicSolarSystem& system = host.Wake();
  player->AwaitsRunningStar = false;
  LogicStarManager& mission = player->Data.RedStarManager;
  mission.Searching = false;
  mission.CurrentStarId = host.Id;
  mission.CurrentStarLevel = uint8_t(system.SolarSystemGenLevel);
  mission.CurrentStarSupernovaTimestamp =
      LogicTime::GetFutureTimestamp(system.m_star->m_supernovaTimer->GetRemainingSeconds());
  mission.StarData = Save(*system.m_star);
  mission.NumBattleshipsSent = mission.NumTransportsSent = 0;
  player->Push();
  TellAllies(m_server, system, Text("1|", mission.CurrentStarSupernovaTimestamp));
}

namespace {
/// Takes a player's ships out of a red star. What they have found there stays.
struct Farewell final : LogicClearPlayerPresenceCommand {
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override {
    std::vector<SystemListener::Jump>& jumps = static_cast<SystemListener&>(*ss.Listener).Jumps;
    const size_t numOthers = jumps.size();
    LogicClearPlayerPresenceCommand::ExecuteForSolarSystem(ss);
    if (jumps.size() > numOthers) jumps.back().LeavesCargo = true;
  }
};
}  // namespace

void Missions::LeaveRedStar(Player& player) {
  auto farewell = std::make_shared<Farewell>();
  farewell->m_playerId = farewell->playerToRemoveId = player.Data.Id;
  const int64_t star = std::exchange(player.Data.RedStarManager.CurrentStarId, 0);
  if (HostedSystem* host = m_server.FindSystem(star)) host->Schedule(farewell);
  player.Push();
}

static bool HasPlayersShip(const LogicSolarSystem& star) {
  return std::ranges::any_of(star.SortedShips.All(), [](const LogicCapitalShip* ship) {
    return ship->OwnerPlayerId != 0 && !Natives::Contains(ship->OwnerPlayerId);
  });
}

/// A red star that all players have left ends at once. Natives have no other reason to be there.
void Missions::EndDesertedStars() {
  if (GetSteadyTime() < m_nextLookAt) return;
  m_nextLookAt = GetSteadyTime() + MillisecondsBetweenLooks;
  std::set<int64_t> taken;
  for (const Player* player : m_server.GetPlayers())
    if (!Natives::Contains(player->Data.Id)) taken.insert(player->Data.RedStarManager.CurrentStarId);
  for (HostedSystem* host : m_server.GetSystems()) {
    if (!host->IsRunning() || host->IsWatched() || host->HasPlayersOrders() || taken.contains(host->Id)) continue;
    const LogicSolarSystem& star = host->Wake();
    if (star.RedStarStats && star.m_star && !HasPlayersShip(star))
      star.m_star->m_supernovaTimer->SetRemainingSeconds(0);
  }
}

void Missions::OnRedStarLifeExtended(const LogicSolarSystem& star, int seconds) {
  int end = 0;
  for (Player* player : m_server.GetPlayers()) {
    if (player->Data.RedStarManager.CurrentStarId != star.SolarSystemID) continue;
    end = player->Data.RedStarManager.CurrentStarSupernovaTimestamp += seconds;
    player->Push();
  }
  if (end) TellAllies(m_server, star, Text("1|", end));
}

void Missions::OnStarWentSupernova(HostedSystem& host, LogicSolarSystem& star) {
  bool isWorthSeeing = !star.RedStarStats || !star.RedStarStats->PlayersWhoContributed.empty();
  for (Player* player : m_server.GetPlayers()) {
    if (player->Data.BlueStarManager.CurrentStarId == host.Id) SettleBlueStar(*player, star);
    if (player->Data.RedStarManager.CurrentStarId != host.Id) continue;
    SettleRedStar(*player, star);
    isWorthSeeing = true;
  }
  if (isWorthSeeing) m_server.m_replays.Keep(star);  // stars made in vain would push those of others out
  if (!star.RedStarStats) return;
  const int score = star.RedStarStats->CalculateTotalScore();
  if (Alliance* alliance = m_server.FindAlliance(star.RedStarStats->PrivateAllianceId))
    alliance->Data.m_header.m_eventScore += std::max(score, 0);
  TellAllies(m_server, star, Text("2", score));
}

static void Close(LogicStarManager& mission, const LogicSolarSystem& star) {
  mission.LastStarId = std::exchange(mission.CurrentStarId, 0);
  mission.ReplayVersion = star.RecordedReplay->ReplayVersion;
}

/// The influence that a score is worth: at the mark from which on the mission is won, none is lost. Who did nothing has
/// no part in it, and who has plenty gains no more.
static int GetInfluenceGain(const LogicHumanPlayer& player, const LogicRedStarMissionStats& stats, int level) {
  const LogicSolarSystemGenData& rules = *LogicDataTables::Instance->GetRedStarGenData();
  if (!std::ranges::count(stats.PlayersWhoContributed, player.Id) || stats.MaxScore <= 0) return 0;
  const int score = std::clamp(stats.CalculateTotalScore(), 0, stats.MaxScore), mark = stats.ScoreThreshold;
  const int gain = score < mark ? rules.InfluenceDiff_Min[level] * (mark - score) / mark
                                : rules.InfluenceDiff_Max[level] * (score - mark) / std::max(stats.MaxScore - mark, 1);
  return player.InfluencePoints > rules.Influence_Max[level] ? std::min(gain, 0) : gain;
}

void Missions::SettleRedStar(Player& player, LogicSolarSystem& star) {
  LogicHumanPlayer& data = player.Data;
  LogicStarManager& mission = data.RedStarManager;
  Close(mission, star);
  mission.NumBattleshipsSent = mission.NumTransportsSent = 0;
  mission.LastRedStarMissionResults = *star.RedStarStats;
  const int influence = data.InfluencePoints;
  player.ChangeInfluence(GetInfluenceGain(data, *star.RedStarStats, star.SolarSystemGenLevel));
  mission.LastStarScore = data.InfluencePoints - influence;
  Absence::OnSupernova(player, star, mission.LastStarScore);
}

// Blue stars

void Missions::SearchBlueStar(Player& player, int shipId) {
  HostedSystem& home = *m_server.FindHome(player);
  if (player.Data.BlueStarManager.Searching || home.IsCommittingShip()) return;
  auto commitment = std::make_shared<LogicCommandStartBlueStarSearch>();
  commitment->m_playerId = player.Data.Id;
  commitment->m_committedShipId = shipId;
  commitment->server_hasStarterPack = player.Data.HasPurchasedStarterPack;
  home.Schedule(commitment);
}

void Missions::OnShipCommitted(Player& player, int shipId, int matchmakingScore, int crReward) {
  LogicStarManager& mission = player.Data.BlueStarManager;
  StartSearch(mission, SecondsOfBlueStarSearch);
  mission.CommittedShipIDOnHomeStar = shipId;
  mission.BlueStarCRReward = crReward;
  player.BlueStarScore = matchmakingScore;
  player.Push();
}

/// Bots take the places that are left.
void Missions::MatchBlueStars() {
  Players players = GetSearchers(&LogicHumanPlayer::BlueStarManager);
  const size_t wanted = size_t(LogicDataTables::Instance->GetBlueStarGenData()->NumPlayersWithAccess[0]);
  const bool isOver =
      std::ranges::any_of(players, [](const Player* p) { return IsSearchOver(p->Data.BlueStarManager); });
  if (players.size() < wanted && !isOver) return;
  players.resize(std::min(players.size(), wanted));
  CreateBlueStar(players);
}

void Missions::CreateBlueStar(const Players& players) {
  const LogicSolarSystemGenData& rules = *LogicDataTables::Instance->GetBlueStarGenData();
  std::vector<int> scores;
  int level = INT_MAX;
  for (const Player* player : players) {
    scores.push_back(player->BlueStarScore);
    level = std::min(level, player->Data.RedStarManager.MaxStarLevel + 1);
  }
  HostedSystem& host = m_server.AddSystem();
  LogicBlueStarSystemGenerator::GenerateSolarSystem(host.Wake(), rules, 0, GetIds(players), level, scores);
  Open(host, players, rules.Lifetime[0], &LogicHumanPlayer::BlueStarManager);
  for (const Player* player : players) {
    auto jump = std::make_shared<LogicCommandJumpBlueStarCommittedShip>();
    jump->m_playerId = player->Data.Id;
    jump->m_committedShipId = player->Data.BlueStarManager.CommittedShipIDOnHomeStar;
    jump->m_targetSolarSystemId = host.Id;
    m_server.FindHome(*player)->Schedule(jump);
  }
}

void Missions::OnShipLost(HostedSystem& host, const LogicCapitalShip& ship) {
  Player* owner = m_server.FindPlayer(ship.OwnerPlayerId);
  if (!owner || owner->Data.BlueStarManager.CurrentStarId != host.Id) return;
  owner->Data.BlueStarManager.NumBattleshipsSent = 1;  // which says that he has none left there
  owner->Push();
}

/// The entry for a place; behind the last one, all get the same.
static int GetForPlace(const std::vector<int>& rewards, int place) {
  return rewards.empty() ? 0 : rewards[size_t(std::min(place, int(rewards.size()) - 1))];
}

static int GetHydrogenReward(LogicHumanPlayer& player, int place) {
  LogicStarManager& mission = player.BlueStarManager;
  const int now = LogicTime::GetCurrentTimestamp();
  if (mission.HydroRewardsDayEndTs <= now) {
    mission.HydroRewardsDayEndTs = now + SecondsPerDay;
    mission.CurrentBSHydroAwardedSoFarToday = 0;
  }
  const int64_t full = player.EconomyManager.GetMaxBSFuelRewardPerMatch();
  const int left = player.EconomyManager.GetMaxBSFuelRewardPerDay() - mission.CurrentBSHydroAwardedSoFarToday;
  return std::clamp(int(full * GetForPlace(Globals().BlueStar_HydroPctPerPos, place) / 100), 0, std::max(left, 0));
}

/// Those who lost get what their ship was worth; the winner, who keeps it, only now and then.
static int GetCreditsReward(LogicStarManager& mission, int place) {
  if (place > 0) return mission.BlueStarCRReward;
  const int now = LogicTime::GetCurrentTimestamp();
  if (mission.NextBSCRRewardTs > now) return 0;
  mission.NextBSCRRewardTs = now + Globals().BlueStar_CRRewardWinLimitPeriod;
  return mission.BlueStarCRReward;
}

void Missions::SettleBlueStar(Player& player, LogicSolarSystem& star) {
  LogicHumanPlayer& data = player.Data;
  LogicStarManager& mission = data.BlueStarManager;
  const int place = star.BlueStarStats->GetStandingForPlayer(data.Id);
  Close(mission, star);
  mission.LastStarScore = place + 1;
  mission.LastMatchFRAwarded = GetForPlace(Globals().BlueStar_Fragments, place);
  mission.LastMatchHYAwarded = GetHydrogenReward(data, place);
  mission.LastMatchCRAwarded = GetCreditsReward(mission, place);
  mission.CurrentBSHydroAwardedSoFarToday += mission.LastMatchHYAwarded;
  data.BlueStarFragments += mission.LastMatchFRAwarded;
  player.Reward(mission.LastMatchCRAwarded, mission.LastMatchHYAwarded);
  data.GoalManager.UpdateGoal(PlayerGoalType::WinBSFragments, nullptr, mission.LastMatchFRAwarded, 0);
  m_server.FindHome(player)->FillRelay(player, mission.LastMatchFRAwarded);
  Absence::OnSupernova(player, star, mission.LastStarScore);
}
