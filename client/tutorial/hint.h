#pragma once

#include "client/view/object.h"
#include "engine/base/spring.h"
#include "engine/ui/panel.h"

/// What the player has to touch next: a control, or an object of the star.
struct TutorialTarget {
  Widget Control;
  Ref<const ClientObject> View;
  bool IsDestination = false;  // which the player is just asked to pick

  explicit operator bool() const { return Control || View; }
};

/// A word of advice that slides in from below, or from the right on a wide screen, with a wedge of light to what it is
/// about.
class TutorialHint : public Panel {
 public:
  TutorialHint(const TutorialTarget& target, std::string_view text) : m_target(target), m_text(text) {}
  /// The new one takes the place of an older.
  static void Activate(const TutorialTarget& target, std::string_view text);
  static void Dismiss();  // it is true no longer

  N View() override;
  void OnUpdate() override;

 private:
  void UncoverSelected();
  void UpdateLine();

  const TutorialTarget m_target;
  const std::string m_text;
  Widget m_wedge;
  Spring m_slide;
  Rect m_place;
  bool m_isClosing = false, m_mayCover = false;
  float m_age = 0;  // seconds
};
