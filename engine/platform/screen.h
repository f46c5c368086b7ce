#pragma once

#include "engine/ui/widget.h"

/// A screen with sample data, for the check of all screens and for pictures of them. It joins by one line in its own
/// file: static const Screen s_trade{"trade", [](Widget at) { Make<TradeDialog>(at); }};
struct Screen {
  Screen(std::string_view name, std::function<void(Widget at)> open);
  static const std::vector<const Screen*>& All();

  std::string Name;
  std::function<void(Widget at)> Open;

  /// Opens it in a window that then takes one size after the other, and tells what a player would take for a mistake,
  /// or what it wrote to the log. Empty: all is well.
  std::string FindFault(const std::vector<vec2>& sizes) const;
};

/// Writes a picture of each screen, upright and wide, into a folder.
void SaveScreens(const std::string& folder);
