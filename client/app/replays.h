#pragma once

#include <memory>

class LogicReplay;

/// Shows what was recorded, from its beginning. When it goes astray, the player returns home.
void PlayReplay(std::shared_ptr<LogicReplay> replay);
