#pragma once

#include <string_view>

/// Goes where a link in a text leads: to a page, or to a place in the game.
void OnLinkClicked(std::string_view name);
