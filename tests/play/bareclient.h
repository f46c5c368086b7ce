#pragma once

#include <doctest/doctest.h>

#include "logic/core/datatables.h"
#include "logic/core/digests.h"
#include "logic/players/alliance/alliance.h"
#include "tests/fuzz/messages.h"
#include "tests/play/serverprocess.h"

/// Speaks the server's language, and plays nothing: a test says what it wants, and reads each answer as it came. The
/// game's data is loaded.
class BareClient {
 public:
  explicit BareClient(ServerProcess& server) : Server(server), Line(server.Connect()) {}

  ServerProcess& Server;
  TestLine Line;
  int64_t Id = 0;         // once he has logged in
  LogicHumanPlayer Data;  // as the server last told him

  void LogIn(const std::string& name = "Intruder") {
    LogicMessageRequestNewAccount request;
    request.requestedName = name;
    request.overallMD5 = CsvHashes(LogicDataTables::s_csvFilenames).OverallMD5;
    Say(std::move(request));
    Listen();
    REQUIRE(Id != 0);
  }
  void Say(LogicMessage&& message) { Line.SendMessage(message); }
  /// Lets the server hear him, and notes what it says.
  void Listen(int milliseconds = 150) {
    for (int turn = 0; turn < 3; ++turn) {
      Say(LogicMessageKeepAlive());
      Server.Order("advance " + std::to_string(milliseconds / 3));
    }
    const size_t first = Line.Received.size();
    for (size_t heard = SIZE_MAX; heard != Line.Received.size();) {
      heard = Line.Received.size();
      Line.Update();
    }
    for (size_t i = first; i < Line.Received.size(); ++i)
      if (auto* update = dynamic_cast<LogicMessageFullPlayerUpdate*>(Line.Received[i].get())) {
        Id = update->m_playerId;
        Data.LoadFromFB(update->m_playerBinary);
      }
  }

  /// The last message of a kind.
  template <class Message> const Message* Find() const {
    for (size_t i = Line.Received.size(); i-- > 0;)
      if (auto* message = dynamic_cast<const Message*>(Line.Received[i].get())) return message;
    return nullptr;
  }
  template <class Answer> const Answer& Ask(LogicMessage&& question) {
    Line.Received.clear();
    Say(std::move(question));
    Listen();
    const Answer* answer = Find<Answer>();
    REQUIRE(answer);
    return *answer;
  }
  std::unique_ptr<LogicAlliance> AskForAlliance(int64_t id) {
    LogicMessageAskForAllianceInfo question;
    question.AllianceId = id;
    auto alliance = std::make_unique<LogicAlliance>();
    alliance->LoadFromFB(Ask<LogicMessageAllianceInfo>(std::move(question)).AllianceData);
    return alliance;
  }
  int CountHeard(int type) const {
    return int(
        std::ranges::count_if(Line.Received, [&](const auto& message) { return message->MessageType() == type; }));
  }
};
