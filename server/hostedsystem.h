#pragma once

#include "logic/world/solarsystem.h"
#include "net/messages/requests/simulation.h"
#include "server/stream.h"
#include "server/systemlistener.h"

class Player;

/// A star system in the server's care. While nobody needs it, it rests as a save. While it runs, all who watch it run
/// the same: they hear of each order before its subtick, and never pass the last checkpoint they were given.
class HostedSystem {
 public:
  HostedSystem(GameServer& server, int64_t id) : Id(id), m_server(server), m_listener(server, *this) {}
  /// Starts with an empty system, for its maker to fill.
  void Create();

  const int64_t Id;

  bool IsRunning() const { return m_system != nullptr; }
  bool IsWatched() const { return !m_viewers.empty(); }
  /// A mission whose star has exploded. Ships may still be leaving it.
  bool IsOver() const { return m_system && m_system->OwnerPlayerId == 0 && !m_system->m_star; }
  bool IsDone() const;
  bool HasOrders() const;
  /// What comes by itself, as a destroyer, keeps no star whose players have gone.
  bool HasPlayersOrders() const;
  /// The running system. One that has rested is brought up to now first.
  LogicSolarSystem& Wake();
  /// False for one that cannot be loaded. It stays as it was saved.
  bool TryToWake();
  void Rest();
  /// Brings a running system up to a clock that has leapt ahead of it. Who watches is shown it anew.
  void SkipTime(int seconds);
  /// Lets a new mission's star begin: with who they are who play, a time to end, and a recording from the first moment.
  void StartMission(const std::vector<Player*>& players, int lifetime);
  bool IsRecording() const { return m_system && m_listener.Recording; }

  void ShowTo(Player& player);
  void HideFrom(Player& player);
  /// Lets all who watch read an entry. Others will find it when they come.
  void Tell(LogicStreamEntry entry);

  void Subtick();
  /// Takes out of an order what a client must not say about itself.
  void CorrectOrder(const Player& player, LogicCommand& order) const;
  /// For an order that a player's client has sent.
  void TakeOrder(Player& player, const CommandRef& order);
  /// Takes the price of an order, and has it run. The listener hears of one that is refused.
  void Charge(Player& player, const CommandRef& order);
  /// Runs a command at the next subtick that no client may have passed, or so many seconds later.
  void Schedule(const CommandRef& command, int secondsLater = 0);
  /// Has the system know a player, before it gets a ship of his.
  void Introduce(const Player& player);
  /// Tells the owner's miners, who wait at their bases, whether there is room for more.
  void TellHydrogenStatus(const Player& owner);
  /// Raises a player's ships to the levels of their designs.
  void RaiseShips(const Player& player);
  /// Brings the owner's fragments of blue stars to his shipment relay, if he has one.
  void FillRelay(const Player& owner, int fragments);
  /// Orders that wait and have been paid for. A save would not know the price.
  bool HasPaidOrders() const;
  /// The owner's search for a blue star is about to take its ship.
  bool IsCommittingShip() const;

  /// A client's checksum after a turn. It counts when the server has reached that turn as well.
  void CompareTurn(Player& player, LogicMessageValidateClientTurn&& report);

  void Io(Wire& a);

 private:
  /// Bytes. A player's order with a hundred ships or stops fits: all who watch hear it, whatever becomes of it.
  static constexpr size_t MaxOrderSize = 600;
  static constexpr size_t MaxOrdersSize = 60000;  // of a message

  struct Turn {
    int Checksum = 0;
    std::optional<ChecksumDebugger> Names;  // of the last few: they are large
  };
  struct Report {
    int64_t PlayerId;
    LogicMessageValidateClientTurn Message;
  };
  /// What a save does not hold, in the order in which it travels.
  struct Clock {
    int CurrentSubtick = 0, NextTickSubtick = 0;
    std::vector<PendingCommand> Pending;
    std::vector<SystemListener::Jump> Jumps;  // stand behind the save
    void Io(Wire& a) { a(CurrentSubtick, NextTickSubtick, Pending); }
  };

  void Load(std::span<const uint8_t> save, const Clock& clock);
  Clock GetClock() const;
  void CatchUp(int seconds);
  bool Save();
  void Recover(const std::exception& error);
  void PayBack(std::vector<PendingCommand>& orders);
  /// Gives who has watched.
  std::vector<Player*> HideFromAll();
  void SendToViewers(LogicMessage&& message);
  /// Viewers hear of orders just before the checkpoint that lets them come so far: a flood of orders is few messages.
  void SendOrders();
  void RecordFrom(const std::vector<uint8_t>& save);
  void RecordTurn();
  void Compare(const Report& report, const Turn& turn);

  GameServer& m_server;
  SystemListener m_listener;
  std::unique_ptr<LogicSolarSystem> m_system;
  std::vector<uint8_t> m_save;  // the last one
  Clock m_clock;                // when it was made
  std::vector<Player*> m_viewers;
  std::vector<std::vector<uint8_t>> m_unsentOrders;  // as they were given: running changes an order
  int m_grantedSubtick = 0;                          // the highest that any viewer may have reached
  std::map<int, Turn> m_turns;
  std::vector<Report> m_earlyReports;
  std::optional<int64_t> m_failedAt;  // the last error
};
