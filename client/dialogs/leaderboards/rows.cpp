#include "client/dialogs/leaderboards/rows.h"

#include "client/dialogs/alliances/alliances.h"
#include "client/dialogs/leaderboards/leaderboards.h"
#include "client/dialogs/players/actions.h"
#include "client/dialogs/shipdesign.h"
#include "client/player/queries.h"
#include "logic/core/datatables.h"
#include "logic/players/alliance/alliance.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/moduledata.h"
#include "logic/ships/shipdata.h"

static N Position(Widget& position) { return txt("", "number").align(0.5f).w(60).as(position); }
static N Score(Widget& score) { return txt("", "number").size(32).align(1).w(180).as(score); }

/// The first three shine.
static void ShowPosition(const Widget& text, int position) {
  static constexpr const char* inks[] = {"mist", "gold", "snow", "orange"};
  text.SetText(position > 0 ? std::to_string(position) : "");
  text.SetInk(FindColour(inks[position <= 3 ? position : 0]));
}

static N Line(N content) { return content.gap(18).pad(12, 8).frame("frame/row"); }
static void Highlight(const Widget& line, bool isOwn) { line.SetTint(FindColour(isOwn ? "own" : "edge")); }

N PlayerLeaderboardItem::View() {
  return btn([this] { ShowPlayerActions(m_actions, Root, m_player); },
             Line(row(Position(m_position), Build(m_level, 72.f), txt().fit(28).as(m_name).grow(), Score(m_score)))
                 .pad(12, 15));  // medals hang from the ring
}

void PlayerLeaderboardItem::SetElement(int position, const LogicPlayerInfo& player, bool isForBlueStar) {
  m_player = player;
  ShowPosition(m_position, position);
  m_level->RefreshForCustomPlayer(player);
  m_name.SetText(player.PlayerName, Trust::None);
  m_score.SetText(Amount(isForBlueStar ? player.BlueStarFragments : player.InfluencePoints));
  Highlight(Root, player.PlayerID == LocalPlayer()->Id);
}

N ShipLeaderboardItem::View() {
  const auto showOwner = [this] {
    if (m_owner) ShowPlayerActions(m_actions, Root, *m_owner);
  };
  N names = col(txt().fit(28).as(m_name), txt("", "small").fit(28).as(m_ownerName), row().gap(6).as(m_modules)).gap(4);
  return btn(showOwner,
             Line(row(Position(m_position), N().w(88).h(88).tint("own").as(m_picture), names.grow(), Score(m_score))));
}

/// Rows of newer data may be unknown here: then there is no picture.
void ShipLeaderboardItem::SetElement(int position, const LogicShipInfo& ship) {
  const LogicDataTables& data = *LogicDataTables::Instance;
  m_owner = ship.ownerPlayer;
  ShowPosition(m_position, position);
  m_name.SetText(ship.customName, Trust::None);
  if (size_t(ship.dataIdx) < data.m_lstShipData.size()) {
    const LogicCapitalShipData& kind = data.m_lstShipData[size_t(ship.dataIdx)];
    m_picture.SetLook(GetShipIcon(kind, std::clamp(ship.upgradeLevel, 0, kind.m_levels - 1)));
    if (ship.customName.empty()) m_name.SetTextId(kind.TID);
  }
  for (const auto& module : ship.installedModules)
    if (size_t(module.dataIdx) < data.m_lstModuleData.size())
      Add(m_modules, img("modules/" + data.m_lstModuleData[size_t(module.dataIdx)].Icon, 40));
  m_ownerName.SetText(m_owner ? m_owner->PlayerName : "", Trust::None);
  m_score.SetText(Amount(ship.XP));
  Highlight(Root, m_owner && m_owner->PlayerID == LocalPlayer()->Id);
}

N AllianceLeaderboardItem::View() {
  N members = row(img("icons/alliance", 32).tint("mist"), txt("", "small").as(m_members)).gap(8);
  N relics = row(img("icons/relic", 32), txt("", "small").as(m_relics)).gap(8).as(m_relicsArea);
  N names = col(txt().fit(28).as(m_name), row(std::move(members), std::move(relics)).gap(28)).gap(4);
  return btn([this] { ShowAlliance(m_allianceId); },
             Line(row(Position(m_position), Build(m_badge, 96.f), names.grow(), Score(m_score))));
}

void AllianceLeaderboardItem::SetElement(int position, const LogicAllianceHeader& alliance, int mode) {
  const bool isByRelics = mode == LeaderboardsDialog::ByRelics;
  m_allianceId = alliance.m_allianceId;
  ShowPosition(m_position, position);
  m_badge->SetBadge(alliance.m_badge, alliance.AllianceLevel);
  m_name.SetText(alliance.m_allianceName, Trust::None);
  m_members.SetText(AmountOf(alliance.m_numMembers, alliance.GetMaxAllowedMembers()));
  m_relics.SetText(Amount(alliance.m_numRelics));
  m_relicsArea.Show(!isByRelics && alliance.m_numRelics > 0);
  m_score.SetText(Amount(isByRelics                               ? alliance.m_numRelics
                         : mode == LeaderboardsDialog::ByRedStars ? alliance.m_eventScore
                                                                  : alliance.m_alliancePoints));
  m_score.SetInk(FindColour(isByRelics ? "RelicColor" : "snow"));
  Highlight(Root, alliance.m_allianceId == LocalPlayer()->AllianceId);
}
