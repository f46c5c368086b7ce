#pragma once

#include <functional>
#include <unordered_map>

#include "engine/draw/look.h"

/// Parts of looks that rest and have many corners, as planets do: drawn once, they stand on the page and cost as much
/// as a letter, until their size changes.
class Stills {
 public:
  static Stills& The();

  /// False while there is no such picture: then the parts have to be drawn. Beyond the window there is nothing to draw.
  bool Draw(Canvas& canvas, Pen pen, const Xf& place, std::span<const LookPart> parts, const LookArgs& args);

  /// Turns a canvas into a square of pixels, over nothing, from the lowest row up.
  using Painter = std::function<std::vector<uint32_t>(Canvas& canvas, int size)>;
  /// Makes a picture that is wanted. One a frame, so that none takes long.
  void Make(vec2 window, const Painter& paint);

 private:
  struct Still {
    Xf Place;                  // for which it was made
    vec2 At;                   // where it was seen last
    int Seen = 0, Rested = 0;  // frames
    float Reach = 0;           // from its place, once it is known
    bool IsTooLarge = false;
    std::optional<Patch> Piece;
    int PageAge = 0;  // when it came there
  };
  struct Wish {
    Still* For = nullptr;
    Xf Place;
    std::span<const LookPart> Parts;
    LookArgs Args;
  };
  std::unordered_map<uint64_t, Still> m_stills;
  Wish m_wish;
  Rect m_window;
};
