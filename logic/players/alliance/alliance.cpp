/*
 * Holds the rules of alliances and the code that moves them to and from saves and the wire. Level
 * data comes through GetLevelData, which answers null for a level outside the table and lets each
 * caller choose its fallback. LoadFromFB and SaveToFB both go through Fields, which passes the
 * header, members and white star results on to their own Fields, so one list of members serves
 * both directions.
 */
#include "logic/players/alliance/alliance.h"

#include "logic/core/datatables.h"
#include "logic/core/wire.h"
#include "logic/players/alliancedata.h"
#include "logic/savedata/savebuffer.h"
#include "logic/savedata/savefields.h"

// Symbol and border must be icons of layers 0 and 1, and the two colours must be of colour layers
// 0 and 1. One bad part replaces the whole badge with the default, and false tells the caller that
// it has changed.
bool LogicBadge::Validate() {
  const auto isOfLayer = [](const auto& rows, size_t index, int layer) {
    // The range is tested first, so a bad index never reaches the row. A negative one would turn
    // into a huge size_t and fail as well.
    return index < rows.size() && rows[index].Layer == layer;
  };
  const auto& icons = LogicDataTables::Instance->m_lstBadgeIconData;
  const auto& colors = LogicDataTables::Instance->m_lstBadgeColorData;
  if (isOfLayer(icons, SymbolIdx, 0) && isOfLayer(icons, BorderIdx, 1) && isOfLayer(colors, Color1Idx, 0) &&
      isOfLayer(colors, Color2Idx, 1))
    return true;
  *this = GetDefaultBadge();
  return false;
}

void LogicBadge::Fields(SaveFields& f, LogicBadgeSaveDataT& data) {
  f(SymbolIdx, data.SymbolIdx);
  f(BorderIdx, data.BorderIdx);
  f(Color1Idx, data.Color1Idx);
  f(Color2Idx, data.Color2Idx);
}

static const LogicAllianceLevelData* GetLevelData(int allianceLevel) {
  const auto& levels = LogicDataTables::Instance->m_lstAllianceLevels;
  return 0 <= allianceLevel && allianceLevel < int(levels.size()) ? &levels[allianceLevel] : nullptr;
}

int LogicAllianceHeader::GetMaxAllowedMembers() const {
  const LogicAllianceLevelData* level = GetLevelData(AllianceLevel);
  return level ? level->MaxMembers : 0;
}

void LogicAllianceHeader::Io(Wire& a) {
  a(m_allianceId);
  a.Line(m_allianceName);
  // The order is the wire format, so both ends must change together.
  a(m_numMembers, m_alliancePoints, m_badge, m_numRelics, m_eventScore, AllianceLevel);
}

void LogicAllianceHeader::Fields(SaveFields& f, LogicAllianceHeaderSaveDataT& data) {
  f(m_allianceName, data.AllianceName);
  f(m_allianceId, data.AllianceId);
  f(m_numMembers, data.NumMembers);
  f(m_alliancePoints, data.AlliancePoints);
  if (f.Has(true, data.Badge)) f.Table(m_badge, data.Badge);
  f(m_numRelics, data.NumRelics);
  f(m_eventScore, data.EventScore);
  f(AllianceLevel, data.AllianceLevel);
}

// A smaller role value is a higher rank. The promoter must stand strictly above the target, so
// equals cannot promote each other.
bool LogicAllianceMember::CanPromote(AllianceMemberRole promoter, AllianceMemberRole target) {
  return promoter < target && target > AllianceMemberRole::Leader;
}

bool LogicAllianceMember::CanDemote(AllianceMemberRole demoter, AllianceMemberRole target) {
  // A plain member has no lower rank to go to.
  return demoter < target && target < AllianceMemberRole::Member;
}

void LogicAllianceMember::Io(Wire& a) {
  // The role crosses the wire as an int. Copying it back afterwards matters when reading and
  // changes nothing when writing.
  int role = int(Role);
  a(PlayerInfo, role, ParticipatesInCurrentWhiteStar);
  Role = AllianceMemberRole(role);
}

void LogicAllianceMember::Fields(SaveFields& f, LogicAllianceMemberSaveDataT& data) {
  f.Table(PlayerInfo, data.Player);
  f(Role, data.Role);
  f(ParticipatesInCurrentWhiteStar, data.ParticipatesInCurrentWhiteStar);
  f(WSScore, data.WsScore);
}

// Picks the largest size that the eligible members can fill: with sizes 5, 10 and 15, 12 members
// give 10. Fewer than 5 still give 5, so the result can exceed the number asked about. The sizes
// must be in rising order and not empty.
int LogicAlliance::GetNumWhiteStarParticipants(int numEligibleMembers) {
  const std::vector<int>& sizes = Globals().WSBucketSizes;
  for (size_t i = sizes.size() - 1; i > 0; --i)
    if (sizes[i] <= numEligibleMembers) return sizes[i];
  return sizes[0];
}

int LogicAlliance::ModifyPassiveIncomeAmount(int hourlyCreditIncome, int allianceLevel) {
  const LogicAllianceLevelData* level = GetLevelData(allianceLevel);
  // The modifier is a percentage. The product is taken in 64 bits because 30,000,000 at 150 passes
  // through 4.5 billion, too much for an int, before it becomes 45,000,000. An unknown level
  // leaves the income as it is.
  return level ? int(int64_t(hourlyCreditIncome) * level->PassiveIncomeModifier / 100) : hourlyCreditIncome;
}

void LogicAlliance::LoadFromFB(std::span<const uint8_t> bytes) {
  SaveFields f(true);
  Fields(f, *UnpackSave<LogicAllianceSaveDataT>(bytes));
}

std::vector<uint8_t> LogicAlliance::SaveToFB() {
  SaveFields f(false);
  LogicAllianceSaveDataT data;
  Fields(f, data);
  return PackSave(data);
}

void LogicAlliance::Fields(SaveFields& f, LogicAllianceSaveDataT& data) {
  if (f.Has(true, data.Header)) f.Table(m_header, data.Header);
  f.List(m_lstMembers, data.Members);
  f.List(Server_MembersParticipatingInWSSearch, data.ServerWhiteStarSearchParticipatingMembers);
  f(Server_PendingInvites, data.ServerPendingInvites);
  f(m_description, data.Description);
  f(JoinType, data.JoinType);
  f.Table(CurrentWhiteStar, data.CurrentWhiteStar);
  f(AllianceRegion, data.AllianceRegion);
  f(MinInfluenceToJoin, data.MinInfluenceToJoin);
  f.List(WhiteStarHistoricResults, data.WhiteStarResults);
  f(WSWins, data.WsWins);
  f(WSLosses, data.WsLosses);
  f(WSDraws, data.WsDraws);
}
