#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "client/view/scene.h"
#include "client/view/spacebuilding.h"
#include "logic/core/datatables.h"
#include "logic/missions/artifactdata.h"
#include "logic/missions/whitestar.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/lanes/warplanecomponent.h"
#include "logic/ships/shipdata.h"
#include "logic/world/components/researchcomponent.h"
#include "logic/world/components/scoutcomponent.h"
#include "logic/world/components/timemodulatorcomponent.h"
#include "logic/world/spacebuildingdata.h"

// What the action bar tells of a building

std::string ClientSpaceBuilding::GetObjectName() const {
  return Building.m_customName.empty() ? Loc(Building.m_data->TID) : Building.m_customName;
}

std::string ClientSpaceBuilding::GetSelectionAreaDisplayName() const {
  const LogicSpaceBuildingData& data = Building.GetBuildingData();
  const std::string name = GetObjectName();
  const bool isTradeStation = data.TotalShipmentCRPerDay[0] >= 1;
  if (Building.m_upgradeLevel < 1 || (data.SeparateBuildingPerLevel && !isTradeStation))
    return isTradeStation && !Building.m_customName.empty() ? Loc("TID_TRADE_STATION_NAME", name) : Escape(name);
  return Loc("TID_OBJECT_NAME_WITH_LEVEL", name, Building.m_upgradeLevel + 1);
}

std::optional<Status> ClientSpaceBuilding::DescribeTimeModulator() const {
  const auto* const time = Building.GetLogicComponent<LogicTimeModulatorComponent>();
  if (!time) return std::nullopt;
  const int energy = time->m_energyInRealTimeSecondsFP, max = time->m_maxEnergyFP,
            gain = time->m_energyGainedPerDeactivatedTickFP;
  const float fill = Fraction(float(energy), float(max));
  if (time->m_active) return Status{Loc("TID_ACTIVE"), energy / LogicTimeModulatorComponent::EnergyUnit, fill};
  if (Building.IsUnderUpgrade()) return std::nullopt;
  if (energy >= max) return Status{Loc("TID_READY_TO_USE"), -1, 1};
  if (gain <= 0) return std::nullopt;
  return Status{Loc("TID_RECHARGING"), (max - energy) / gain / LogicTime::TicksPerSecond, fill};
}

Status ClientSpaceBuilding::GetSelectionAreaDescription() {
  if (const auto* const stats = Scene.System->WhiteStarStats.get()) {
    if (Building.ObjectID == stats->Alliance1JumpGate) return {Loc("TID_OWNER", stats->Alliance1.m_allianceName)};
    if (Building.ObjectID == stats->Alliance2JumpGate) return {Loc("TID_OWNER", stats->Alliance2.m_allianceName)};
  }
  const Operation& operation = m_operation;
  if (auto* const research = Building.GetLogicComponent<LogicResearchComponent>(); research && IsOwn())
    if (const int seconds = research->GetRemainingTimeForResearch(); seconds > 0) {
      const int total = research->GetItemUnderResearch()->Artifact->Artifact->TimeToResearch;
      return {Loc("TID_RESEARCHING"), seconds, 1 - Fraction(float(seconds), float(total))};
    }
  if (const auto* const scout = Building.GetLogicComponent<LogicScoutComponent>();
      scout && IsOwn() && scout->m_ticksRemainingForScout >= 0)
    return {Loc("TID_SCOUTING"), scout->m_ticksRemainingForScout / LogicTime::TicksPerSecond, operation.Fill};
  if (IsBuilding()) return {Loc("TID_OBJECT_INFO_UNDER_CONSTRUCTION"), operation.Seconds, operation.Fill};
  if (const auto status = DescribeTimeModulator()) return *status;
  if (Building.IsUnderUpgrade())
    return {Loc("TID_OBJECT_INFO_UPGRADING_TO_LEVEL", Building.m_upgradeLevel + 2), operation.Seconds, operation.Fill};
  if (Building.GetLogicComponent<LogicWarpLaneComponent>()) {
    const Operation lane = GetLane();
    return lane.IsRunning ? Status{Loc("TID_WARP_HUB_LINKED"), lane.Seconds, lane.Fill}
                          : Status{Loc("TID_WARP_HUB_NOT_LINKED")};
  }
  if (const Operation design = GetShipDesign(); design.IsRunning) {
    const LogicTechManager& tech = LocalPlayer()->TechManager;
    const LogicData& ship = *LogicDataTables::Instance->GetShipByIndex(tech.CurrentShipBeingUpgraded);
    return {Loc("TID_OBJECT_INFO_UPGRADING_SHIP_TO_LEVEL", Loc(ship.TID), tech.CurrentUpgradeLevelTarget + 1),
            design.Seconds, design.Fill};
  }
  const LogicPlayerInfo* const owner = Building.OwnerPlayerId != 0 ? Building.GetOwnerPlayer() : nullptr;
  return owner ? Status{Loc("TID_OWNER", owner->PlayerName)} : Status();
}
