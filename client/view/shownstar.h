#pragma once

#include <utility>

#include "client/view/listener.h"
#include "client/view/scene.h"

/// The star system on the screen: how it comes there, and what comes and goes in it.
class ShownStar {
 public:
  ShownStar();
  ~ShownStar() { Instance = nullptr; }
  static inline ShownStar* Instance = nullptr;

  std::unique_ptr<StarScene> Scene;
  bool IsCurrentSystemShown() const;

  /// The loading screen hides the change. Without one, it shows at once.
  void ShowWhenReady(std::shared_ptr<LogicSolarSystem> system);
  /// The new views are made in the next frame, so that the loading screen can say so.
  void LoadSolarSystem(std::shared_ptr<LogicSolarSystem> system);
  bool TakeLoaded() { return std::exchange(m_mustShowScene, false); }
  void BuildScene();
  void UpdateScene() const;  // as the camera sees it
  void LoadSolarSystemInstantlyForTimeMachine(std::shared_ptr<LogicSolarSystem> newState);
  void ReturnHomeFromFailedSystem();

  void OnObjectAdded(LogicGameObject& object);
  void OnObjectDestroyed(LogicGameObject& object);

 private:
  void PlayEndOf(const ClientObject& view, const LogicGameObject& object);

  ClientSolarSystemListener m_listener;
  bool m_mustShowScene = false, m_returnsFromFailedSystem = false;
};

/// With what is heard, and where the player looks.
void SaveSettings();
