#include "client/player/queries.h"

#include "client/ui/texts.h"
#include "logic/missions/whitestar.h"
#include "logic/players/humanplayer.h"
#include "logic/players/trade/transportitem.h"
#include "net/client/clientapplication.h"

LogicSolarSystem* CurrentSolarSystem() {
  return ClientApplication::Instance ? ClientApplication::Instance->CurrentSolarSystem.get() : nullptr;
}

LogicHumanPlayer* LocalPlayer() {
  return ClientApplication::Instance ? ClientApplication::Instance->m_localPlayer.get() : nullptr;
}

bool IsInLocalPlayersHome() {
  const LogicSolarSystem* const ss = CurrentSolarSystem();
  const LogicHumanPlayer* const player = LocalPlayer();
  return ss && player && ss->SolarSystemID == player->HomeSolarSystemId;
}

bool IsBrowsingPast() {
  const ClientApplication* const app = ClientApplication::Instance;
  return app && app->CurrentTimeMachine && !app->CurrentSolarSystem->client_FuturePreviewMode;
}

bool IsPlanning() { return ClientApplication::Instance && ClientApplication::Instance->CurrentTimeMachine; }

// Colours

static Colour GetOtherPlayersColor(size_t i) {
  constexpr const char* names[] = {"OtherPlayersColor0", "OtherPlayersColor1", "OtherPlayersColor2",
                                   "OtherPlayersColor3", "OtherPlayersColor4", "OtherPlayersColor5"};
  return FindColour(names[i % std::size(names)]);
}

/// Whoever fights there sees friends and enemies, and whoever watches both sides.
static Colour GetWhiteStarColor(const LogicWhiteStarMissionStats& stats, int64_t allianceId) {
  const int64_t own = LocalPlayer()->GetAllianceIdForCurrentWhiteStar();
  const int64_t first = stats.Alliance1.m_allianceId, second = stats.Alliance2.m_allianceId;
  if (own == first || own == second) return FindColour(allianceId == own ? "FriendlyWSShips" : "EnemyWSShips");
  return GetOtherPlayersColor(allianceId == first ? 0 : 1);
}

/// In the order in which they were seen: whoever comes later changes nobody's colour.
static size_t GetPlaceAmongSeen(int64_t systemId, int64_t playerId) {
  static int64_t s_systemId = 0;
  static std::vector<int64_t> s_seen;
  if (std::exchange(s_systemId, systemId) != systemId) s_seen.clear();
  const auto place = std::ranges::find(s_seen, playerId);
  const size_t index = size_t(place - s_seen.begin());
  if (place == s_seen.end()) s_seen.push_back(playerId);
  return index;
}

std::optional<Colour> GetPlayerColor(int64_t playerId, int64_t allianceId, bool isBlueStarBot) {
  const LogicSolarSystem* const ss = CurrentSolarSystem();
  const LogicHumanPlayer* const local = LocalPlayer();
  if (!ss || !local) return {};
  if (playerId == local->Id) return FindColour("OwnFleetColor");
  if (playerId == 0) return FindColour(ss->IsBlueStar() && isBlueStarBot ? "BlueStarBotShips" : "AIFleetColor");
  if (ss->IsBlueStar()) return ss->PlayerHasAccess(local->Id) ? FindColour("EnemyWSShips") : GetOtherPlayersColor(0);
  if (ss->WhiteStarStats) return GetWhiteStarColor(*ss->WhiteStarStats, allianceId);
  if (!ss->m_star || !ss->m_lstAllPlayersInThisSystem.contains(playerId)) return {};
  return GetOtherPlayersColor(GetPlaceAmongSeen(ss->SolarSystemID, playerId));
}

// The player

bool HasChosenName() { return LocalPlayer() && LocalPlayer()->NumberOfTimesNameHasChanged > 0; }

std::string GetYourEmpireName() { return HasChosenName() ? Escape(LocalPlayer()->Name) : Loc("TID_YOUR_EMPIRE"); }

bool DisplayJobForCurrentPlayer(const LogicSolarSystem& ss, const LogicTransportItem& job) {
  const int64_t local = LocalPlayer()->Id;
  const int64_t shownTo = ss.PlayerHasAccess(local) ? local : ss.GetFirstPlayerWithAccess();
  return job.RestrictPickupToPlayerId == 0 || job.RestrictPickupToPlayerId == shownTo;
}
