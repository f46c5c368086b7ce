#pragma once

#include <algorithm>

/// A number without its fraction, however large: damaged files hold any, and an int does not.
inline int Whole(double number) { return number == number ? int(std::clamp(number, -1e9, 1e9)) : 0; }
