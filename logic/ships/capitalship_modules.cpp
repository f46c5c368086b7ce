/*
 * Manages the module slots of a capital ship: it adds slots, fills them, searches the fitted
 * modules and works out what they do for the ship. A slot has a fixed type and owns its module,
 * and both AddModule and ReplaceModule pass through GetFittingSlot, which checks index and type.
 * Many of the questions further down hand a condition to FindFirst and use the pointer it returns
 * as a yes or no. A module sits in its slot while it is still being installed, so questions that
 * need a finished one ask IsUnderInstallation themselves.
 */
#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/world/solarsystem.h"

// --- Slots ---

void LogicCapitalShip::AddModuleSlots(int level) {
  // The index given to a slot is the list's size before the insertion, so it equals its position:
  // with two slots present, the next one gets 2. GetModuleInstallSlot hands this index out and
  // GetFittingSlot subscripts with it, so the order of slots must not change. A second call for
  // the same level appends the same slots again.
  for (const ModuleSlotType type : GetCapitalShipData()->NewModuleSlots[level])
    ModuleSlots.emplace_back(*this, int(ModuleSlots.size()), type);
}

/// Mends transports that were upgraded when their design had a slot less.
void LogicCapitalShip::AddExtraTradeSlotAtLv3PlusTransport() {
  // Levels count from 0, which is why the log message below adds 1: the value 2 is level 3.
  if (!IsTransportFleet() || ShipUpgradeLevel < 2) return;
  LogicCallbacks& host = *LogicCallbacks::Instance;
  const int64_t system = m_solarSystem->SolarSystemID;
  if (ModuleSlots.empty()) return host.LogErrorFormat("Ship {0} did not have module slots, ssid={1}", ObjectID, system);
  const int tradeSlots = int(std::ranges::count(ModuleSlots, ModuleSlotType::Trade, &LogicModuleSlot::SlotType));
  // At level value 2, a transport with two trade slots passes (2 < 2 is false) and gets its third.
  // With three it stops here, so a ship just brought to three gains nothing from a second call at
  // that level.
  if (ShipUpgradeLevel < tradeSlots)
    return host.LogErrorFormat("Ignoring transport {0}, player {1}, ssid {2}, already had {3} slots at level {4}",
                               ObjectID, OwnerPlayerId, system, tradeSlots, ShipUpgradeLevel + 1);
  host.LogDebugFormat("Adding new trade slot to ship {0}, player {1}, ssid {2}, type {3}", ObjectID, OwnerPlayerId,
                      system, m_data->m_dataIndex);
  ModuleSlots.emplace_back(*this, int(ModuleSlots.size()), ModuleSlotType::Trade);
}

LogicModuleSlot* LogicCapitalShip::GetFittingSlot(const LogicModuleData& moduleData, int slotIndex) {
  if (slotIndex < 0 || slotIndex >= int(ModuleSlots.size())) return nullptr;
  LogicModuleSlot& slot = ModuleSlots[slotIndex];
  return slot.SlotType == moduleData.SlotType ? &slot : nullptr;
}

// The caller owns the result, which is in no slot yet and whose installation has already started.
// Whoever wants it ready at once must call FinishInstallNow.
std::unique_ptr<LogicModule> LogicCapitalShip::MakeModule(const LogicModuleData& moduleData, int upgradeLevel) {
  auto module = std::make_unique<LogicModule>(&moduleData, *this);
  module->FixedUpgradeLevel = upgradeLevel;
  module->StartInstallation(upgradeLevel);
  return module;
}

void LogicCapitalShip::AddModule(const LogicModuleData& moduleData, int upgradeLevel, int slotIndex,
                                 bool finishImmediately) {
  LogicModuleSlot* slot = GetFittingSlot(moduleData, slotIndex);
  // An occupied slot is left as it is, and the caller isn't told. Use ReplaceModule to put a
  // module over another.
  if (!slot || slot->Module) return;
  slot->Module = MakeModule(moduleData, upgradeLevel);
  if (finishImmediately) slot->Module->FinishInstallNow();
}

LogicModule* LogicCapitalShip::ReplaceModule(const LogicModuleData& moduleData, int upgradeLevel, int slotIndex) {
  LogicModuleSlot* slot = GetFittingSlot(moduleData, slotIndex);
  if (!slot) return nullptr;
  auto module = MakeModule(moduleData, upgradeLevel);
  module->FinishInstallNow();
  // The old module gets its OnDestroy while it still exists; the move on the next line then
  // deletes it. An empty slot is accepted too, and the returned pointer stays owned by the slot.
  if (slot->Module) slot->Module->OnDestroy();
  slot->Module = std::move(module);
  return slot->Module.get();
}

// Picks the first empty slot of the right type. The -1 for an unknown row or a full ship can go
// straight into AddModule, which ignores it.
int LogicCapitalShip::GetModuleInstallSlot(int moduleDataIndex) const {
  const auto& rows = LogicDataTables::Instance->m_lstModuleData;
  if (moduleDataIndex < 0 || moduleDataIndex >= int(rows.size())) return -1;
  for (const LogicModuleSlot& slot : ModuleSlots)
    if (!slot.Module && slot.SlotType == rows[moduleDataIndex].SlotType) return slot.SlotIndex;
  return -1;
}

// --- Finding modules ---

static LogicModule* FindFirst(const LogicCapitalShip& ship, auto condition) {
  for (LogicModule& module : ship.GetModules())
    if (condition(*module.m_data, module)) return &module;
  return nullptr;
}

LogicModule* LogicCapitalShip::FindModule(int moduleId) const {
  return FindFirst(*this, [=](auto& data, auto&) { return data.m_dataIndex == moduleId; });
}

// Compares addresses, not contents, so the row must be the one the module was made from. A null
// row matches nothing.
LogicModule* LogicCapitalShip::GetModule(const LogicModuleData* row) const {
  return FindFirst(*this, [=](auto& data, auto&) { return &data == row; });
}

LogicModule* LogicCapitalShip::GetModuleAtSlot(int n) const {
  return n >= 0 && n < int(ModuleSlots.size()) ? ModuleSlots[n].Module.get() : nullptr;
}

/// Of several slots of a kind, only the first one's module works.
static LogicModule* GetWorkingModule(const LogicCapitalShip& ship, ModuleSlotType type) {
  const auto slot = std::ranges::find(ship.ModuleSlots, type, &LogicModuleSlot::SlotType);
  // An empty or unfinished first slot ends the search, even if a second slot of the same type
  // holds a finished module.
  if (slot == ship.ModuleSlots.end() || !slot->Module || slot->Module->IsUnderInstallation()) return nullptr;
  return slot->Module.get();
}

LogicModule* LogicCapitalShip::GetShieldModule() const { return GetWorkingModule(*this, ModuleSlotType::Shield); }
LogicModule* LogicCapitalShip::GetWeaponModule() const { return GetWorkingModule(*this, ModuleSlotType::Weapon); }

LogicModule* LogicCapitalShip::GetSanctuary() const {
  return FindFirst(*this, [](auto& data, auto&) { return data.JumpToSafety; });
}

static bool IsTeleport(const LogicModuleData& data) {
  // Entry 0 of a per-level table serves as the test for whether the module has that ability at
  // all; the bonus and trade burst checks below do the same.
  return data.IsTeleport || data.ActivationPrepTicksPerItemOnTeleportTargetPlanet[0] != 0;
}

LogicModule* LogicCapitalShip::GetModuleInPrep(bool onlyConsiderModsThatPreventMovement) const {
  return FindFirst(*this, [=](auto& data, auto& module) {
    // TeleportToClosestCombat holds the ship in place here, although IsPreparingToTeleport doesn't
    // count it as a teleport.
    const bool preventsMovement = IsTeleport(data) || data.TeleportToClosestCombat;
    return module.ActivationPrepTicksRemaining > 0 && (preventsMovement || !onlyConsiderModsThatPreventMovement);
  });
}

int LogicCapitalShip::GetRemainingSecondsForInstall(int n) const {
  const LogicModule* module = GetModuleAtSlot(n);
  // Rounds down, so the last fraction of a second shows as 0 while the module is still installing.
  // An empty or invalid slot gives 0 as well.
  return module ? LogicMath::Max(module->TimeToInstallTicks, 0) / LogicTime::TicksPerSecond : 0;
}

// --- What the modules do for the ship ---

bool LogicCapitalShip::IsInstallingModule() const {
  return FindFirst(*this, [](auto&, auto& module) { return module.IsUnderInstallation(); });
}

bool LogicCapitalShip::IsPreparingToTeleport() const {
  return FindFirst(*this, [](auto& data, auto& m) { return IsTeleport(data) && m.ActivationPrepTicksRemaining > 0; });
}

bool LogicCapitalShip::IsStealthed() const {
  return FindFirst(*this, [](auto& data, auto& module) { return module.IsActive() && data.IsStealth; });
}

bool LogicCapitalShip::IsTauntTarget() const {
  return FindFirst(*this, [](auto& data, auto& m) { return m.IsActive() && data.IsTaunt && !m.IsUnderInstallation(); });
}

int LogicCapitalShip::GetWaypointShipmentBonusReward() const {
  // Only the first matching module pays; a second one adds nothing. The module needn't be active,
  // just installed.
  const LogicModule* module = FindFirst(
      *this, [](auto& data, auto& m) { return data.WaypointShipmentRewardBonus[0] > 0 && !m.IsUnderInstallation(); });
  return module ? module->m_data->WaypointShipmentRewardBonus[module->FixedUpgradeLevel] : 0;
}

int LogicCapitalShip::GetJobPayoutIncreasePercent() const {
  int percent = 0;
  // Percentages are added, not compounded: modules of 10 and 20 give 30.
  for (const LogicModule& module : GetModules())
    if (module.IsActive() && !module.IsUnderInstallation()) percent += module.GetJobPayoutIncreasePercent();
  return percent;
}

void LogicCapitalShip::NotifyModulesOfDeliveredShipments(int count) {
  for (LogicModule& module : GetModules())
    if (module.IsActive() && !module.IsUnderInstallation() && module.m_data->TradeBurstShipmentsStart[0] > 0)
      module.m_customVariable += count;
}

void LogicCapitalShip::DeactivateActivePullModule() {
  for (LogicModule& module : GetModules())
    if (module.IsActive() && module.m_data->PullShips) module.ForceDeactivate();
}

void LogicCapitalShip::ApplySalvageBonus() {
  // Asks only for a finished installation, not for IsActive, so idle modules give their bonus too.
  for (LogicModule& module : GetModules())
    if (!module.IsUnderInstallation()) module.ApplySalvageBonus();
}

void LogicCapitalShip::DestroyModules() {
  // Calls the hook only; the slots keep owning their modules afterwards.
  for (LogicModule& module : GetModules()) module.OnDestroy();
}
