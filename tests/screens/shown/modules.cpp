#include "client/dialogs/modules/addmodule.h"
#include "client/dialogs/modules/shipmodules.h"
#include "client/dialogs/modules/technology.h"
#include "client/player/queries.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/modules/moduleslot.h"
#include "tests/screens/shown/home.h"

/// A large transport of a player who has found all modules. Its slots are full, but for one.
static LogicCapitalShip& FindFittedTransport(const ShownHome& home) {
  auto& ship = home.Find<LogicCapitalShip>([](const LogicCapitalShip& s) { return s.IsTransportFleet(); });
  ship.UpgradeToLevel(6);
  int free = 0;
  for (const LogicModuleData& row : LogicDataTables::Instance->m_lstModuleData) {
    if (row.DoNotAward) continue;
    LocalPlayer()->TechManager.m_moduleInfos[row.m_dataIndex] = {};
    const int slot = ship.GetModuleInstallSlot(row.m_dataIndex);
    if (slot != -1 && free++ > 0) ship.AddModule(row, 0, slot, true);
  }
  return ship;
}
static const Screen s_modules{"modules", [](Widget at) {
                                const auto* const home = Make<ShownHome>(at);
                                auto* const dialog = Make<ShipUpgradeDialog>(at);
                                dialog->Show(FindFittedTransport(*home));
                                dialog->SetSelectedSlot(1);
                              }};
/// All modules that the player has for the free slot are in the others.
static const Screen s_modulesAboard{
    "modules-aboard", [](Widget at) {
      const auto* const home = Make<ShownHome>(at);
      auto& ship = home->Find<LogicCapitalShip>([](const LogicCapitalShip& s) { return s.IsTransportFleet(); });
      ship.UpgradeToLevel(1);
      LocalPlayer()->TechManager.m_moduleInfos = {{0, {}}};
      ship.AddModule(LogicDataTables::Instance->m_lstModuleData[0], 0, 0, true);
      auto* const dialog = Make<ShipUpgradeDialog>(at);
      dialog->Show(ship);
      dialog->SetSelectedSlot(1);
    }};
static const Screen s_addModule{"modules-add", [](Widget at) {
                                  const auto* const home = Make<ShownHome>(at);
                                  Make<AddModuleDialog>(at)->Show(FindFittedTransport(*home).ModuleSlots[0]);
                                }};

/// Some are not found yet, one is in research.
static TechnologyDialog& ShowTechnology(Widget at) {
  Make<ShownHome>(at);
  LogicTechManager& tech = LocalPlayer()->TechManager;
  for (const LogicModuleData& row : LogicDataTables::Instance->m_lstModuleData)
    if (const int i = row.m_dataIndex; i % 4) tech.m_moduleInfos[i] = {3 * i, i % 4 == 1 ? -1 : i % row.m_levels};
  tech.ModuleUnderResearch = &LogicDataTables::Instance->m_lstModuleData[2];
  tech.m_secondsRemainingForUpgrade = 200;
  LocalPlayer()->HasAccessToWhiteStars = LocalPlayer()->HasAccessToBlueStars = true;
  return *Make<TechnologyDialog>(at);
}
static const Screen s_technology{"technology", [](Widget at) { ShowTechnology(at); }};
static const Screen s_technologyPage{
    "technology-page", [](Widget at) {
      TechnologyDialog& dialog = ShowTechnology(at);
      const auto& rows = LogicDataTables::Instance->m_lstModuleData;
      dialog.ShowUpgradePage(*std::ranges::find(rows, "TimeWarp", &LogicModuleData::m_name));
    }};
