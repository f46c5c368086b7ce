#include "client/ui/screen.h"
#include "client/view/scene.h"
#include "client/view/ship.h"
#include "logic/core/datatables.h"
#include "logic/world/solarsystem.h"

namespace {

/// Ships that fly on one spot.
struct ClumpedShips {
  vec2 Centre;  // where the first one is
  std::vector<ClientCapitalShip*> Ships;
};

void AddToClump(std::vector<ClumpedShips>& clumps, ClientCapitalShip& ship) {
  const float size = float(Globals().SeparationClampSize) / 100;
  const vec2 place = ToWorld(ship.Ship.GetPosition());
  auto clump = std::ranges::find_if(clumps, [&](const auto& c) { return Length(c.Centre - place) < size; });
  if (clump == clumps.end()) clump = clumps.insert(clump, {place, {}});
  clump->Ships.push_back(&ship);
}

/// On a circle, each at a distance of its own.
void Spread(const ClumpedShips& clump, float modifier) {
  const size_t count = clump.Ships.size();
  if (count < 2) return;
  for (size_t i = 0; i < count; ++i) {
    const int scatter = int(uint32_t(clump.Ships[i]->Ship.ObjectID) * 1621) % 100;
    const float distance = Mix(float(Globals().SeparationMinDistance), float(Globals().SeparationMaxDistance),
                               std::clamp(float(scatter) / 100, 0.f, 1.f));
    clump.Ships[i]->SeparationVector = Direction(360.f * float(i) / float(count)) * (modifier * distance / 100);
  }
}

}  // namespace

/// From near, ships on one spot stand apart, so that each can be seen and tapped. The simulation does not know.
void StarScene::SeparateShips() {
  const LogicGlobals& globals = Globals();
  for (const LogicCapitalShip& ship : System->SortedShips)
    if (auto* const view = ViewOf<ClientCapitalShip>(&ship)) view->SeparationVector = {};
  const float maxZoom = float(globals.SeparationMaxZoom) / 100;
  const LogicHexGridMap& grid = System->HexGrid;
  LogicSector* const centre = grid.GetSectorAtPosition(ToLogic(Centre));
  if (Zoom >= maxZoom || !centre || !(System->IsWhiteStar() || globals.UseSeparationInYS)) return;

  std::vector<LogicSector*> sectors{centre};
  for (LogicSector* neighbour : grid.GetNeighbours(*centre)) sectors.push_back(neighbour);
  std::vector<ClumpedShips> clumps;
  for (const LogicSector* sector : sectors)
    for (const LogicCapitalShip& ship : sector->SortedShips)
      if (auto* const view = ViewOf<ClientCapitalShip>(&ship); view && ship.DockedObjectID() == -1)
        AddToClump(clumps, *view);
  const float share = std::clamp((Zoom - 0.2f) / (maxZoom - 0.2f), 0.f, 1.f);
  for (const ClumpedShips& clump : clumps) Spread(clump, Mix(float(globals.SeparationModifier) / 100, 0.f, share));
}
