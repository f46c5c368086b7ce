#include "client/hud/actions/offers.h"

#include "client/dialogs/players/otherplayer.h"
#include "client/hud/actions/actions.h"
#include "client/player/queries.h"
#include "client/view/anomaly.h"
#include "client/view/moon.h"
#include "client/view/planet.h"
#include "client/view/projectile.h"
#include "client/view/sector.h"
#include "client/view/ship.h"
#include "client/view/spacebuilding.h"
#include "client/view/touch/selection.h"
#include "logic/players/humanplayer.h"
#include "logic/world/projectile.h"
#include "net/client/clientapplication.h"

static void OnPlayerInfoClicked() {
  const ClientObject* const selected = Selected().GetSingle();
  if (selected && selected->Object) Open<OtherPlayerInfoDialog>(selected->Object->OwnerPlayerId);
}
static constexpr Action c_playerInfo{"RadialIcon_PlayerInfo", "TID_OBJECT_ACTION_PLAYER_INFO", OnPlayerInfoClicked,
                                     FindOwn<OtherPlayerInfoDialog>};

static bool BelongsToSomebodyElse(const LogicGameObject* object) {
  return object && object->OwnerPlayerId != 0 && object->OwnerPlayerId != LocalPlayer()->Id;
}

/// What belongs to others leads to them: ships and shots, and of what is past all there is.
Offers GetOffers() {
  const std::vector<ClientObject*> selected = Selected().GetObjects();
  if (selected.empty() || !LocalPlayer() || !CurrentSolarSystem()) return {};
  const bool isPast = ClientApplication::Instance->CurrentReplay || IsBrowsingPast();
  const LogicGameObject* const object = selected[0]->Object;
  if (selected.size() == 1 && BelongsToSomebodyElse(object) &&
      (isPast || dynamic_cast<const LogicCapitalShip*>(object) || dynamic_cast<const LogicProjectile*>(object)))
    return {.Bottom = {&c_playerInfo}};
  if (isPast) return {};
  if (selected.size() > 1) return OffersForShips(selected);
  Offers offers;
  VisitView<ClientCapitalShip, ClientPlanet, ClientMoon, ClientSpaceBuilding, ClientSector, ClientProjectile,
            ClientBSAnomaly>(*selected[0], [&](const auto& view) { offers = OffersFor(view); });
  return offers;
}

bool OffersUpgrade() { return GetOffers().Right.What == &c_upgrade; }
