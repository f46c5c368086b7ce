#pragma once

#include "engine/draw/look.h"

/// The layers of the world, as the look files name them from back to front.
struct WorldLayers {
  uint8_t Ground = FindLayer("Ground"), BackgroundStars = FindLayer("BackgroundStars"),
          HexesFilled = FindLayer("HexesFilled"), HexOutlines = FindLayer("HexOutlines"),
          SolarSystem = FindLayer("SolarSystem"), PlanetOverlays = FindLayer("PlanetOverlays"),
          Fleets = FindLayer("Fleets"), Labels = FindLayer("PlacementIndicators_Allow"),
          UI = FindLayer("UI");  // and all above
};
inline const WorldLayers& Layers() {
  static const WorldLayers layers;
  return layers;
}
