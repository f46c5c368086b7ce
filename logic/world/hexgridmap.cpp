/*
 * Builds a system's hexagonal sectors and finds them by cell, by position, by neighbourhood or by
 * condition. Generating and loading both fill Sectors first and then call CreateSectorLookupArray,
 * whose square holds raw pointers into that vector. Anything that adds or moves sectors must
 * therefore rebuild the square. Position queries round to a cell and end in GetSector, so a point
 * outside the grid gives null.
 */
#include "logic/world/hexgridmap.h"

#include "logic/core/random.h"
#include "logic/savedata/savefields.h"
#include "logic/world/solarsystem.h"

// sizeY bounds q and sizeX bounds r, so a size below the radius trims the shape on that axis.
// Sectors end up ordered by q, then r.
void LogicHexGridMap::GenerateSectors(int edgeSize, int radius, int sizeX, int sizeY) {
  EdgeSize = edgeSize;
  Sectors.clear();
  for (int q = -sizeY; q <= sizeY; ++q)
    for (int r = -sizeX; r <= sizeX; ++r)
      if (const LogicSector cell(q, r); cell.DistanceFrom(0, 0) <= radius) Sectors.push_back(cell);
  CreateSectorLookupArray();
}

void LogicHexGridMap::GenerateFixedSectors(const std::vector<const LogicRedStarSectorData*>& sectorsToGenerate,
                                           int edgeSize, LogicRandom& rng, LogicSolarSystem& ss) {
  if (sectorsToGenerate.size() > std::size(AdjacentCellIndices)) throw DataError("a star has six neighbours at most");
  EdgeSize = edgeSize;
  // The star takes index 0, so row i belongs to Sectors[i + 1].
  Sectors = {LogicSector(0, 0)};
  for (size_t i = 0; i < sectorsToGenerate.size(); ++i)
    Sectors.emplace_back(AdjacentCellIndices[i].x, AdjacentCellIndices[i].y);
  CreateSectorLookupArray();
  for (size_t i = 0; i < sectorsToGenerate.size(); ++i)
    Sectors[i + 1].ExpandRedStarSector(ss, *sectorsToGenerate[i], rng, nullptr, 0, INT_MAX);
}

// Finds the greatest coordinate, then maps each cell to one slot of a square. With radius 2 the
// width is 5, and cell (1, -1) lands at (1 + 2) * 5 - 1 + 2 = 16.
void LogicHexGridMap::CreateSectorLookupArray() {
  m_lookupRadius = 0;
  for (const LogicSector& sector : Sectors)
    for (const int coordinate : {sector.q, sector.r}) {
      // Holding coordinates to eight bits keeps the width at 257 or less, whatever a save
      // contains.
      if (coordinate != int8_t(coordinate)) throw DataError("a sector is too far from the star");
      m_lookupRadius = LogicMath::Max(m_lookupRadius, LogicMath::Abs(coordinate));
    }
  const int width = 2 * m_lookupRadius + 1;
  m_sectorLookup.assign(width * width, nullptr);
  for (LogicSector& sector : Sectors)
    if (std::exchange(m_sectorLookup[GetLookupIndex(sector.q, sector.r)], &sector))
      throw DataError("sector ", sector.q, ",", sector.r, " is there twice");
}

LogicSector* LogicHexGridMap::GetSector(int q, int r) const {
  const auto isInside = [this](int coordinate) {
    return -m_lookupRadius <= coordinate && coordinate <= m_lookupRadius;
  };
  // Each coordinate needs its own check: with radius 2, cell (0, 3) would give slot 15, which is
  // that of (1, -2). An empty grid is caught first, as its radius 0 would let (0, 0) through.
  if (Sectors.empty() || !isInside(q) || !isInside(r)) return nullptr;
  return m_sectorLookup[GetLookupIndex(q, r)];
}

/// Thousandths of a cell, rounded so that the three axes still add up to nothing.
LogicSector* LogicHexGridMap::GetSectorAtPosition(LogicVector2 position) const {
  // An empty grid may have an edge of 0, which must not reach the division.
  if (Sectors.empty()) return nullptr;
  // The factors are thousandths of 2/3, 1/√3 and 1/3. With edge 100, the point (150, 87) gives q =
  // 999, r = 2 and s = -1001, which round to cell (1, 0).
  const int q = position.x * 666 / EdgeSize, r = (position.y * 577 - position.x * 333) / EdgeSize, s = -(q + r);
  int roundQ = LogicMath::Round(q, 1000), roundR = LogicMath::Round(r, 1000);
  const int roundS = LogicMath::Round(s, 1000);
  const int errorQ = LogicMath::Abs(roundQ - q), errorR = LogicMath::Abs(roundR - r),
            errorS = LogicMath::Abs(roundS - s);
  // The axis with the greatest error is recomputed from the other two. For 400, 400, -800 the
  // rounded values are 0, 0, -1000, so r becomes 1000 and the cell is (0, 1). An error in s needs
  // no repair, since only q and r are used.
  if (errorQ > errorR && errorQ > errorS) roundQ = -(roundR + roundS);
  else if (errorR > errorS) roundR = -(roundQ + roundS);
  return GetSector(roundQ / 1000, roundR / 1000);
}

// Compares the centres of all sectors; the earlier sector wins a tie, and only an empty grid gives
// null.
LogicSector* LogicHexGridMap::GetClosestCell(LogicVector2 testPosition) {
  const auto distance = [&](const LogicSector& s) {
    return LogicVector2::distanceSquared(s.GetCenterPosition(*this), testPosition);
  };
  const auto closest = std::ranges::min_element(Sectors, {}, distance);
  return closest == Sectors.end() ? nullptr : &*closest;
}

std::vector<LogicSector*> LogicHexGridMap::GetAdjacentSectors(const LogicSector& sector) const {
  std::vector<LogicSector*> adjacent;
  for (const LogicVector2 offset : AdjacentCellIndices)
    if (LogicSector* other = GetSector(sector.q + offset.x, sector.r + offset.y)) adjacent.push_back(other);
  return adjacent;
}

bool LogicHexGridMap::HasSectorOnWay(LogicVector2 origin, LogicVector2 destination,
                                     const std::function<bool(const LogicSector&)>& isOfThatKind) const {
  const int stepLength = EdgeSize / 2;
  LogicVector2 step = destination - origin;
  // An edge under 2 leaves no whole step, and would also make the division below fail.
  if (stepLength < 1 || !step.Normalize(stepLength)) return false;
  for (int steps = 100000 / stepLength; steps > 0; --steps) {
    const LogicVector2 next = origin + step;
    // The product turns positive once the step has passed the destination. On a way of 120 with
    // steps of 50, the points 50 and 100 are looked at and 150 ends the search; the origin itself
    // is not tested.
    if ((next - origin).dot(next - destination) > 0) return false;
    const LogicSector* sector = GetSectorAtPosition(next);
    if (sector && isOfThatKind(*sector)) return true;
    origin = next;
  }
  return false;
}

bool LogicHexGridMap::IsPointVisibleByPlayer(int64_t playerId, LogicVector2 pos) const {
  const LogicSector* sector = GetSectorAtPosition(pos);
  return sector && sector->IsVisibleByPlayer(playerId);
}

void LogicHexGridMap::ForceEverythingVisible() {
  for (LogicSector& sector : Sectors) sector.ForceVisibleForAllPlayers();
}

int LogicHexGridMap::GetNumExploredSectors() const {
  return int(std::ranges::count_if(Sectors, [](const LogicSector& s) { return s.SectorDataIndex != -1; }));
}

std::set<int> LogicHexGridMap::GetSectorsInUse() const {
  std::set<int> rows;
  for (const LogicSector& sector : Sectors) rows.insert(sector.SectorDataIndex);
  // -1 marks sectors without a row.
  rows.erase(-1);
  return rows;
}

// A distance of -1 takes every ring. The star is left out in both cases, so 0 adds nothing.
void LogicHexGridMap::CopyAllNonStarSectorsToList(std::vector<LogicSector*>& listToCopyTo, int distance) {
  CopyAllSectorsThatPassConditionToList(listToCopyTo, [distance](LogicSector& s) {
    const int fromStar = s.DistanceFrom(0, 0);
    return distance == -1 ? fromStar > 0 : fromStar > 0 && fromStar == distance;
  });
}

void LogicHexGridMap::CopyAllValidRandomTeleportSectorsToList(std::vector<LogicSector*>& listToCopyTo,
                                                              const LogicSector* ignoreSector) {
  CopyAllSectorsThatPassConditionToList(listToCopyTo, [ignoreSector](LogicSector& s) {
    // The ignored sector is compared by address, so it must be this grid's own object and not a
    // copy; null ignores none.
    return s.DistanceFrom(0, 0) > 0 && &s != ignoreSector && s.IsVisibleByPlayer(0);
  });
}

void LogicHexGridMap::CopyAllSectorsThatPassConditionToList(std::vector<LogicSector*>& listToCopyTo,
                                                            const std::function<bool(LogicSector&)>& condition) {
  for (LogicSector& sector : Sectors)
    if (condition(sector)) listToCopyTo.push_back(&sector);
}

void LogicHexGridMap::Fields(SaveFields& f, LogicHexGridMapSaveDataT& data) {
  f(EdgeSize, data.EdgeSize);
  f.List(Sectors, data.Cells);
  f.Demand(EdgeSize > 0 || Sectors.empty(), "sectors need a size");
  // Loading fills Sectors anew, so the old pointers are useless; the rebuild also rejects saved
  // sectors that are too far out or doubled.
  if (f.IsLoading()) CreateSectorLookupArray();
}
