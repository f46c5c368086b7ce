#include "client/player/queries.h"
#include "client/player/whitestarsearch.h"
#include "client/ui/texts.h"
#include "client/view/scene.h"
#include "client/view/spacebuilding.h"
#include "logic/commands/jumps/stargate.h"
#include "logic/core/datatables.h"
#include "logic/missions/whitestar.h"
#include "logic/players/humanplayer.h"
#include "logic/world/spacebuildingdata.h"

static const LogicDataTables& Tables() { return *LogicDataTables::Instance; }

// What leads away from a building, and where to

bool ClientSpaceBuilding::IsStargate() const {
  const LogicSpaceBuildingData& data = Building.GetBuildingData();
  return data.IsStargate || data.IsAllianceStargate || data.StarScannerType != -1 ||
         &data == Tables().GetDiplomacyCenter() || &data == Tables().GetWhiteStarScanner();
}

bool ClientSpaceBuilding::IsStargateActive() const {
  return Building.StargateSystemTarget != 0 || GetJumpSystemId() != 0;
}

bool ClientSpaceBuilding::IsRedStarScanner() const { return Building.GetBuildingData().StarScannerType == 0; }

/// Of the player, for the kind of star that it scans for.
const LogicStarManager* ClientSpaceBuilding::GetStarManager() const {
  const LogicHumanPlayer* const player = LocalPlayer();
  const int type = Building.GetBuildingData().StarScannerType;
  if (!player || type == -1) return nullptr;
  return type == 0 ? &player->RedStarManager : &player->BlueStarManager;
}

bool ClientSpaceBuilding::IsScanningForStar() const {
  if (Building.m_data == Tables().GetWhiteStarScanner())
    return IsSearchingForWhiteStar && LocalPlayer() && LocalPlayer()->AllianceId != 0;
  const LogicStarManager* const manager = GetStarManager();
  return manager && manager->Searching;
}

int ClientSpaceBuilding::GetTimeForSupernova() const {
  if (const LogicStarManager* const manager = GetStarManager()) return manager->CurrentStarSupernovaTimestamp;
  const LogicHumanPlayer* const player = LocalPlayer();
  const bool seesWhiteStar = Building.m_data == Tables().GetWhiteStarScanner() && player && player->WhiteStarInfo;
  return seesWhiteStar ? player->WhiteStarInfo->SupernovaTimestamp : -1;
}

int64_t ClientSpaceBuilding::GetJumpSystemId() const {
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!player) return Building.StargateSystemTarget;
  if (const LogicStarManager* const manager = GetStarManager(); manager && IsOwn()) return manager->CurrentStarId;
  if (Building.m_data == Tables().GetDiplomacyCenter()) {
    if (Scene.System->OwnerPlayerId != player->Id) return player->HomeSolarSystemId;
    const DiplomacyContact* const contact = player->DiplomacyManager.GetContact(Building.LinkedDiplomacyPlayerId);
    if (Building.LinkedDiplomacyPlayerId != 0 && contact) return contact->HomeSolarSystemId;
  }
  const auto& whiteStar = player->WhiteStarInfo;
  if (Building.m_data == Tables().GetWhiteStarScanner() && whiteStar && whiteStar->ParticipationStatus == 0 &&
      whiteStar->StarID != 0)
    return whiteStar->StarID;
  return Building.StargateSystemTarget;
}

Colour ClientSpaceBuilding::GetGateColour() const {
  if (const int type = Building.GetBuildingData().StarScannerType; type != -1)
    return FindColour(type == 0 ? "RedStarStargateTint" : "BlueStarStargateTint");
  if (IsOwn() || Building.m_data == Tables().GetDiplomacyCenter()) return FindColour("YellowStarStargateTint");
  const LogicHumanPlayer* const player = LocalPlayer();
  const LogicWhiteStarMissionStats* const stats = Scene.System->WhiteStarStats.get();
  if (!stats || !player) return {0.5f, 0.5f, 0.5f, 1};
  const int64_t own = player->GetAllianceIdForCurrentWhiteStar();
  const bool isFirst = own == stats->Alliance1.m_allianceId;
  if (!isFirst && own != stats->Alliance2.m_allianceId) return {0.5f, 0.5f, 0.5f, 1};
  const int ownGate = isFirst ? stats->Alliance1JumpGate : stats->Alliance2JumpGate;
  return FindColour(ownGate == Building.ObjectID ? "FriendlyWSShips" : "EnemyWSShips");
}

// What stands beside it

void ClientSpaceBuilding::UpdateText() {
  if (Building.m_data == Tables().GetDiplomacyCenter()) return UpdateDiplomacyName();
  if (Building.m_data == Tables().GetWhiteStarScanner() && IsOwn()) m_shipLimits.Update();
  const int timestamp = GetTimeForSupernova();
  const int seconds = timestamp == -1 ? 0 : LogicTime::GetSecondsUntilFutureTimestamp(timestamp);
  const bool isOpen = m_gate && IsOwn() && seconds >= 1 && IsStargateActive();
  m_text.SetText(isOpen ? Duration(seconds) : "");
  if (!isOpen || !IsRedStarScanner()) return m_battleshipLimit.SetText("");
  m_battleshipLimit.SetText(Text(LogicCommandActivateStargate::GetNumBattleshipsWanted(*GetStarManager())));
}

/// Whom the building is linked to. A name that is not known yet comes later.
void ClientSpaceBuilding::UpdateDiplomacyName() {
  const LogicHumanPlayer* const player = LocalPlayer();
  const uint8_t index = Building.GetDiplomacyBuildingIndex();
  const int64_t id = player && IsInLocalPlayersHome() ? player->DiplomacyManager.GetPlayerIdAtBuilding(index) : 0;
  if (id == 0) return m_text.SetText("");
  const auto& names = player->DiplomacyManager.PlayerInfos;
  if (const auto info = names.find(id); info != names.end()) m_text.SetText(info->second.PlayerName);
}
