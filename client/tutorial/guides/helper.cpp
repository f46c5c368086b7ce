/*
 * Turns the state of the game into one instruction at a time: a text, and the control or object to
 * highlight. GetCurrentAction clears the old highlight and asks the guide, which calls the shared
 * steps here, such as Build, Upgrade or MoveShip. These keep no record of progress: they test the
 * state anew on each call and return at the first condition that still has to be met. On the way
 * they note in m_awaited what the player is waiting for, and GetWait describes that.
 */
#include "client/tutorial/guides/helper.h"

#include "client/dialogs/objectinfo.h"
#include "client/dialogs/production.h"
#include "client/dialogs/trade/jump.h"
#include "client/hud/topbar.h"
#include "client/tutorial/guides/find.h"
#include "client/tutorial/guides/guides.h"
#include "client/ui/texts.h"
#include "logic/commands/jumps/stargate.h"
#include "logic/commands/modules/ships.h"
#include "logic/commands/world/buildings.h"
#include "logic/commands/world/planets.h"
#include "logic/commands/world/ships.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/tutorial/tutorialstep.h"
#include "logic/world/components/shipproductioncomponent.h"

/// The name of what is to be built stands in it.
std::string ClientTutorialHelper::GetTitleText() const {
  // Ships are searched before buildings. If the parameter names neither, the title is made with an
  // empty name.
  const LogicData* named = Tables().GetShipByName(Step.NameParam);
  if (!named) named = Tables().GetSpaceBuildingByName(Step.NameParam);
  return Loc(Step.TID, named ? Loc(named->TID) : "");
}

std::string ClientTutorialHelper::GetCurrentAction() {
  // Both are set back before the guide runs, so one that points at nothing leaves no highlight of
  // the last frame, and one that called Hide does not hide the next text.
  HighlightObject = {};
  IsTextVisible = true;
  const Guide* const guide = FindGuide(Step.ClientTutorialHelper);
  return guide ? Lead(*this, *guide) : "";
}

/// The object's own bar counts on with each question, so a look now and then has to do.
std::string ClientTutorialHelper::GetWait() {
  // Within half a second of the last look, the same text is returned, even if it is empty.
  if (Clock::The().Now < m_lookedAt + 0.5) return m_wait;
  m_lookedAt = Clock::The().Now;
  m_wait = "";
  const auto describe = [&](const LogicGameObject& object) {
    auto* const view = ViewOf<ClientObject>(&object);
    const Status status = view ? view->GetSelectionAreaDescription() : Status();
    // Negative seconds mean that there is nothing to count, as with an object that has no view.
    // The text then stays empty and the search goes on.
    if (status.Seconds >= 0)
      m_wait = Text(view->GetSelectionAreaDisplayName(), ": ", status.Text, ", ", Duration(status.Seconds));
    return !m_wait.empty();
  };
  // The object of the last instruction comes first, before anything else of the player's that
  // happens to be busy.
  if (m_awaited && m_awaited->Object && describe(*m_awaited->Object)) return m_wait;
  const auto describeOwn = [&](const LogicGameObject& object) { return IsOwn(object) && describe(object); };
  // The lambda returns true as soon as it has a text, which ends the search. Ships are asked only
  // if no planet or building had one.
  if (!FindPlace<LogicStaticObject>(describeOwn)) FindShip(describeOwn);
  return m_wait;
}

/// An objective is not over before it is claimed.
bool ClientTutorialHelper::IsMissionComplete() const {
  // Outside the hard tutorial, the answer is no, and the mission's own test is not made.
  if (!LocalPlayer()->TutorialManager.IsHardTutorialActive()) return false;
  const LogicTutorialStep mission = Step.ConstructMissionFromStep();
  const LogicHumanPlayer& player = *LocalPlayer();
  // Some missions are judged by the player's own state, the others by the star that is shown at
  // the moment.
  return mission.TestCompletionOnPlayer ? mission.CheckComplete(player)
                                        : mission.CheckComplete(*CurrentSolarSystem(), player.Id);
}

// Instructions

std::string ClientTutorialHelper::PointAt(const Widget& control, std::string_view tid, std::string_view name) {
  // Sets a control and no object, while the overload below does the reverse, so the two never
  // remain highlighted together.
  HighlightObject = {control, nullptr};
  return Loc(tid, name);
}

std::string ClientTutorialHelper::PointAt(const ClientObject* view, std::string_view tid, std::string_view name) {
  HighlightObject = {{}, view};
  return Loc(tid, name);
}

std::string ClientTutorialHelper::Close(const ModalDialogBase& dialog, std::string_view tid) {
  return PointAt(dialog.CloseButton, tid);
}

std::string ClientTutorialHelper::ReturnHome() {
  return PointAt(TopBar::Instance->ReturnToHomeStarButton, "TID_TUT_RETURN_HOME");
}

std::string ClientTutorialHelper::Hide() {
  // More than returning an empty text: the flag also tells that no text is to be seen until the
  // next GetCurrentAction.
  HighlightObject = {};
  IsTextVisible = false;
  return "";
}

std::string ClientTutorialHelper::ShowHint(const TutorialTarget& target, std::string_view tid) const {
  const std::string hint(tid.empty() ? std::string_view(Step.HintTID) : tid);
  // The hint is remembered only if there is a target to show it at, so a view that is not there
  // yet does not use it up. After that, the same hint is not started again in each frame.
  if (target && !hint.empty() && std::exchange(s_lastHint, hint) != hint) TutorialHint::Activate(target, Loc(hint));
  return "";
}

/// Shipments bring what he lacks.
std::string ClientTutorialHelper::Earn(int price) {
  // Without a transport, no shipment can be flown, so only the missing sum is named.
  const std::string way = FindOwnShip(Tables().GetTransportShip()) ? DeliverShipments(*this) : "";
  // Set again after DeliverShipments, which shares this flag: the sum has to be seen even if that
  // guide hides its own text.
  IsTextVisible = true;
  return Loc("TID_TUT_EARN_CREDITS", Amount(GetMissingCredits(price))) + (way.empty() ? "" : "\n" + way);
}

/// Miners bring it by themselves, and planets make it: he only has to wait.
std::string ClientTutorialHelper::WaitForHydrogen(int price) const {
  return Loc("TID_TUT_WAIT_FOR_HYDROGEN", Amount(price - LocalPlayer()->EconomyManager.GetStoredFuel()));
}

// Up to and including the step that introduces the use of fuel, any price counts as covered, so
// the early steps never stop to wait for hydrogen.
static bool HasHydrogen(int price) {
  const LogicHumanPlayer& player = *LocalPlayer();
  return player.EconomyManager.GetStoredFuel() >= price ||
         player.TutorialManager.TutorialStep <= LogicTutorialStepData::GetTutorialStepForConsumingFuel();
}

// Planets

std::string ClientTutorialHelper::Colonize(const ClientPlanet* planet) {
  // Noted before the first return, so that GetWait can tell about the planet even while the
  // instruction is hidden.
  m_awaited = planet;
  // Ticks of 0 or more mean that work is running. This comes before the price, or the player would
  // be sent to earn credits for a colony that he has already ordered.
  if (planet && (planet->Planet.m_ticksLeftToColonizeOrUpgrade >= 0 || planet->IsColonizeOrdered())) return Hide();
  const int price = LocalPlayer()->EconomyManager.GetNextPlanetColonizeCost();
  if (GetMissingCredits(price) > 0) return Earn(price);
  if (!IsSelected(planet)) return PointAt(planet, "TID_TUT_SELECT_PLANET");
  return PointAt(Bar().ButtonBottom(), "TID_TUT_SELECT_COLONIZE");
}

std::string ClientTutorialHelper::Upgrade(const ClientObject& building, int price, std::string_view selectTID) {
  m_awaited = &building;
  if (GetMissingCredits(price) > 0) return Earn(price);
  if (!building.IsSelected()) return PointAt(&building, selectTID);
  const ClientObjectInfoDialog* const dialog = GetOpen<ClientObjectInfoDialog>();
  // An information dialog may be open for another object or without the upgrade, so all three have
  // to fit before its button is pointed at.
  if (dialog && dialog->UpgradeMode && dialog->ObjectToShowInfoFor.Get() == &building)
    return PointAt(dialog->GetUpgradeButton(), "TID_TUT_DO_UPGRADE");
  return PointAt(Bar().ButtonRight(), "TID_TUT_SELECT_UPGRADE");
}

std::string ClientTutorialHelper::UpgradePlanet(const ClientPlanet& planet) {
  const int almostDone = 5 * LogicTime::TicksPerSecond;
  const int ticksLeft = planet.Planet.m_ticksLeftToColonizeOrUpgrade;
  // In the last five seconds nothing is said, as speeding up is hardly worth it. Negative ticks
  // mean that no upgrade runs, and they fall through to the next line.
  if (ticksLeft >= 0 && ticksLeft <= almostDone) return "";
  if (ticksLeft < 0) return Upgrade(planet, planet.Planet.GetNextUpgradeCost(), "TID_TUT_SELECT_PLANET");
  // Whoever cannot pay for the speed-up, or is placing something, just waits without an
  // instruction.
  if (!CanFinishNow(LogicSpeedUpPlanetUpgradeCommand::GetSpeedUpPlanetCost(planet.Planet))) return Hide();
  if (!planet.IsSelected()) return PointAt(&planet, "TID_TUT_SELECT_PLANET");
  return PointAt(Bar().ButtonRight(), "TID_TUT_WAIT_OR_SPEEDUP_PLANET_UPGRADE");
}

// Buildings

static const LogicPlanet* FindBestPlanet() {
  const LogicPlanet* best = nullptr;
  // The lambda returns false throughout, so that the search visits each planet. Of equal levels
  // the first one found stays, because only a higher one replaces it.
  FindPlace<LogicPlanet>([&](const LogicPlanet& planet) {
    if (IsOwn(planet) && (!best || planet.m_upgradeLevel > best->m_upgradeLevel)) best = &planet;
    return false;
  });
  return best;
}

std::string ClientTutorialHelper::WaitForConstruction(const ClientSpaceBuilding& building, std::string_view selectTID) {
  m_awaited = &building;
  const int seconds = building.Building.GetRemainingConstructionOrUpgradeTimeInSeconds();
  // The price follows from the time that is left, so the offer to speed up can appear later, when
  // the rest has become cheap enough.
  if (!CanFinishNow(Globals().GetNumPremiumCurrencyForTime(seconds))) return Hide();
  if (!building.IsSelected()) return PointAt(&building, selectTID);
  return PointAt(Bar().ButtonRight(), building.Building.IsUnderUpgrade() ? "TID_TUT_WAIT_OR_SPEEDUP_PLANET_UPGRADE"
                                                                         : "TID_TUT_WAIT_OR_SPEED_CONSTRUCTION");
}

/// From a planet that is high enough. Where there is none yet, the best one has to rise.
std::string ClientTutorialHelper::Build(const LogicSpaceBuildingData& kind, std::string_view hintTID) {
  if (!IsAtHome()) return ReturnHome();
  // Only a building of this kind that is still being raised counts. A finished one does not stop
  // the player from building another.
  const auto isBegun = [&](const LogicSpaceBuilding& b) { return b.m_data == &kind && b.IsUnderConstruction(); };
  if (const ClientSpaceBuilding* const begun = FindOwnBuilding(isBegun)) {
    if (!hintTID.empty()) ShowHint(begun, hintTID);
    return WaitForConstruction(*begun);
  }
  // He already holds the building and looks for a place, so pointing at planets or dialogs would
  // lead him back.
  if (PickMode::Instance->IsPlacingNew(kind)) return Loc("TID_TUT_PLACE_BUILDING_PROMPT", Loc(kind.TID));
  const LogicPlanet* builder = FindPlace<LogicPlanet>([&](const LogicPlanet& planet) {
    // Levels are stored from 0, but the requirement counts from 1: for a required level of 3, a
    // stored level of 2 is enough.
    return IsOwn(planet) && planet.m_upgradeLevel + 1 >= kind.RequiredPlanetLevel;
  });
  // Has to be kept before the fallback below, after which a planet may be set that is still too
  // low.
  const bool isHighEnough = builder;
  if (!builder) builder = FindBestPlanet();
  const auto* const view = ViewOf<ClientPlanet>(builder);
  if (!view) return "";
  if (!isHighEnough) return UpgradePlanet(*view);
  const int price = LogicBuySpaceBuildingCommand::GetBuildingCost(kind, *CurrentSolarSystem(), LocalPlayer()->Id);
  if (GetMissingCredits(price) > 0) return Earn(price);
  if (ProductionDialog* const dialog = GetOpen<ProductionDialog>()) {
    // A dialog opened from another planet is closed first, since its buttons would build there.
    if (!dialog->IsAbout(*builder)) return Close(*dialog);
    return PointAt(dialog->ScrollToAndReturnButton(kind), "TID_TUT_TAP_ON_BUILDING_BUTTON", Loc(kind.TID));
  }
  if (!view->IsSelected()) return PointAt(view, "TID_TUT_SELECT_PLANET");
  return PointAt(Bar().ButtonLeft(), "TID_TUT_SELECT_PRODUCTION");
}

// Ships

static bool IsFull(const LogicSpaceBuilding& shipyard) {
  const auto* const production = shipyard.GetLogicComponent<LogicShipProductionComponent>();
  // The level serves as an index, so it must not be negative: BuildShip passes only shipyards of
  // level 0 or more. One without a production component counts as not full.
  return production &&
         production->GetTotalNumShipsBuilt() >= shipyard.GetBuildingData().ShipyardCapacity[shipyard.m_upgradeLevel];
}

std::string ClientTutorialHelper::BuildShip(const LogicCapitalShipData& kind) {
  // A shipyard is known by having room for ships at its first level, not by its kind.
  const ClientSpaceBuilding* const shipyard = FindOwnBuilding(
      [](const LogicSpaceBuilding& b) { return b.m_upgradeLevel >= 0 && b.GetBuildingData().ShipyardCapacity[0] > 0; });
  // Build also takes care of a shipyard that has been begun but is not yet ready, and waits for
  // it.
  if (!shipyard) return Build(*Tables().GetShipyard());
  // A full shipyard has to grow before the price of the ship matters, so the credits are first
  // asked for the upgrade.
  if (IsFull(shipyard->Building))
    return shipyard->Building.IsUnderUpgrade()
               ? WaitForConstruction(*shipyard, "TID_TUT_SELECT_SHIPYARD")
               : Upgrade(*shipyard, shipyard->Building.GetUpgradeCost(), "TID_TUT_SELECT_SHIPYARD");
  const int price = LogicCommandProduceShip::GetShipCost(kind, *LocalPlayer());
  if (GetMissingCredits(price) > 0) return Earn(price);
  if (ProductionDialog* const dialog = GetOpen<ProductionDialog>()) {
    if (!dialog->IsAbout(shipyard->Building)) return Close(*dialog);
    // The player has chosen and only the answer is awaited, so pointing at the button again would
    // ask for a second ship.
    if (dialog->WaitingForItemConfirmation) return "";
    return PointAt(dialog->ScrollToAndReturnButton(kind), "TID_TUT_SELECT_BUILD_BUTTON", Loc(kind.TID));
  }
  if (!shipyard->IsSelected()) return PointAt(shipyard, "TID_TUT_SELECT_SHIPYARD");
  return PointAt(Bar().ButtonLeft(), "TID_TUT_SELECT_PRODUCTION");
}

/// The planet over which a ship has to fly when the straight way crosses sectors that nobody has explored.
static const LogicPlanet* FindDetour(const LogicCapitalShip& ship, const LogicStaticObject& destination) {
  const auto isOpen = [](LogicVector2 from, const LogicStaticObject& to) {
    return !LogicSetStaticObjectWaypointCommand::PassesThroughEmptySector(*CurrentSolarSystem(), from,
                                                                          to.GetDockPosition(0));
  };
  const LogicVector2 start = ship.GetBasePosition();
  // No detour is needed here. The same null comes back below when no planet fits, and MoveShip
  // then tries the straight way in both cases.
  if (isOpen(start, destination)) return nullptr;
  return FindNearest<LogicPlanet>(ship, [&](const LogicPlanet& planet) {
    // Both halves of the way have to be open, and the planet where the ship is docked would bring
    // it no further. Among those that fit, the nearest to the ship wins, not the one with the
    // shortest way in all.
    return planet.ObjectID != ship.DockedObjectID() && isOpen(start, planet) &&
           isOpen(planet.GetDockPosition(0), destination);
  });
}

std::string ClientTutorialHelper::MoveShip(const ClientCapitalShip& ship, const LogicStaticObject& destination,
                                           std::string_view selectShipTID, std::string_view selectDestinationTID) {
  // This calls itself only once: the way to the detour is open by choice, so the inner call finds
  // no further one. When the ship has arrived there, a later call starts from the planet and leads
  // on to the destination.
  if (const LogicPlanet* const detour = FindDetour(ship.Ship, destination))
    return MoveShip(ship, *detour, selectShipTID, "TID_TUT_MOVE_TO_PLANET");
  m_awaited = &ship;
  int price = 0;
  LogicSetStaticObjectWaypointCommand::GetFuelCost_FromEndOfRouteToNewWaypoint(ship.Ship, destination, 0, price);
  // A ship that is preparing to depart skips this test, so that its buttons for departing or
  // cancelling can still be explained.
  if (!ship.IsPreparingToDepart() && !HasHydrogen(price)) return WaitForHydrogen(price);
  if (!ship.IsSelected()) return PointAt(&ship, selectShipTID, Loc(ship.Ship.m_data->TID));
  if (ship.IsPreparingToDepart()) {
    const LogicStaticObject* const next = ship.m_moveHelper ? ship.m_moveHelper->GetFirstDestination() : nullptr;
    // Departing is right only if the first stop is the one wanted here. If he has set another, he
    // has to cancel before he can choose again.
    if (next == &destination) return PointAt(Bar().ButtonLeft(), "TID_TUT_SELECT_DEPART_NOW");
    return PointAt(Bar().ButtonRight(), "TID_TUT_SELECT_CANCEL_DEPART");
  }
  // Only when the ship waits for its goal is the destination itself highlighted, until then the
  // button is.
  if (!IsBeingSent(ship)) return PointAt(Bar().ButtonLeft(), "TID_TUT_SELECT_MOVE");
  HighlightObject = {{}, ViewOf<ClientObject>(&destination), true};
  return Loc(selectDestinationTID);
}

std::string ClientTutorialHelper::Jump(const ClientCapitalShip& ship) {
  const int price = LogicCommandActivateStargate::GetFuelCost(ship.Ship);
  if (!HasHydrogen(price)) return WaitForHydrogen(price);
  // The open dialog is looked at before the selection, as the last step has then been reached
  // whatever is selected.
  if (const JumpDialog* const dialog = GetOpen<JumpDialog>())
    return PointAt(dialog->GetJumpButton(), "TID_TUT_CONFIRM_JUMP");
  if (!ship.IsSelected()) return PointAt(&ship, "TID_TUT_SELECT_SHIP", Loc(ship.Ship.m_data->TID));
  return PointAt(Bar().ButtonBottom(), "TID_TUT_SELECT_JUMP");
}
