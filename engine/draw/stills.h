#pragma once

#include <functional>
#include <unordered_map>

#include "engine/draw/look.h"

/// Parts of looks that rest and have many corners, as planets do: drawn once, they stand on the page and cost as much
/// as a letter. While the camera zooms, their pictures are stretched a little, and made anew from time to time. Of what
/// is slow there are pictures only on the way: where the camera rests, it moves.
class Stills {
 public:
  static Stills& The();

  /// False while there is no such picture: then the parts have to be drawn. Beyond the window there is nothing to draw.
  bool Draw(Canvas& canvas, Pen pen, const Xf& place, std::span<const LookPart> parts, const LookArgs& args,
            bool isSlow);

  /// Turns a canvas into a square of pixels, over nothing, from the lowest row up.
  using Painter = std::function<std::vector<uint32_t>(Canvas& canvas, int size)>;
  /// Makes the pictures that are wanted most: a large one or some small ones a frame, so that none takes long.
  void Make(vec2 window, const Painter& paint);

 private:
  struct Still {
    Xf Place;                  // for which it was made
    Xf Last;                   // where it was seen last
    double Age = 0;            // at which it was made
    int Frame = 0;             // in which that was
    int Seen = 0, Rested = 0;  // frames
    float Reach = 0;           // from its place, once it is known
    bool IsWorthIt = true;
    std::optional<Patch> Room;  // on the page
    Patch Picture;              // in its middle
    int PageAge = 0;            // when it came there
  };
  struct Wish {
    Still* For = nullptr;
    float Urgency = 0;
    Xf Place;
    std::span<const LookPart> Parts;
    LookArgs Args;
  };
  Still& Find(const Xf& place, std::span<const LookPart> parts, const LookArgs& args);
  /// Whether the picture has to be made, or made anew.
  bool IsWanted(const Still& still, float growth, bool isSharp, bool isOld) const;
  void Keep(Still& still, int size, int room, const uint32_t* pixels);
  void Leave(Still& still);

  std::unordered_map<uint64_t, Still> m_stills;
  std::vector<Patch> m_left;  // rooms that are free again
  int m_leftAge = 0;          // of their page
  std::vector<Wish> m_wishes;
  int m_frame = 0;
  Rect m_window;
};
