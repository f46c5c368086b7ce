#pragma once

#include <memory>
#include <string_view>

#include "engine/draw/canvas.h"

/// A picture that came from outside.
class Photo {
 public:
  /// Reads PNG and JPEG up to 4096 × 4096. Null for anything else.
  static std::shared_ptr<Photo> Decode(std::string_view file);

  /// Draws it in the middle of `place`, as large as it fits into `room`.
  void Draw(Canvas& canvas, Pen pen, const Xf& place, vec2 room, Colour tint);

 private:
  struct Level {
    int Width, Height;
    std::vector<uint32_t> Pixels;  // premultiplied, from the top
    Patch Piece;
    int PageAge = 0;  // when it came there
  };
  std::vector<Level> m_levels;  // each half as large as the one before, so that small ones do not flicker
};
