#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/draw/geometry.h"

// What other companies and other devices do for a game. A desktop has only the Display: the others answer that
// they are not available, or do nothing. A test puts its own in place: TheOnly<GamesService>() = &fake.

/// The one service of a kind.
template <class Service> Service*& TheOnly() {
  static Service s_none;
  static Service* s_current = &s_none;
  return s_current;
}

/// Knows the player by a name that other devices share, and shows achievements.
class GamesService {
 public:
  virtual ~GamesService() = default;
  virtual bool IsAvailable() const { return false; }
  virtual bool IsSignedIn() const { return false; }
  virtual std::string GetId() const { return ""; }
  virtual std::string GetName() const { return ""; }
  virtual void SignIn(std::function<void()> whenDone) { whenDone(); }  // which may come from another thread
  virtual void SignOut() {}
  virtual void ReportAchievement(const std::string& /*id*/, double /*percent*/) {}
  virtual void ShowAchievements() {}
};

/// Brings messages while the game is closed.
class PushService {
 public:
  virtual ~PushService() = default;
  /// The token names this device to the server. It may come from another thread, and is never logged.
  virtual void Subscribe(std::function<void(const std::string& token)> /*whenKnown*/) {}
};

/// Counts what players do, for those who advertise the game.
class AnalyticsService {
 public:
  virtual ~AnalyticsService() = default;
  virtual void Start(const std::string& /*key*/, const std::string& /*application*/) {}
  virtual void Send(const std::string& /*event*/, const std::map<std::string, std::string>& /*values*/) {}
  /// Asks for the page on which a player manages what is known of him: its address, or an error to show. Neither when
  /// nothing is known.
  virtual void FindPersonalDataPage(std::function<void(const std::string& address, const std::string& error)> answer) {
    answer("", "");
  }
};

/// Sells the game on a computer, and vouches for the player.
class StoreService {
 public:
  virtual ~StoreService() = default;
  virtual bool IsRunning() const { return false; }
};

/// A screen on which the game can have several sizes. A phone's offers none, but can be turned.
class Display {
 public:
  struct Mode {
    int Width, Height, Rate;  // pictures a second
    bool HasSizeOf(const Mode& other) const { return Width == other.Width && Height == other.Height; }
  };

  virtual ~Display() = default;
  virtual std::vector<Mode> Modes() const { return {}; }  // in the screen's own order
  virtual Mode GetMode() const { return {}; }
  virtual void SetMode(const Mode& /*mode*/) {}
  virtual bool IsMaximised() const { return false; }
  virtual void SetPortrait(bool /*isPortrait*/) {}

  vec2 CursorMoved;  // in this frame
  /// A locked cursor is not seen and touches nothing, but its ways have no end.
  virtual void LockCursor(bool /*isLocked*/) {}
  virtual bool IsCursorLocked() const { return false; }
};

/// What only some devices can do.
class Device {
 public:
  virtual ~Device() = default;
  virtual float GetKeyboardHeight() const { return 0; }  // of one on the screen, in pixels
};
