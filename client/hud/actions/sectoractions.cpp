#include "client/hud/actions/actions.h"
#include "client/player/orders.h"
#include "client/player/queries.h"
#include "client/ui/messages.h"
#include "client/view/sector.h"
#include "client/view/spacebuilding.h"
#include "client/view/touch/pickmode.h"
#include "client/view/touch/placement.h"
#include "client/view/touch/selection.h"
#include "logic/commands/world/planets.h"
#include "logic/players/humanplayer.h"
#include "logic/world/components/scoutcomponent.h"
#include "logic/world/spacebuildingdata.h"

static bool IsExplored(const LogicSector& sector) { return sector.IsVisibleByPlayer(LocalPlayer()->Id); }

static LogicSpaceBuilding* GetAvailableScanner(const LogicSector& sector) {
  return LogicUnlockSectorCommand::GetAvailableScannerToRevealSector(*CurrentSolarSystem(), LocalPlayer()->Id, sector);
}

static void StartSectorExplore(const LogicSector& sector, const LogicSpaceBuilding& scanner) {
  const LogicSolarSystem& system = *CurrentSolarSystem();
  const auto make = [q = sector.q, r = sector.r, id = scanner.ObjectID]() -> CommandRef {
    const LogicSector* const target = CurrentSolarSystem()->HexGrid.GetSector(q, r);
    const auto* const building = FindObject<LogicSpaceBuilding>(id);
    return target && building ? std::make_shared<LogicUnlockSectorCommand>(*target, *building) : nullptr;
  };
  PlaceOrder({.Make = make,
              .Item = "unlock-sector",
              .Question = Loc("TID_UNLOCK_SECTOR_CONFIRM"),
              .Seconds = LogicUnlockSectorCommand::GetUnlockTime(sector, system)});
}

/// Nobody is to pay twice for a sector.
static bool IsBeingExplored(const LogicSector& sector) { return ViewOf<ClientSector>(&sector)->GetScanner(); }
static bool IsLeft(const LogicSector& sector) { return !IsExplored(sector) && !IsBeingExplored(sector); }

static void PickSectorToExplore() {
  const auto* const selected = Selected().GetSingle<ClientSpaceBuilding>();
  const auto* const scan = selected ? selected->Building.GetLogicComponent<LogicScoutComponent>() : nullptr;
  if (!scan) return;
  if (scan->m_ticksRemainingForScout >= 1) return Refuse("TID_SCANNER_BUSY");
  const LogicHexGridMap& grid = CurrentSolarSystem()->HexGrid;
  const LogicSector* const place = grid.GetSectorAtPosition(selected->Building.GetPosition());
  if (place && std::ranges::none_of(grid.GetAdjacentSectors(*place), [](auto* next) { return IsLeft(*next); }))
    return Refuse("TID_HUD_PLACE_LOCATION_INVALID_NO_NEED_FOR_SRS");

  const auto isOurs = [id = selected->Building.ObjectID](const LogicSector& sector) {
    const LogicSpaceBuilding* const scanner = IsLeft(sector) ? GetAvailableScanner(sector) : nullptr;
    return scanner && scanner->ObjectID == id;
  };
  const auto pick = [isOurs](const ClientObject& picked) {
    const LogicSector& sector = static_cast<const ClientSector&>(picked).Sector;
    if (!isOurs(sector))
      return Fail(IsExplored(sector)        ? "TID_SECTOR_ALREADY_EXPLORED"
                  : IsBeingExplored(sector) ? "TID_SECTOR_BEING_EXPLORED"
                                            : "TID_SECTOR_NOT_ADJACENT");
    StartSectorExplore(sector, *GetAvailableScanner(sector));
    EnableSectorBuildAllowVisualization(false);
    return true;
  };
  PickMode::Instance->EnterPickGameObjectMode(Loc("TID_SELECT_REVEAL_SECTOR"), pick, PickMode::Sector,
                                              [] { EnableSectorBuildAllowVisualization(false); });
  EnableSectorBuildAllowVisualization(true, isOurs, true);
}
static constexpr Action c_pickSector{"RadialIcon_RevealSector", "TID_OBJ_ACTION_EXPLORE_SECTOR", PickSectorToExplore};

static void OnExploreSector() {
  const auto* const selected = Selected().GetSingle<ClientSector>();
  if (!selected) return;
  if (const LogicSpaceBuilding* const scanner = GetAvailableScanner(selected->Sector))
    StartSectorExplore(selected->Sector, *scanner);
  else Refuse("TID_SCANNER_REQUIRED");
}
static constexpr Action c_explore{"RadialIcon_RevealSector", "TID_OBJ_ACTION_EXPLORE_SECTOR", OnExploreSector, nullptr,
                                  true};

static void OnFinishSectorExploreNow() {
  const Selection& selected = Selected();
  const LogicSpaceBuilding* scanner = nullptr;
  if (const auto* const building = selected.GetSingle<ClientSpaceBuilding>()) scanner = &building->Building;
  else if (const auto* const sector = selected.GetSingle<ClientSector>()) scanner = sector->GetScanner();
  if (!scanner) return;
  PlaceOrder(
      {.Make = MakeFor<LogicCommandSpeedUpSectorUnlock>(*scanner), .Question = Loc("TID_CONFIRM_SECTOR_SPEEDUP")});
}
static constexpr Action c_finishScan{"RadialIcon_FinishNow", "TID_OBJ_ACTION_FINISH_NOW", OnFinishSectorExploreNow,
                                     nullptr, true};

Offer OfferScan(const LogicSpaceBuilding& scanner) {
  const LogicSpaceBuildingData& row = scanner.GetBuildingData();
  const auto* const scan = scanner.GetLogicComponent<LogicScoutComponent>();
  if (!scan || row.SectorUnlockCost[0] <= 0) return {};
  if (scan->m_ticksRemainingForScout > 0)
    return {&c_finishScan, Crystals, LogicCommandSpeedUpSectorUnlock::GetPremiumCurrencyCost(scanner)};
  if (scanner.IsUnderConstruction()) return {};
  return {&c_pickSector, Credits, row.SectorUnlockCost[scanner.m_upgradeLevel]};
}

Offers OffersFor(const ClientSector& view) {
  LogicSolarSystem& system = *CurrentSolarSystem();
  const int64_t player = LocalPlayer()->Id;
  if (const LogicSpaceBuilding* const scanner = view.GetScanner())
    return {.Bottom = {&c_finishScan, Crystals, LogicCommandSpeedUpSectorUnlock::GetPremiumCurrencyCost(*scanner)}};
  if (system.OwnerPlayerId != player || IsExplored(view.Sector) || !view.Sector.CanBeUnlocked(system, player))
    return {};
  return {.Bottom = {&c_explore, Credits, LogicUnlockSectorCommand::GetCost(view.Sector, system)}};
}
