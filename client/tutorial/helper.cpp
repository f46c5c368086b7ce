#include "client/tutorial/helper.h"

#include "client/dialogs/production.h"
#include "client/hud/hud.h"
#include "client/hud/selectionbar.h"
#include "client/player/queries.h"
#include "client/tutorial/hint.h"
#include "client/ui/texts.h"
#include "client/view/ship.h"
#include "client/view/spacebuilding.h"
#include "client/view/touch/pickmode.h"
#include "client/view/transitions.h"
#include "engine/base/utf.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/tutorial/tutorialstep.h"
#include "logic/world/components/shipproductioncomponent.h"
#include "logic/world/spacebuildingdata.h"

/// The name of what is to be built stands in it.
std::string ClientTutorialHelper::GetTitleText() const {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const LogicData* named = tables.GetShipByName(Step.NameParam);
  if (!named) named = tables.GetSpaceBuildingByName(Step.NameParam);
  return Loc(Step.TID, named ? Loc(named->TID) : "");
}

/// An objective is not over before it is claimed.
bool ClientTutorialHelper::IsMissionComplete() const {
  if (!LocalPlayer()->TutorialManager.IsHardTutorialActive()) return false;
  const LogicTutorialStep mission = Step.ConstructMissionFromStep();
  const LogicHumanPlayer& player = *LocalPlayer();
  return mission.TestCompletionOnPlayer ? mission.CheckComplete(player)
                                        : mission.CheckComplete(*CurrentSolarSystem(), player.Id);
}

std::string ClientTutorialHelper::PointAt(const Widget& control, std::string_view tid, std::string_view name) {
  HighlightObject = {control, nullptr};
  return Loc(tid, name);
}

std::string ClientTutorialHelper::PointAt(const ClientObject* view, std::string_view tid, std::string_view name) {
  HighlightObject = {{}, view};
  return Loc(tid, name);
}

std::string ClientTutorialHelper::ReturnHome() {
  return PointAt(Find(HUD::Instance->Root, "return-home"), "TID_TUT_RETURN_HOME");
}

std::string ClientTutorialHelper::Hide() {
  IsTextVisible = false;
  return "";
}

std::string ClientTutorialHelper::ShowHint(const ClientObject* view) const {
  if (view && !Step.HintTID.empty() && std::exchange(s_lastHint, &Step) != &Step)
    TutorialHint::Activate(*view, Loc(Step.HintTID));
  return "";
}

// Ways through the interface that several steps share

static const ClientSpaceBuilding* FindShipyard() {
  for (const LogicStaticObject& object : CurrentSolarSystem()->SortedStaticObjects) {
    const auto* const building = dynamic_cast<const LogicSpaceBuilding*>(&object);
    if (building && building->OwnerPlayerId == LocalPlayer()->Id && building->m_upgradeLevel >= 0 &&
        building->GetBuildingData().ShipyardCapacity[0] > 0)
      return ViewOf<ClientSpaceBuilding>(building);
  }
  return nullptr;
}

std::string ClientTutorialHelper::BuildShip(const LogicCapitalShipData& ship) {
  const ClientSpaceBuilding* const shipyard = FindShipyard();
  if (!shipyard) return "";
  if (!shipyard->IsSelected()) return PointAt(shipyard, "TID_TUT_SELECT_SHIPYARD");
  ProductionDialog* const dialog = ProductionDialog::Instance.Get();
  if (!dialog) return PointAt(RadialSelectionBar::Instance->ButtonLeft(), "TID_TUT_SELECT_PRODUCTION");
  if (dialog->WaitingForItemConfirmation || dialog->Closing) return "";
  return PointAt(dialog->ScrollToAndReturnButton(ship), "TID_TUT_SELECT_BUILD_BUTTON", Loc(ship.TID));
}

std::string ClientTutorialHelper::MoveShip(const ClientCapitalShip& ship, const LogicStaticObject& destination,
                                           std::string_view selectShipTID, std::string_view selectDestinationTID) {
  const RadialSelectionBar& bar = *RadialSelectionBar::Instance.Get();
  if (!ship.IsSelected()) return PointAt(&ship, selectShipTID);
  if (ship.IsPreparingToDepart()) {
    const LogicStaticObject* const next = ship.m_moveHelper ? ship.m_moveHelper->GetFirstDestination() : nullptr;
    if (next == &destination) return PointAt(bar.ButtonLeft(), "TID_TUT_SELECT_DEPART_NOW");
    return PointAt(bar.ButtonRight(), "TID_TUT_SELECT_CANCEL_DEPART");
  }
  if (!PickMode::Instance->IsPicking(PickMode::StaticObject) && !ship.IsBeingDraggedToMove())
    return PointAt(bar.ButtonLeft(), "TID_TUT_SELECT_MOVE");
  return PointAt(ViewOf<ClientObject>(&destination), selectDestinationTID);
}
