#include "client/view/find.h"

#include "client/view/sector.h"
#include "client/view/touch/camera.h"
#include "logic/players/humanplayer.h"

ClientObject* GetObjectAtTouchPosition(vec2 pixel, bool moveDestinationOnly) {
  const LogicSolarSystem* const system = CurrentSolarSystem();
  if (!system) return nullptr;
  const vec2 point = ScreenToWorld(pixel);
  ClientObject* best = nullptr;
  int bestPriority = 0;
  float bestDistance = std::numeric_limits<float>::max();
  for (const LogicGameObject& object : system->AllObjects) {
    auto* const view = ViewOf<ClientObject>(&object);
    if (!view || !CanBeTapped(*view) || (moveDestinationOnly && !dynamic_cast<const LogicStaticObject*>(&object)))
      continue;
    const int priority = view->GetSelectionPriority();
    if (!view->BoundsContainsWorldPos(point)) continue;
    if (view == WantedObject.Get()) return view;
    if (priority < bestPriority) continue;
    const float distance = Length(point - view->GetSelectionPosition());
    if (distance < bestDistance || priority > bestPriority)
      best = view, bestPriority = priority, bestDistance = distance;
  }
  if (best) return best;
  // Nothing lies there. What is not explored can be selected, too.
  const LogicSector* const sector = system->HexGrid.GetSectorAtPosition(ToLogic(point));
  const LogicHumanPlayer* const player = LocalPlayer();
  return sector && player && !sector->IsVisibleByPlayer(player->Id) ? ViewOf<ClientSector>(sector) : nullptr;
}
