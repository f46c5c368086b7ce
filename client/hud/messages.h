#pragma once

#include "engine/ui/panel.h"

/// Short messages above everything else. They rise to their place and fade.
class HUDMessageManager {
 public:
  /// The text is final. An error is red, a notification yellow.
  void AddHUDMessage(std::string_view msg, bool isError = false, bool isNotification = false);
};
