/*
 * Checks where the dock points around an object lie and how docked ships line up beside point 0 as
 * others arrive or leave.
 */
#include "logic/world/staticobject.h"

#include "logic/core/datatables.h"
#include "tests/logic/ships/homestar.h"

TEST_CASE("dock points stand around an object, and empty space has none") {
  CHECK(LogicStaticObject::GetStaticObjectDockPosition(0, {5, 7}, 400) == LogicVector2{5, -393});
  CHECK(LogicStaticObject::GetStaticObjectDockPosition(LogicStaticObject::NoDockPoint, {5, 7}, 400) ==
        LogicVector2{5, 7});
  LogicStaticObject object;
  object.m_dockOffsetDistance = 400;
  // Twice the offset of point 3 lies beyond it in the same direction, which makes 3 the answer for
  // one side and 9 for the other.
  const LogicVector2 attacker = object.GetDockPosition(3) + object.GetDockPosition(3);
  CHECK(object.GetCoverDockPoint(attacker, true, 0) == 3);
  CHECK(object.GetCoverDockPoint(attacker, false, 0) == 9);
  CHECK(object.GetCoverDockPoint(attacker, true, 3) != 3);
  CHECK(object.GetCoverDockPoint(object.GetDockPosition(0), true, 0) != 0);  // 0 always counts as used
}

TEST_CASE("docked ships stand in a row for each owner, the newest owner first") {
  HomeStar home;
  LogicStaticObject& dock = home.AddDock({0, 14000});
  const int x = Globals().ShipDockOffsetX, y = Globals().ShipDockOffsetY;
  const auto check = [&](const LogicCapitalShip& ship, int offsetX, int offsetY) {
    CHECK(ship.m_position - dock.GetDockPosition(0) == LogicVector2{offsetX, offsetY});
  };
  LogicCapitalShip* mine[6];
  for (int i = 0; i < 3; ++i) mine[i] = &home.AddShip("Transport", dock);
  for (int i = 0; i < 3; ++i) check(*mine[i], (i - 1) * x, 0);
  LogicCapitalShip& guest = home.AddShip("Transport", dock, 2);
  check(guest, 0, -y / 2);
  // Writing -y / 2 + y instead of y / 2 keeps the rounding right for an odd y: 25 gives -12 and
  // 13.
  for (int i = 0; i < 3; ++i) check(*mine[i], (i - 1) * x, -y / 2 + y);
  home.RemoveFleet(guest, false);
  for (int i = 3; i < 6; ++i) mine[i] = &home.AddShip("Transport", dock);
  // Six ships stand at half the spacing: an x of 100 gives -125 to 125, where three ships reach
  // from -100 to 100.
  check(*mine[0], -5 * (x / 2) / 2, 0);  // six move together
  check(*mine[5], -5 * (x / 2) / 2 + 5 * (x / 2), 0);
}
