#include "client/dialogs/players/memberrow.h"

#include "client/dialogs/players/actions.h"
#include "client/player/queries.h"
#include "logic/players/humanplayer.h"

namespace {
struct RoleTexts {
  std::string_view Description, Image;
};
}  // namespace
static constexpr RoleTexts c_roles[] = {{"TID_CORP_LEADER_DESCR", "CorpLeaderIcon"},
                                        {"TID_CORP_COLEADER_DESCR", "CorpColeaderIcon"},
                                        {"TID_CORP_ELDER_DESCR", "CorpElderIcon"},
                                        {"TID_CORP_MEMBER_DESCR", "CorpMemberIcon"}};

/// A newer server may know more.
static RoleTexts FindRole(AllianceMemberRole role) {
  return size_t(role) < std::size(c_roles) ? c_roles[size_t(role)] : RoleTexts();
}

std::string_view GetAllianceRoleDescription(AllianceMemberRole role) { return FindRole(role).Description; }
std::string_view GetAllianceRoleImage(AllianceMemberRole role) { return FindRole(role).Image; }

N AllianceMemberItem::View() {
  const auto showActions = [this] { ShowPlayerActions(m_actions, Root, m_entry.PlayerInfo); };
  return btn(showActions,
             row(stack(txt("", "number").size(28).ink("mist").align(1).as(m_position)).w(52), Build(m_level, 72.f),
                 img("CorpMemberIcon", 40).as(m_role), txt().fit(28).as(m_name).grow(),
                 img("Stars/WhiteStar", 40).as(m_whiteStar), txt("", "number").size(30).align(1).w(150).as(m_influence))
                 .gap(20)
                 .pad(16, 8))
      .frame("frame/row");
}

void AllianceMemberItem::SetElement(int index, const LogicAllianceMember& entry, int& whiteStarParticipantCounter,
                                    int whiteStarCap) {
  const bool isSame = entry.PlayerInfo.PlayerID == m_entry.PlayerInfo.PlayerID && entry.Role == m_entry.Role;
  if (PopupBase* const actions = m_actions.Open.Get(); actions && !isSame) actions->ClosePopup();  // for what he was
  m_entry = entry;
  const LogicPlayerInfo& player = entry.PlayerInfo;
  m_position.SetText(std::to_string(index));
  m_level->RefreshForCustomPlayer(player);
  m_role.SetLook(GetAllianceRoleImage(entry.Role));
  m_name.SetText(player.PlayerName, Trust::None);
  m_influence.SetText(Amount(player.InfluencePoints));
  Root.SetTint(FindColour(player.PlayerID == LocalPlayer()->Id ? "own" : "edge"));

  const bool takesPart = entry.ParticipatesInCurrentWhiteStar;
  const bool isCounted = takesPart || (player.HasAccessToWhiteStars && player.OptInToWhiteStars);
  const bool hasRoom = takesPart || whiteStarParticipantCounter < whiteStarCap;
  m_whiteStar.Show(isCounted);
  m_whiteStar.SetTint(FindColour(hasRoom ? "white" : "RedPreset_Light"));
  m_whiteStar.SetAlpha(takesPart ? 1 : 0.25f);
  if (isCounted) ++whiteStarParticipantCounter;
}
