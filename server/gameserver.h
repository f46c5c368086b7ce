#pragma once

#include <future>

#include "base/files.h"
#include "logic/core/digests.h"
#include "server/accounts.h"
#include "server/alliance.h"
#include "server/boards.h"
#include "server/entrance.h"
#include "server/hostedsystem.h"
#include "server/missions.h"
#include "server/natives.h"
#include "server/player.h"
#include "server/replays.h"
#include "server/whitestars.h"

/// The game's other end: all players and star systems, kept in files. One thread owns them and works in turns: what the
/// clients have said, then time for the systems, then what both have caused.
class GameServer {
 public:
  struct Options {
    std::filesystem::path StateFolder;
    bool HasRichHomes = false;   // new players start past the tutorial, with much to play with
    bool HasObjectives = false;  // of the tutorial, in rich homes too
    int HomeSeed = 0;            // of all new homes; 0 = by chance
  };

  /// The data tables are loaded.
  explicit GameServer(Options options);

  /// A turn.
  void Update(std::vector<std::unique_ptr<ClientLine>>& lines);
  /// Waits until the last save is on the disk. False when the disk has not taken it.
  bool FinishSaving();
  /// How long ago the world was as it is on the disk.
  int GetSecondsUnsaved() const;
  /// The last orders run, and all is saved. False when it is not.
  bool Stop(std::vector<std::unique_ptr<ClientLine>>& lines);

  // Login
  Accounts m_accounts;
  const CsvHashes m_csvHashes;
  Entrance m_entrance{*this};
  int RefusedWith = 0;  // the result of every login, for tests
  bool IsInMaintenance = false;
  /// Warns everybody, and in so many seconds ends their connections; 0 ends the maintenance, or calls it off.
  void SetMaintenance(int seconds);
  /// The name is for an account that has no player yet.
  void LogIn(ClientLine& line, const LogicAccount& account, bool isNewAccount, const std::string& name);
  void LogOut(ClientLine& line);

  // Players, alliances and systems. An id that nobody has gives none.
  Player* FindPlayer(int64_t id) const;
  /// His home is made when it first wakes.
  Player& AddPlayer(int64_t id, const std::string& name);
  void CreateHome(HostedSystem& home);
  HostedSystem* FindSystem(int64_t id) const;
  std::vector<HostedSystem*> GetSystems() const;
  HostedSystem* FindHome(const Player& player) const { return FindSystem(player.Data.HomeSolarSystemId); }
  std::vector<Player*> GetPlayers() const;
  Alliance* FindAlliance(int64_t id) const;
  std::vector<Alliance*> GetAlliances() const;
  Alliance& AddAlliance();
  void EndAlliance(const Alliance& alliance) { m_alliances.erase(alliance.Data.m_header.m_allianceId); }
  HostedSystem& AddSystem();
  /// What is written in a star, and with 0 what everybody reads.
  Stream& GetChat(int64_t systemId) { return m_chats[systemId]; }
  /// With those who wrote it as they are now: they may have left their alliance since, or risen in it.
  std::vector<LogicStreamEntry> GetHistory(const Stream& stream) const;
  void Show(Player& player, int64_t systemId);
  /// Tells every system that knows the player, his allies and those he is linked with who he is now.
  void RefreshPlayerInfo(const Player& player);

  Missions m_missions{*this};
  WhiteStars m_whiteStars{*this};
  Boards m_boards{*this};
  Natives m_natives{*this};
  const Replays m_replays;    // of missions
  const Replays m_lostSteps;  // of systems in which a client has parted from the server
  /// Packed for a client; empty when there is none.
  std::vector<uint8_t> FindReplay(int64_t systemId) const;
  /// By a chance that nothing simulated depends on.
  static int Draw(int low, int high);

  /// Whether any client has ever parted from the server.
  bool HasLostStep = false;

  // For tests: holds back what lets the clients run on
  bool IsHolding = false;

 private:
  static constexpr int MaxSubticksPerTurn = 4, FirstId = 1000;
  static constexpr int64_t MillisecondsBetweenSaves = 30000, MillisecondsUntilNextTry = 3000;
  static constexpr int64_t MillisecondsBetweenWarnings = 60000;
  static constexpr int64_t MillisecondsBetweenChats = 250, MillisecondsBetweenWakings = 250;
  static constexpr int64_t MillisecondsUntilInactive = 15 * 60000, MillisecondsToCatchUp = 5000;
  static constexpr int64_t MillisecondsUntilAway = 90000;  // of silence: a client that is there speaks every 20 seconds
  using Clock = std::chrono::steady_clock;
  static constexpr std::chrono::milliseconds TimeForMessages{20};  // of a turn

  void HandleMessages(std::vector<std::unique_ptr<ClientLine>>& lines);
  void HandleMessages(ClientLine& line);
  bool IsTurnOf(ClientLine& line, const LogicMessage& message);
  void CatchUpWithClock();
  void Advance();
  void RunSubtick();
  void WakeAwaitedHome();
  void TellGlobalChat();
  void CloseForMaintenance();
  bool IsNeeded(HostedSystem& system) const;
  bool HasPaidOrders() const;
  void CreateNewcomer(int64_t id, const std::string& name);
  void ForgetNewcomers();

  void Load();
  static std::span<const uint8_t> CheckDigest(std::string_view file);
  void Save();
  void Io(Wire& a);

  const Options m_options;
  const Files m_files;
  std::map<int64_t, std::unique_ptr<Player>> m_players;
  std::map<int64_t, std::unique_ptr<HostedSystem>> m_systems;
  std::map<int64_t, std::unique_ptr<Alliance>> m_alliances;
  std::map<int64_t, Stream> m_chats;
  int64_t m_lastId = FirstId;  // of a system or an alliance
  /// Since the start: a scanner that allies await may be under way there. Most rest again at once.
  std::vector<int64_t> m_homesToWake;
  int64_t m_nextWakingAt = 0;  // milliseconds

  int64_t m_nextChatAt = 0;                                       // milliseconds
  Clock::time_point m_hasTimeUntil;                               // in this turn, for messages
  int64_t m_nextSubtickAt = 0, m_nextSaveAt = 0, m_closesAt = 0;  // milliseconds, steady
  int64_t m_lastTurnAt = 0;                                       // by the clock on the wall
  std::future<bool> m_saving;
  bool m_isSaved = true;
  int64_t m_takenAt = 0, m_savedAt = 0, m_nextWarningAt = 0;  // the last save, and the last that is on the disk
};
