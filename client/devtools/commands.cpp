/*
 * Turns the buttons of a developer panel into debug commands for the server. ShowDebugCommands
 * walks a table of categories and calls the function of the open one, which lists either enum
 * names or rows of game data. A press builds one LogicDebugCommand and hands it to
 * ClientApplication; the local game state is only read here. Nothing is kept between calls but the
 * open index, and that belongs to the caller.
 */
#include "client/devtools/commands.h"

#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "client/view/sector.h"
#include "client/view/ship.h"
#include "client/view/touch/selection.h"
#include "logic/core/datatables.h"
#include "logic/players/goals/goaldata.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/moduledata.h"
#include "net/client/clientapplication.h"

// A selected sector goes along as q and r, anything else as its object id, so the two are never
// both filled in. Without a player or a selection those fields keep the command's defaults.
void SendDebugCommand(DebugCommandType type) {
  auto command = std::make_shared<LogicDebugCommand>();
  command->m_type = type;
  if (const LogicHumanPlayer* const player = LocalPlayer()) command->LongParam = player->AllianceId;
  const ClientObject* const selected = Selected().GetSingle();
  if (const auto* const sector = dynamic_cast<const ClientSector*>(selected))
    command->selectedSectorQ = sector->Sector.q, command->selectedSectorR = sector->Sector.r;
  else if (selected) command->m_selectedObjectId = selected->Object->ObjectID;
  ClientApplication::Instance->SendClientCommand(command);
}

// Leaves out alliance and selection, unlike SendDebugCommand: an object is named only if the
// caller passes one.
static void SendRow(DebugCommandType type, const LogicData& row, const LogicGameObject* object = nullptr) {
  auto command = std::make_shared<LogicDebugCommand>();
  command->m_type = type;
  command->DataIndex = row.m_dataIndex;
  if (object) command->m_selectedObjectId = object->ObjectID;
  ClientApplication::Instance->SendClientCommand(command);
}

/// Those whose names begin with the category's.
static void ShowTypes(Quick& quick, std::string_view category) {
  int type = 0;
  for (std::string_view name : Split(GetNames(DebugCommandType()), ", ")) {
    // The position among the names serves as the value, so the enumerators must run from 0 without
    // gaps. It moves on before the filter, because a skipped name uses up its number too.
    const auto command = DebugCommandType(type++);
    if (!name.starts_with(Text(category, "_"))) continue;
    std::string label(name.substr(category.size() + 1));
    std::ranges::replace(label, '_', ' ');
    if (quick.Button(label)) SendDebugCommand(command);
  }
}

/// With what keeps the player from getting it.
static void ShowObjectives(Quick& quick, std::string_view) {
  const LogicHumanPlayer* const player = LocalPlayer();
  const LogicSolarSystem* const system = CurrentSolarSystem();
  if (!player || !system) return;
  const auto ink = [](bool isGood) { return isGood ? "green" : "red"; };
  for (const LogicPlayerGoalData& row : LogicDataTables::Instance->m_lstPlayerGoals) {
    // -1 means that no level is valid: LEVEL then turns red and has no number. The colours only
    // inform, and the button sends in any case.
    const int level = row.GetValidGoalLevelForPlayer(*player, *system);
    const std::string label = Format(
        "{0}\n<size=26><color={1}>PREREQ</color>      <color={2}>LEVEL {3}</color>      "
        "<color={4}>VALIDITYCB 0</color></size>",
        {row.m_name, ink(row.CheckPrerequisites(*player)), ink(level != -1), level == -1 ? "" : std::to_string(level),
         ink(row.IsGoalValid(0, *player, *system))});
    if (quick.Button(label, Trust::Ours)) SendRow(DebugCommandType::OBJECTIVE_SET_AT_SLOT_0, row);
  }
}

static void ShowModules(Quick& quick, std::string_view) {
  const ClientObject* const selected = Selected().GetSingle();
  // The button comes first in the condition, so the whole list is drawn even with nothing
  // selected; a press then does nothing.
  for (const LogicModuleData& row : LogicDataTables::Instance->m_lstModuleData)
    if (quick.Button(Loc(row.TID)) && selected && selected->Object)
      SendRow(DebugCommandType::ADD_MODULE, row, selected->Object);
}

static void ShowModulesOfShip(Quick& quick, std::string_view) {
  const auto* const view = Selected().GetSingle<ClientCapitalShip>();
  const auto* const ship = view ? dynamic_cast<const LogicCapitalShip*>(view->Object) : nullptr;
  if (!ship) return;
  for (const LogicModuleSlot& slot : ship->ModuleSlots) {
    const LogicModuleData* const row = slot.Module ? slot.Module->m_data : nullptr;
    // Here the button comes last, so empty slots and modules that are not of the Activated kind
    // get none.
    if (row && row->ActivationType == ModuleActivationType::Activated && quick.Button(Loc(row->TID)))
      SendRow(DebugCommandType::ACTIVATE_MODULE, *row, ship);
  }
}

static constexpr struct {
  std::string_view Name;
  void (*Show)(Quick& quick, std::string_view category) = ShowTypes;
} c_categories[] = {
    {"GAME"},
    {"RESOURCES"},
    {"TUTORIAL"},
    {"OBJECTIVES", ShowObjectives},
    {"TIME"},
    {"MAP"},
    {"SHIPS"},
    {"INSTALL MODULE", ShowModules},
    {"ACTIVATE MODULE", ShowModulesOfShip},
    {"MISSION"},
    {"LOC_TESTING"},
};

void ShowDebugCommands(Quick& quick, int& openCategory) {
  int index = 0;
  for (const auto& [name, show] : c_categories) {
    const int category = index++;
    // A press on the open category closes it: with 2 open, pressing 2 gives -1 and pressing 4
    // gives 4. The next line already sees the new value.
    if (quick.Button(name)) openCategory = openCategory == category ? -1 : category;
    if (openCategory == category) quick.Lines([&] { show(quick, name); });
  }
}
