#include "client/player/queries.h"

#include "client/view/sector.h"
#include "client/view/ship.h"
#include "client/view/spacebuilding.h"
#include "logic/core/datatables.h"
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

std::optional<Colour> GetPlayerColor(int64_t playerId, int64_t allianceId, bool isBlueStarBot) {
  const LogicSolarSystem* const ss = CurrentSolarSystem();
  const LogicHumanPlayer* const local = LocalPlayer();
  if (!ss || !local) return {};
  if (playerId == local->Id) return FindColour("OwnFleetColor");
  if (playerId == 0) return FindColour(ss->IsBlueStar() && isBlueStarBot ? "BlueStarBotShips" : "AIFleetColor");
  if (ss->IsBlueStar()) return ss->PlayerHasAccess(local->Id) ? FindColour("EnemyWSShips") : GetOtherPlayersColor(0);
  if (ss->WhiteStarStats) return GetWhiteStarColor(*ss->WhiteStarStats, allianceId);
  const auto& players = ss->m_lstAllPlayersInThisSystem;
  const auto place = players.find(playerId);
  if (!ss->m_star || place == players.end()) return {};
  return GetOtherPlayersColor(size_t(std::distance(players.begin(), place)));
}

ClientSpaceBuilding* GetShipmentRelay() {
  const LogicSolarSystem* const ss = CurrentSolarSystem();
  return ss ? ViewOf<ClientSpaceBuilding>(ss->GetOwnerPlayerBuilding(*LogicDataTables::Instance->GetShipmentRelay()))
            : nullptr;
}

void SetCurrentStarTimeModulationTarget(float val) {
  const LogicSolarSystem* const ss = CurrentSolarSystem();
  if (auto* const star = ss ? ViewOf<ClientStar>(ss->m_star) : nullptr) star->SetTargetTimeModulationFactor(val);
}

void ShowBomberCoverage() {
  const LogicSolarSystem* const ss = CurrentSolarSystem();
  if (!ss || !ss->IsRedStar()) return;
  for (const LogicCapitalShip& ship : ss->SortedShips)
    if (auto* const view = ViewOf<ClientCapitalShip>(&ship)) view->ShowBomberCoverage();
}

void HideBomberCoverage() {
  if (const LogicSolarSystem* const ss = CurrentSolarSystem())
    for (const auto& sector : ss->HexGrid.Sectors)
      if (auto* const view = ViewOf<ClientSector>(&sector)) view->HideBomberCoverageIndicator();
}
