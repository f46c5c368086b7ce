#include "client/view/info/inforows.h"

#include <cmath>
#include <cstdio>

#include "client/ui/texts.h"
#include "logic/core/datatables.h"
#include "logic/world/stardata.h"
#include "net/client/clientutils.h"

// Rows of text

InfoRows& InfoRows::Add(const std::string& labelTID, std::string value) {
  Items.push_back({.Label = Loc(labelTID), .Value = std::move(value)});
  return *this;
}

InfoRows& InfoRows::AddWithHint(const std::string& labelTID, std::string value) {
  return Add(labelTID, std::move(value)).Hint(labelTID + "_DESCR");
}

InfoRows& InfoRows::Hint(std::string_view tid) {
  Items.back().Popup = Loc(tid);
  return *this;
}

InfoRows& InfoRows::Icon(int resource) {
  Items.back().ResourceIconIndex = resource;
  return *this;
}

// Values with their change

static std::string WithChange(std::string now, bool hasChange, std::string_view sign, const std::string& change) {
  if (hasChange) now.append("<color=#fee340ff>").append(sign).append(change).append("</color>");
  return now;
}

std::string GetUpgradedValueDisplay(bool showUpgrade, int currentValue, int upgradedValue) {
  const int64_t change = int64_t(upgradedValue) - currentValue;
  return WithChange(Amount(currentValue), showUpgrade && change != 0, change > 0 ? " + " : " - ",
                    Amount(std::abs(change)));
}

std::string GetUpgradedFloatValueDisplay(bool showUpgrade, float currentValue, float upgradedValue, int digits) {
  const float change = upgradedValue - currentValue;
  return WithChange(Decimal(currentValue, digits), showUpgrade && change != 0, change > 0 ? "+" : "-",
                    Decimal(std::abs(change), digits));
}

std::string GetUpgradeTimeDisplay(bool showUpgrade, int currentSeconds, int nextLevelSeconds) {
  const int change = nextLevelSeconds - currentSeconds;
  return WithChange(Duration(currentSeconds), showUpgrade && change != 0, change > 0 ? "+" : "-",
                    Duration(std::abs(change)));
}

static std::string Wrap(std::string text, std::string_view wrapTID) {
  return wrapTID.empty() ? text : Loc(wrapTID, Tagged{std::move(text)});
}

std::string InfoRows::Change(int now, int next, std::string_view wrapTID) const {
  return Wrap(GetUpgradedValueDisplay(ShowsUpgrade, now, next), wrapTID);
}

std::string InfoRows::Change(float now, float next, int digits, std::string_view wrapTID) const {
  return Wrap(GetUpgradedFloatValueDisplay(ShowsUpgrade, now, next, digits), wrapTID);
}

std::string InfoRows::ChangeTime(int secondsNow, int secondsNext) const {
  return GetUpgradeTimeDisplay(ShowsUpgrade, secondsNow, secondsNext);
}

std::string InfoRows::ChangePercent(int now, int next) const {
  return WithChange(ClientUtils::getFormattedPct(now), ShowsUpgrade && now != next, now < next ? "+" : "-",
                    ClientUtils::getFormattedPct(std::abs(next - now)));
}

std::string InfoRows::Change(const std::string& now, const std::string& next) const {
  return WithChange(now, ShowsUpgrade && now != next, " → ", next);
}

// Units

std::string DistanceText(int logicUnits) {
  return Loc("TID_DISTANCE", ClientUtils::GetClientDisplayedRange(logicUnits));
}

int GetValuePerHourInWhiteStar(int perSecond) {
  return int(float(perSecond) * 3600 / float(LogicDataTables::Instance->GetWhiteStar()->TimeSlowdownFactor));
}

std::string SpeedText(int speed, bool isWhiteStar) {
  const int units = Globals().DistanceToClickConversionFactor;
  const float perHour =
      float(speed) * 3600 / float(LogicDataTables::Instance->GetWhiteStar()->TimeSlowdownFactor) / float(units);
  return Loc("TID_SPEED_DIST_PER_MINUTE", isWhiteStar ? int(perHour) : speed * 60 / units,
             Loc(isWhiteStar ? "TID_HOUR_ABBREVIATION" : "TID_MINUTE_UNIT"));
}
