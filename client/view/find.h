#pragma once

#include <functional>
#include <limits>

#include "client/player/queries.h"
#include "client/view/star.h"

// Which view lies where in the shown star system.

/// What the tutorial asks for: a tap that hits it takes it, from any distance, whatever else lies there.
inline Ref<const ClientObject> WantedObject;
inline bool CanBeTapped(const ClientObject& view) { return view.IsSelectable || &view == WantedObject.Get(); }

/// Where the selected ships go when they are sent to it: a ship stands for its dock, unless they are there already.
ClientStaticObject* GetDestination(ClientObject& view);

/// What a tap there selects. What is not explored can be selected, too.
ClientObject* GetObjectAtTouchPosition(vec2 pixel, bool moveDestinationOnly);

/// The nearest selectable view of a kind. Of two that are equally near, the older one.
template <class View>
View* FindClosestObject(vec2 worldPos, bool allowStar, const std::function<bool(View&)>& filter = nullptr) {
  View* closest = nullptr;
  float least = std::numeric_limits<float>::max();
  if (const LogicSolarSystem* const ss = CurrentSolarSystem())
    for (const LogicGameObject& object : ss->AllObjects) {
      View* const view = ViewOf<View>(&object);
      if (!view || !CanBeTapped(*view) || (!allowStar && dynamic_cast<ClientStar*>(view)) || (filter && !filter(*view)))
        continue;
      if (view == WantedObject.Get() && view->BoundsContainsWorldPos(worldPos)) return view;
      const float distance = Length(view->GetWorldPosition() - worldPos);
      if (distance < least) closest = view, least = distance;
    }
  return closest;
}
