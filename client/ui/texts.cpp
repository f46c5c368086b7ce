#include "client/ui/texts.h"

#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "net/client/clientutils.h"

std::string LocText(std::string_view id, const std::vector<TextArgument>& arguments) {
  std::vector<std::string> texts;
  for (const TextArgument& argument : arguments) texts.push_back(argument.Text);
  return LogicDataTables::Instance->GetLocString(id, texts);
}

std::string AmountOf(int64_t part, int64_t whole) { return Amount(part) + " / " + Amount(whole); }

std::string Decimal(double value, int digits) { return ClientUtils::getFormattedDecimal(value, digits); }

std::string HydrogenAmount(int amountFP) { return Decimal(amountFP / 10000., 1); }

static std::string WithoutLastSpace(std::string text) {
  if (text.ends_with(' ')) text.pop_back();
  return text;
}

std::string Duration(int seconds, bool condenseLongStrings, bool showEntireThing) {
  return WithoutLastSpace(ClientUtils::getFormattedTime(seconds, true, condenseLongStrings, showEntireThing));
}

std::string Age(int timestamp) {
  const int seconds = std::max(LogicTime::GetSecondsSinceTimestamp(timestamp), 0);
  return WithoutLastSpace(ClientUtils::getFormattedTime(seconds, false, true));
}

float Fraction(float part, float whole) {
  if (whole <= 0) return part > 0;
  return std::clamp(part / whole, 0.f, 1.f);
}

void Countdown(const Widget& text, int timestamp, std::string_view id) {
  const std::string time = Duration(std::max(0, LogicTime::GetSecondsUntilFutureTimestamp(timestamp)));
  text.SetText(id.empty() ? time : Loc(id, time));
}

static std::string ReplaceAll(std::string_view text, std::string_view what, std::string_view with) {
  std::string result;
  for (size_t found; (found = text.find(what)) != text.npos; text.remove_prefix(found + what.size()))
    result.append(text.substr(0, found)).append(with);
  return result.append(text);
}

std::string ReplaceColorBlock(std::string_view text, Colour colour, std::string_view mark) {
  const auto channel = [](float share) { return int(std::clamp(share, 0.f, 1.f) * 255); };
  char tag[24];
  std::snprintf(tag, sizeof tag, "<color=#%02X%02X%02X%02X>", channel(colour.r), channel(colour.g), channel(colour.b),
                channel(colour.a));
  return ReplaceAll(text, mark, tag);
}

std::string ReplaceSingleQuotesWithDoubleQuotes(std::string_view text) { return ReplaceAll(text, "''", "\""); }
