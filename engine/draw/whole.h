#pragma once

#include <algorithm>

/// A number without its fraction, however large: damaged files hold any, and an int does not.
inline int Whole(float number) { return number == number ? int(std::clamp(number, -1e9f, 1e9f)) : 0; }
