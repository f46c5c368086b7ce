#pragma once

#include <cstdint>
#include <string>

class LogicGameObject;
class LogicStaticObject;

/// Numbers as every screen shows them.
struct ClientUtils {
  /// Distances are shown in clicks.
  static int GetClientDisplayedRange(int rangeInLogicUnits);
  /// Between the dock points of what stands, and the places of what flies.
  static int GetClientDisplayDistanceBetweenSolarSystemObjects(const LogicGameObject* o1, uint8_t dockAngle1,
                                                               const LogicStaticObject* o2, uint8_t dockAngle2);

  static std::string getFormattedDecimal(double value, int digits);  // 2.5, in German 2,5
  static std::string getFormattedPct(int pct);                       // 150 is x1.50
  static std::string getFormattedHours(int seconds);
  /// Days, hours, minutes and seconds, as far as there are any. Condensed, three days and more go without hours and a
  /// day without minutes; entire, the smaller parts stay even when they are 0.
  static std::string getFormattedTime(int seconds, bool showSeconds, bool condenseLongStrings = false,
                                      bool showEntireThing = false);
};
