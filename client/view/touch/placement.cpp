#include "client/view/touch/placement.h"

#include "client/player/orders.h"
#include "client/player/queries.h"
#include "client/ui/messages.h"
#include "client/view/anomaly.h"
#include "client/view/layers.h"
#include "client/view/sector.h"
#include "client/view/shownstar.h"
#include "client/view/staticobject.h"
#include "logic/commands/world/buildings.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/world/planet.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"

// Marks on the map

void EnableSectorBuildAllowVisualization(bool enable, const std::function<bool(const LogicSector&)>& callback,
                                         bool allowOnUnexploredSectors) {
  for (const LogicSector& sector : CurrentSolarSystem()->HexGrid.Sectors)
    if (auto* const view = ViewOf<ClientSector>(&sector))
      view->SetBuildAllowVisualizationEnabled(enable, callback && callback(sector), allowOnUnexploredSectors);
}

/// Nothing may stand near what stands already, but for a building that is moved.
static void ShowPlacementIndicators(bool isShown, bool withAnomaly, int toMoveId) {
  const LogicSolarSystem& system = *CurrentSolarSystem();
  for (const LogicStaticObject& object : system.SortedStaticObjects)
    if (auto* const view = ViewOf<ClientStaticObject>(&object); view && view->SupportsPlacementIndicators())
      view->SetPlacementIndicatorVisible(isShown && object.ObjectID != toMoveId);
  if (auto* const anomaly = ViewOf<ClientBSAnomaly>(system.BSAnomaly))
    anomaly->SetPlacementIndicatorVisible(isShown && withAnomaly);
}

void PlayPlacementEffect(LogicVector2 place) {
  ShownStar::Instance->Scene->WorldEffects.Play(
      "BuildingPlacementFX", {nullptr, Xf::At(ToWorld(place)), Layers().Fleets}, FindColour("BluePreset"));
}

// Start and end

BuildingPlacement::BuildingPlacement(const LogicSpaceBuildingData& kind, const LogicPlanet& builder)
    : m_kind(kind), m_builderId(builder.ObjectID) {
  ShowMarksForNew(builder);
}

/// The first of two may take the only place of its sector.
void BuildingPlacement::ShowMarksForNew(const LogicPlanet& builder) const {
  const LogicSector* const taken = m_firstPlace && m_kind.MaxPerSector == 1
                                       ? builder.m_solarSystem->HexGrid.GetSectorAtPosition(*m_firstPlace)
                                       : nullptr;
  ShowMarks([&](const LogicSector& sector) {
    std::string reason;
    return &sector != taken && LogicBuySpaceBuildingCommand::IsSectorValidForBuilding(sector, m_kind, builder, reason);
  });
}

BuildingPlacement::BuildingPlacement(const LogicSpaceBuilding& toMove)
    : m_kind(toMove.GetBuildingData()), m_toMoveId(toMove.ObjectID) {
  ShowMarks([&](const LogicSector& sector) {
    std::string reason;
    return LogicCommandMoveBuilding::IsSectorValidToMoveBuilding(sector, toMove, reason);
  });
}

void BuildingPlacement::ShowMarks(const std::function<bool(const LogicSector&)>& isAllowed) const {
  EnableSectorBuildAllowVisualization(true, isAllowed);
  ShowPlacementIndicators(true, &m_kind != LogicDataTables::Instance->GetBlueStarScanner(), m_toMoveId);
}

BuildingPlacement::~BuildingPlacement() {
  if (!CurrentSolarSystem()) return;
  EnableSectorBuildAllowVisualization(false);
  ShowPlacementIndicators(false, false, -1);
}

std::string BuildingPlacement::GetPrompt() const {
  return Loc(m_firstPlace ? "TID_HUD_PLACE_SECOND_BUILDING_PROMPT" : "TID_HUD_PLACE_BUILDING_PROMPT", Loc(m_kind.TID));
}

void BuildingPlacement::Update() {
  if (m_firstPlace) m_firstSeat.at = Xf::At(ToWorld(*m_firstPlace));
  ShownStar::Instance->Scene->WorldEffects.Keep(m_ghost, m_firstPlace.has_value(),
                                                "spacebuildings/" + m_kind.PrefabModel,
                                                {&m_firstSeat, {}, Layers().SolarSystem}, FindColour("BluePreset"));
}

bool BuildingPlacement::Choose(LogicVector2 place) {
  return m_toMoveId == -1 ? ChooseForNew(place) : ChooseForMove(place);
}

// A new building

bool BuildingPlacement::ChooseForNew(LogicVector2 place) {
  const LogicSolarSystem& system = *CurrentSolarSystem();
  const auto* const builder = FindObject<LogicPlanet>(m_builderId);
  if (!builder) return true;
  std::string reason;
  if (!LogicBuySpaceBuildingCommand::IsValidBuildingLocation(m_kind, *builder, place.x, place.y, system,
                                                             LocalPlayer()->Id, reason))
    return Fail(reason);
  if (m_kind.BuyInPairs && !m_firstPlace) {
    m_firstPlace = place;
    ShowMarksForNew(*builder);
    return false;
  }
  const LogicHexGridMap& grid = system.HexGrid;
  if (m_firstPlace && m_kind.MaxPerSector == 1 &&
      grid.GetSectorAtPosition(place) == grid.GetSectorAtPosition(*m_firstPlace))
    return Fail("TID_HUD_PLACE_LOCATION_INVALID_SECTOR_ALREADY_HAS_BUILDING");
  if (m_firstPlace && (place - *m_firstPlace).getLength() < Globals().MinDistanceBetweenBuildings)
    return Fail("TID_HUD_PLACE_LOCATION_INVALID_SECOND_OBJECT_MUST_BE_FURTHER_FROM_FIRST");
  Buy(place);
  return true;
}

/// A scanner that has little to explore around it.
bool BuildingPlacement::IsWorthWarning(LogicVector2 place) const {
  const LogicHexGridMap& grid = CurrentSolarSystem()->HexGrid;
  const LogicSector* const sector = grid.GetSectorAtPosition(place);
  if (!sector || &m_kind != LogicDataTables::Instance->GetShortRangeScanner()) return false;
  const auto isUnexplored = [](const LogicSector* neighbour) { return !neighbour->IsVisibleByPlayer(0); };
  return std::ranges::count_if(grid.GetAdjacentSectors(*sector), isUnexplored) <
         Globals().WarnOnSRSPlacementMinNumNeighbors;
}

void BuildingPlacement::Buy(LogicVector2 place) const {
  const LogicSolarSystem& system = *CurrentSolarSystem();
  const int64_t player = LocalPlayer()->Id;
  const auto make = [builderId = m_builderId, kind = &m_kind, place, first = m_firstPlace]() -> CommandRef {
    const auto* const builder = FindObject<LogicPlanet>(builderId);
    if (!builder) return nullptr;
    const LogicVector2 at = first.value_or(place);
    const auto command = std::make_shared<LogicBuySpaceBuildingCommand>(*builder, at.x, at.y, *kind);
    if (first) command->m_secondX = place.x, command->m_secondY = place.y;
    return command;
  };
  const auto sent = [place, first = m_firstPlace] {
    PlayPlacementEffect(place);
    if (first) PlayPlacementEffect(*first);
  };
  PlaceOrder({.Make = make,
              .Item = "building",
              .IsAgreed = true,  // before he chose the place
              .Question = IsWorthWarning(place) ? Loc("TID_HUD_PLACE_SRS_CONFIRM") : "",
              .Seconds = LogicBuySpaceBuildingCommand::GetBuildingConstructionTime(m_kind, system, player, false),
              .Sent = sent});
}

// Moving a building that stands

bool BuildingPlacement::ChooseForMove(LogicVector2 place) const {
  const LogicHexGridMap& grid = CurrentSolarSystem()->HexGrid;
  const auto* const building = FindObject<LogicSpaceBuilding>(m_toMoveId);
  if (!building) return true;
  const LogicSector* const from = grid.GetSectorAtPosition(building->GetPosition());
  const LogicSector* const to = grid.GetSectorAtPosition(place);
  if (!from || !to) return false;
  std::string reason;
  if (!LogicCommandMoveBuilding::IsValidBuildingMoveLocation(*building, place.x, place.y, LocalPlayer()->Id, reason))
    return Fail(reason);
  PlaceOrder({.Make = MakeFor<LogicCommandMoveBuilding>(*building, place),
              .Item = "move_bld",
              .Question = Loc("TID_HUD_CONFIRM_BUILDING_MOVE")});
  return true;
}
