#pragma once

#include "net/messages/message.h"

struct LogicMessageSearchForRedStar : Request<10010> {
  uint8_t RedStarLevel = 0;  // 0 = the tutorial's star
  bool IsPrivateAllianceSearch = false;
  bool JoinExistingAllianceSearch = false;
  int64_t ExistingMatchToJoin = 0;  // a star where alliance members already play
  void Io(Wire& a) override {
    a(RedStarLevel, IsPrivateAllianceSearch, JoinExistingAllianceSearch, ExistingMatchToJoin);
  }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicMessageAbandonStar : Request<10038> {
  int StarType = -1;  // 0 = the current red star, and there is no other
  void Io(Wire& a) override { a(StarType); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicMessageSearchForWhiteStar : Request<10070> {
  int MatchSize = 0;                   // members who take part
  std::vector<int64_t> ExclusionList;  // members who could and shall not
  void Io(Wire& a) override { a(MatchSize, ExclusionList); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicMessageAskForWhiteStarStatus : Request<10075> {
  bool SkipEligibleMembers = false;
  void Io(Wire& a) override { a(SkipEligibleMembers); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicMessageCancelWhiteStarSearch : Request<10076> {
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicMessageSetOptInToWhiteStar : Request<10081> {
  bool OptIn = true;
  void Io(Wire& a) override { a(OptIn); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicMessageSearchForBlueStar : Request<10086> {
  int CommittedShipId = 0;
  void Io(Wire& a) override { a(CommittedShipId); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};
