#include "client/dialogs/modules/technology.h"

#include "client/dialogs/modules/addmodule.h"
#include "client/dialogs/modules/shipmodules.h"
#include "client/dialogs/objectinfo.h"
#include "client/dialogs/research/research.h"
#include "client/hud/buttons.h"
#include "client/tutorial/guides/find.h"
#include "client/tutorial/guides/guides.h"
#include "client/view/touch/selection.h"
#include "logic/commands/cargo/artifacts.h"
#include "logic/ships/modules/moduleslot.h"

/// The first that a player finds.
static const LogicModuleData& GetModule() { return *Tables().GetModuleByName("TransportCapacity"); }
static const LogicTechManager& Tech() { return LocalPlayer()->TechManager; }
static bool IsUnlocked(const LogicModuleData& module) { return Tech().GetModuleUnlockLevel(module.m_dataIndex) >= 0; }

static std::string UnlockModule(ClientTutorialHelper& guide, const LogicModuleData& module) {
  const bool isInResearch = Tech().ModuleUnderResearch == &module;
  const TechnologyDialog* const dialog = GetOpen<TechnologyDialog>();
  if (Tech().ModuleUnderResearch && !isInResearch) return "";
  const int seconds = isInResearch ? Tech().Client_GetSecondsRemainingForResearch() : 0;
  if (isInResearch && !CanFinishNow(Globals().GetNumPremiumCurrencyForTime(seconds))) return guide.Hide();
  if (!isInResearch && GetMissingCredits(module.UnlockPrice[0]) > 0) return guide.Earn(module.UnlockPrice[0]);
  if (!dialog && Selected().GetSingle()) return guide.PointAt(Bar().DeselectButton, "TID_TUT_UNSELECT_CURRENT_OBJECT");
  if (!dialog) return guide.PointAt(HUDButtons::Instance->TechnologyButton, "TID_TUT_OPEN_TECH_WINDOW");
  const ModuleUpgradePage* const page = dialog->GetUpgradePage();
  if (!page) return guide.PointAt(dialog->GetTile(module), "TID_TUT_SELECT_TRANSPORT_CAPACITY_MODULE");
  if (page->GetModule() != &module) return guide.PointAt(page->BackButton, "TID_TUT_SELECT_BACK");
  if (isInResearch) return guide.PointAt(page->GetFinishButton(), "TID_TUT_FINISH_MODULE_UPGRADE");
  return guide.PointAt(page->GetStartButton(), "TID_TUT_START_MODULE_UPGRADE");
}

// Artifacts

static std::string ResearchSlotOf(ClientTutorialHelper& guide, const ClientSpaceBuilding& station, int slot,
                                  const LogicResearchComponent::ResearchItem& item) {
  const auto& research = *station.Building.GetLogicComponent<LogicResearchComponent>();
  if (item.ticksLeft >= 1 &&
      !CanFinishNow(LogicCommandFinishArtifactResearchNow::GetPremiumCurrencyCost(research, slot)))
    return guide.Hide();
  const ResearchDialog* const dialog = GetOpen<ResearchDialog>();
  if (!dialog && !station.IsSelected()) return guide.PointAt(&station, "TID_TUT_SELECT_RESEARCH_STATION");
  if (!dialog) return guide.PointAt(Bar().ButtonLeft(), "TID_TUT_SELECT_RESEARCH_BUTTON");
  const ResearchItem* const view = dialog->GetItem(slot);
  if (!view) return "";
  if (item.readyToCollect) return guide.PointAt(view->Root, "TID_COLLECT_ARTIFACT_REWARD");
  const Widget action = view->GetFirstAction();
  if (!action) return guide.PointAt(view->Root, "TID_TAP_ON_ARTIFACT_TO_RESEARCH");
  return guide.PointAt(action,
                       item.ticksLeft >= 1 ? "TID_TUT_SPEED_UP_ARTIFACT_RESEARCH" : "TID_TAP_ON_START_RESEARCH");
}

/// Whoever has salvaged his only artifact fetches another.
std::string ResearchArtifact(ClientTutorialHelper& guide) {
  if (HasShipsInRedStar()) return ExploreRedStar(guide);
  if (!IsAtHome()) return guide.ReturnHome();
  const ClientSpaceBuilding* const station =
      FindOwnBuilding([](const LogicSpaceBuilding& b) { return b.GetBuildingData().ResearchSlots > 0; });
  if (!station || station->Building.m_upgradeLevel < 0) return guide.Build(*Tables().GetResearchStation());
  const auto& items = station->Building.GetLogicComponent<LogicResearchComponent>()->m_lstResearchItems;
  for (size_t i = 0; i < items.size(); ++i)
    if (items[i].Artifact) return ResearchSlotOf(guide, *station, int(i), items[i]);
  const auto* const ship = ViewOf<ClientCapitalShip>(FindShip([](const LogicCapitalShip& s) {
    return IsOwn(s) &&
           std::ranges::any_of(s.m_lstCarriedJobs, [](const auto& i) { return i->IsArtifactButNotRelic(); });
  }));
  if (!ship) return ExploreRedStar(guide);
  return ship->IsTravelling() ? ""
                              : guide.MoveShip(*ship, station->Building, "TID_TUT_SELECT_TRANSPORT_SHIP",
                                               "TID_TUT_MOVE_SHIP_TO_RESEARCH_STATION");
}

/// The module comes out of an artifact.
std::string ResearchFirstModule(ClientTutorialHelper& guide) {
  const LogicModuleData& module = GetModule();
  const bool isFound = Tech().GetBlueprintsForModule(module.m_dataIndex) > 0;
  return isFound && !IsUnlocked(module) ? UnlockModule(guide, module) : ResearchArtifact(guide);
}

// Modules

static bool Has(const LogicCapitalShip& ship, const LogicModuleData& module) {
  return ship.FindModule(module.m_dataIndex) != nullptr;
}

/// One that takes it; a free one, if there is any.
static int FindSlotFor(const LogicCapitalShip& ship, const LogicModuleData& module) {
  int found = -1;
  for (const LogicModuleSlot& slot : ship.ModuleSlots) {
    if (slot.SlotType != module.SlotType) continue;
    if (!slot.Module) return slot.SlotIndex;
    if (found == -1) found = slot.SlotIndex;
  }
  return found;
}

static std::string FitModule(ClientTutorialHelper& guide, const ShipUpgradeDialog& dialog, const LogicCapitalShip& ship,
                             const LogicModuleData& module) {
  const AddModuleDialog* const choice = GetOpen<AddModuleDialog>();
  const Widget line = choice ? choice->GetLine(module) : Widget();
  if (dialog.GetShipId() != ship.ObjectID) return guide.Close(dialog, "TID_TUT_CLOSE_MODULES_DLG");
  if (line) return guide.PointAt(line, "TID_TUT_SELECT_TRANSPORT_MODULE");
  if (choice) return guide.Close(*choice);
  const int slot = FindSlotFor(ship, module);
  if (dialog.GetSelectedSlot() != slot) return guide.PointAt(dialog.GetSlot(slot), "TID_TUT_SELECT_EMPTY_MODULE_SLOT");
  return guide.PointAt(dialog.GetInstallButton(), "TID_TUT_SELECT_INSTALL_NEW_MODULE");
}

std::string InstallModule(ClientTutorialHelper& guide) {
  const LogicModuleData& module = GetModule();
  if (!IsAtHome()) return guide.ReturnHome();
  if (!IsUnlocked(module)) return UnlockModule(guide, module);
  const auto* const ship = ViewOf<ClientCapitalShip>(
      FindShip([&](const LogicCapitalShip& s) { return IsOwn(s) && s.IsTransportFleet() && !Has(s, module); }));
  if (!ship) return guide.BuildShip(*Tables().GetTransportShip());
  if (const ShipUpgradeDialog* const dialog = GetOpen<ShipUpgradeDialog>())
    return FitModule(guide, *dialog, ship->Ship, module);
  if (const ClientObjectInfoDialog* const info = GetOpen<ClientObjectInfoDialog>())
    return info->ObjectToShowInfoFor.Get() == ship
               ? guide.PointAt(info->GetModulesButton(), "TID_TUT_SELECT_EDIT_MODULES")
               : guide.Close(*info);
  if (!ship->IsSelected()) return guide.PointAt(ship, "TID_TUT_SELECT_TRANSPORT_SHIP");
  return guide.PointAt(Bar().ButtonRight(), "TIT_TUT_SELECT_MODULES");
}
