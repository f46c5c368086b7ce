#pragma once

/// Whether the player's alliance looks for a white star, as the server has last told.
inline bool IsSearchingForWhiteStar = false;
