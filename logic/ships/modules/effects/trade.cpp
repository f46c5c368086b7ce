/*
 * Works out what a module does for trade and mining: the bonus on job payouts, cargo beamed in
 * from an outpost or handed to another ship, and the speed of collecting. Strengths come from the
 * module's row at FixedUpgradeLevel, while entry 0 of a column often tells whether the row has the
 * effect at all. Both ways of moving cargo start from the free slots of the ship that receives it.
 */
#include "logic/missions/artifactdata.h"
#include "logic/players/goals/goaltypes.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/mining/miningcomponent.h"
#include "logic/world/solarsystem.h"

int LogicModule::GetJobPayoutIncreasePercent() const {
  const int level = FixedUpgradeLevel;
  if (m_data->JobPayoutIncreasePercent[0] >= 1) return m_data->JobPayoutIncreasePercent[level];
  // With a start of 10 and a bonus of 50, a count of 9 gives 0 and a count of 10 gives 50.
  return m_customVariable >= m_data->TradeBurstShipmentsStart[level] ? m_data->TradeBurstShipmentBonus[level] : 0;
}

/// Paid crystals leave only the player's own outposts this way.
bool LogicModule::IsValidShipmentBeamTarget(const LogicTransportItem& item, const LogicStaticObject& outpost,
                                            int64_t playerId) {
  if (item.IsArtifactOrRelic() || item.ShipmentSlots != 1) return false;
  return item.ShipmentResourceType != 2 || outpost.OwnerPlayerId == playerId;
}

void LogicModule::BeamShipments(LogicStaticObject& outpost) {
  int used, total;
  m_fleet.GetTradeJobCapacity(used, total);
  if (total <= used) return;
  // With 7 of 10 slots used and a level limit of 5, the beam asks for 3 items. Free slots can
  // stand for a number of items because a valid beam target takes exactly one.
  auto items = outpost.RemoveBeamShipments(LogicMath::Min(total - used, m_data->TeleportShipments[FixedUpgradeLevel]),
                                           m_fleet.OwnerPlayerId);
  bool hasArrived = false;
  for (auto& item : items) {
    // Has to be read before the next line gives the item away.
    hasArrived |= item->ShipmentDestinationObjectId == m_fleet.DockedObjectID();
    m_fleet.AddTradeJob(std::move(item));
  }
  // The moved-out entries still count in the size.
  if (!items.empty())
    m_fleet.UpdatePlayerGoal(m_fleet.OwnerPlayerId, PlayerGoalType::UseShipmentBeam, int(items.size()));
  LogicStaticObject* docked = m_fleet.GetDockedObject();
  if (hasArrived && docked) m_fleet.DeliverJobs(*docked);
}

/// From the last item to the first, as long as they fit.
void LogicModule::HandOverCargo(LogicCapitalShip& transport) {
  int used, total;
  transport.GetTradeJobCapacity(used, total);
  const LogicSolarSystem& system = *m_fleet.m_solarSystem;
  auto& cargo = m_fleet.m_lstCarriedJobs;
  // Goes backwards so that erasing shifts only items already looked at.
  for (size_t i = cargo.size(); i-- > 0;) {
    const int slots = cargo[i]->GetSlotsUsed();
    // An item that is too big is passed over without ending the loop: with 3 free slots and sizes
    // 2, 2, 1 from the back, the first and the third go over.
    if (cargo[i]->LoadingTimerTicks >= 1 || used + slots > total) continue;
    used += slots;
    // The goal reads the artifact, so it comes before the move.
    if (cargo[i]->IsArtifactButNotRelic() && system.IsRedStar() && transport.OwnerPlayerId != m_fleet.OwnerPlayerId)
      m_fleet.UpdatePlayerGoal(m_fleet.OwnerPlayerId, PlayerGoalType::EntrustInRS, system.SolarSystemGenLevel, 0,
                               cargo[i]->Artifact);
    transport.m_lstCarriedJobs.push_back(std::move(cargo[i]));
    cargo.erase(cargo.begin() + ptrdiff_t(i));
  }
}

bool LogicModule::AffectsMiningSpeed() const {
  return m_data->MiningSpeedModifierPct[0] != 0 ||
         (m_data->UnityBoostPercent[0] >= 1 && m_data->SlotType == LogicModuleData::ModuleSlotType::Mining);
}

// Both steps round down. A collection of 50 at 200 percent becomes 100; with 10 percent per player
// and 3 other players mining here it ends at 130.
void LogicModule::ModifyMiningSpeed(int& collectionPerTick) {
  if (const int percent = m_data->MiningSpeedModifierPct[FixedUpgradeLevel]; percent != 0)
    collectionPerTick = percent * collectionPerTick / 100;
  const int perPlayer = m_data->UnityBoostPercent[FixedUpgradeLevel];
  if (perPlayer < 1 || !m_fleet.m_sector) return;
  // The count is not for display alone: the boost below is worked out from this field.
  client_DisplayModuleLevel =
      m_fleet.m_sector->GetNumUniquePlayersWithShipsInThisSector([this](LogicCapitalShip& other) {
        const auto* mining = other.GetLogicComponent<LogicMiningComponent>();
        return other.OwnerPlayerId != m_fleet.OwnerPlayerId && other.IsMiningFleet() && mining && mining->m_mining;
      });
  if (client_DisplayModuleLevel > 0)
    collectionPerTick = collectionPerTick * (perPlayer * client_DisplayModuleLevel + 100) / 100;
}
