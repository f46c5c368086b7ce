#include "engine/draw/stills.h"

#include <bit>
#include <string_view>
#include <utility>

#include "engine/draw/whole.h"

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

/// Whether it takes longer to draw the triangles than to copy a square of this size.
static bool IsWorthIt(const Canvas& canvas, int size) {
  constexpr float corner = 40;  // takes as long as so many pixels
  float pixels = corner * float(canvas.Vertices().size());
  for (const Canvas::Piece& piece : canvas.Pieces()) {
    const auto triangles = canvas.Triangles(piece);
    for (size_t i = 0; i < triangles.size(); i += 3) {
      const auto at = [&](size_t k) { return canvas.Vertices()[triangles[i + k]].At; };
      pixels += std::abs(Cross(at(1) - at(0), at(2) - at(0))) / 2;
    }
  }
  return pixels > float(size) * float(size);
}

bool Stills::Draw(Canvas& canvas, Pen pen, const Xf& place, std::span<const LookPart> parts, const LookArgs& args) {
  constexpr int aWhile = 3;
  constexpr float close = 1 / 16.f;    // of a pixel
  constexpr float mostGrowth = 1.08f;  // until it would look soft
  constexpr float mostStretch = 1.5f;  // until all can see it
  if (pen.layer == 0) return false;    // the ground is kept anyway
  if (m_stills.size() > c_most) {
    for (auto& [key, old] : m_stills) Leave(old);
    m_stills.clear(), m_wish = {};
  }
  uint64_t key = GetKey(parts, args);
  while (m_frame > 0 && m_stills[key].Frame == m_frame) ++key;  // the same stands in several places, each for itself
  Still& still = m_stills[key];
  float growth = place.Scale() / still.Place.Scale();
  const bool isTurned = Length(place.x - still.Place.x * growth) > 1e-5f * place.Scale() ||
                        Cross(place.x, place.y) * Cross(still.Place.x, still.Place.y) < 0;
  const float stretch = std::max(growth, 1 / growth);
  const bool isOtherSize = stretch > mostGrowth;
  if (isTurned || stretch > mostStretch || (isOtherSize && !still.IsWorthIt) ||
      (still.Room && still.PageAge != Page::The().Age()))
    Leave(still), still = {place, place}, growth = 1;
  still.Frame = m_frame;
  if (still.Reach && !IsSeen(place.at, still.Reach * growth, m_window)) return true;
  ++still.Seen;
  const Xf last = std::exchange(still.Last, place);
  still.Rested = last.at == place.at && last.x == place.x ? still.Rested + 1 : 0;

  const vec2 rest = still.Place.at - ToPixel(still.Place.at), middle = place.at - rest * growth;
  const bool isSharp = place.x == still.Place.x && Length(middle - ToPixel(middle)) <= close;
  const bool isWanted = still.Room ? !isSharp && (isOtherSize || still.Rested >= aWhile) : still.Seen >= aWhile;
  const float urgency = still.Room ? stretch : INFINITY;
  if (isWanted && still.IsWorthIt && urgency > m_wish.Urgency) m_wish = {&still, urgency, place, parts, args};
  if (!still.Room) return false;
  // On its way it lies between the pixels, a little softer. Where it comes to rest it is made anew.
  const float half = still.Picture.w / 2.f * growth;
  canvas.Quad(pen, {{half, 0}, {0, half}, isSharp ? ToPixel(middle) : middle}, still.Picture, {});
  return true;
}

void Stills::Leave(Still& still) {
  if (still.Room && still.PageAge == Page::The().Age()) m_left.push_back(*still.Room);
  still.Room.reset();
}

/// A room that another has left, or a new one. A picture that grows does not need one each time.
int Stills::FindRoom(Still& still, int size) {
  const int step = std::max(16, int(std::bit_floor(unsigned(size))) / 4);
  size = (size + step - 1) / step * step;
  if (const int age = Page::The().Age(); age != std::exchange(m_leftAge, age)) m_left.clear();
  const auto left = std::ranges::find(m_left, size, &Patch::w);
  if (left != m_left.end()) still.Room = *left, m_left.erase(left);
  return size;
}

void Stills::Make(vec2 window, const Painter& paint) {
  m_window.hi = window;
  ++m_frame;
  const auto [still, urgency, place, parts, args] = std::exchange(m_wish, {});
  if (!still) return;
  Canvas canvas;
  const auto draw = [&](const Xf& at) {
    for (const LookPart& part : parts) part.Draw(canvas, {}, at, {args, 0, 0});
  };
  draw({place.x, place.y, {}});
  float& reach = still->Reach;
  reach = 0;
  for (const Canvas::Vertex& corner : canvas.Vertices())
    reach = std::max({reach, std::abs(corner.At.x), std::abs(corner.At.y)});
  const int size = 2 * (Whole(reach) + 2);
  still->Place = place;
  still->IsWorthIt = size <= c_largest && IsWorthIt(canvas, size);
  canvas.Clear();
  if (still->Room && (!still->IsWorthIt || still->Room->w < size)) Leave(*still);
  if (!still->IsWorthIt || !IsSeen(place.at, reach, m_window)) return;
  const int room = still->Room ? still->Room->w : FindRoom(*still, size);
  // Upside down: the page counts its rows from the top.
  draw(Xf{{1, 0}, {0, -1}, vec2(room, room) * 0.5f} * Xf{place.x, place.y, place.at - ToPixel(place.at)});
  const std::vector<uint32_t> pixels = paint(canvas, room);
  if (still->Room) Page::The().Replace(*still->Room, pixels.data());
  else still->Room = Page::The().Store(room, room, pixels.data());
  if (!still->Room) return;
  const int margin = (room - size) / 2;
  still->Picture = {uint16_t(still->Room->x + margin), uint16_t(still->Room->y + margin), uint16_t(size),
                    uint16_t(size)};
  still->PageAge = Page::The().Age();
}
