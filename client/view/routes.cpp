#include "client/view/routes.h"

#include <utility>

#include "base/clock.h"
#include "client/ui/screen.h"
#include "client/view/layers.h"
#include "engine/draw/look.h"

static const Input s_len("len"), s_spot("spot"), s_blink("blink");

/// The part of a line, from 0 to 1, that may be on the screen. Empty when it ends before it begins.
static std::pair<float, float> FindVisible(vec2 from, vec2 way, vec2 screen) {
  constexpr float margin = 20;
  float begin = 0, end = 1;
  const auto cut = [&](float start, float length, float size) {
    if (length == 0) {
      if (start < -margin || start > size + margin) end = -1;
      return;
    }
    const float a = (-margin - start) / length, b = (size + margin - start) / length;
    begin = std::max(begin, std::min(a, b)), end = std::min(end, std::max(a, b));
  };
  cut(from.x, way.x, screen.x);
  cut(from.y, way.y, screen.y);
  return {begin, end};
}

void DrawRoute(Canvas& canvas, const Xf& toScreen, vec2 from, vec2 to, Colour tint, float spot, bool blink) {
  static const Look* const look = FindLook("RouteSegmentTemplate");
  const float marker = 24 * PixelsPerUnit;  // pixels from one to the next
  const vec2 start = toScreen(from), end = toScreen(to), way = end - start;
  const float markers = Length(way) / marker;
  const auto [first, last] = FindVisible(start, way, ScreenSize);
  if (markers < 0.5f || last <= first) return;
  const float skipped = std::floor((1 - last) * markers);  // beyond the end that shows
  const float degrees = GetTurnAlong(way);
  LookArgs args;
  args.age = Clock::The().Now;
  args.tint[0] = tint;
  args.alpha = tint.a;
  args.tint[0].a = 1;
  args.Set(s_len, (1 - first) * markers - skipped).Set(s_blink, blink);
  args.Set(s_spot, spot < 0 ? -100 : (1 - spot) * markers - skipped);
  look->Draw(canvas, {Layers().PlanetOverlays}, Xf::At(end - way * (skipped / markers), marker, degrees), args);
}

void DrawTime(Canvas& canvas, const Xf& toScreen, vec2 from, vec2 to, const Label& time, Colour tint, float share) {
  const float height = 30 * PixelsPerUnit;
  const vec2 way = toScreen(to) - toScreen(from);
  const float length = Length(way);
  if (time.IsEmpty() || length < height) return;
  const vec2 up = vec2{-way.y, way.x} * ((way.x < 0 ? -1 : 1) / length);
  const float away = (std::abs(up.x) * time.GetWidth(height) + up.y * height) / 2 + height * 0.6f;
  tint.a = std::min(tint.a * 3, 1.f);
  time.Draw(canvas, {Layers().Labels}, toScreen(Mix(from, to, share)) + up * away + vec2{0, height / 2}, height, tint);
}

void RouteLines::Update(vec2 start, std::vector<Stop> stops, bool blinkNew) {
  const float dt = Clock::The().Dt;
  m_blink.resize(stops.size(), blinkNew ? 1 : 0);
  for (float& seconds : m_blink) seconds = std::max(seconds - dt, 0.f);
  m_labels.resize(stops.size());
  for (size_t i = 0; i < stops.size(); ++i) m_labels[i].SetText(stops[i].Time);
  m_start = start;
  m_stops = std::move(stops);
  float length = 0;
  for (const Stop& stop : m_stops) length += Length(stop.At - std::exchange(start, stop.At));
  if ((m_light += dt) > length) m_light = -LightPause;
}

void RouteLines::Draw(Canvas& canvas, const Xf& toScreen, Colour first, Colour rest, size_t numFirst) const {
  if (m_stops.empty()) return;
  static const Look* const destination = FindLook("RouteDestinationIndicatorTemplate");
  float light = m_light;
  vec2 from = m_start;
  for (size_t i = 0; i < m_stops.size(); ++i) {
    const vec2 to = m_stops[i].At;
    const float length = Length(to - from);
    const float spot = light >= 0 && light < length ? light / length : -1;
    const Colour tint = i < numFirst ? first : rest;
    DrawRoute(canvas, toScreen, from, to, tint, spot, m_blink[i] > 0);
    DrawTime(canvas, toScreen, from, to, m_labels[i], tint, TimesAt);
    light -= length;
    from = to;
  }
  LookArgs args;
  args.tint[0] = rest;
  args.tint[0].a = 1;
  args.alpha = rest.a * 1.6f;
  destination->Draw(canvas, {Layers().PlanetOverlays, 1}, Xf::At(toScreen(from), 36 * PixelsPerUnit), args);
}
