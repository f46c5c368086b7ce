#pragma once

#include <functional>
#include <limits>
#include <optional>

#include "client/view/star.h"
#include "engine/draw/geometry.h"
#include "logic/world/solarsystem.h"

// What screens and views ask about the shown star system.

LogicSolarSystem* CurrentSolarSystem();
LogicHumanPlayer* LocalPlayer();
bool IsInLocalPlayersHome();

/// The colour of a player's ships and pings there. None: they keep their own.
std::optional<Colour> GetPlayerColor(int64_t playerId, int64_t allianceId, bool isBlueStarBot);

ClientSpaceBuilding* GetShipmentRelay();
void SetCurrentStarTimeModulationTarget(float val);
void ShowBomberCoverage();
void HideBomberCoverage();

/// An object of the shown star, if it is still there and of that kind.
template <class Object> Object* FindObject(int id) {
  const LogicSolarSystem* const ss = CurrentSolarSystem();
  return ss ? dynamic_cast<Object*>(ss->GetGameObjectById(id)) : nullptr;
}

/// The nearest selectable view of a kind. Of two that are equally near, the older one.
template <class View>
View* FindClosestObject(vec2 worldPos, bool allowStar, const std::function<bool(View&)>& filter = nullptr) {
  View* closest = nullptr;
  float least = std::numeric_limits<float>::max();
  if (const LogicSolarSystem* const ss = CurrentSolarSystem())
    for (const LogicGameObject& object : ss->AllObjects) {
      View* const view = ViewOf<View>(&object);
      if (!view || !view->IsSelectable || (!allowStar && dynamic_cast<ClientStar*>(view)) || (filter && !filter(*view)))
        continue;
      const float distance = Length(view->GetWorldPosition() - worldPos);
      if (distance < least) closest = view, least = distance;
    }
  return closest;
}
