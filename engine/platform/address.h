#pragma once

#include <string>

/// Shows a page in the player's browser, or starts a letter. Only http, https and mailto; false for all else.
bool OpenAddress(const std::string& address);
