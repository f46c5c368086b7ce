#include <typeinfo>

#include "client/dialogs/modules/addmodule.h"
#include "client/dialogs/modules/shipmodules.h"
#include "client/dialogs/objectinfo.h"
#include "client/dialogs/trade/trade.h"
#include "client/hud/actions/offers.h"
#include "client/hud/hud.h"
#include "client/player/queries.h"
#include "client/view/ship.h"
#include "client/view/touch/selection.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/shipdata.h"
#include "logic/world/planet.h"

// What open dialogs do when another object is selected

/// Whether the player sees shipments there, and other ones than those that are shown.
static bool ShouldReOpenShipments(const ClientObject& object, const TradeDialog& shown) {
  const auto* const ship = dynamic_cast<const ClientCapitalShip*>(&object);
  const int id = ship ? ship->Ship.DockedObjectID() : object.Object ? object.Object->ObjectID : -1;
  const auto* const place = FindObject<LogicStaticObject>(id);
  return place && !shown.IsAbout(*place) &&
         (place->m_jobRefreshEnabled || !place->m_lstTradeJobs.empty() ||
          (CurrentSolarSystem()->IsRedStar() && dynamic_cast<const LogicPlanet*>(place)));
}

/// The modules of one ship give way to those of the next.
static void ShowModulesOf(const ClientCapitalShip* ship) {
  ShipUpgradeDialog* const dialog = ShipUpgradeDialog::Instance.Get();
  if (!dialog || dialog->Closing) return;
  if (AddModuleDialog::Instance) AddModuleDialog::Instance->OnCancelled();
  if (ship && ship->IsOwn() && !ship->Ship.GetCapitalShipData()->IsDrone) dialog->Show(ship->Ship);
  else dialog->OnCancelled();
}

/// Open dialogs go on with what is selected now.
void HUD::_OnSelectedObjectChanged() {
  m_mayBeCovered = true;
  ClientObject* const selected = Selected().GetSingle();
  ClientObjectInfoDialog* const info = ClientObjectInfoDialog::Instance.Get();
  if (info && !info->Closing && !info->QuickMode && info->ObjectToShowInfoFor.Get() != selected) {
    const ClientObject* const shown = info->ObjectToShowInfoFor.Get();
    const bool isUpgrade =
        info->UpgradeMode && shown && selected && typeid(*shown) == typeid(*selected) && OffersUpgrade();
    info->OnCancelled();
    if (selected) Open<ClientObjectInfoDialog>(*selected, isUpgrade);
  }
  TradeDialog* const trade = TradeDialog::Instance.Get();
  if (selected && trade && !trade->Closing && ShouldReOpenShipments(*selected, *trade)) {
    trade->OnCancelled();
    ToggleShipments();
  }
  ShowModulesOf(dynamic_cast<const ClientCapitalShip*>(selected));
}
