#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "logic/core/guid.h"
#include "logic/players/alliance/badge.h"

/// What a player logs in with.
struct LogicAccount {
  enum class AccountStatus : uint8_t { Active, Banned };

  int64_t m_Id = 0;
  Guid m_password;
  std::optional<std::string> m_deviceId;
  AccountStatus m_status = AccountStatus::Active;
  std::string GameCenterId, GooglePlayId;
  int64_t SteamID = 0;

  void Io(Wire& a);
};

/// What everybody may know of a player.
struct LogicPlayerInfo {
  int64_t PlayerID = 0;
  std::string PlayerName;
  int PlayerXP = 0;
  int InfluencePoints = 0;
  int BlueStarFragments = 0;
  std::vector<int> UnlockedDistinctions;
  int timeInTop1Spot = 0;  // seconds
  bool HasAccessToWhiteStars = false;
  bool OptInToWhiteStars = true;

  int64_t AllianceID = 0;
  std::string AllianceName;
  AllianceMemberRole AllianceRole = AllianceMemberRole::Leader;
  LogicBadge AllianceBadge;

  /// Stands for the owner of what nobody owns.
  static LogicPlayerInfo AIPlayerInfo;

  friend bool operator==(const LogicPlayerInfo& a, const LogicPlayerInfo& b) { return a.PlayerID == b.PlayerID; }
  void Io(Wire& a);
  void Fields(SaveFields& f, struct LogicPlayerInfoSaveDataT& data);
};

/// A line of the players' leaderboard.
struct LogicPlayerLeaderboardEntry {
  LogicPlayerInfo PlayerInfo;

  void Io(auto& a) { a(PlayerInfo); }
};

/// A line of the ships' leaderboard.
struct LogicShipInfo {
  struct ModuleInfo {
    int dataIdx = 0, level = 0;
    void Io(auto& a) { a(dataIdx, level); }
  };

  int dataIdx = 0;
  int upgradeLevel = 0;
  std::string customName;
  std::optional<LogicPlayerInfo> ownerPlayer;
  Guid uid;
  int XP = 0;
  std::vector<ModuleInfo> installedModules;

  void Io(Wire& a);
};

/// All ships of a player, wherever they are.
class LogicPlayerShipInventory {
 public:
  struct PlayerShipInfo {
    int64_t ShipSystemId = 0;
    int ObjectID = 0;
    uint8_t ShipType = 0;  // index of the ship's row
    std::string ShipCustomName;
    uint8_t KeyShortcut = 255;  // 255 = none

    bool IsEqualTo(const PlayerShipInfo& other) const;
    void Fields(SaveFields& f, struct PlayerShipInfoSaveDataT& data);
  };

  std::vector<PlayerShipInfo> AllShips;

  bool SetCustomShipName(int64_t ssId, int objectId, const std::string& customName);
  void Fields(SaveFields& f, struct LogicPlayerShipInventorySaveDataT& data);
};
