#pragma once

#include <string>
#include <string_view>

/// The name by which the game data and the server know the device's language, from its code: de is german.
std::string GetAppLocale(std::string_view languageCode);
