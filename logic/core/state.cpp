/*
 * Keeps named values in the order they were added and finds the first place where two such lists
 * part, in name, value or length.
 */
#include "logic/core/state.h"

#include <algorithm>

#include "logic/core/wire.h"

void ChecksumDebugger::addParam(const std::string& name, int value) {
  if (!m_names.insert(name).second) throw std::logic_error(Text("Key ", name, " already added to checksum"));
  m_values.emplace_back(name, value);
}

std::string ChecksumDebugger::FirstDifference(const ChecksumDebugger& other) const {
  // Stops at the end of the shorter list, so a surplus value is shown against "nothing".
  const auto [mine, theirs] = std::ranges::mismatch(m_values, other.m_values);
  if (mine == m_values.end() && theirs == other.m_values.end()) return "";
  const auto show = [](auto value, auto end) {
    return value == end ? "nothing" : Text(value->first, " = ", value->second);
  };
  return Text(show(mine, m_values.end()), " against ", show(theirs, other.m_values.end()));
}

void ChecksumDebugger::Io(Wire& a) {
  int count = int(m_values.size());
  a(count);
  for (int i = 0; i < count; ++i) {
    auto [name, value] = a.IsReading() ? std::pair<std::string, int>() : m_values[i];
    a(name, value);
    if (!a.IsReading()) continue;
    // Checked before addParam, so that bad data raises a DataError and not the logic_error meant
    // for a mistake in the program.
    if (m_names.contains(name)) throw DataError(name, " stands twice in a step's values");
    addParam(name, value);
  }
}
