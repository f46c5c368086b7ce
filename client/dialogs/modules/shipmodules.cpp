#include "client/dialogs/modules/shipmodules.h"

#include "client/dialogs/modules/addmodule.h"
#include "client/dialogs/modules/modulestats.h"
#include "client/dialogs/modules/technology.h"
#include "client/player/queries.h"
#include "client/ui/lists.h"
#include "client/ui/messages.h"
#include "client/ui/sounds.h"
#include "client/view/highlighter.h"
#include "client/view/object.h"
#include "logic/commands/modules/modules.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/modules/moduleslot.h"

static constexpr float c_shipScale = 560, c_slotSize = 104;
static constexpr vec2 c_middle{0.5f, 0.5f};

N ShipUpgradeDialog::View() {
  N ship = stack(img("ships/modules/Transport_lv1")
                     .tint("own")
                     .alpha(0.6f)
                     .place({c_middle, c_middle, c_middle, {}, {c_shipScale, c_shipScale}})
                     .as(m_ship),
                 stack().place({}).as(m_slots));
  N head = row(txt("", "strong").fit(28).as(m_title).grow(), txt("", "number").size(30).as(m_level)).gap(16);
  N info = col(std::move(head), txt("", "small").wrap().as(m_description), gap(),
               Button("TID_UI_INSTALL", "own", [this] { OnInstallClicked(); }).name("install").as(m_install),
               Button("icons/technology", "TID_MODULE_BLUEPRINTS_DLG_TITLE", "own", [this] {
                 OnCancelled();
                 Toggle<TechnologyDialog>();
               }).as(m_technology));
  return Window("TID_UI_SHIP_MODULES", ship.h(880).grow(), info.gap(12).h(320).pad(24, 20).frame("frame/row"));
}

void ShipUpgradeDialog::Show(const LogicCapitalShip& ship) {
  TutorialVerticalOffsetFactor = 0.4f;
  m_shipId = ship.ObjectID;
  m_selectedSlot = -1;
  CreateHighlighter(Root, ViewOf<ClientObject>(&ship));
  TitleField.SetText(ship.FleetName.empty() ? Loc(ship.m_data->TID) : ship.FleetName, Trust::Player);
  ShowShip(ship);
}

void ShipUpgradeDialog::SetSelectedSlot(int index) {
  m_selectedSlot = m_selectedSlot == index ? -1 : index;
  if (m_selectedSlot != -1) SFXManager::OnSelectModuleSlot();
}

void ShipUpgradeDialog::OnUpdate() {
  Dialog::OnUpdate();
  const auto* const ship = FindObject<LogicCapitalShip>(m_shipId);
  if (!ship) return OnCancelled();
  ShowShip(*ship);
  const bool isSelected = m_selectedSlot >= 0 && m_selectedSlot < int(ship->ModuleSlots.size());
  ShowSlot(isSelected ? &ship->ModuleSlots[size_t(m_selectedSlot)] : nullptr);
}

void ShipUpgradeDialog::ShowShip(const LogicCapitalShip& ship) const {
  const std::string name = "ships/modules/" + ship.m_data->m_name + "_lv" + std::to_string(ship.ShipUpgradeLevel + 1);
  const Look* const picture = FindLook(name);  // a newer server may know further levels
  m_ship.Show(picture);
  if (picture) m_ship.SetLook(name);
  Sync<ModuleSlot>(m_slots, ship.ModuleSlots, [&](ModuleSlot& widget, const LogicModuleSlot& slot) {
    const vec2* const place = picture ? picture->Point("slot" + std::to_string(slot.SlotIndex)) : nullptr;
    widget.Root.Show(place);
    if (place) widget.Root.SetPlace({c_middle, c_middle, c_middle, *place * c_shipScale, {c_slotSize, c_slotSize}});
    widget.SetSlot(slot, slot.SlotIndex == m_selectedSlot);
  });
}

// The selected slot

/// Modules are changed at home.
static bool CanInstallModules() {
  const LogicSolarSystem* const system = CurrentSolarSystem();
  return system && system->OwnerPlayerId == LocalPlayer()->Id;
}

/// Why an empty slot stays empty.
static std::string_view ExplainEmptySlot(const LogicModuleSlot& slot) {
  const LogicTechManager& tech = LocalPlayer()->TechManager;
  const auto has = [&](auto isSuch) {
    return std::ranges::any_of(LogicDataTables::Instance->m_lstModuleData, [&](const LogicModuleData& row) {
      return !row.Hide && row.SlotType == slot.SlotType && isSuch(row.m_dataIndex);
    });
  };
  const auto isUnlocked = [&](int module) { return tech.GetModuleUnlockLevel(module) >= 0; };
  if (has([&](int module) { return isUnlocked(module) && !slot.m_fleet.FindModule(module); })) return "";
  if (has([&](int module) { return !isUnlocked(module) && tech.GetBlueprintsForModule(module) > 0; }))
    return "TID_UI_MODULES_LOCKED";
  return has(isUnlocked) ? "TID_UI_MODULES_ABOARD" : "TID_UI_NO_MODULES_FOUND";
}

void ShipUpgradeDialog::ShowSlot(const LogicModuleSlot* slot) const {
  const LogicModule* const module = slot ? slot->Module.get() : nullptr;
  m_level.SetText(module ? Loc("TID_MODULE_LEVEL_INDICATOR", module->FixedUpgradeLevel + 1) : "");
  m_level.Show(module);
  m_install.Show(slot);
  m_technology.Show(false);
  m_install.SetAlpha(CanInstallModules() ? 1 : 0.5f);
  if (!slot) {
    m_title.SetTextId("TID_UI_SELECT_SLOT");
    return m_description.SetText("");
  }
  SetButtonText(m_install, module ? "TID_UI_REPLACE" : "TID_UI_INSTALL");
  if (!module) {
    const std::string_view reason = ExplainEmptySlot(*slot);
    m_title.SetText(Loc("TID_SHIP_MODULE_SLOT_TYPE_" + std::to_string(int(slot->SlotType))));
    m_description.SetTextId(reason);
    m_technology.Show(!reason.empty());
    return m_install.Show(reason.empty());
  }
  const LogicModuleData& data = *module->m_data;
  m_title.SetTextId(data.TID);
  m_description.SetText(DescribeModule(data));
  const LogicTechManager& tech = LocalPlayer()->TechManager;
  m_install.Show(tech.CanInstallModuleForSlot(slot->SlotType, data.m_dataIndex) ||
                 module->FixedUpgradeLevel < tech.GetModuleUnlockLevel(data.m_dataIndex) ||  // that of a new ship
                 LogicInstallModuleCommand::CanUninstallModuleSlot(slot->SlotType));
}

void ShipUpgradeDialog::OnInstallClicked() const {
  const auto* const ship = FindObject<LogicCapitalShip>(m_shipId);
  if (!ship || m_selectedSlot == -1 || AddModuleDialog::Instance) return;
  if (!CanInstallModules()) return Refuse("TID_CANNOT_EDIT_MODULES_ON_STAR");
  Toggle<AddModuleDialog>(ship->ModuleSlots[size_t(m_selectedSlot)]);
}

// The slots

N ModuleSlot::View() {
  const auto select = [this] {
    if (ShipUpgradeDialog::Instance) ShipUpgradeDialog::Instance->SetSelectedSlot(m_index);
  };
  return btn(select, stack(img("plate/Trade", c_slotSize).as(m_picture),
                           img("ring").tint("cyan").place({{}, {1, 1}, c_middle, {}, {28, 28}}).as(m_ring)));
}

void ModuleSlot::SetSlot(const LogicModuleSlot& slot, bool isSelected) {
  constexpr const char* plates[] = {"plate/Trade", "plate/Mining", "plate/Support", "plate/Weapon", "plate/Shield"};
  m_index = slot.SlotIndex;
  Root.Get()->Name = "slot" + std::to_string(m_index);
  m_picture.SetLook(slot.Module ? "modules/" + slot.Module->m_data->Icon : plates[int(slot.SlotType)]);
  if (!std::exchange(m_isSelected, isSelected)) m_mark = 0;
}

/// The mark is drawn round it once.
void ModuleSlot::OnUpdate() {
  m_mark = std::min(1.f, m_mark + 5 * Clock::The().Dt);
  m_ring.Show(m_isSelected);
  m_ring.SetFill(m_mark);
}
