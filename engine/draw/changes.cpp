#include "engine/draw/changes.h"

#include <bit>
#include <cstring>
#include <functional>

#include "engine/draw/sum.h"

static constexpr int c_tile = 64;  // pixels across

static uint64_t GetSum(const Canvas& canvas, const Canvas::Piece& piece) {
  const auto bytes = std::as_bytes(canvas.Corners(piece));
  uint64_t sum = piece.Count;
  for (size_t at = 0; at < bytes.size(); at += 4) {
    uint32_t word;
    std::memcpy(&word, &bytes[at], 4);
    sum = AddToSum(sum, word);
  }
  if (piece.Clip)
    for (const float side : {piece.Clip->lo.x, piece.Clip->lo.y, piece.Clip->hi.x, piece.Clip->hi.y})
      sum = AddToSum(sum, std::bit_cast<uint32_t>(side));
  return sum;
}

std::vector<Rect> Changes::Find(const Canvas& canvas, std::span<const Canvas::Piece> pieces, vec2 size) {
  const int columns = (int(size.x) + c_tile - 1) / c_tile, rows = (int(size.y) + c_tile - 1) / c_tile;
  std::swap(m_sums, m_before);
  m_sums.assign(size_t(columns) * rows, 0);
  for (const Canvas::Piece& piece : pieces) {
    const uint64_t sum = GetSum(canvas, piece);
    const int right = std::min(int(piece.Area.hi.x) / c_tile + 1, columns),
              top = std::min(int(piece.Area.hi.y) / c_tile + 1, rows);
    for (int row = int(piece.Area.lo.y) / c_tile; row < top; ++row)
      for (int column = int(piece.Area.lo.x) / c_tile; column < right; ++column) {
        uint64_t& tile = m_sums[size_t(row) * columns + column];
        tile = AddToSum(tile, sum);
      }
  }

  // Tiles that changed grow into rectangles, first to the right, then up.
  std::vector<bool> changed(m_sums.size(), true);
  if (m_before.size() == m_sums.size())
    for (size_t i = 0; i < m_sums.size(); ++i) changed[i] = m_sums[i] != m_before[i];
  const auto all = [&](int row, int from, int to) {
    const auto first = changed.begin() + row * columns;
    return std::all_of(first + from, first + to, std::identity());
  };
  std::vector<Rect> areas;
  for (int row = 0; row < rows; ++row)
    for (int column = 0; column < columns; ++column) {
      int right = column, top = row;
      while (right < columns && all(row, right, right + 1)) ++right;
      if (right == column) continue;
      for (; top < rows && all(top, column, right); ++top)
        std::fill_n(changed.begin() + top * columns + column, right - column, false);
      areas.push_back(Intersect({vec2(column, row) * c_tile, vec2(right, top) * c_tile}, {{}, size}));
    }
  return areas;
}
