#pragma once

#include <doctest/doctest.h>

#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "client/view/ship.h"
#include "client/view/touch/selection.h"
#include "client/view/transitions.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/shipdata.h"
#include "logic/world/spacebuilding.h"
#include "tests/client/playedclient.h"

/// Of several the one with the most cargo.
inline LogicCapitalShip* FindShip(const LogicCapitalShipData* kind) {
  LogicCapitalShip* found = nullptr;
  for (LogicCapitalShip& ship : CurrentSolarSystem()->SortedShips)
    if (ship.m_data == kind && ship.OwnerPlayerId == LocalPlayer()->Id &&
        (!found || ship.m_lstCarriedJobs.size() > found->m_lstCarriedJobs.size()))
      found = &ship;
  return found;
}

inline LogicStaticObject& FindBuilding(const LogicSpaceBuildingData* kind) {
  for (LogicStaticObject& object : CurrentSolarSystem()->SortedStaticObjects)
    if (object.m_data == kind && object.OwnerPlayerId == LocalPlayer()->Id) return object;
  throw std::runtime_error("the player has no such building");
}

/// A player who knows what he wants, with his finger.
struct Traveller {
  PlayedClient& Client;

  void Select(const LogicGameObject& object) const {
    Selected().SetSingle(ViewOf<ClientObject>(&object));
    Client.Run(0.5);
  }
  void Tap(std::string_view textId) const {
    Client.Tap(Loc(textId));
    Client.Run(0.5);
  }
  void PlayUntil(const std::function<bool()>& isSo) const {
    for (int second = 0; !isSo(); ++second) {
      REQUIRE(second < 900);
      Client.Run(1);
    }
  }
  void OrderTo(const LogicCapitalShipData* kind, const LogicStaticObject& target) const {
    Select(*FindShip(kind));
    Tap("TID_OBJECT_ACTION_MOVE");
    const ClientObject& view = *ViewOf<ClientObject>(&target);
    LookAt(Client, view, 0.2f);
    Client.TapWorld(view.GetWorldPosition());
    Client.Run(0.5);
  }
  void Send(const LogicCapitalShipData* kind, const LogicStaticObject& target) const {
    const int id = FindShip(kind)->ObjectID;
    OrderTo(kind, target);
    Tap("TID_OBJECT_ACTION_FORCE_DEPARTURE");
    PlayUntil([&] { return FindObject<LogicCapitalShip>(id)->DockedObjectID() == target.ObjectID; });
  }
  /// The replay that he has asked for comes, runs to its end, and lets him go home.
  void WatchToTheEnd() const {
    const ClientApplication& app = Client.TheGame().App;
    Client.RunUntil([&] { return app.CurrentReplay && !IsTransitioning; });
    Client.Run(1);
    CHECK(app.GetReplayStepsLeft() > 0);
    Client.Press(ToPixels(Client.FindShown("speed-up").GetRect().Centre()));
    PlayUntil([&] { return !app.CurrentReplay || app.GetReplayStepsLeft() == 0; });
    Client.Release();
    REQUIRE(app.CurrentReplay);
    Client.Run(1);
    Client.Tap("close-replay");
    Client.RunUntil([&] { return IsInLocalPlayersHome() && Client.IsInPlay(); });
  }
};
