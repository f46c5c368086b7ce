#pragma once

#include "engine/draw/canvas.h"

/// Finds where a picture differs from the one before. Each tile has a sum over all that touches it, in its order: while
/// the sum stays, so do the pixels.
class Changes {
 public:
  /// The rectangles, in whole pixels, that have to be drawn anew.
  std::vector<Rect> Find(const Canvas& canvas, std::span<const Canvas::Piece> pieces, vec2 size);
  /// All is drawn anew the next time.
  void Forget() { m_sums.clear(); }

 private:
  std::vector<uint64_t> m_sums, m_before;  // by rows
};
