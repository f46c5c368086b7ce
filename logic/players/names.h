#pragma once

#include <string_view>

/// A name as a player means it: without what shows nothing at its ends. One of blanks is none.
std::string_view TrimName(std::string_view name);
