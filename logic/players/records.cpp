/*
 * Carries accounts, short player records and ship data over the wire or into saves, and keeps a
 * player's list of ships. Each Io serves reading and writing alike, so the order of its arguments
 * is the format, and both ends must agree on it.
 */
#include "logic/players/records.h"

#include "logic/core/wire.h"
#include "logic/savedata/savefields.h"

LogicPlayerInfo LogicPlayerInfo::AIPlayerInfo;

void LogicAccount::Io(Wire& a) {
  std::string password = m_password.ToText();
  // The flag goes ahead of the id, so that a reader knows whether one follows.
  bool hasDeviceId = m_deviceId.has_value();
  a(m_Id, password, hasDeviceId);
  if (hasDeviceId) a(m_deviceId ? *m_deviceId : m_deviceId.emplace());
  a(m_status, GameCenterId, GooglePlayId, SteamID);
  // The password travels as text; only a reader has to turn it back into a Guid.
  if (a.IsReading()) m_password = Guid::FromText(password);
}

void LogicPlayerInfo::Io(Wire& a) {
  a(PlayerID, AllianceID, AllianceName, PlayerName, PlayerXP, AllianceRole, AllianceBadge, InfluencePoints,
    UnlockedDistinctions, HasAccessToWhiteStars, OptInToWhiteStars, timeInTop1Spot, BlueStarFragments);
}

void LogicPlayerInfo::Fields(SaveFields& f, LogicPlayerInfoSaveDataT& data) {
  f(PlayerName, data.Name);
  f(PlayerID, data.Id);
  f(AllianceID, data.AllianceId);
  f(AllianceName, data.AllianceName);
  f(AllianceRole, data.AllianceRole);
  f(PlayerXP, data.Xp);
  f(InfluencePoints, data.InfluencePoints);
  f(UnlockedDistinctions, data.UnlockDistinctions);
  f(HasAccessToWhiteStars, data.HasAccessToWhiteStars);
  f(OptInToWhiteStars, data.OptInToWhiteStars);
  f(timeInTop1Spot, data.TimeInTop1Spot);
  f(BlueStarFragments, data.BlueStarFragments);
  // A record saved without a badge gets the default one instead of keeping an earlier badge.
  if (f.Has(true, data.Badge)) f.Table(AllianceBadge, data.Badge);
  else AllianceBadge = LogicBadge::GetDefaultBadge();
}

void LogicShipInfo::Io(Wire& a) {
  // Written as 0; a number that is read is not looked at.
  int version = 0;
  std::vector<uint8_t> uidBytes(uid.Bytes.begin(), uid.Bytes.end());
  a(version, dataIdx, upgradeLevel, customName, ownerPlayer, uidBytes, XP, installedModules);
  // A vector brings its own length from the wire, and the copy below would overrun the fixed array
  // if it were longer.
  if (uidBytes.size() != uid.Bytes.size()) throw DataError("a ship's uid has ", uidBytes.size(), " bytes");
  std::ranges::copy(uidBytes, uid.Bytes.begin());
}

bool LogicPlayerShipInventory::PlayerShipInfo::IsEqualTo(const PlayerShipInfo& other) const {
  // ShipType takes no part: entries that differ only in it count as equal.
  return ShipSystemId == other.ShipSystemId && ObjectID == other.ObjectID && KeyShortcut == other.KeyShortcut &&
         ShipCustomName == other.ShipCustomName;
}

void LogicPlayerShipInventory::PlayerShipInfo::Fields(SaveFields& f, PlayerShipInfoSaveDataT& data) {
  f(ShipSystemId, data.SolarSystemId);
  f(ObjectID, data.ObjectId);
  f(ShipType, data.ShipType);
  f(ShipCustomName, data.CustomName);
  f(KeyShortcut, data.ShortcutKey);
}

bool LogicPlayerShipInventory::SetCustomShipName(int64_t ssId, int objectId, const std::string& customName) {
  const auto ship = std::ranges::find_if(
      AllShips, [&](const PlayerShipInfo& s) { return s.ShipSystemId == ssId && s.ObjectID == objectId; });
  // Star system and object id must both match; otherwise no name changes and the caller gets
  // false.
  if (ship == AllShips.end()) return false;
  ship->ShipCustomName = customName;
  return true;
}

void LogicPlayerShipInventory::Fields(SaveFields& f, LogicPlayerShipInventorySaveDataT& data) {
  f.List(AllShips, data.Ships);
}
