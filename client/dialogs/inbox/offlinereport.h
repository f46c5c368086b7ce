#pragma once

#include "client/ui/dialog.h"
#include "logic/players/offlinereport.h"

/// What has happened while the player was away: once he has closed it, the server forgets it.
class OfflineReportDialog : public Dialog<OfflineReportDialog> {
 public:
  /// The server tells of a report while the game still loads. The HUD shows it when that is over.
  static inline bool IsPending = false;

  N View() override;

 protected:
  bool SlideFromLeftInLandscapeMode() const override { return false; }
  void HandleCancel() override;
};
