#pragma once

#include <cstdint>
#include <string>

/// 12 450, as players read it
std::string Amount(int64_t number);
