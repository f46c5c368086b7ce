#include "client/dialogs/modules/addmodule.h"

#include "client/dialogs/modules/modulestats.h"
#include "client/player/orders.h"
#include "client/player/purchaseguard.h"
#include "client/player/queries.h"
#include "client/ui/commondialogs.h"
#include "logic/commands/modules/modules.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/modules/moduleslot.h"

N AddModuleDialog::View() { return Window("", List(m_modules).h(1000).grow()); }

/// Those that the player has unlocked and the ship does not have yet, or not in that level.
static std::vector<const LogicModuleData*> FindModulesFor(const LogicModuleSlot& slot) {
  std::vector<const LogicModuleData*> modules;
  for (const LogicModuleData& row : LogicDataTables::Instance->m_lstModuleData) {
    const int level = LocalPlayer()->TechManager.GetModuleUnlockLevel(row.m_dataIndex);
    const LogicModule* const installed = slot.m_fleet.FindModule(row.m_dataIndex);
    if (row.SlotType == slot.SlotType && !row.DoNotAward && level != -1 &&
        !(installed && installed->FixedUpgradeLevel >= level))
      modules.push_back(&row);
  }
  return modules;
}

void AddModuleDialog::Show(const LogicModuleSlot& slot) {
  TitleField.SetText(Loc("TID_SHIP_MODULE_SLOT_TYPE_" + std::to_string(int(slot.SlotType))));
  if (slot.Module && LogicInstallModuleCommand::CanUninstallModuleSlot(slot.SlotType))
    Make<InstallModuleItem>(m_modules->Container)->SetModule(*slot.Module->m_data, slot, true);
  for (const LogicModuleData* const module : FindModulesFor(slot))
    Make<InstallModuleItem>(m_modules->Container)->SetModule(*module, slot, false);
}

Widget AddModuleDialog::GetLine(const LogicModuleData& module) const {
  for (size_t i = 0; i < m_modules->Container.ItemCount(); ++i)
    if (const Widget line = m_modules->Container.Item(i); line.As<InstallModuleItem>()->Installs(module)) return line;
  return {};
}

// One module that fits

N InstallModuleItem::View() {
  N price = row(gap(), img("icons/credits", 32), txt("", "number").size(30).as(m_price)).gap(8).w(130);
  N heading = row(txt("", "strong").fit(28).as(m_title).grow(), txt("", "small").as(m_levelText)).gap(16);
  N texts = col(std::move(heading), txt("", "small").wrap().as(m_description)).gap(4);
  N face = row(img("modules/Battery", 96).as(m_picture), texts.grow(),
               txt("TID_UI_REMOVE", "strong").ink("RedPreset_Light").off().as(m_removal), price.as(m_priceArea));
  return PurchaseGuard::Around(btn([this] { OnButtonClicked(); }, face.gap(24).pad(24, 12)))
      .frame("frame/row")
      .tint("own");
}

void InstallModuleItem::SetModule(const LogicModuleData& module, const LogicModuleSlot& slot, bool isForUninstall) {
  m_shipId = slot.m_fleet.ObjectID;
  m_slotIndex = slot.SlotIndex;
  m_module = isForUninstall ? nullptr : &module;
  Root.Get()->Name = isForUninstall ? "remove" : module.m_name;
  Root.SetTint(FindColour(isForUninstall ? "RedPreset" : "own"));
  Root.SetAlpha(m_module && module.BSOnly && !slot.m_fleet.IsCombatShip() ? 0.5f : 1);
  m_picture.SetLook("modules/" + module.Icon);
  m_title.SetTextId(module.TID);
  m_description.SetText(DescribeModule(module));
  m_removal.Show(isForUninstall);
  ShowLevel(module);
}

void InstallModuleItem::ShowLevel(const LogicModuleData& module) {
  const int unlocked = LocalPlayer()->TechManager.GetModuleUnlockLevel(module.m_dataIndex);
  m_level = m_module ? unlocked : 0;
  m_levelText.SetText(Loc("TID_MODULE_LEVEL_INDICATOR", unlocked + 1));
  m_priceArea.Show(m_module && module.BCCost[m_level] > 0);
  m_price.SetText(Amount(module.BCCost[m_level]));
  PurchaseGuard::SetPurchase(Root, std::to_string(m_level));
}

/// Its research may end while the list is open.
void InstallModuleItem::OnUpdate() {
  if (m_module) ShowLevel(*m_module);
}

void InstallModuleItem::OnButtonClicked() const {
  const auto* const ship = FindObject<LogicCapitalShip>(m_shipId);
  if (!ship) return;
  const auto close = [] {
    if (AddModuleDialog::Instance) AddModuleDialog::Instance->OnCancelled();
  };
  const Order order{.Make = MakeFor<LogicInstallModuleCommand>(*ship, m_module, m_slotIndex, m_level),
                    .Item = "cr_module",
                    .CheckFirst = true,
                    .Sent = close};
  if (m_module) return PlaceOrder(order);
  if (CheckCommandValidity(*order.Make()))
    ShowConfirmDialog(Loc("TID_UNINSTALL_MODULE_CONFIRM"), [order](std::string_view) { PlaceOrder(order); });
}
