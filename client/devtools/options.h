#pragma once

#include <string_view>
#include <vector>

/// What the developers' program is told when it starts.
struct DebugOptions {
  static inline bool AutoplayMode = false;
  static inline bool OfflineMode = false;               // without a server
  static inline bool SolarSystemGeneratorTest = false;  // only offline

  static constexpr std::string_view Usage =
      "[--autoplay] [--offline [--generate-stars]] with the menu of the game's developers: five fingers, or a press "
      "into the lower right corner.";

  /// Takes its own out of the arguments, and turns the menu on.
  static void Take(std::vector<std::string_view>& arguments);
};
