#include "client/view/find.h"

#include "client/view/sector.h"
#include "client/view/ship.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/selection.h"
#include "logic/players/humanplayer.h"

static const LogicStaticObject* GetDock(const ClientObject* view) {
  const auto* const ship = dynamic_cast<const ClientCapitalShip*>(view);
  return ship ? ship->Ship.GetDockedObject() : nullptr;
}

ClientStaticObject* GetDestination(ClientObject& view) {
  const LogicStaticObject* const dock = GetDock(&view);
  const auto selected = Selected().GetObjects();
  if (!dock || std::ranges::find(selected, dock, GetDock) != selected.end())
    return dynamic_cast<ClientStaticObject*>(&view);
  return ViewOf<ClientStaticObject>(dock);
}

ClientObject* GetObjectAtTouchPosition(vec2 pixel, bool moveDestinationOnly) {
  const LogicSolarSystem* const system = CurrentSolarSystem();
  if (!system) return nullptr;
  const vec2 point = ScreenToWorld(pixel);
  ClientObject* best = nullptr;
  int bestPriority = 0;
  float bestDistance = std::numeric_limits<float>::max();
  for (const LogicGameObject& object : system->AllObjects) {
    auto* const view = ViewOf<ClientObject>(&object);
    if (!view || !CanBeTapped(*view) || (moveDestinationOnly && !GetDestination(*view))) continue;
    const int priority = view->GetSelectionPriority();
    if (!view->BoundsContainsWorldPos(point)) continue;
    if (view == WantedObject.Get()) return moveDestinationOnly ? GetDestination(*view) : view;
    if (priority < bestPriority) continue;
    const float distance = Length(point - view->GetSelectionPosition());
    if (distance < bestDistance || priority > bestPriority)
      best = view, bestPriority = priority, bestDistance = distance;
  }
  if (best) return moveDestinationOnly ? GetDestination(*best) : best;
  // Nothing lies there. What is not explored can be selected, too.
  const LogicSector* const sector = system->HexGrid.GetSectorAtPosition(ToLogic(point));
  const LogicHumanPlayer* const player = LocalPlayer();
  return sector && player && !sector->IsVisibleByPlayer(player->Id) ? ViewOf<ClientSector>(sector) : nullptr;
}
