#include "net/client/clientutils.h"

#include "logic/core/datatables.h"
#include "logic/world/staticobject.h"

static std::string GetAbbreviation(std::string_view unit) {
  return LogicDataTables::Instance->GetLocString(Text("TID_", unit, "_ABBREVIATION"));
}

int ClientUtils::GetClientDisplayedRange(int rangeInLogicUnits) {
  return rangeInLogicUnits / Globals().DistanceToClickConversionFactor;
}

int ClientUtils::GetClientDisplayDistanceBetweenSolarSystemObjects(const LogicGameObject* o1, uint8_t dockAngle1,
                                                                   const LogicStaticObject* o2, uint8_t dockAngle2) {
  if (!o1 || !o2) return 0;
  const auto* standing = dynamic_cast<const LogicStaticObject*>(o1);
  const LogicVector2 start = standing ? standing->GetDockPosition(dockAngle1) : o1->GetPosition();
  return GetClientDisplayedRange(LogicVector2::distance(start, o2->GetDockPosition(dockAngle2)));
}

std::string ClientUtils::getFormattedDecimal(double value, int digits) {
  char buffer[64];
  std::snprintf(buffer, sizeof buffer, "%.*f", digits, value);
  std::string text = buffer;
  if (const size_t point = text.find('.'); point != text.npos)
    text.replace(point, 1, LogicDataTables::Instance->GetLocString("TID_DECIMAL_POINT"));
  return text;
}

std::string ClientUtils::getFormattedPct(int pct) { return "x" + getFormattedDecimal(pct / 100.0, 2); }

std::string ClientUtils::getFormattedHours(int seconds) { return Text(seconds / 3600, GetAbbreviation("HOUR")); }

std::string ClientUtils::getFormattedTime(int seconds, bool showSeconds, bool condenseLongStrings,
                                          bool showEntireThing) {
  const int days = seconds / 86400, hours = seconds % 86400 / 3600, minutes = seconds % 3600 / 60, rest = seconds % 60;
  const std::string lastPart = Text(rest, GetAbbreviation("SECOND"));
  const auto part = [](int amount, std::string_view unit) {  // not every language writes a space after it
    return LogicDataTables::Instance->GetLocString("TID_TIME_PART", {Text(amount, GetAbbreviation(unit))});
  };
  std::string text;
  bool showAll = false;  // what follows a shown part
  if (days > 0) {
    text += part(days, "DAY");
    showAll = showEntireThing;
  }
  if ((showAll || hours > 0) && !(days >= 3 && condenseLongStrings)) {
    text += part(hours, "HOUR");
    showAll = showEntireThing;
  }
  if ((showAll || minutes > 0) && !(days > 0 && condenseLongStrings)) {
    text += part(minutes, "MINUTE");
    if (showEntireThing) return text + lastPart;
  } else if (showAll) {
    return text + lastPart;
  }
  if (days == 0 && hours == 0 && showSeconds && (rest != 0 || minutes == 0)) text += lastPart;
  return text;
}
