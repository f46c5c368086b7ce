#pragma once

#include <set>

#include "logic/world/sector.h"

/// The sectors of one system: hexagons with a flat top, the star's in the middle. Sectors never come or go once the
/// system has them, so pointers to them hold. A system without a grid has an empty one.
class LogicHexGridMap {
 public:
  static constexpr LogicVector2 AdjacentCellIndices[6] = {{0, 1}, {1, 0}, {1, -1}, {0, -1}, {-1, 0}, {-1, 1}};

  LogicHexGridMap() = default;
  LogicHexGridMap(LogicHexGridMap&&) = default;
  LogicHexGridMap& operator=(LogicHexGridMap&&) = default;

  int EdgeSize = 0;
  std::vector<LogicSector> Sectors;

  void GenerateSectors(int edgeSize, int radius, int sizeX, int sizeY);
  /// The star's sector and one next to it for each row, six at most.
  void GenerateFixedSectors(const std::vector<const LogicRedStarSectorData*>& sectorsToGenerate, int edgeSize,
                            LogicRandom& rng, LogicSolarSystem& ss);

  // None outside the grid
  LogicSector* GetSector(int q, int r) const;
  LogicSector* GetSectorAtPosition(LogicVector2 position) const;
  /// The sectors around one, up to six.
  struct Neighbours {
    LogicSector* Sectors[6];
    int Count = 0;
    auto begin() const { return Sectors; }
    auto end() const { return Sectors + Count; }
  };
  Neighbours GetNeighbours(const LogicSector& sector) const {
    Neighbours found;
    for (const LogicVector2 step : AdjacentCellIndices)
      if (LogicSector* neighbour = GetSector(sector.q + step.x, sector.r + step.y))
        found.Sectors[found.Count++] = neighbour;
    return found;
  }
  /// Also for points outside the grid.
  LogicSector* GetClosestCell(LogicVector2 testPosition);

  /// Up to six, in the order of AdjacentCellIndices.
  std::vector<LogicSector*> GetAdjacentSectors(const LogicSector& sector) const;

  /// Whether the straight way leads through a sector of that kind. It is looked at in steps of half a sector's edge.
  bool HasSectorOnWay(LogicVector2 origin, LogicVector2 destination,
                      const std::function<bool(const LogicSector&)>& isOfThatKind) const;
  bool IsPointVisibleByPlayer(int64_t playerId, LogicVector2 pos) const;
  void ForceEverythingVisible();

  int GetNumExploredSectors() const;
  int GetNumberOfUnlockedSectors() const { return GetNumExploredSectors(); }
  bool HasMoreThanOneSectorUnlocked() const { return GetNumExploredSectors() > 1; }
  std::set<int> GetSectorsInUse() const;  // their rows

  // These add to the list.
  void CopyAllNonStarSectorsToList(std::vector<LogicSector*>& listToCopyTo, int distance = -1);
  void CopyAllValidRandomTeleportSectorsToList(std::vector<LogicSector*>& listToCopyTo,
                                               const LogicSector* ignoreSector);
  void CopyAllSectorsThatPassConditionToList(std::vector<LogicSector*>& listToCopyTo,
                                             const std::function<bool(LogicSector&)>& condition);

  void Fields(SaveFields& f, struct LogicHexGridMapSaveDataT& data);

 private:
  void CreateSectorLookupArray();

  int GetLookupIndex(int q, int r) const {
    return (q + m_lookupRadius) * (2 * m_lookupRadius + 1) + r + m_lookupRadius;
  }

  int m_lookupRadius = 0;                    // the greatest coordinate
  std::vector<LogicSector*> m_sectorLookup;  // a square, with gaps
};
