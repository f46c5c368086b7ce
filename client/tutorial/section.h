#pragma once

#include "engine/base/spring.h"
#include "engine/ui/panel.h"

/// The panel of the tutorial: the step, what is to be done now, and on request more of it, with the reward. While the
/// player waits, it is closed and tells for what, and opens again by itself, but not while a list hangs beside it. A
/// tap or a finger closes and opens it, too.
class TutorialSection : public Panel {
 public:
  static inline Ref<TutorialSection> Instance;

  void SetStep(std::string_view title, std::string_view details, int credits, int hydrogen);
  void SetAction(std::string_view action);
  std::string_view GetAction() const { return m_action.GetText(); }
  void SetWait(std::string_view wait);  // what goes on meanwhile, when there is nothing to do
  /// A player who closed it by hand keeps it closed until this changes.
  void SetSuggestedOpenState(bool open);
  void CloseForActionComplete();  // the player has done something: what comes next shows a moment later
  bool IsOpenAndShowing() const { return !m_closed && m_closeForActionTimeout <= 0; }
  float GetOpenHeight() const;  // whether it is open or not, but without what it tells on request

  N View() override;
  void OnAwake() override { Instance = this; }
  void OnUpdate() override;

 private:
  void SetClosed(bool closed, bool playOpenSound);
  bool IsPlaceTaken() const;
  void EndDrag();
  void Slide();

  static constexpr float AnimateTime = 0.15f, Width = 928, LeastWidth = 600, Gap = 12;

  Widget m_title, m_wait, m_drawer, m_body, m_action, m_info, m_more, m_details, m_rewards, m_credits, m_hydrogen,
      m_arrow;
  bool m_closed = true, m_oldSuggestedOpenState = false;
  float m_closeForActionTimeout = 0, m_reopenTimer = 0;  // seconds

  Spring m_slide;  // how far it is open, in units
  bool m_isDragging = false;
};
