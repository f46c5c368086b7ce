#pragma once

#include <vector>

#include "client/view/fwd.h"

/// What a player goes through beside a selected object, from left to right: his other ships of that kind, a planet's
/// moons, the other buildings of the sector. The object itself is among them.
std::vector<ClientObject*> FindRelated(const ClientObject& object);
