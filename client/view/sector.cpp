#include "client/view/sector.h"

#include "base/clock.h"
#include "client/player/queries.h"
#include "client/player/settings.h"
#include "client/ui/texts.h"
#include "client/view/layers.h"
#include "client/view/scene.h"
#include "logic/core/time.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/ai/bomber.h"
#include "logic/ships/capitalship.h"
#include "logic/world/components/scoutcomponent.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"

static const Input s_cover("cover"), s_far("far");

ClientSector::ClientSector(StarScene& scene, const LogicSector& sector) : ClientObject(scene, nullptr), Sector(sector) {
  sector.Listener = this;
  const LogicHexGridMap& grid = scene.System->HexGrid;
  Root.at = ScaleRoot.at =
      Xf::At(ToWorld(sector.GetCenterPosition(grid)), float(grid.EdgeSize) * WorldUnitsPerLogicUnit);
  m_isUnderExploration = GetScanner();
}

ClientSector::~ClientSector() {
  if (Sector.Listener == this) Sector.Listener = nullptr;
}

void ClientSector::Update() {
  LogicHumanPlayer* const player = LocalPlayer();
  m_isVisible = player && Sector.IsVisibleByPlayer(player->Id);
  m_refreshTimer -= Clock::The().Dt;
  if (player && !m_isVisible && m_refreshTimer < 0) {
    m_refreshTimer = 2;
    m_canBeUnlocked = Sector.CanBeUnlocked(*Scene.System, player->Id);
  }
  const float darkness = m_isVisible ? 0 : 1, step = 2 * Clock::The().Dt;
  if (!m_darkness) m_darkness = darkness;
  *m_darkness += std::clamp(darkness - *m_darkness, -step, step);
  if (const LogicSpaceBuilding* const scanner = m_isUnderExploration ? GetScanner() : nullptr) {
    const int ticks = scanner->GetLogicComponent<LogicScoutComponent>()->m_ticksRemainingForScout;
    m_exploringTime.SetText(Duration(ticks / LogicTime::TicksPerSecond, false, true));
  }
  UpdateEffects();
  ClientObject::Update();
}

LogicSpaceBuilding* ClientSector::GetScanner() const {
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!player) return nullptr;
  for (const LogicSector* neighbour : Scene.System->HexGrid.GetNeighbours(Sector))
    for (LogicSpaceBuilding& building : neighbour->SortedBuildings) {
      const auto* const scout = building.GetLogicComponent<LogicScoutComponent>();
      if (scout && building.OwnerPlayerId == player->Id && scout->m_ticksRemainingForScout > 0 &&
          scout->m_sectorQ == Sector.q && scout->m_sectorR == Sector.r)
        return &building;
    }
  return nullptr;
}

void ClientSector::OnExplorationStatusChanged(bool underExploration, int64_t exploringPlayerId) {
  const LogicHumanPlayer* const player = LocalPlayer();
  if (player && (exploringPlayerId == 0 || exploringPlayerId == player->Id)) m_isUnderExploration = underExploration;
}

void ClientSector::SetBuildAllowVisualizationEnabled(bool enabled, bool isBuildAllowed, bool allowOnUnexploredSectors) {
  const bool isShown = enabled && (m_isVisible || (isBuildAllowed && allowOnUnexploredSectors));
  m_highlight = !isShown ? None : isBuildAllowed ? Allowed : Refused;
}

/// How many bombers cover it, where the player wants to see that: each one a sector and those around it.
static int CountBombers(const LogicSolarSystem& system, const LogicSector& sector) {
  const ClientSettingsManager* const settings = ClientSettingsManager::Instance;
  if (!system.IsRedStar() || system.SolarSystemGenLevel <= 6 || !settings || !settings->Values.BomberVizEnabled)
    return 0;
  return int(std::ranges::count_if(system.SortedShips.All(), [&](const LogicCapitalShip* ship) {
    const auto* const bomber = dynamic_cast<const LogicBomberAIHandler*>(ship->AIHandler.get());
    const LogicSector* const centre = bomber ? bomber->GetCenterSectorToFireAt() : nullptr;
    return centre && (centre == &sector || std::ranges::count(system.HexGrid.GetNeighbours(*centre), &sector));
  }));
}

void ClientSector::UpdateEffects() {
  const auto keep = [&](Ref<Effect>& slot, bool wanted, std::string_view look, uint8_t layer, std::string_view tint) {
    Scene.WorldEffects.Keep(slot, wanted, look, {&Root, {}, layer, 1}, FindColour(tint));
  };
  const WorldLayers& on = Layers();
  const bool isStarBurning = Scene.System->IsBlueStar() && Sector.q == 0 && Sector.r == 0;
  keep(m_exploration, m_isUnderExploration, "SectorUnderExplorationTemplate", on.SolarSystem, "cyan");
  keep(m_enrichment, Sector.EnrichTicksRemaining >= 1, "EnrichSectorIndicator", on.SolarSystem, "violet");
  keep(m_genesis, Sector.GenesisTicksRemaining >= 1, "GenesisSectorIndicator", on.SolarSystem, "green");
  keep(m_shipmentTeleport, Sector.ShipmentTeleportTicksRemaining >= 1, "ShipmentTeleportSectorIndicator",
       on.SolarSystem, "gold");
  keep(m_attack, m_isUnderAttack, "SectorAttackIndicatorTemplate", on.HexOutlines, "red");
  keep(m_starDamage, isStarBurning, "SectorStarDamageIndicatorTemplate", on.HexOutlines, "orange");
  const int numBombers = CountBombers(*Scene.System, Sector);
  keep(m_coverage, numBombers > 0, "BomberCoverage", on.HexOutlines, "red");
  keep(m_selection, IsSelected(), "SectorSelectionIndicatorFx", on.HexOutlines, "cyan");
  for (const auto& sparks : {m_enrichment, m_genesis, m_shipmentTeleport})
    if (sparks) sparks->Args.Set(s_far, std::clamp(Scene.NormalizedZoom, 0.f, 1.f));
  if (m_coverage) m_coverage->Args.Set(s_cover, float(numBombers));
}

void ClientSector::Draw(Canvas& canvas, const Xf& toScreen) const {
  static const Look *const fill = FindLook("HexFill"), *const outline = FindLook("HexOutline"),
                           *const highlights[] = {nullptr, FindLook("HexAllowed"), FindLook("HexRefused")};
  const Xf place = toScreen * Root.at;
  LookArgs args =
      GetLookArgs(FindColour(IsSelected() ? "UndiscoveredSelectedHexFillColor" : "UndiscoveredHexFillColor"));
  args.alpha = m_darkness.value_or(0);
  if (args.alpha > 0 && m_highlight == None) fill->Draw(canvas, {Layers().HexesFilled}, place, args);
  if (m_isVisible || m_canBeUnlocked) {
    constexpr float ZoomRangeStartFadeIn = 0.5f, MinOutlineAlpha = 0.35f;
    const float far = (Scene.NormalizedZoom - ZoomRangeStartFadeIn) / (1 - ZoomRangeStartFadeIn);
    args.tint[0] = FindColour("GridOutlineColor");
    args.alpha = std::clamp(far, MinOutlineAlpha, 1.f);
    outline->Draw(canvas, {Layers().HexOutlines}, place, args);
    args.alpha = 1;
  }
  if (m_highlight != None) highlights[m_highlight]->Draw(canvas, {Layers().HexOutlines, 1}, place, args);
  if (m_isUnderExploration) {
    const float height = 0.16f * place.Scale();
    m_exploringTime.Draw(canvas, {Layers().SolarSystem, 2}, place.at + vec2{0, height * 0.64f}, height,
                         FindColour("cyan"));
  }
}

std::string ClientSector::GetSelectionAreaDisplayName() const {
  return Loc("TID_SECTOR_DISPLAY_NAME", Sector.CalculateDisplayName());
}

Rect ClientSector::GetUnscaledBounds() const {
  const vec2 half = vec2{1, 0.866f} * Root.at.Scale();
  return {GetWorldPosition() - half, GetWorldPosition() + half};
}
