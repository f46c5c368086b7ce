#pragma once

#include "client/devtools/autoplay.h"
#include "client/devtools/flycamera.h"
#include "client/devtools/generators.h"
#include "engine/ui/quick.h"
#include "logic/commands/server/debug.h"

/// The menu of the game's own developers, over everything else. Five fingers open and close it, or a press into the
/// lower right corner.
class DebugMenu : public Quick {
 public:
  static inline Ref<DebugMenu> Instance;
  /// Makes it on the current stage, in programs that have it.
  static void Open();
  static bool EnableDebugMenu() { return LogicDebugCommand::ENABLE_DEBUG_COMMANDS; }
  static void AddLogLine(std::string line);

  N View() override;
  void OnAwake() override;
  void OnUpdate() override;

 private:
  enum Views { None, Commands, Log, Stats };

  void MeasureFrameRate();
  void FollowGesture();
  void ShowHead();
  void ShowChosenView();
  void OnPerformanceButtonClicked();
  void RefreshGraphicDetail() const;

  static inline std::vector<std::string> s_logLines;  // the oldest first; they outlast a reload

  Widget m_corner;
  bool m_isShown = false, m_debugTouchRegistered = false;
  Views m_view = None;
  int m_selectedCategory = -1;  // of the commands
  std::string m_stats;          // as they were when they were opened
  std::string m_objectId;       // to find
  AutoplayMenu m_autoplay;
  StarGeneratorPanel m_generator;
  Ref<FlyCamera> m_flyCamera;
  bool m_useDebugKeyShortcuts = true;
  int m_graphicsDetail = -1;  // as the player has set it

  std::string m_frameRate;
  int m_fpsCounter = 0;
  float m_fpsTimeCounter = 0;  // seconds
};
