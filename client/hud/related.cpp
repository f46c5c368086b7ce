#include "client/hud/related.h"

#include "client/player/queries.h"
#include "client/view/object.h"
#include "logic/ships/capitalship.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/moon.h"
#include "logic/world/planet.h"
#include "logic/world/spacebuilding.h"

static bool IsRelated(const LogicCapitalShip& ship, const LogicCapitalShip& other) {
  if (CurrentSolarSystem()->IsWhiteStar()) return ship.m_sector && ship.m_sector == other.m_sector;
  return ship.OwnerPlayerId == other.OwnerPlayerId && ship.m_data == other.m_data;
}

/// The planet to which it belongs, if any.
static int GetPlanetId(const LogicStaticObject& object) {
  if (const auto* const moon = dynamic_cast<const LogicMoon*>(&object)) return moon->m_orbitingPlanetId;
  return dynamic_cast<const LogicPlanet*>(&object) ? object.ObjectID : -1;
}

template <class Kind> static bool AreBoth(const LogicStaticObject& a, const LogicStaticObject& b) {
  return dynamic_cast<const Kind*>(&a) && dynamic_cast<const Kind*>(&b);
}

static bool IsRelated(const LogicStaticObject& object, const LogicStaticObject& other) {
  const LogicHexGridMap& grid = CurrentSolarSystem()->HexGrid;
  const LogicSector* const sector = grid.GetSectorAtPosition(object.GetPosition());
  if (!sector || grid.GetSectorAtPosition(other.GetPosition()) != sector) return false;
  if (const int planet = GetPlanetId(object); planet != -1) return GetPlanetId(other) == planet;
  return AreBoth<LogicAsteroidField>(object, other) || AreBoth<LogicSpaceBuilding>(object, other);
}

std::vector<ClientObject*> FindRelated(const ClientObject& object) {
  std::vector<ClientObject*> related;
  const auto add = [&](const auto* selected, const auto& candidates) {
    if (!selected) return;
    for (const auto& candidate : candidates)
      if (auto* const view = ViewOf<ClientObject>(&candidate))
        if (view->IsSelectable && IsRelated(*selected, candidate)) related.push_back(view);
  };
  const LogicSolarSystem& system = *CurrentSolarSystem();
  add(dynamic_cast<const LogicCapitalShip*>(object.Object), system.SortedShips);
  add(dynamic_cast<const LogicStaticObject*>(object.Object), system.SortedStaticObjects);
  std::ranges::stable_sort(related, {}, [](const ClientObject* view) { return view->GetSelectionPosition().x; });
  return related;
}
