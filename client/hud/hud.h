#pragma once

#include "client/ui/dialog.h"
#include "client/view/fwd.h"

/// What lies over the star system. It turns taps on the world into selections and picks, and open dialogs follow what
/// is selected.
class HUD : public Panel {
 public:
  static inline Ref<HUD> Instance;

  N View() override;
  void OnAwake() override { Instance = this; }
  void OnUpdate() override;

  void SetHUDAlpha(float alpha) { m_hudAlpha = alpha; }
  float GetHUDAlpha() const { return m_hudAlpha; }
  void _OnSelectedObjectChanged();
  /// Brings out what is selected, and where it is sent, if a part of the screen covers them.
  void UncoverSelected(const Rect& cover) const;

  // Taps on the world, in pixels
  void OnBackgroundClicked(vec2 pixel);
  void OnRightMouseClick(vec2 pixel);
  /// A hard press shows an object's information while it lasts.
  void EnterQuickInfoMode(vec2 pixel);
  void ExitQuickInfoMode(bool promoteQuickInfoDialogToOpenDialog);

 private:
  void SelectObjectAt(vec2 pixel);
  bool CheckForDoubleTap(vec2 pixel, ClientObject* object);
  void UncoverSelected();
  void CheckForChangeNameDialog();
  void CheckForOfflineReport();

  float m_hudAlpha = 1;
  float m_timeToAskForName = 0;

  /// One that may become a double one.
  struct Tap {
    double Time = -1;
    vec2 Pixel;
    bool IsFollowedBy(vec2 pixel) const;
  };
  Tap m_lastTap, m_lastPick;  // the second chose a place for what was selected
  Ref<ClientObject> m_lastObjectTappedOn;

  Rect m_barPlace;  // of what is selected
  bool m_mayBeCovered = false;
};
