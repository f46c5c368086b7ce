#pragma once

#include "client/view/object.h"
#include "logic/core/logicmath.h"

/// The player chooses where a building is to stand: a new one, or one that he moves. While it lasts, the map shows
/// which sectors allow it and where other objects leave no room.
class BuildingPlacement {
 public:
  BuildingPlacement(const LogicSpaceBuildingData& kind, const LogicPlanet& builder);
  explicit BuildingPlacement(const LogicSpaceBuilding& toMove);
  ~BuildingPlacement();

  bool IsForNew(const LogicSpaceBuildingData& kind) const { return &m_kind == &kind && m_toMoveId < 0; }
  std::string GetPrompt() const;
  void Update();
  /// A tap there. True when nothing is left to choose.
  bool Choose(LogicVector2 place);

 private:
  void ShowMarks(const std::function<bool(const LogicSector&)>& isAllowed) const;
  void ShowMarksForNew(const LogicPlanet& builder) const;
  bool ChooseForNew(LogicVector2 place);
  bool ChooseForMove(LogicVector2 place) const;
  bool IsWorthWarning(LogicVector2 place) const;
  void Buy(LogicVector2 place) const;

  const LogicSpaceBuildingData& m_kind;
  const int m_builderId = -1, m_toMoveId = -1;

  // Of two that are built at once, the one that has its place
  std::optional<LogicVector2> m_firstPlace;
  Seat m_firstSeat;
  Ref<Effect> m_ghost;
};

/// Marks the sectors in which something is allowed and those in which it is not.
void EnableSectorBuildAllowVisualization(bool enable, const std::function<bool(const LogicSector&)>& callback = nullptr,
                                         bool allowOnUnexploredSectors = false);
void PlayPlacementEffect(LogicVector2 place);
