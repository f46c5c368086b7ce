/*
 * Splits a number's digits into threes from the right; -123 gets no gap after its minus.
 */
#include "logic/core/amount.h"

std::string Amount(int64_t number) {
  std::string digits = std::to_string(number);
  const int first = number < 0;
  for (int i = int(digits.size()) - 3; i > first; i -= 3)
    digits.insert(size_t(i), "\u00A0");  // lines do not break there
  return digits;
}
