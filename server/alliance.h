#pragma once

#include "logic/players/alliance/alliance.h"
#include "server/stream.h"

class GameServer;
class Player;

/// An alliance in the server's care, with what its members have read.
class Alliance {
 public:
  Alliance(GameServer& server, int64_t id);

  LogicAlliance Data;

  std::vector<Player*> GetPlayers() const;
  LogicAllianceMember* FindMember(int64_t playerId);
  bool HasRoom() const { return int(Data.m_lstMembers.size()) < Data.m_header.GetMaxAllowedMembers(); }
  /// Also where a native would leave him his place.
  bool HasRoomFor(const Player& player) const;
  /// Nobody plays it.
  bool IsOfNatives() const;
  /// One to join it that waits for an answer.
  const LogicStreamEntry* FindRequest(auto isWanted) const {
    return FindEntry([&](const LogicStreamEntry& entry) {
      return entry.EntryType == LogicStreamEntry::AllianceRequestJoin && entry.IntParam == Waiting && isWanted(entry);
    });
  }
  enum Answers { Waiting, Accepted, Refused, WasFull, JoinedAnother };
  /// The request stays in its place, and tells from now on what has become of it.
  void AnswerRequest(LogicStreamEntry request, Answers answer, const std::string& whose);
  /// Without a word to anybody.
  void Enter(Player& player, AllianceMemberRole role);
  void Add(Player& player, AllianceMemberRole role);
  void Remove(Player& player);
  /// After a change of a member or of the alliance: brings its own records up to date, and those of its members.
  void Refresh();

  /// Lets the members read an entry. One with an id takes the place of the entry that had it.
  void Tell(LogicStreamEntry entry, int secondsAgo = 0);
  /// Somebody has done something, perhaps with another. Whoever looks at the alliance soon sees the change.
  void Tell(int entryType, const Player& who, const std::string& whom = "");
  void SendStream(Player& player) const;
  /// The newest entry that a condition holds for.
  const LogicStreamEntry* FindEntry(auto isWanted) const {
    const auto& entries = m_stream.GetEntries();
    const auto found = std::find_if(entries.rbegin(), entries.rend(), isWanted);
    return found == entries.rend() ? nullptr : &*found;
  }

  /// Something on its page has changed: all members see it soon.
  void ShowSoon() { m_isPageDue = true; }
  /// The whole alliance, as its page shows it.
  void ShowTo(const std::vector<Player*>& players);
  /// Once a turn: shows the members what has changed, now and then.
  void Update();
  void Io(Wire& a);

 private:
  Player* FindSpareNative() const;
  std::vector<uint8_t> Pack();

  static constexpr int MillisecondsBetweenPages = 1000;

  GameServer& m_server;
  Stream m_stream;
  bool m_isPageDue = false;
  int64_t m_nextPageAt = 0;  // milliseconds
};
