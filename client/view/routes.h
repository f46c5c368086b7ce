#pragma once

#include <vector>

#include "client/view/label.h"

/// The way before a ship or a rocket: a line of markers to each stop. From time to time a light runs along all of it.
class RouteLines {
 public:
  struct Stop {
    vec2 At;
    std::string Time;  // until it is there, or empty
  };

  float TimesAt = 0.5f;  // how far along each line its time stands

  /// Where it is and the stops before it. New ones blink for a moment when the player has just ordered them.
  void Update(vec2 start, std::vector<Stop> stops, bool blinkNew);
  /// The first lines may have a colour of their own.
  void Draw(Canvas& canvas, const Xf& toScreen, Colour first, Colour rest, size_t numFirst = 1) const;

 private:
  static constexpr float LightPause = 3;  // it waits as long as that many world units take

  vec2 m_start;
  std::vector<Stop> m_stops;
  std::vector<Label> m_labels;
  std::vector<float> m_blink;   // seconds left, by line
  float m_light = -LightPause;  // how far along the way it is, in world units
};

/// Beside a way, somewhere between its ends.
void DrawTime(Canvas& canvas, const Xf& toScreen, vec2 from, vec2 to, const Label& time, Colour tint,
              float share = 0.5f);

/// A straight line of markers, as wide on the screen at every distance. spot: where a light is, from 0 to 1 on the way.
void DrawRoute(Canvas& canvas, const Xf& toScreen, vec2 from, vec2 to, Colour tint, float spot = -1,
               bool blink = false);
