#include "client/view/spacebuilding.h"

#include "base/clock.h"
#include "client/player/queries.h"
#include "client/ui/screen.h"
#include "client/ui/texts.h"
#include "client/view/anomaly.h"
#include "client/view/effects/shipments.h"
#include "client/view/layers.h"
#include "client/view/scene.h"
#include "client/view/touch/pickmode.h"
#include "logic/commands/world/buildings.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/lanes/warplanecomponent.h"
#include "logic/ships/shipdata.h"
#include "logic/world/components/researchcomponent.h"
#include "logic/world/components/scoutcomponent.h"
#include "logic/world/components/shipmentteleportcomponent.h"
#include "logic/world/components/timemodulatorcomponent.h"
#include "logic/world/spacebuildingdata.h"

static const Input s_working("working"), s_glow("glow"), s_selected("selected"), s_enabled("enabled"), s_angle("angle"),
    s_fill("fill"), s_len("len"), s_active("active"), s_flash("flash");

static const LogicDataTables& Tables() { return *LogicDataTables::Instance; }

ClientSpaceBuilding::ClientSpaceBuilding(StarScene& scene, const LogicSpaceBuilding& building)
    : ClientStaticObject(scene, building), Building(building) {
  const LogicSpaceBuildingData& data = building.GetBuildingData();
  m_picture = FindLook("spacebuildings/" + (data.Model.empty() ? data.PrefabModel : data.Model));
  if (IsStargate()) m_gate = FindLook("spacebuildings/" + data.StargateModel);
  m_gateColour = GetGateColour();
  if (data.StarScannerType == 1)
    if (auto* const anomaly = ViewOf<ClientBSAnomaly>(scene.System->BSAnomaly)) anomaly->SetBuildingActive(*this);
}

void ClientSpaceBuilding::Update() {
  Root.at = Xf::At(ToWorld(Building.GetPosition()));
  const float near = std::clamp((0.35f - Scene.Zoom) / 0.15f, 0.f, 1.f);  // ships would look tiny beside it
  ScaleRoot.at = Xf::At(Root.at.at, GetPop() * Mix(Scene.GetGrowth(2.5f), 0.67f, near));
  m_operation = GetOperation();
  UpdateGlow();
  UpdateText();
  if (IsStargateActive() || IsScanningForStar()) m_gateAngle = std::fmod(m_gateAngle + 30 * Clock::The().GameDt, 360.f);
  const auto* const lane = Building.GetLogicComponent<LogicWarpLaneComponent>();
  m_laneAge = lane && lane->m_activationTicksRemaining >= 0 ? m_laneAge + Clock::The().Dt : 0;
  ClientStaticObject::Update();
}

// What it is busy with

static float GetTotalSeconds(int ticks) { return float(ticks / LogicTime::TicksPerSecond); }

ClientSpaceBuilding::Operation ClientSpaceBuilding::GetOperation() {
  if (Building.IsUnderConstruction()) {
    const int left = Building.GetRemainingConstructionOrUpgradeTimeInSeconds();
    const int total = Building.GetTotalTimeToConstructOrUpgradeToNextLevel();
    return {left, SmoothFill(m_construction, float(left), float(total)), true};
  }
  m_construction = {};
  if (const Operation scan = GetScan(); scan.IsRunning) return scan;
  if (const Operation lane = GetLane(); lane.IsRunning) return lane;
  return GetShipDesign();
}

ClientSpaceBuilding::Operation ClientSpaceBuilding::GetScan() const {
  const auto* const scout = Building.GetLogicComponent<LogicScoutComponent>();
  if (!IsOwn() || !scout || scout->m_ticksRemainingForScout < 0) return {};
  const float left = GetTotalSeconds(scout->m_ticksRemainingForScout);
  const float total =
      Building.m_upgradeLevel < 0 ? 3600 : float(Building.GetBuildingData().SectorUnlockTime[Building.m_upgradeLevel]);
  return {int(left), 1 - Fraction(left, total), true};
}

/// A lane runs out, so its bar empties.
ClientSpaceBuilding::Operation ClientSpaceBuilding::GetLane() const {
  const auto* const lane = Building.GetLogicComponent<LogicWarpLaneComponent>();
  if (!lane || lane->m_activationTicksRemaining < 0) return {};
  const float left = GetTotalSeconds(lane->m_activationTicksRemaining);
  return {int(left), Fraction(left, float(Globals().WarpLaneActivationTimeHrs * 3600)), true};
}

ClientSpaceBuilding::Operation ClientSpaceBuilding::GetShipDesign() const {
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!IsOwn() || !player || Building.m_data != Tables().GetShipyard()) return {};
  const LogicTechManager& tech = player->TechManager;
  const LogicCapitalShipData* const ship = Tables().GetShipByIndex(tech.CurrentShipBeingUpgraded);
  if (!tech.IsShipDesignUpgradeInProgress() || !ship) return {};
  const int left = tech.client_getSecondsLeftForCurrentDesignUpgrade();
  return {left, 1 - Fraction(float(left), float(ship->DesignUpgradeTime[tech.CurrentUpgradeLevelTarget])), true};
}

bool ClientSpaceBuilding::IsWorking() const {
  const auto* const scout = Building.GetLogicComponent<LogicScoutComponent>();
  auto* const research = Building.GetLogicComponent<LogicResearchComponent>();
  return (scout && scout->m_ticksRemainingForScout > 0) || (research && research->GetItemUnderResearch());
}

// Whether it has something to offer

void ClientSpaceBuilding::UpdateGlow() {
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!player || player->TutorialManager.IsHardTutorialActive()) return;
  const LogicDiplomacyManager& diplomacy = player->DiplomacyManager;
  const LogicData* const row = Building.m_data;
  if (IsRedStarScanner() && !IsBuilding()) {
    GlowEnabled =
        IsInLocalPlayersHome() && !player->RedStarManager.Searching && player->RedStarManager.CurrentStarId == 0;
  } else if (row == Tables().GetDiplomacyCenter() && IsOwn()) {
    GlowEnabled = !diplomacy.m_incomingRequests.empty() && !IsBuilding() &&
                  diplomacy.IsDiplomacyBuildingFree(Building.GetDiplomacyBuildingIndex());
  } else if (row == Tables().GetResearchStation()) {
    const auto* const research = Building.GetLogicComponent<LogicResearchComponent>();
    GlowEnabled = research && research->CanCollectAnyItem();
  } else if (row == Tables().GetShipmentRelay() && !IsBuilding()) {
    GlowEnabled = CanRelay();
  } else if (const auto* const time = Building.GetLogicComponent<LogicTimeModulatorComponent>()) {
    GlowEnabled = IsOwn() && !IsBuilding() && time->m_energyInRealTimeSecondsFP >= time->m_maxEnergyFP;
  }
}

bool ClientSpaceBuilding::CanRelay() {
  const auto* const relay = Building.GetLogicComponent<LogicShipmentTeleportComponent>();
  const LogicSpaceBuildingData& data = Building.GetBuildingData();
  const int level = Building.m_upgradeLevel;
  if (!relay || relay->NumFragmentsStored < data.TeleportShipmentActivationFragments[level]) return false;
  m_refreshSectorsWithST -= Clock::The().Dt;
  if (m_refreshSectorsWithST < 0 || m_numSectorsWithShipmentTeleport == -1) {
    m_refreshSectorsWithST = 1;
    m_numSectorsWithShipmentTeleport =
        LogicCommandActivateShipmentTeleport::GetNumSectorsWithShipmentTeleport(*Scene.System);
  }
  return m_numSectorsWithShipmentTeleport < data.TeleportShipmentMaxSectors[level];
}

/// It shines while the player looks for one of its kind.
bool ClientSpaceBuilding::IsPickTarget() const {
  if (IsSelected()) return false;
  if (Building.m_data == Tables().GetTradeStationBuilding()) return GlowTradeStations;
  const auto* const lane = Building.GetLogicComponent<LogicWarpLaneComponent>();
  return lane && PickMode::Instance && PickMode::Instance->IsPicking(PickMode::WarpLane) &&
         !Building.IsUnderConstruction() && lane->m_activationTicksRemaining <= 0;
}

// Drawing

/// From the older hub to the other.
void ClientSpaceBuilding::DrawLane(Canvas& canvas, const Xf& toScreen) const {
  static const Look* const beam = FindLook("WarpLaneBeam");
  const auto* const lane = Building.GetLogicComponent<LogicWarpLaneComponent>();
  const auto* const linked = lane ? Scene.System->GetStaticObjectByObjectId(lane->m_linkedObjectId) : nullptr;
  if (!linked || m_laneAge == 0 || linked->ObjectID < Building.ObjectID) return;
  const vec2 way = ToWorld(linked->GetPosition()) - GetWorldPosition();
  LookArgs args = GetLookArgs(FindColour("BluePreset"));
  args.Set(s_len, Length(way)).Set(s_flash, std::max(0.f, 1 - m_laneAge / 3));
  const float degrees = GetTurnAlong(way);
  beam->Draw(canvas, {Layers().SolarSystem, -6}, toScreen * Xf::At(GetWorldPosition(), 1, degrees), args);
}

void ClientSpaceBuilding::ShowShipmentTeleportBeam(const ClientObject& target) {
  if (m_shipmentBeam) return;
  const vec2 way = target.GetWorldPosition() - GetWorldPosition();
  m_shipmentBeam = Scene.WorldEffects.Play(
      "ShipmentTeleportBeamFx", {nullptr, Xf::At(GetWorldPosition(), 1, GetTurnAlong(way)), Layers().Fleets, 1});
  if (m_shipmentBeam) m_shipmentBeam->Args.Set(s_len, Length(way));
}

void ClientSpaceBuilding::DrawPaths(Canvas& canvas, const Xf& toScreen) const {
  DrawLane(canvas, toScreen);
  if (!Building.GetLogicComponent<LogicTimeModulatorComponent>() || IsBuilding()) return;
  static const Look* const beam = FindLook("TimeModulationBeam");
  LookArgs args = GetLookArgs();
  args.Set(s_len, Length(GetWorldPosition())).Set(s_active, Scene.System->IsTimeModulationActive());
  beam->Draw(canvas, {Layers().SolarSystem, -6}, toScreen * Xf::At(GetWorldPosition(), 1, GetTurnToStar() + 90), args);
}

void ClientSpaceBuilding::Draw(Canvas& canvas, const Xf& toScreen) const {
  static const Look *const bar = FindLook("FillBar"), *const battleship = NeedLook("ships/Battleship_lv1");
  const Xf place = toScreen * ScaleRoot.at;
  const auto* const lane = Building.GetLogicComponent<LogicWarpLaneComponent>();
  const bool isEnabled = (lane && lane->m_activationTicksRemaining > 0) || Scene.System->IsTimeModulationActive();
  const Colour blue = FindColour("BluePreset");
  LookArgs args = GetLookArgs(IsOwn() ? blue : FindColour("YellowPreset"));
  args.alpha = IsBuilding() ? 0.6f : 1;
  args.Set(s_working, IsWorking()).Set(s_glow, GlowEnabled).Set(s_selected, IsPickTarget()).Set(s_enabled, isEnabled);
  if (m_picture) m_picture->Draw(canvas, {Layers().SolarSystem, 2}, place, args);
  args.tint[0] = m_gateColour;
  args.Set(s_enabled, IsStargateActive()).Set(s_angle, m_gateAngle);
  if (m_gate) m_gate->Draw(canvas, {Layers().SolarSystem, 3}, place * Xf::At({0, 0}, 0.8f), args);

  DrawWaitingShipments(canvas, toScreen, *this);
  const Pen over{Layers().PlanetOverlays};
  args.tint[0] = blue;
  const auto drawBar = [&](float y, float fill) {
    bar->Draw(canvas, over, place * Xf::At({-0.4f, y}, 0.8f), args.Set(s_fill, std::clamp(fill, 0.f, 1.f)));
  };
  if (m_operation.IsRunning) drawBar(0.66f, m_operation.Fill);
  if (const auto* const relay = Building.GetLogicComponent<LogicShipmentTeleportComponent>(); relay && !IsBuilding())
    drawBar(-0.6f, Fraction(float(relay->NumFragmentsStored), float(relay->GetMaxFragments())));
  if (const auto* const time = Building.GetLogicComponent<LogicTimeModulatorComponent>())
    drawBar(-0.6f, Fraction(float(time->m_energyInRealTimeSecondsFP), float(time->m_maxEnergyFP)));

  // Ships dock below.
  const float unit = PixelsPerUnit;
  const Pen label{Layers().Labels};
  const vec2 top = place({0, 0.72f});
  m_text.Draw(canvas, label, top + vec2{0, 30 * unit}, 28 * unit, FindColour("snow"));
  if (place.Scale() < 64 * unit) return;  // from afar, the rest would stand on the next planet
  DrawShipLimit(canvas, label, *battleship, m_battleshipLimit, top + vec2{0, 76 * unit}, unit);
  m_shipLimits.Draw(canvas, label, top + vec2{0, 92 * unit}, unit);
}
