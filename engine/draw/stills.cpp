#include "engine/draw/stills.h"

#include <bit>
#include <ranges>
#include <string_view>
#include <utility>

#include "engine/draw/whole.h"

static constexpr int c_largest = 1024;  // pixels across
static constexpr int c_sheet = 256;     // for all that are made at once, but for a large one
static constexpr size_t c_most = 500;
static constexpr int c_aWhile = 3;            // frames
static constexpr float c_mostGrowth = 1.08f;  // until it would look soft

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

/// A picture that grows does not need another room each time, and of small ones all rooms serve others.
static int RoundUp(int size) {
  if (size <= c_sheet / 2) return std::max(32, int(std::bit_ceil(unsigned(size))));
  const int step = int(std::bit_floor(unsigned(size))) / 4;
  return (size + step - 1) / step * step;
}

static void DrawParts(Canvas& canvas, const Xf& place, std::span<const LookPart> parts, const LookArgs& args) {
  for (const LookPart& part : parts) part.Draw(canvas, {}, place, {args, args.age, 0});
}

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

/// How many pixels the picture takes across, and whether it is worth it.
static std::pair<int, bool> Measure(const Xf& place, std::span<const LookPart> parts, const LookArgs& args) {
  Canvas canvas;
  DrawParts(canvas, {place.x, place.y, {}}, parts, args);
  float reach = 0;
  for (const Canvas::Vertex& corner : canvas.Vertices())
    reach = std::max({reach, std::abs(corner.At.x), std::abs(corner.At.y)});
  const int size = 2 * (Whole(reach) + 2);
  const int largest = parts[0].IsSlow ? c_sheet / 2 : c_largest;  // many of them are seen at once
  return {size, size <= largest && IsWorthIt(canvas, size)};
}

static float GetStretch(float growth) { return std::max(growth, 1 / growth); }

/// The picture of these parts. One that is turned, or stretched too much, begins anew.
Stills::Still& Stills::Find(const Xf& place, std::span<const LookPart> parts, const LookArgs& args) {
  constexpr float mostStretch = 1.5f;  // until all can see it
  if (m_stills.size() > c_most) {
    for (auto& [key, old] : m_stills) Leave(old);
    m_stills.clear(), m_wishes.clear();
  }
  uint64_t key = GetKey(parts, args);
  while (m_frame > 0 && m_stills[key].Frame == m_frame) ++key;  // the same stands in several places, each for itself
  Still& still = m_stills[key];
  const float growth = place.Scale() / still.Place.Scale(), stretch = GetStretch(growth);
  const bool isTurned = Length(place.x - still.Place.x * growth) > 1e-5f * place.Scale() ||
                        Cross(place.x, place.y) * Cross(still.Place.x, still.Place.y) < 0;
  const bool isGone = still.Room && still.PageAge != Page::The().Age();
  if (isTurned || isGone || stretch > mostStretch || (stretch > c_mostGrowth && !still.IsWorthIt))
    Leave(still), still = {place, place};
  still.Frame = m_frame;
  return still;
}

bool Stills::IsWanted(const Still& still, float growth, bool isSharp, bool isOld) const {
  if (!still.IsWorthIt || m_frame == 0) return false;
  if (!still.Room) return still.Seen >= c_aWhile;
  return isOld || (!isSharp && (GetStretch(growth) > c_mostGrowth || still.Rested >= c_aWhile));
}

bool Stills::Draw(Canvas& canvas, Pen pen, const Xf& place, std::span<const LookPart> parts, const LookArgs& args,
                  bool isSlow) {
  constexpr float close = 1 / 16.f;  // of a pixel
  if (pen.layer == 0) return false;  // the ground is kept anyway
  if (canvas.IsTilted(pen.layer)) return false;  // its size differs from end to end
  Still& still = Find(place, parts, args);
  const float growth = place.Scale() / still.Place.Scale();
  if (still.Reach && !IsSeen(place.at, still.Reach * growth, m_window)) return true;
  ++still.Seen;
  const Xf last = std::exchange(still.Last, place);
  still.Rested = last.at == place.at && last.x == place.x ? still.Rested + 1 : 0;
  if (isSlow && still.Rested >= c_aWhile) {
    Leave(still);
    return false;
  }

  const vec2 rest = still.Place.at - ToPixel(still.Place.at), middle = place.at - rest * growth;
  const bool isSharp = place.x == still.Place.x && Length(middle - ToPixel(middle)) <= close;
  if (IsWanted(still, growth, isSharp, isSlow && still.Age != args.age))
    m_wishes.push_back({&still, still.Room ? GetStretch(growth) : INFINITY, place, parts, args});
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

/// Puts a picture into the middle of its old room, of one that another has left, or of a new one.
void Stills::Keep(Still& still, int size, int room, const uint32_t* pixels) {
  const int age = Page::The().Age();
  if (still.Room && (still.Room->w != room || still.PageAge != age)) Leave(still);
  if (age != std::exchange(m_leftAge, age)) m_left.clear();
  const auto left = std::ranges::find(m_left, room, &Patch::w);
  if (!still.Room && left != m_left.end()) still.Room = *left, m_left.erase(left);
  if (still.Room) Page::The().Replace(*still.Room, pixels);
  else still.Room = Page::The().Store(room, room, pixels);
  if (!still.Room) return;
  const int margin = (room - size) / 2;
  still.Picture = {uint16_t(still.Room->x + margin), uint16_t(still.Room->y + margin), uint16_t(size), uint16_t(size)};
  still.PageAge = age;
}

static std::vector<uint32_t> Cut(const std::vector<uint32_t>& sheet, int across, int x, int y, int size) {
  std::vector<uint32_t> pixels;
  pixels.reserve(size_t(size) * size);
  for (int row = y; row < y + size; ++row) {
    const auto from = sheet.begin() + row * across + x;
    pixels.insert(pixels.end(), from, from + size);
  }
  return pixels;
}

void Stills::Make(vec2 window, const Painter& paint) {
  constexpr int most = 16;
  struct Cell {
    Still* For;
    int Size, Room, X, Y;
  };
  m_window.hi = window;
  ++m_frame;
  std::vector<Wish> wishes = std::exchange(m_wishes, {});
  std::ranges::sort(wishes, std::greater(), &Wish::Urgency);
  Canvas canvas;
  std::vector<Cell> cells;
  int x = 0, y = 0, height = 0, across = 0;
  for (const Wish& wish : std::views::take(wishes, most)) {
    const auto& [still, urgency, place, parts, args] = wish;
    const auto [size, isWorthIt] = Measure(place, parts, args);
    const auto fits = [&](const Patch& patch) { return patch.w >= size && patch.w < 2 * size; };
    const auto left = std::ranges::find_if(m_left, fits);
    const int room = still->Room && fits(*still->Room) ? still->Room->w
                     : left != m_left.end()            ? left->w
                                                       : RoundUp(size);
    if (!isWorthIt || !IsSeen(place.at, float(size) / 2, m_window)) {
      Leave(*still);
      still->Place = place, still->Reach = float(size) / 2, still->IsWorthIt = isWorthIt;
      continue;
    }
    if (x + room > c_sheet) x = 0, y = height;
    if (y + room > c_sheet && !cells.empty()) break;
    still->Place = place, still->Age = args.age, still->Reach = float(size) / 2;
    // Upside down: the page counts its rows from the top.
    const vec2 middle = vec2(x, y) + vec2(room, room) * 0.5f;
    DrawParts(canvas, Xf{{1, 0}, {0, -1}, middle} * Xf{place.x, place.y, place.at - ToPixel(place.at)}, parts, args);
    cells.push_back({still, size, room, x, y});
    x += room, height = std::max(height, y + room), across = std::max({across, x, height});
  }
  if (cells.empty()) return;
  const std::vector<uint32_t> all = paint(canvas, across);
  if (cells.size() == 1) return Keep(*cells[0].For, cells[0].Size, across, all.data());  // a large one takes megabytes
  for (const auto& [still, size, room, left, low] : cells)
    Keep(*still, size, room, Cut(all, across, left, low, room).data());
}
