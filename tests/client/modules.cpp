#include "logic/commands/modules/modules.h"

#include <doctest/doctest.h>

#include "client/dialogs/modules/shipmodules.h"
#include "client/dialogs/objectinfo.h"
#include "client/hud/hud.h"
#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "client/view/find.h"
#include "client/view/staticobject.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/pickmode.h"
#include "client/view/touch/selection.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/modules/moduleslot.h"
#include "tests/client/playedclient.h"
#include "tests/play/testfolder.h"

namespace {
/// A home whose player has found all modules, with a transport selected.
struct Hangar {
  const TestFolder Folder;
  ServerProcess Server{Folder.Path, {"--seed", "7", "--rich-homes"}};
  PlayedClient Client{Folder.Path / "client", Server};

  LogicCapitalShip& SelectTransport() {
    Client.Start();
    Client.Run(1);
    for (LogicCapitalShip& ship : Client.System().SortedShips)
      if (ship.IsTransportFleet() && ship.OwnerPlayerId == LocalPlayer()->Id) {
        Selected().SetSingle(ViewOf<ClientObject>(&ship));
        Client.Run(0.5);
        return ship;
      }
    throw std::logic_error("the player has no such ship");
  }

  const LogicModule& Install(const LogicCapitalShip& ship, const std::string& name) {
    const auto& rows = LogicDataTables::Instance->m_lstModuleData;
    const LogicModuleData& row = *std::ranges::find(rows, name, &LogicModuleData::m_name);
    const auto slot = std::ranges::find(ship.ModuleSlots, row.SlotType, &LogicModuleSlot::SlotType);
    REQUIRE(slot != ship.ModuleSlots.end());
    Client.Tap(Loc("TID_OBJECT_ACTION_SHIP_UPGRADE"));
    Client.Run(0.5);
    Client.Tap("slot" + std::to_string(slot->SlotIndex));
    Client.Run(0.1);
    Client.Tap("install");
    Client.Run(0.5);
    Client.Tap(name);
    Client.RunUntil([&] { return ship.FindModule(row.m_dataIndex); });
    Client.Run(0.5);
    CHECK(Client.Shows(Loc("TID_UI_REPLACE")));
    Client.Press(Key::Escape);
    Client.Run(0.5);
    CHECK(!ShipUpgradeDialog::Instance);
    return *ship.FindModule(row.m_dataIndex);
  }
};
}  // namespace

TEST_CASE("a player fits a module and activates it, and it tells what it brings and how long it lasts") {
  Hangar home;
  PlayedClient& client = home.Client;
  const LogicCapitalShip& ship = home.SelectTransport();
  const int credits = LocalPlayer()->EconomyManager.GetStoredBC();
  const LogicModule& module = home.Install(ship, "TradeBoost");
  client.Run(1);
  CHECK(LocalPlayer()->EconomyManager.GetStoredBC() == credits - module.m_data->BCCost[0]);

  const int hydrogen = LocalPlayer()->EconomyManager.GetStoredFuel();
  client.Tap("TradeBoost");
  client.RunUntil([&] { return module.IsActive(); });
  client.Run(1);
  CHECK(LocalPlayer()->EconomyManager.GetStoredFuel() == hydrogen - module.m_data->ActivationFuelCost[0]);
  CHECK(client.Shows("+" + std::to_string(module.m_data->JobPayoutIncreasePercent[0]) + "%"));
  client.Tap("TradeBoost");
  client.Run(0.2);
  CHECK(client.Shows(Loc("TID_MODULE_ALREADY_ACTIVATED")));
  client.Run(3);
  CHECK(client.IsInPlay());

  // Who taps on and on until it is ready has it then.
  const auto tapOn = [&] {
    for (int i = 0; i < 3; ++i) client.Tap("TradeBoost"), client.Run(0.1);
    return LocalPlayer()->EconomyManager.GetStoredFuel();
  };
  const int before = tapOn();
  auto& ready = const_cast<LogicModule&>(module);
  ready.ActiveEffectTimer = ready.ActivateCooldownTimer = 0;
  CHECK(tapOn() == before - module.m_data->ActivationFuelCost[0]);
}

TEST_CASE("the arrows stay where they are, whichever of the ships has modules") {
  Hangar home;
  PlayedClient& client = home.Client;
  home.Install(home.SelectTransport(), "TradeBoost");
  const ClientObject* const selected = Selected().GetSingle();
  const vec2 place = client.FindShown("next").GetRect().Centre();
  client.Tap("next");
  client.Run(0.5);
  CHECK(Selected().GetSingle() != selected);
  CHECK(client.FindShown("next").GetRect().Centre() == place);
}

TEST_CASE("a ship's information leads to its modules") {
  Hangar home;
  const LogicCapitalShip& ship = home.SelectTransport();
  home.Client.Tap("info");
  home.Client.Run(0.5);
  REQUIRE(ClientObjectInfoDialog::Instance);
  home.Client.Tap("editModules");
  home.Client.Run(0.5);
  CHECK(!ClientObjectInfoDialog::Instance);
  REQUIRE(ShipUpgradeDialog::Instance);
  CHECK(ShipUpgradeDialog::Instance->GetShipId() == ship.ObjectID);
}

TEST_CASE("a player aims a module: a wrong target is refused, and on a right one it works") {
  Hangar home;
  PlayedClient& client = home.Client;
  LogicCapitalShip& ship = home.SelectTransport();
  LogicModule& module = *ship.FindModule(home.Install(ship, "ShipmentDrone").m_data->m_dataIndex);
  const size_t ships = client.System().SortedShips.size();
  const auto aimAt = [&](bool isRight) {
    const auto* const target = FindClosestObject<ClientStaticObject>({}, false, [&](ClientStaticObject& view) {
      std::string reason;
      return LogicCommandActivateModule::ValidateTarget(client.System().GetGameObjectById(view.Object->ObjectID),
                                                        module, ship, reason) == isRight;
    });
    REQUIRE(target);
    client.Tap("ShipmentDrone");
    client.Run(0.5);
    CHECK(client.Shows(Loc("TID_HUD_PICK_DRONE_TARGET")));
    SolarSystemCamera::Instance->SetCameraPosition(target->GetWorldPosition(), false);
    client.Run(0.5);
    client.TapWorld(target->GetWorldPosition());
    client.Run(0.5);
    CHECK(!PickMode::Instance->IsInPlacementOrMovementMode());
  };
  aimAt(false);
  CHECK(client.Shows(Loc("TID_HUD_MSG_INVALID_DRONE_LOCATION")));
  aimAt(true);
  client.RunUntil([&] { return client.System().SortedShips.size() > ships; });
  client.Run(3);
  CHECK(client.IsInPlay());
}

TEST_CASE("a player researches a module, and has that finished for crystals") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--seed", "7", "--rich-homes"});
  PlayedClient client(folder.Path / "client", server);
  client.Start();
  client.Run(1);
  const auto getLevel = [] { return LocalPlayer()->TechManager.GetModuleUnlockLevel(0); };
  REQUIRE(getLevel() == 0);
  client.Tap("technology");
  client.Run(0.5);
  client.Tap(LogicDataTables::Instance->m_lstModuleData[0].m_name);
  client.Run(0.5);
  client.Tap("spend");
  client.RunUntil([] { return LocalPlayer()->TechManager.ModuleUnderResearch; });
  client.Run(0.5);
  client.Tap("finish");
  client.Run(0.5);
  if (client.Shows("yes")) client.Tap("yes");
  client.RunUntil([&] { return getLevel() == 1; });
  client.Run(0.5);
  CHECK(client.Shows(Loc("TID_MODULE_LEVEL_INDICATOR", 2)));
}
