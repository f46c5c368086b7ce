#include "client/devtools/menu.h"

#include <sys/utsname.h>

#include "client/devtools/commands.h"
#include "client/devtools/inspection.h"
#include "client/devtools/options.h"
#include "client/devtools/shortcuts.h"
#include "client/ui/messages.h"
#include "client/ui/texts.h"
#include "client/view/shownstar.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/inputmanager.h"
#include "engine/ui/stage.h"
#include "logic/core/datatables.h"
#include "logic/core/version.h"
#include "logic/players/goals/goaldata.h"
#include "logic/players/humanplayer.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "net/client/clientapplication.h"

void DebugMenu::Open() {
  if (!EnableDebugMenu()) return;
  Make<DebugMenu>(Stage::The().Layer("DEBUG"));
  if (!DebugOptions::OfflineMode) return;
  ClientApplication& app = *ClientApplication::Instance;
  app.Shutdown();
  app.m_localPlayer = std::make_unique<LogicHumanPlayer>();
  app.m_localPlayer->Id = 1;
  app.m_localPlayer->NumberOfTimesNameHasChanged = 1;  // nobody asks for a name
  LogicTutorialManager& tutorial = app.m_localPlayer->TutorialManager;
  tutorial.TutorialStep = int(LogicDataTables::Instance->m_lstTutorialData.size());
  tutorial.m_lastTutorialObjectiveCompleted = LogicPlayerGoalData::MaxTutorialIdx;
}

void DebugMenu::AddLogLine(std::string line) {
  constexpr size_t maxLogLinesToMaintain = 100;
  if (!EnableDebugMenu()) return;
  if (s_logLines.size() > maxLogLinesToMaintain) s_logLines.erase(s_logLines.begin());
  s_logLines.push_back(std::move(line));
}

/// In pixels.
static vec2 GetScreenSize() { return Stage::The().Size() * Stage::The().PixelsPerUnit; }

static std::string GetDeviceModel() {
  utsname system{};
  uname(&system);
  return Text(system.sysname, " ", system.machine);
}

/// The corner takes the press that opens the menu: below, it would deselect the object whose facts are wanted.
N DebugMenu::View() { return stack(N().solid().as(m_corner), Quick::View()); }

void DebugMenu::OnAwake() {
  Instance = this;
  const vec2 screen = GetScreenSize();
  AddLogLine("Log initialized");
  AddLogLine(::Text("Device Info: ", GetDeviceModel(), " (", int(screen.x), "x", int(screen.y), ") ",
                    int(InputManager::Instance->Dpi), " DPI"));
}

void DebugMenu::OnUpdate() {
  MeasureFrameRate();
  FollowGesture();
  if (m_useDebugKeyShortcuts) RunDebugShortcuts();
  RefreshGraphicDetail();
  m_autoplay.Update();
  if (DebugOptions::SolarSystemGeneratorTest && DebugOptions::OfflineMode) m_generator.Show(*this);
  if (m_isShown) {
    const vec2 screen = GetScreenSize();
    constexpr float edge = 16;
    Area({edge, edge}, {screen.x - 2 * edge, screen.y - 2 * edge}, [&] {
      ShowHead();
      ShowChosenView();
    });
  }
  Quick::OnUpdate();
}

void DebugMenu::MeasureFrameRate() {
  ++m_fpsCounter;
  m_fpsTimeCounter += Clock::The().Dt;
  if (m_fpsTimeCounter < 1) return;
  const float rate = float(std::exchange(m_fpsCounter, 0)) / std::exchange(m_fpsTimeCounter, 0.f);
  const char* const colour = rate > 55 ? "GreenPreset" : rate > 25 ? "YellowPreset" : "RedPreset";
  char text[40];
  std::snprintf(text, sizeof text, "<color>FPS: %.1f</color>", double(rate));
  m_frameRate = ReplaceColorBlock(text, FindColour(colour));
}

/// However long the fingers stay, it opens or closes once.
void DebugMenu::FollowGesture() {
  constexpr float corner = 30;  // pixels
  const float units = corner / Stage::The().PixelsPerUnit;
  m_corner.SetPlace({{1, 0}, {1, 0}, {1, 0}, {}, {units, units}});
  const auto touches = Stage::The().Touches();
  const auto isInCorner = [](vec2 at) { return at.x > GetScreenSize().x - corner && at.y < corner; };
  const bool isGesture =
      touches.size() > 4 || (touches.size() == 1 && isInCorner(touches[0]->At * Stage::The().PixelsPerUnit));
  if (touches.empty()) m_debugTouchRegistered = false;
  else if (isGesture && !std::exchange(m_debugTouchRegistered, true)) m_isShown = !m_isShown;
}

void DebugMenu::ShowHead() {
  Text(::Text(m_frameRate, "   Build ", LogicVersion::MAJOR, ".", LogicVersion::MINOR, ".",
              LogicVersion::CLIENT_REVISION, " [", ClientApplication::Instance->DEBUG_GetServerConnectedTo(), "]"),
       Trust::Ours);
  Lines([&] {
    const auto toggle = [&](std::string_view name, Views view) {
      if (Button(name)) m_view = m_view == view ? None : view;
    };
    toggle("Commands", Commands);
    toggle("Log", Log);
    if (Button("Stats")) m_view = m_view == Stats ? None : Stats, m_stats = GetStatsText();
    if (Button("Graphics Detail")) OnPerformanceButtonClicked();
    if (Button(m_useDebugKeyShortcuts ? "Debug Keys: ON" : "Debug Keys: OFF"))
      m_useDebugKeyShortcuts = !m_useDebugKeyShortcuts;
    if (Button(m_flyCamera ? "Free Camera: ON" : "Free Camera: OFF")) {
      if (m_flyCamera) Destroy(m_flyCamera->Root);
      else m_flyCamera = Make<FlyCamera>(Root);
    }
  });
  if (DebugOptions::AutoplayMode) m_autoplay.Show(*this);
  ShowSearch(*this, m_objectId);
}

void DebugMenu::ShowChosenView() {
  switch (m_view) {
    case Commands: return ShowDebugCommands(*this, m_selectedCategory);
    case Log:
      for (const std::string& line : s_logLines) Text(line);
      break;
    case Stats: Text(m_stats); break;
    case None: break;
  }
  ShowFacts(*this);
}

// Graphics detail

void DebugMenu::OnPerformanceButtonClicked() {
  constexpr const char* names[] = {"Low", "Medium", "High", "Very High"};
  m_graphicsDetail = (m_graphicsDetail + 1) % int(std::size(names));
  AddHUDMessage(::Text("Graphics Detail: ", names[m_graphicsDetail]));
}

/// The game sets the player's choice in each frame, and this comes later.
void DebugMenu::RefreshGraphicDetail() const {
  if (m_graphicsDetail == -1) return;
  if (const auto& scene = ShownStar::Instance->Scene) scene->HasBackgroundStars = m_graphicsDetail > 0;
  SolarSystemCamera::Instance->HasBlur = m_graphicsDetail > 1;
}
