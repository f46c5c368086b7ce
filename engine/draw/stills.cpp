#include "engine/draw/stills.h"

#include <string_view>
#include <utility>

static constexpr int c_largest = 1024;  // pixels across
static constexpr size_t c_most = 500;

Stills& Stills::The() {
  static Stills s_stills;
  return s_stills;
}

static uint64_t GetKey(std::span<const LookPart> parts, LookArgs args) {
  args.age = 0;
  const std::string_view bytes(reinterpret_cast<const char*>(&args), sizeof(args));
  return std::hash<std::string_view>()(bytes) ^ reinterpret_cast<uintptr_t>(parts.data());
}

static bool IsSeen(vec2 at, float reach, const Rect& window) {
  const vec2 half(reach, reach);
  return Overlap({at - half, at + half}, window);
}

static vec2 ToPixel(vec2 at) { return {std::round(at.x), std::round(at.y)}; }

bool Stills::Draw(Canvas& canvas, Pen pen, const Xf& place, std::span<const LookPart> parts, const LookArgs& args) {
  constexpr int aWhile = 3;
  constexpr float close = 1 / 16.f;  // of a pixel
  if (pen.layer == 0) return false;  // the ground is kept anyway
  if (m_stills.size() > c_most) m_stills.clear(), m_wish = {};
  Still& still = m_stills[GetKey(parts, args)];
  if (still.Place.x != place.x || still.Place.y != place.y || (still.Piece && still.PageAge != Page::The().Age()))
    still = {place, place.at};
  if (still.Reach && !IsSeen(place.at, still.Reach, m_window)) return true;
  ++still.Seen;
  still.Rested = std::exchange(still.At, place.at) == place.at ? still.Rested + 1 : 0;

  const vec2 way = place.at - still.Place.at;
  const bool isBetweenPixels = Length(way - ToPixel(way)) > close;
  const bool isWanted = still.Piece ? isBetweenPixels && still.Rested >= aWhile : still.Seen >= aWhile;
  if (isWanted && !still.IsTooLarge && !m_wish.For) m_wish = {&still, place, parts, args};
  if (!still.Piece) return false;
  // On its way it lies between the pixels, a little softer. Where it comes to rest it is made anew.
  const float half = still.Piece->w / 2.f;
  canvas.Quad(pen, {{half, 0}, {0, half}, ToPixel(still.Place.at) + (isBetweenPixels ? way : ToPixel(way))},
              *still.Piece, {});
  return true;
}

void Stills::Make(vec2 window, const Painter& paint) {
  m_window.hi = window;
  const auto [still, place, parts, args] = std::exchange(m_wish, {});
  if (!still) return;
  Canvas canvas;
  const auto draw = [&](const Xf& at) {
    for (const LookPart& part : parts) part.Draw(canvas, {}, at, {args, 0, 0});
  };
  draw({place.x, place.y, {}});
  float& reach = still->Reach;
  for (const Canvas::Vertex& corner : canvas.Vertices())
    reach = std::max({reach, std::abs(corner.At.x), std::abs(corner.At.y)});
  canvas.Clear();
  const int half = int(reach) + 2, size = 2 * half;
  still->IsTooLarge = size > c_largest;
  if (still->IsTooLarge || !IsSeen(place.at, reach, m_window)) return;
  // Upside down: the page counts its rows from the top.
  const vec2 middle(half, half);
  draw(Xf{{1, 0}, {0, -1}, middle} * Xf{place.x, place.y, place.at - ToPixel(place.at)});
  const std::vector<uint32_t> pixels = paint(canvas, size);
  if (still->Piece && still->Piece->w == size) Page::The().Replace(*still->Piece, pixels.data());
  else still->Piece = Page::The().Store(size, size, pixels.data());
  still->Place = place;
  still->PageAge = Page::The().Age();
}
