#include "server/gameserver.h"

#include <random>

#include "base/log.h"
#include "logic/commands/server/server.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/home.h"
#include "logic/players/goals/goaldata.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "net/messages/answers/session.h"
#include "net/messages/requests/login.h"
#include "net/messages/requests/simulation.h"
#include "net/messages/requests/social.h"
#include "server/absence.h"
#include "server/handlers.h"
#include "server/research.h"
#include "server/stateversion.h"
#include "server/steadytime.h"

using namespace std::chrono_literals;

static constexpr std::string_view StateFile = "state", StateBefore = "state.before";
static constexpr std::string_view DigestMark = "sha256 ";

static std::mt19937 s_chance{std::random_device()()};

/// An alliance can choose a member for white stars as soon as his first scanner stands, though he is away by then.
static bool IsAwaitedByAllies(const Player& player) {
  return player.Data.AllianceId != 0 && !player.Data.HasAccessToWhiteStars;
}

GameServer::GameServer(Options options)
    : m_accounts(options.StateFolder / "accounts"),
      m_csvHashes(LogicDataTables::s_csvFilenames),
      m_replays(options.StateFolder / "replays", 1000),  // some kilobytes each
      m_lostSteps(options.StateFolder / "loststeps", 50),
      m_options(std::move(options)),
      m_files(m_options.StateFolder) {
  if (m_options.HomeSeed) s_chance.seed(uint32_t(m_options.HomeSeed));
  Load();
  if (std::ranges::none_of(m_players, [](const auto& player) { return Natives::Contains(player.first); }))
    m_natives.Settle();
  m_nextSubtickAt = m_savedAt = GetSteadyTime();
  m_nextSaveAt = m_nextSubtickAt + MillisecondsBetweenSaves;
  m_lastTurnAt = LogicTime::GetTimeNow();
  for (const auto& [id, player] : m_players)
    if (IsAwaitedByAllies(*player)) m_homesToWake.push_back(player->Data.HomeSolarSystemId);
}

/// Orders that have waited for a save come before this last one, and after them what was still on its way.
bool GameServer::Stop(std::vector<std::unique_ptr<ClientLine>>& lines) {
  m_nextSaveAt = INT64_MAX;
  for (int i = 0; i < 2; ++i) HandleMessages(lines);
  while (HasPaidOrders()) RunSubtick();
  Save();
  return FinishSaving();
}

int GameServer::Draw(int low, int high) {
  return high <= low ? low : std::uniform_int_distribution(low, high)(s_chance);
}

// A turn

void GameServer::Update(std::vector<std::unique_ptr<ClientLine>>& lines) {
  HandleMessages(lines);
  CatchUpWithClock();
  Advance();
  for (const auto& [id, player] : m_players)
    if (player->Line) player->Update();
    else Research::Update(*player);  // his ships learn at once, wherever they are
  TellGlobalChat();
  if (IsInMaintenance && GetSteadyTime() >= m_closesAt) CloseForMaintenance();
  if (m_saving.valid() && m_saving.wait_for(0s) == std::future_status::ready) FinishSaving();
  if (GetSteadyTime() >= m_nextSaveAt && !HasPaidOrders()) Save();

  std::erase_if(lines, [&](const auto& line) {
    const int64_t patience = line->PlayerId ? MillisecondsUntilAway : MillisecondsUntilInactive;
    if (GetSteadyTime() - line->LastHeardAt > patience && line->IsConnected()) {
      LogOut(*line);
      line->Disconnect(LogicMessageDisconnectForReason::Inactivity);
    }
    if (line->IsConnected()) return false;
    LogOut(*line);
    return true;
  });
}

/// All that is new goes in one message: when many talk at once, each hears the last of it.
void GameServer::TellGlobalChat() {
  if (GetSteadyTime() < m_nextChatAt) return;
  m_nextChatAt = GetSteadyTime() + MillisecondsBetweenChats;
  const Stream& chat = GetChat(0);
  for (const auto& [id, player] : m_players) {
    if (!player->Line || player->Line->GlobalChatHeard.value_or(chat.GetLastId()) == chat.GetLastId()) continue;
    const int64_t heard = *std::exchange(player->Line->GlobalChatHeard, chat.GetLastId());
    LogicMessageGlobalChatEntries news;
    std::ranges::copy_if(chat.GetEntries(), std::back_inserter(news.m_lstChatEntries),
                         [=](const LogicStreamEntry& entry) { return entry.ID > heard; });
    player->Send(std::move(news));
  }
}

bool GameServer::HasPaidOrders() const {
  return std::ranges::any_of(m_systems, [](const auto& system) { return system.second->HasPaidOrders(); });
}

/// All share the time of a turn. When it is over, each still gets one thing that is done at once, and the first for
/// whom none was left comes first in the next turn.
void GameServer::HandleMessages(std::vector<std::unique_ptr<ClientLine>>& lines) {
  m_hasTimeUntil = Clock::now() + TimeForMessages;
  auto next = lines.begin();
  for (auto line = lines.begin(); line != lines.end(); ++line) {
    if (Clock::now() < m_hasTimeUntil) next = line + 1;
    (*line)->Update((*line)->IsListening());
    HandleMessages(**line);
  }
  std::rotate(lines.begin(), next, lines.end());
}

/// What shows a star or looks through all players takes the server a millisecond or more, and all else far less.
static bool TakesLong(int messageType) {
  constexpr int types[] = {LogicMessageRequestLogin::Type,
                           LogicMessageRequestNewAccount::Type,
                           LogicMessageVisitSolarSystem::Type,
                           LogicMessageReturnHome::Type,
                           LogicMessageAskForReplayData::Type,
                           LogicMessageAskForLeaderboards::Type,
                           LogicMessageAskForRecommendedDiplomacyPlayers::Type};
  return std::ranges::count(types, messageType);
}

/// While a save is due, orders wait until those before them have run: a second at most.
bool GameServer::IsTurnOf(ClientLine& line, const LogicMessage& message) {
  const int type = message.MessageType();
  if (type == LogicMessageAddCommand::Type && GetSteadyTime() >= m_nextSaveAt) return false;
  if (TakesLong(type) && Clock::now() >= m_hasTimeUntil) return false;
  if (const auto* login = dynamic_cast<const LogicMessageRequestLogin*>(&message))
    return m_entrance.Admits(line, *login);
  if (const auto* newcomer = dynamic_cast<const LogicMessageRequestNewAccount*>(&message))
    return m_entrance.Admits(line, *newcomer);
  Player* player = FindPlayer(line.PlayerId);
  return (player ? player->SpeakingPace : line.StrangersPace).Allows(type);
}

/// Whoever asks for much waits himself, not the others: what comes too fast is done later, and in its order. Nothing is
/// dropped, for a client waits for what becomes of an order.
void GameServer::HandleMessages(ClientLine& line) {
  while (!line.Waiting.empty() && line.IsConnected()) {
    if (!IsTurnOf(line, *line.Waiting.front())) return;
    const auto message = std::move(line.Waiting.front());
    line.Waiting.pop_front();
    line.LastHeardAt = GetSteadyTime();
    try {
      HandleClientMessage(*this, line, *message);
    } catch (const std::exception& error) {
      Warn("player ", line.PlayerId, ", message ", message->MessageType(), ": ", error.what());
    }
    if (TakesLong(message->MessageType()) || Clock::now() >= m_hasTimeUntil) return;  // the next one is another line's
  }
}

/// The machine has slept, or its clock was set: what runs has missed that time, and gets it as after a restart.
void GameServer::CatchUpWithClock() {
  const int64_t now = LogicTime::GetTimeNow(), missed = now - std::exchange(m_lastTurnAt, now);
  if (missed < MillisecondsToCatchUp) return;
  m_nextSubtickAt = GetSteadyTime();
  for (const auto& [id, system] : m_systems)
    if (system->IsRunning()) system->SkipTime(int(missed / 1000));
}

void GameServer::RunSubtick() {
  for (const auto& [id, system] : m_systems)
    if (system->IsRunning()) system->Subtick();
}

/// What a server that was held up has missed comes later, a few subticks more in each turn, so that nobody waits for
/// it.
void GameServer::Advance() {
  const int64_t now = GetSteadyTime();
  m_nextSubtickAt = std::max(m_nextSubtickAt, now - MillisecondsToCatchUp);
  for (int i = 0; i < MaxSubticksPerTurn && m_nextSubtickAt <= now;
       ++i, m_nextSubtickAt += LogicTime::MillisecondsPerSubtick)
    RunSubtick();
  WakeAwaitedHome();
  for (const auto& [id, system] : m_systems)
    if (system->IsRunning() && !IsNeeded(*system)) system->Rest();
  if (std::erase_if(m_systems, [](const auto& system) { return system.second->IsDone(); }))
    std::erase_if(m_chats, [&](const auto& chat) { return chat.first != 0 && !m_systems.contains(chat.first); });
  m_missions.Update();
  m_whiteStars.Update();
  m_boards.Update();
  m_natives.Update();
  for (const auto& [id, alliance] : m_alliances) alliance->Update();
}

/// One after another: a home that has rested for weeks takes as long as a turn, and nobody who plays is to notice.
void GameServer::WakeAwaitedHome() {
  if (m_homesToWake.empty() || GetSteadyTime() < m_nextWakingAt) return;
  m_nextWakingAt = GetSteadyTime() + MillisecondsBetweenWakings;
  if (HostedSystem* const home = FindSystem(m_homesToWake.back())) home->TryToWake();
  m_homesToWake.pop_back();
}

/// A mission always runs, and the home of a player who is there, or has a ship under way in it. No system rests before
/// its orders are done.
bool GameServer::IsNeeded(HostedSystem& system) const {
  const auto isThere = [this](int64_t id) {
    const Player* player = FindPlayer(id);
    return player && player->Line;
  };
  const LogicSolarSystem& star = system.Wake();
  const Player* const owner = FindPlayer(star.OwnerPlayerId);
  return system.IsWatched() || system.HasOrders() || star.OwnerPlayerId == 0 || isThere(star.OwnerPlayerId) ||
         (owner && IsAwaitedByAllies(*owner) &&
          star.GetOwnerPlayerBuilding(*LogicDataTables::Instance->GetWhiteStarScanner())) ||
         std::ranges::any_of(star.SortedShips.All(), [&](const LogicCapitalShip* ship) {
           return ship->IsMoving() && isThere(ship->OwnerPlayerId);
         });
}

// Players

template <class Thing> static Thing* Find(const std::map<int64_t, std::unique_ptr<Thing>>& things, int64_t id) {
  const auto thing = things.find(id);
  return thing == things.end() ? nullptr : thing->second.get();
}

template <class Thing> static std::vector<Thing*> GetAll(const std::map<int64_t, std::unique_ptr<Thing>>& things) {
  std::vector<Thing*> all;
  for (const auto& [id, thing] : things) all.push_back(thing.get());
  return all;
}

Player* GameServer::FindPlayer(int64_t id) const { return Find(m_players, id); }
HostedSystem* GameServer::FindSystem(int64_t id) const { return Find(m_systems, id); }
Alliance* GameServer::FindAlliance(int64_t id) const { return Find(m_alliances, id); }
std::vector<Player*> GameServer::GetPlayers() const { return GetAll(m_players); }
std::vector<HostedSystem*> GameServer::GetSystems() const { return GetAll(m_systems); }
std::vector<Alliance*> GameServer::GetAlliances() const { return GetAll(m_alliances); }

Alliance& GameServer::AddAlliance() {
  const int64_t id = ++m_lastId;
  return *(m_alliances[id] = std::make_unique<Alliance>(*this, id));
}

HostedSystem& GameServer::AddSystem() {
  const int64_t id = ++m_lastId;
  auto& system = m_systems[id] = std::make_unique<HostedSystem>(*this, id);
  system->Create();
  return *system;
}

/// Whoever has made an account and gone again without a look at his home. It stays his: when he comes after all, he is
/// new again.
void GameServer::ForgetNewcomers() {
  constexpr int secondsPerDay = 86400;
  const auto hasBegun = [](const LogicHumanPlayer& data) {
    return data.AchievementManager.TotalSectorsUnlocked > 0 || data.XPManager.XP > 0 || data.AllianceId != 0 ||
           data.RedStarManager.CurrentStarId != 0;
  };
  std::erase_if(m_players, [&](const auto& entry) {
    const auto& [id, player] = entry;
    if (Natives::Contains(id) || player->Line || hasBegun(player->Data) || FindHome(*player)->IsWatched() ||
        LogicTime::GetSecondsSinceTimestamp(player->Data.OfflineReport.LastLogInTimestamp) < secondsPerDay)
      return false;
    m_systems.erase(player->Data.HomeSolarSystemId);
    m_chats.erase(player->Data.HomeSolarSystemId);
    return true;
  });
}

/// Past the tutorial, with everything to try out.
static void MakeRich(LogicHumanPlayer& player, bool hasObjectives) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  player.TutorialManager.TutorialStep = int(tables.m_lstTutorialData.size());
  if (!hasObjectives) player.TutorialManager.m_lastTutorialObjectiveCompleted = LogicPlayerGoalData::MaxTutorialIdx;
  player.HasCompletedRSTutorial = !hasObjectives;
  player.NumberOfTimesNameHasChanged = 1;
  player.XPManager.AddXP(100000);
  player.AddPremiumCurrency(10000);
  player.EconomyManager.m_StoredBC = 50000;
  player.EconomyManager.m_storedFuel = 5000;
  for (const LogicModuleData& module : tables.m_lstModuleData)
    if (!module.DoNotAward) player.TechManager.m_moduleInfos[module.m_dataIndex] = {module.UnlockBlueprints[1], 0};
  for (const LogicCapitalShipData* ship : {tables.GetTransportShip(), tables.GetMinerShip(), tables.GetBattleship()})
    player.TechManager.m_unlockededShipLevels[ship->m_dataIndex] = Globals().MinShipLevelThatSupportsRename - 1;
  for (const auto design :
       {UnlockType::UpgradeTransportShip, UnlockType::UpgradeMinerShip, UnlockType::UpgradeBattleship})
    player.AchievementManager.RefreshAchievementProgress(design, Globals().MinShipLevelThatSupportsRename);
}

Player& GameServer::AddPlayer(int64_t id, const std::string& name) {
  auto& player = m_players[id] = std::make_unique<Player>(*this, id);
  LogicHumanPlayer& data = player->Data;
  data.Name = name;
  data.HomeSolarSystemId = data.StartSolarSystemId = ++m_lastId;
  m_systems[m_lastId] = std::make_unique<HostedSystem>(*this, m_lastId);
  data.EconomyManager.LoadDefault();
  data.TutorialManager.MyVersion = LogicTutorialManager::LATEST_VERSION;
  return *player;
}

/// An account without a player gets one: the server may have stopped before it could save him.
void GameServer::CreateNewcomer(int64_t id, const std::string& name) {
  LogicHumanPlayer& player = AddPlayer(id, name).Data;
  player.AddPremiumCurrency(Globals().StartingPlayerPremiumCurrency);
  if (m_options.HasRichHomes) MakeRich(player, m_options.HasObjectives);
}

/// Whoever is past the tutorial has one to match.
void GameServer::CreateHome(HostedSystem& home) {
  const auto isOwner = [&](const auto& player) { return player.second->Data.HomeSolarSystemId == home.Id; };
  const Player& owner = *std::ranges::find_if(m_players, isOwner)->second;
  const LogicPlayerInfo info = owner.Data.CreateNewPlayerInfo();
  const int hydrogen = owner.Data.EconomyManager.GetStoredFuel();
  const int seed = m_options.HomeSeed ? m_options.HomeSeed : Draw(1, INT_MAX);
  if (owner.Data.TutorialManager.GetTutorialStepData()) return HomeSystem::Create(home.Wake(), info, hydrogen, seed);
  HomeSystem::CreateRich(home.Wake(), info, hydrogen, seed);
  home.RaiseShips(owner);
  home.Subtick();  // before he gives orders, which have other prices then
}

void GameServer::LogIn(ClientLine& line, const LogicAccount& account, bool isNewAccount, const std::string& name) {
  if (!m_players.contains(account.m_Id)) CreateNewcomer(account.m_Id, name);
  Player& player = *m_players[account.m_Id];
  HostedSystem& home = *FindHome(player);
  home.Wake();  // the player is to hear at once what has happened there, and where else he has ships
  for (const auto& ship : std::vector(player.Data.ShipInventory.AllShips))
    if (HostedSystem* system = FindSystem(ship.ShipSystemId)) system->TryToWake();
  player.CollectIncome();
  LogOut(line);
  if (ClientLine* older = player.Line) {
    LogOut(*older);
    older->Disconnect(LogicMessageDisconnectForReason::LoggedInElsewhere);
  }
  Absence::End(player);
  line.PlayerId = account.m_Id;
  player.Line = &line;

  LogicMessageLoginResult answer;
  answer.m_account = account;
  answer.m_account->GameCenterId = player.Devices.GameCenterId;
  answer.m_account->GooglePlayId = player.Devices.GooglePlayId;
  answer.m_newAccount = isNewAccount;
  answer.FilenameHashToMD5Map = m_csvHashes.FilenameHashToMD5Map;
  player.Send(std::move(answer));
  player.Update();
  player.SendUpdate();
  if (std::exchange(player.HasNewShipDesign, false)) player.Notify(LogicMessageSimpleInfo::ShipDesignUpgradeCompleted);
  home.ShowTo(player);
  if (const Alliance* alliance = FindAlliance(player.Data.AllianceId)) alliance->SendStream(player);
  if (Absence::IsWorthTelling(player.Data.OfflineReport)) player.Send(LogicMessageShowOfflineReport());
}

void GameServer::LogOut(ClientLine& line) {
  Player* player = FindPlayer(std::exchange(line.PlayerId, 0));
  if (!player || player->Line != &line) return;
  player->RefreshCountdowns();
  player->Line = nullptr;
  if (player->Shown) player->Shown->HideFrom(*player);
}

void GameServer::SetMaintenance(int seconds) {
  IsInMaintenance = seconds > 0;
  m_closesAt = GetSteadyTime() + seconds * 1000LL;
  for (const auto& [id, player] : m_players)
    player->Notify(LogicMessageSimpleInfo::ServerShuttingDownForMaintenance, false,
                   std::to_string(IsInMaintenance ? seconds : -1));
}

void GameServer::CloseForMaintenance() {
  for (const auto& [id, player] : m_players)
    if (ClientLine* line = player->Line) {
      LogOut(*line);
      line->Disconnect(LogicMessageDisconnectForReason::Maintenance);
    }
}

void GameServer::Show(Player& player, int64_t systemId) try {
  HostedSystem* system = FindSystem(systemId);
  if (!system || !system->TryToWake()) return player.Notify(LogicMessageSimpleInfo::SolarSystemFailedToLoad, true);
  if (player.Shown) player.Shown->HideFrom(player);
  system->ShowTo(player);
} catch (const std::exception& error) {
  Warn("system ", systemId, " cannot be shown: ", error.what());
  player.Notify(LogicMessageSimpleInfo::SolarSystemFailedToLoad, true);
}

std::vector<LogicStreamEntry> GameServer::GetHistory(const Stream& stream) const {
  std::vector<LogicStreamEntry> entries = stream.GetEntries();
  for (LogicStreamEntry& entry : entries)
    if (const Player* sender = entry.sender ? FindPlayer(entry.sender->PlayerID) : nullptr)
      entry.sender = sender->Data.CreateNewPlayerInfo();
  return entries;
}

void GameServer::RefreshPlayerInfo(const Player& player) {
  for (const auto& [id, system] : m_systems) {
    if (!system->IsRunning() || !system->Wake().m_lstAllPlayersInThisSystem.contains(player.Data.Id)) continue;
    auto info = std::make_shared<LogicCommandAddPlayerInfosToSolarSystem>();
    info->m_playerId = player.Data.Id;
    info->playerInfoList.push_back(player.Data.CreateNewPlayerInfo());
    system->Schedule(info);
  }
  for (const auto& [id, other] : m_players)  // the next update introduces him anew
    if (other->Line && other->Line->KnownContacts.erase(player.Data.Id)) other->Push();
  if (Alliance* const alliance = FindAlliance(player.Data.AllianceId)) alliance->ShowSoon();
}

std::vector<uint8_t> GameServer::FindReplay(int64_t systemId) const {
  HostedSystem* system = FindSystem(systemId);
  if (system && system->IsRecording() && !system->IsOver()) return Replays::Pack(system->Wake());
  const std::string kept = m_replays.Read(systemId).value_or("");
  return {kept.begin(), kept.end()};
}

// Files

template <class Thing>
static void IoAll(Wire& a, GameServer& server, std::map<int64_t, std::unique_ptr<Thing>>& things) {
  std::vector<int64_t> ids;
  for (const auto& [id, thing] : things) ids.push_back(id);
  a(ids);
  for (const int64_t id : ids) {
    std::unique_ptr<Thing>& thing = things[id];
    if (!thing) thing = std::make_unique<Thing>(server, id);
    a(*thing);
  }
}

void GameServer::Io(Wire& a) {
  a(m_lastId);
  IoAll(a, *this, m_players);
  IoAll(a, *this, m_systems);
}

/// What a server has begun to write when it was killed.
static void RemoveUnfinished(const std::filesystem::path& folder) {
  std::error_code error;
  for (const auto& file : std::filesystem::directory_iterator(folder, error))
    if (const std::string name = file.path().filename(); name.starts_with("state.") && name.ends_with(".new"))
      std::filesystem::remove(file, error);
}

static std::string MakeDigest(std::string_view world) { return Text(DigestMark, Accounts::GetDigest(world)); }

/// Gives a world without the digest at its end. Those of the first servers have none.
std::span<const uint8_t> GameServer::CheckDigest(std::string_view file) {
  const size_t size = file.size() - std::min(file.size(), MakeDigest("").size());
  const std::string_view digest = file.substr(size);
  const std::span bytes(reinterpret_cast<const uint8_t*>(file.data()), file.size());
  if (digest == MakeDigest(file.substr(0, size))) return bytes.first(size);
  int version = 0;
  Reader reader(bytes);
  reader(version);
  if (digest.starts_with(DigestMark) || (version >= StateVersion::HasDigest && version < FirstId))
    throw DataError("it is damaged");
  return bytes;
}

/// Without files the world is new. One that cannot be read is left alone, and so is the copy when it alone is there.
void GameServer::Load() try {
  RemoveUnfinished(m_options.StateFolder);
  const std::optional<std::string> bytes = m_files.Read(StateFile);
  if (!bytes && !std::filesystem::exists(m_options.StateFolder / StateBefore)) return;
  if (!bytes) throw DataError("it is gone");
  const std::span file = CheckDigest(*bytes);
  Reader reader(file);
  reader(ReadStateVersion);
  if (ReadStateVersion >= FirstId) {  // the first worlds began with an id
    reader = Reader(file);
    ReadStateVersion = 0;
  }
  if (ReadStateVersion > StateVersion::Newest) throw DataError("a newer server has written this world");
  Io(reader);
  // Older files end earlier.
  if (reader.BytesLeft() > 0) IoAll(reader, *this, m_alliances);
  if (reader.BytesLeft() > 0) reader(m_chats);
  IoSince(StateVersion::HasBoards, reader, m_boards);
  IoSince(StateVersion::HasAccounts, reader, m_accounts);
  std::erase_if(m_alliances, [](const auto& alliance) { return alliance.second->Data.m_lstMembers.empty(); });
  std::set<int64_t> homes;
  for (const auto& [id, player] : m_players) {
    homes.insert(player->Data.HomeSolarSystemId);
    // The first servers kept ships that a supernova had taken.
    std::erase_if(player->Data.ShipInventory.AllShips,
                  [this](const auto& ship) { return !m_systems.contains(ship.ShipSystemId); });
  }
  for (const auto& [id, system] : m_systems)
    if (!homes.contains(id)) system->TryToWake();
} catch (const std::exception& error) {
  std::string help;
  if (const auto before = m_options.StateFolder / StateBefore; std::filesystem::exists(before))
    help = Text("\nThe world before it is in ", before.string(), ". Rename it to \"", StateFile,
                "\" to go on there. Without both files a new world begins.");
  throw DataError("The world in ", (m_options.StateFolder / StateFile).string(), " cannot be read: ", error.what(),
                  help);
}

/// A second name for the world that is about to be replaced. At no time is there none.
static void KeepWorldBefore(const std::filesystem::path& folder) {
  std::error_code error;
  if (!std::filesystem::is_regular_file(folder / StateFile, error)) return;
  std::filesystem::remove(folder / StateBefore, error);
  std::filesystem::create_hard_link(folder / StateFile, folder / StateBefore, error);
}

/// All is taken at one moment, so that it fits together. The disk may take its time.
void GameServer::Save() {
  ForgetNewcomers();
  Writer writer;
  int version = StateVersion::Newest;
  writer(version);
  Io(writer);
  IoAll(writer, *this, m_alliances);
  writer(m_chats, m_boards, m_accounts);
  FinishSaving();
  m_takenAt = GetSteadyTime();
  m_saving = std::async(std::launch::async, [this, bytes = std::move(writer.m_bytes)] {
    std::string world(bytes.begin(), bytes.end());
    world += MakeDigest(world);
    KeepWorldBefore(m_options.StateFolder);
    return m_files.Write(StateFile, world, true);
  });
  m_nextSaveAt = GetSteadyTime() + MillisecondsBetweenSaves;
}

bool GameServer::FinishSaving() {
  if (m_saving.valid()) {
    m_isSaved = m_saving.get();
    if (m_isSaved) m_savedAt = m_takenAt;
  }
  if (m_isSaved) return true;
  m_nextSaveAt = std::min(m_nextSaveAt, GetSteadyTime() + MillisecondsUntilNextTry);
  if (GetSteadyTime() < m_nextWarningAt) return false;
  m_nextWarningAt = GetSteadyTime() + MillisecondsBetweenWarnings;
  for (const auto& [id, player] : m_players) player->NotifyInWords("TID_MSG_SERVER_CANNOT_SAVE");
  return false;
}

int GameServer::GetSecondsUnsaved() const { return int((GetSteadyTime() - m_savedAt) / 1000); }
