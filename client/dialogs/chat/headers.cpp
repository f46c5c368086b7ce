#include "client/dialogs/chat/headers.h"

#include "client/dialogs/chat/viewmessage.h"
#include "client/dialogs/replays/star.h"
#include "client/player/queries.h"
#include "client/ui/hints.h"
#include "logic/missions/whitestar.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/world/star.h"
#include "logic/world/stardata.h"

static N Frame(N left, N button) { return row(left.gap(20).grow(), std::move(button)).gap(16).pad(16, 4).h(116); }

N StarChatHeader::View() {
  N names = col(txt("", "title").size(42).fit(28).as(m_name),
                row(img("icons/alliance", 32).tint("mist"), txt("", "small").as(m_participants)).gap(10));
  N star = btn([] { Toggle<StarDialog>(); }, row(img("Stars/YellowStar", 96).as(m_star), names.gap(4).grow()));
  N ping = WithTooltip(IconButton("icons/ping", "edge", [] { ShowOverStar<PingUI>(); }), Loc("TID_UI_PING"));
  return Frame(star.name("star"), ping.name("ping").off().as(m_ping));
}

static bool MayPing(const LogicSolarSystem& system) {
  const LogicHumanPlayer& player = *LocalPlayer();
  if (system.IsRedStar()) return system.PlayerHasAccess(player.Id);
  const LogicWhiteStarMissionStats* const match = system.IsWhiteStar() ? system.WhiteStarStats.get() : nullptr;
  return match &&
         (player.AllianceId == match->Alliance1.m_allianceId || player.AllianceId == match->Alliance2.m_allianceId);
}

/// In a white star only his own side counts, whoever has sent a ship.
static int CountAllies(const LogicSolarSystem& system) {
  std::set<int64_t> owners;
  for (const LogicCapitalShip& ship : system.SortedShips)
    if (ship.GetAllianceId() == LocalPlayer()->AllianceId) owners.insert(ship.OwnerPlayerId);
  return int(owners.size());
}

static int CountParticipants(const LogicSolarSystem& system) {
  const int64_t own = LocalPlayer()->Id;
  if (system.IsRedStar())
    return int(std::ranges::count_if(system.PlayersWithAccess, [own](int64_t id) { return id != 0 && id != own; }));
  if (system.IsWhiteStar()) return CountAllies(system);
  return std::max(0, int(system.m_lstAllPlayersInThisSystem.size()) - 1);
}

void StarChatHeader::OnUpdate() {
  LogicSolarSystem* const system = CurrentSolarSystem();
  if (!system || !system->m_star || !LocalPlayer()) return;
  m_star.SetLook("Stars/" + system->m_star->GetStarData().Icon);
  m_name.SetText(system->m_star->m_customName, Trust::Player);
  m_participants.SetText(std::to_string(CountParticipants(*system)));
  m_ping.Show(MayPing(*system));
}

N AllianceInfoChatHeader::View() {
  N alliance = btn([] { FollowLink("__joincorp"); },
                   row(Build(m_badge, 96.f), txt("", "title").size(42).fit(28).as(m_name).grow()));
  N share = Button("icons/view", "TID_UI_SHARE", "edge", [] { ShowOverStar<ShareViewUI>(); }).name("share view");
  Widget(share.Get()).Item(1).SetTint(FindColour("snow"));
  return Frame(std::move(alliance), std::move(share));
}

void AllianceInfoChatHeader::OnUpdate() {
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!player || player->AllianceId == 0) return;
  m_name.SetText(player->AllianceName, Trust::None);
  m_badge->SetBadge(player->AllianceBadge, player->AllianceLevel);
}
