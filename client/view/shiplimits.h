#pragma once

#include "client/view/label.h"

/// A picture of a ship, and beside it how many of its kind may still go through a gate.
void DrawShipLimit(Canvas& canvas, Pen pen, const Look& ship, const Label& number, vec2 pixel, float unit);

/// At the scanner of white stars: how many battleships and other ships the player can still send into the running
/// match, or how long he has to wait.
class WhiteStarShipLimitsIndicator {
 public:
  void Update();
  /// Its upper edge is centred on a pixel.
  void Draw(Canvas& canvas, Pen pen, vec2 pixel, float unit) const;

 private:
  struct Limit {
    Label Number, Cooldown;
    void Set(int number, int nextAllowedTimestamp);
  };
  Limit m_battleships, m_others;
};
