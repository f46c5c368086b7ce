#pragma once

#include <string>
#include <vector>

#include "logic/fwd.h"

/// A line of what can be told of an object: what it is, how much, and a hint.
struct InfoDialogItem {
  std::string Label, Value, Popup;
  int ResourceIconIndex = -1;  // 0 credits, 1 hydrogen, 2 crystals, 3 fragments
};

/// The lines of an object, as its view lists them. On an upgrade screen, numbers also tell how the next level changes
/// them.
class InfoRows {
 public:
  explicit InfoRows(bool showUpgrade) : ShowsUpgrade(showUpgrade) {}

  const bool ShowsUpgrade;
  std::vector<InfoDialogItem> Items;

  /// A label's hint has its id, with _DESCR behind it.
  InfoRows& Add(const std::string& labelTID, std::string value);
  InfoRows& AddWithHint(const std::string& labelTID, std::string value);
  // Of the last line
  InfoRows& Hint(std::string_view tid);
  InfoRows& Icon(int resource);

  // Values: 1 500 + 300. Before they are wrapped in a text with a place for them.
  std::string Change(int now, int next, std::string_view wrapTID = "") const;
  std::string Change(float now, float next, int digits, std::string_view wrapTID = "") const;
  std::string ChangeTime(int secondsNow, int secondsNext) const;
  std::string ChangePercent(int now, int next) const;  // 150 is x1.50
  std::string Change(const std::string& now, const std::string& next) const;  // of what is not always a number
};

std::string GetUpgradedValueDisplay(bool showUpgrade, int currentValue, int upgradedValue);
std::string GetUpgradedFloatValueDisplay(bool showUpgrade, float currentValue, float upgradedValue, int digits);
std::string GetUpgradeTimeDisplay(bool showUpgrade, int currentSeconds, int nextLevelSeconds);

std::string DistanceText(int logicUnits);
std::string SpeedText(int speed, bool isWhiteStar);
void AddProjectileDamage(const LogicProjectileData& projectile, int level, InfoRows& rows);
/// Of a value a second in normal time.
int GetValuePerHourInWhiteStar(int perSecond);
