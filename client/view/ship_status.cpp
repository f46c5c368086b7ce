#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "client/view/scene.h"
#include "client/view/ship.h"
#include "client/view/staticobject.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/humanplayer.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/ai/aihandler.h"
#include "logic/ships/ai/destroyercomponent.h"
#include "logic/ships/mining/miningcomponent.h"
#include "logic/ships/modules/module.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/solarsystem.h"

// What the action bar tells of a ship

std::string ClientCapitalShip::GetSelectionAreaDisplayName() const {
  const LogicSolarSystem& system = *Scene.System;
  if (system.IsBlueStar() && Ship.IsBlueStarBot()) return Loc("TID_BS_BOT_SHIP_NAME");
  const LogicHumanPlayer* const player = LocalPlayer();
  const bool isStranger = system.IsWhiteStar() && player && Ship.m_allianceId != player->AllianceId;
  const bool hasNoName = Ship.FleetName.empty() || system.IsBlueStar() || isStranger;
  const std::string name = hasNoName ? Loc(Ship.m_data->TID) : Escape(Ship.FleetName);
  const LogicPlayerInfo* const owner = Ship.GetOwnerPlayer();
  if (!owner || owner->PlayerID == 0 || !(system.IsWhiteStar() || system.IsBlueStar())) return name;
  return Text(name, " (", Escape(owner->PlayerName), ")");
}

Status ClientCapitalShip::GetSelectionAreaDescription() {
  const LogicWaypointTravelComponent& travel = *Ship.GetWaypointTravelComponent();
  if (!travel.IsTravelling()) m_moveBar = {};
  if (!IsPreparingToDepart()) m_departBar = {};
  const LogicMiningComponent* const miner = Ship.GetLogicComponent<LogicMiningComponent>();
  int capacity = miner ? miner->GetTotalMineralCapacityFP() : 0;
  const int miningTicks = miner ? miner->client_GetTicksRemainingToFillCapacityOrDepleteCurrentAsteroid(capacity) : -1;

  if (Ship.GetCapitalShipData()->IsDrone && miningTicks < 1 && !travel.IsTravelling()) return DescribeLifetime();
  if (const LogicModule* const module = Ship.GetModuleInPrep(false)) return DescribePreparation(*module);
  if (Ship.IsDisabled()) {
    const std::string text = Loc("TID_STATUS_DISABLED", Duration(GetSeconds(Ship.GetTicksDisabledFor())));
    return {ReplaceColorBlock(text, FindColour("RedPreset_Light"))};
  }
  if (miningTicks >= 1)
    return {DescribeMining(miner->AdditionalSectorsToClear), GetSeconds(miningTicks),
            Fraction(float(miner->CarriedHydrogenFP), float(capacity))};
  if (const LogicTransportItem* const item = GetItemBeingLoaded()) {
    const float total = float(item->GetTimeToLoadInTicks());
    return {Loc(item->IsRelic ? "TID_STATUS_LOADING_RELIC" : "TID_STATUS_LOADING_ARTIFACT"),
            GetSeconds(item->LoadingTimerTicks), 1 - Fraction(float(item->LoadingTimerTicks), total)};
  }
  if (Ship.CurrentHP() < Ship.MaxHP() && Ship.IsDockedOnHealingObject())
    return {Loc("TID_STATUS_REPAIRING"), Ship.GetSecondsRemainingForFullHeal(),
            Fraction(float(Ship.CurrentHP()), float(Ship.MaxHP()))};
  if (IsPreparingToDepart()) {
    const int seconds = GetSeconds(GetRemainingTicksToDepart());
    const LogicGlobals& globals = Globals();
    const int total =
        Scene.System->m_tickConfig ? globals.FleetDepartTimeInSeconds_WS : globals.FleetDepartTimeInSeconds;
    return {Loc("TID_STATUS_DEPARTING", GetDestinationName()), seconds,
            SmoothFill(m_departBar, float(seconds), float(total))};
  }
  if (IsTravelling()) {
    const int seconds = GetSeconds(travel.GetRemainingTicksToReachNextWaypoint());
    const int total = GetSeconds(travel.GetTotalTicksForCurrentSegmentTravel());
    return {Loc("TID_STATUS_MOVING", GetDestinationName()), seconds,
            SmoothFill(m_moveBar, float(seconds), float(total))};
  }
  return DescribeDock();
}

int ClientCapitalShip::GetSeconds(int ticks) const {
  return Scene.System->client_ConvertTicksToRemainingTimeInSeconds(ticks);
}

Status ClientCapitalShip::DescribeLifetime() const {
  if (Ship.m_droneLifetimeTicks < 1) return {};
  return {Loc("TID_STATUS_DRONE_EXPIRY", Duration(GetSeconds(Ship.m_droneLifetimeTicks)))};
}

Status ClientCapitalShip::DescribePreparation(const LogicModule& module) const {
  Status status{Loc("TID_STATUS_ACTIVATING_MODULE", Loc(module.m_data->TID)),
                GetSeconds(module.ActivationPrepTicksRemaining)};
  if (module.m_data->ActivationPrepTicksPerItemOnTeleportTargetPlanet[module.FixedUpgradeLevel] == 0) {
    const int total = module.m_data->GetSimpleActivationPrepInSeconds(Scene.System.get(), module.FixedUpgradeLevel);
    status.Fill = 1 - Fraction(float(module.ActivationPrepTicksRemaining), float(total * LogicTime::TicksPerSecond));
  }
  return status;
}

std::string ClientCapitalShip::DescribeMining(int sectorsToClear) const {
  if (Scene.System->IsWhiteStar() || Scene.System->IsRedStar() || Ship.IsMiningDrone())
    return Loc("TID_STATUS_MINING_SINGLE");
  return sectorsToClear > 0 ? Loc("TID_STATUS_MINING", sectorsToClear + 1) : Loc("TID_STATUS_MINING_SECTOR");
}

Status ClientCapitalShip::DescribeDock() const {
  const LogicStaticObject* const dock = Ship.GetDockedObject();
  if (!dock) return {};
  const auto* const destroyer = Ship.GetLogicComponent<LogicDestroyerComponent>();
  const int destroyTime = Ship.GetCapitalShipData()->DockedObjectDestroyTime;
  if (Ship.AIHandler && destroyer && destroyTime > 0) {
    const int seconds = destroyer->TicksRemainingForDestruction / LogicTime::TicksPerSecond;
    return {Loc("TID_STATUS_DESTROYING_PLANET"), seconds, Fraction(float(seconds), float(destroyTime))};
  }
  return {Loc("TID_STATUS_DOCKED", ClientStaticObject::GetObjectName(dock))};
}

const LogicTransportItem* ClientCapitalShip::GetItemBeingLoaded() const {
  if (!Ship.IsTransportFleet()) return nullptr;
  const auto item =
      std::ranges::find_if(Ship.m_lstCarriedJobs, [](const auto& job) { return job->LoadingTimerTicks > 0; });
  return item == Ship.m_lstCarriedJobs.end() ? nullptr : item->get();
}
