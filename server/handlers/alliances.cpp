#include "logic/core/datatables.h"
#include "net/messages/answers/session.h"
#include "server/gameserver.h"
#include "server/handlers.h"

// Alliances: who founds, joins and leaves them.

static void Handle(Player& player, LogicMessageCreateAlliance& m) {
  LogicEconomyManager& economy = player.Data.EconomyManager;
  if (economy.m_StoredBC < Globals().CorporationCreationCost) return;  // crystals buy no alliance
  economy.SpendBC(Globals().CorporationCreationCost);
  Alliance& alliance = player.Server.AddAlliance();
  alliance.Data.m_header.m_allianceName = m.AllianceToCreate.m_allianceName;
  alliance.Data.m_header.m_badge = m.AllianceToCreate.m_badge;
  alliance.Data.m_description = m.Description;
  alliance.Data.JoinType = LogicAlliance::AllianceJoinType(m.JoinType);
  alliance.Data.AllianceRegion = m.Region;
  alliance.Data.MinInfluenceToJoin = m.MinInfluence;
  alliance.Add(player, AllianceMemberRole::Leader);
}

static void Handle(Player& player, LogicMessageJoinAlliance& m) {
  using Info = LogicMessageSimpleInfo;
  Alliance* alliance = player.Server.FindAlliance(m.AllianceId);
  const auto refuse = [&](int reason) { player.Notify(reason, true); };
  if (!alliance || alliance->Data.m_lstMembers.empty()) return refuse(Info::CannotJoinAlliance_InternalServerError);
  if (!alliance->HasRoom()) return refuse(Info::CannotJoinAlliance_Full);
  if (alliance->Data.JoinType != LogicAlliance::AllianceJoinType::OpenToAll)
    return refuse(Info::CannotJoinAlliance_AllianceIsInviteOnly);
  if (player.Data.InfluencePoints < alliance->Data.MinInfluenceToJoin)
    return refuse(Info::CannotJoinAlliance_InfluenceTooLow);
  alliance->Add(player, AllianceMemberRole::Member);
}

static void Handle(Player& player, LogicMessageLeaveAlliance&) {
  Alliance& alliance = *player.Server.FindAlliance(player.Data.AllianceId);
  alliance.Remove(player);
  if (alliance.Data.m_lstMembers.empty()) player.Server.EndAlliance(alliance);
  else alliance.Tell(LogicStreamEntry::AllianceLeft, player);
}

static void Handle(Player& player, LogicMessageAskForAllianceInfo& m) {
  Alliance* alliance = player.Server.FindAlliance(m.AllianceId);
  LogicMessageAllianceInfo answer;
  answer.AllianceId = m.AllianceId;
  answer.AllianceData = alliance ? alliance->Pack() : LogicAlliance().SaveToFB();
  player.Send(std::move(answer));
}

static const Topic s_topic(HandleMessage<Player>);
