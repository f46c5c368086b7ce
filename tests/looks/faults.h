#pragma once

#include <string>
#include <vector>

inline std::vector<std::string> g_faults;  // that the log told while looks and sounds were read
