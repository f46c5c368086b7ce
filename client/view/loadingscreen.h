#pragma once

#include "engine/base/spring.h"
#include "engine/ui/panel.h"

class LogicSolarSystem;

/// Covers the screen while the client logs in and while it changes the star system. A system that is handed to it shows
/// once the cover is complete.
class LoadingScreen : public Panel {
 public:
  static inline Ref<LoadingScreen> Instance;

  void ShowLoadingScreen();
  void HideLoadingScreen();
  /// In place of the progress stands what a new player has to accept. The screen stays until he has.
  void AskToAccept(std::string_view text, std::function<void()> onAccepted);
  bool IsLoadingScreenVisible() const { return m_alpha > 0; }
  /// Its picture sinks into the dark, and the star rises from it. So a frame draws only one of them.
  bool HidesStar() const { return m_alpha > Dark; }
  void DrawVeil(Canvas& canvas);
  void SetSolarSystemToLoad(std::shared_ptr<LogicSolarSystem> system);

  N View() override;
  void OnAwake() override { Instance = this; }
  void OnUpdate() override;

 private:
  static constexpr float FadeSpeed = 2, LongestFrame = 0.1f;  // a second; seconds
  static constexpr float Dark = 0.7f;                         // where it is darkest

  float GetTargetProgress() const;
  void RefreshLoadingStatus();
  void OnAccepted();

  float m_alpha = 1;
  enum { Shown, Hiding, Showing } m_state = Shown;
  float m_shownFor = 0;  // seconds, without its fades
  bool m_receivedStarData = false, m_wasSeen = false;
  std::shared_ptr<LogicSolarSystem> m_solarSystemToLoad;
  Spring m_progress;
  std::function<void()> m_onAccepted;
  Widget m_backdrop, m_name, m_progressArea, m_fillBar, m_text, m_terms, m_termsText;
};
