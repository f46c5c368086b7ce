#pragma once

#include "logic/core/guid.h"
#include "logic/players/alliance/allianceheader.h"

/// The score of a white star, where two alliances fight for relics.
struct LogicWhiteStarMissionStats {
  LogicAllianceHeader Alliance1, Alliance2;
  int Score1 = 0, Score2 = 0;  // relics brought home
  int Alliance1JumpGate = 0, Alliance2JumpGate = 0;
  int Alliance1TotalDamage = 0, Alliance2TotalDamage = 0;
  uint8_t SizeBucket = 0;
  bool DoubleRelics = false;

  void Initialize(const LogicAllianceHeader& alliance1, const LogicAllianceHeader& alliance2, uint8_t sizeBucket);
  void OnDamageDealtByAlliance(int64_t allianceId, int damage, int64_t systemId);
  void AddState(StateSink& s) const;
  void Fields(SaveFields& f, struct LogicWhiteStarMissionStatsSaveDataT& data);
};

/// How a white star ended, as the alliance remembers it. Its own side comes first.
struct LogicWhiteStarHistoricResult {
  LogicAllianceHeader Alliance1, Alliance2;
  int Score1 = 0, Score2 = 0;
  int64_t ReplayID = 0;
  int ReplayVersion = 0;
  int Timestamp = 0;

  void Fields(SaveFields& f, struct LogicWhiteStarHistoricResultSaveDataT& data);
};

/// A player's part in the white star of the day.
struct LogicPlayerWhiteStarInfo {
  int64_t AllianceID = 0;
  int64_t StarID = 0;  // 0 = none
  std::string StarName;
  int SupernovaTimestamp = 0;
  int BattleshipsSent = 0, OthershipsSent = 0;
  int NextBsAllowedTimestamp = 0, NextOtherAllowedTimestamp = 0;
  uint8_t ParticipationStatus = 0;  // 0 = takes part
  bool ForceLossRewards = true;     // for the server

  // How many he can send now
  int GetNumBattleshipsWanted() const;
  int GetNumOtherShipsWanted() const;

  void Fields(SaveFields& f, struct LogicPlayerWhiteStarInfoSaveDataT& data);
};

/// What a ship has won in white stars, for the ships' leaderboard.
struct LogicShipWSEventStats {
  Guid m_uid;
  int XP = 0;
  bool dirty = false;  // the leaderboard does not know yet

  void AddXP(int amount);
  void Reset(LogicCapitalShip& ship);
  void OnNameChanged(LogicCapitalShip& ship);
  void RefreshLeaderboards(LogicCapitalShip& ship);
  void Fields(SaveFields& f, struct LogicShipWSEventStatsSaveDataT& data);
};
