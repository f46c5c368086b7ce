/*
 * Keeps the running score of a white star, the record of a finished one, a player's part in the
 * current one and the XP that a ship wins there. The Fields methods pair members with save fields,
 * and the same code serves loading and saving, with the SaveFields object telling the direction.
 * Ship XP reaches the leaderboard through a dirty flag: AddXP raises it, and RefreshLeaderboards
 * lowers it and tells the solar system's listener.
 */
#include "logic/missions/whitestar.h"

#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/state.h"
#include "logic/core/time.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/capitalship.h"
#include "logic/world/solarsystem.h"

void LogicWhiteStarMissionStats::Initialize(const LogicAllianceHeader& alliance1, const LogicAllianceHeader& alliance2,
                                            uint8_t sizeBucket) {
  Alliance1 = alliance1;
  Alliance2 = alliance2;
  Score1 = Score2 = 0;
  SizeBucket = sizeBucket;
}

// An id that matches neither alliance is logged and its damage is counted for nobody.
void LogicWhiteStarMissionStats::OnDamageDealtByAlliance(int64_t allianceId, int damage, int64_t systemId) {
  if (allianceId == Alliance1.m_allianceId) Alliance1TotalDamage += damage;
  else if (allianceId == Alliance2.m_allianceId) Alliance2TotalDamage += damage;
  else LogicCallbacks::Instance->LogErrorFormat("Invalid alliance {0} on WS {1}", allianceId, systemId);
}

void LogicWhiteStarMissionStats::AddState(StateSink& s) const {
  s.Add(FoldId(Alliance1.m_allianceId), "WSMS_AL1");
  s.Add(FoldId(Alliance2.m_allianceId), "WSMS_AL2");
  s.Add({Alliance1JumpGate, 323}, "WSMS_AJG1");
  s.Add({Alliance2JumpGate, 127}, "WSMS_AJG2");
  s.Add({Score1, 3}, "WSMS_SC1");
  s.Add({Score2, 41}, "WSMS_SC2");
  s.Add({DoubleRelics, 355}, "WSMS_DRL");
}

// Runs before the first field is read, so a save that lacks an alliance throws and leaves the
// object untouched. Saving skips the check.
static void NeedAlliances(const SaveFields& f, const auto& data) {
  if (f.IsLoading() && (!data.Alliance1 || !data.Alliance2)) throw DataError("a white star lacks an alliance");
}

void LogicWhiteStarMissionStats::Fields(SaveFields& f, LogicWhiteStarMissionStatsSaveDataT& data) {
  NeedAlliances(f, data);
  f.Table(Alliance1, data.Alliance1);
  f.Table(Alliance2, data.Alliance2);
  f(Score1, data.Score1);
  f(Score2, data.Score2);
  f(Alliance1JumpGate, data.Alliance1JumpGateId);
  f(Alliance2JumpGate, data.Alliance2JumpGateId);
  f(SizeBucket, data.SizeBucket);
  f(DoubleRelics, data.DoubleRelics);
  f(Alliance1TotalDamage, data.Alliance1Damage);
  f(Alliance2TotalDamage, data.Alliance2Damage);
}

void LogicWhiteStarHistoricResult::Fields(SaveFields& f, LogicWhiteStarHistoricResultSaveDataT& data) {
  NeedAlliances(f, data);
  f(ReplayID, data.ReplayId);
  f.Table(Alliance1, data.Alliance1);
  f.Table(Alliance2, data.Alliance2);
  f(Score1, data.Score1);
  f(Score2, data.Score2);
  f(Timestamp, data.Timestamp);
  f(ReplayVersion, data.ReplayVersion);
}

// A timestamp still ahead gives 0 whatever was sent. Otherwise it is what remains of the
// allowance, held at zero if more were sent than the limit now permits: with a limit of 2 and 3
// sent, the result is 0 and not -1.
static int GetNumWanted(int most, int numSent, int nextAllowedTimestamp) {
  return LogicTime::GetSecondsUntilFutureTimestamp(nextAllowedTimestamp) > 0 ? 0 : std::max(most - numSent, 0);
}

int LogicPlayerWhiteStarInfo::GetNumBattleshipsWanted() const {
  return GetNumWanted(Globals().WSMaxBSPerPlayer, BattleshipsSent, NextBsAllowedTimestamp);
}

int LogicPlayerWhiteStarInfo::GetNumOtherShipsWanted() const {
  return GetNumWanted(Globals().WSMaxOtherPerPlayer, OthershipsSent, NextOtherAllowedTimestamp);
}

void LogicPlayerWhiteStarInfo::Fields(SaveFields& f, LogicPlayerWhiteStarInfoSaveDataT& data) {
  f(AllianceID, data.AllianceID);
  f(StarID, data.StarID);
  f(SupernovaTimestamp, data.SupernovaTimestamp);
  f(BattleshipsSent, data.BattleshipsSent);
  f(OthershipsSent, data.OthershipsSent);
  f(StarName, data.StarName);
  f(NextBsAllowedTimestamp, data.NextBSAllowedTS);
  f(NextOtherAllowedTimestamp, data.NextOtherAllowedTS);
  f(ParticipationStatus, data.ParticipationStatus);
  f(ForceLossRewards, data.ForceGiveLossRewards);
}

void LogicShipWSEventStats::AddXP(int amount) {
  XP = LogicMath::AddUpToMax(XP, amount);
  // Totals below the minimum stay unreported. With a minimum of 100, going from 60 to 90 leaves
  // the flag alone, and 20 more raises it.
  if (XP >= Globals().WSShipMinXP) dirty = true;
}

static void TellLeaderboards(LogicCapitalShip& ship) {
  if (ship.m_solarSystem && ship.m_solarSystem->Listener && Globals().WSShipXPCollectEnabled)
    ship.m_solarSystem->Listener->RefreshShipInfoOnWSLeaderboards(ship);
}

// Reports at once, without regard to the flag or the minimum XP.
void LogicShipWSEventStats::Reset(LogicCapitalShip& ship) {
  XP = 0;
  TellLeaderboards(ship);
}

void LogicShipWSEventStats::OnNameChanged(LogicCapitalShip& ship) { TellLeaderboards(ship); }

void LogicShipWSEventStats::RefreshLeaderboards(LogicCapitalShip& ship) {
  const LogicSolarSystem* system = ship.m_solarSystem;
  // The flag stays up when one of these conditions fails, so the news waits for a later call.
  // TellLeaderboards would drop it silently.
  if (!dirty || !system || !system->Listener || system->InFakeSimulationMode() || !Globals().WSShipXPCollectEnabled)
    return;
  dirty = false;
  TellLeaderboards(ship);
}

void LogicShipWSEventStats::Fields(SaveFields& f, LogicShipWSEventStatsSaveDataT& data) {
  // Holds the current version for saving, and is overwritten by the saved one when loading. Both
  // sides of the later comparison are cut to eight bits, so version 257 is stored as 1 and still
  // matches itself.
  uint8_t version = uint8_t(Globals().WSShipXPEventVersion);
  f(XP, data.Xp);
  f(dirty, data.Dirty);
  f(version, data.Version);
  if (!f.IsLoading()) {
    data.Uid.assign(m_uid.Bytes.begin(), m_uid.Bytes.end());
    return;
  }
  // A saved id of the wrong length, such as an empty one, leaves the default Guid instead of a
  // partly filled one.
  m_uid = Guid();
  if (data.Uid.size() == m_uid.Bytes.size()) std::ranges::copy(data.Uid, m_uid.Bytes.begin());
  if (version == uint8_t(Globals().WSShipXPEventVersion)) return;
  XP = 0;  // a new event starts every ship from zero
  dirty = false;
}
