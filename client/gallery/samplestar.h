#pragma once

#include "client/view/scene.h"
#include "net/client/clientapplication.h"

/// A star system without a server: for pictures, tests and measurements. The player's id is 1.
class SampleStar {
 public:
  enum Kinds { NewHome, RichHome, BusyHome, RedStar, BlueStar, WhiteStar, Fight };
  explicit SampleStar(Kinds kind);
  static void Fill(LogicSolarSystem& system, Kinds kind, int64_t player);
  /// The planet with most Korvath around.
  static LogicVector2 FindBattlefield(const LogicSolarSystem& system);
  static LogicCapitalShip& AddBattleship(LogicSolarSystem& system, LogicVector2 at, int64_t player,
                                         std::initializer_list<const char*> modules);

  ClientApplication App;
  LogicSolarSystem& System() const { return *App.CurrentSolarSystem; }
  std::unique_ptr<StarScene> Scene;

  /// His home planet, elsewhere the middle of his ships.
  vec2 GetPlayersPlace() const;

  /// So many frames of a 60th of a second, in which the simulation runs, too.
  void Run(int frames);
  /// Where the camera is: 0.2 is near, 1 far.
  void SetZoom(float zoom);
  Camera GetCamera(vec2 screen, vec2 centre) const;

 private:
  double m_time = 0;
};
