#pragma once

#include "logic/commands/command.h"
#include "logic/players/diplomacy.h"
#include "logic/world/systemlog.h"

// With these the server keeps a star system in step with what it alone knows. Three come from the client itself.

/// A loaded system begins to live.
class LogicCommandStartSimulation : public CommandOfType<67, AllowedInTutorial<>> {
 public:
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// The player has seen his objectives, as the tutorial asked.
class LogicCommandFinishViewObjectivesTutorialStep : public CommandOfType<79, AllowedInTutorial<>> {
 public:
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// Old: always refused.
class LogicStartScoutCommand : public CommandOfType<45> {
 public:
  int m_fleetId = 0;

  void Io(Wire& a) override { Carry(a, m_fleetId); }
  bool IsValidCommandForSolarSystem(LogicSolarSystem&, int64_t /*playerId*/) override { return Refuse(); }
};

/// Fuels a ship. Paying is all there is to it.
class LogicCommandRefuelShip : public CommandOfType<52, LogicFuelCostCommand> {
 public:
  int m_fleetId = 0;

  void Io(Wire& a) override { Carry(a, m_fleetId); }
};

/// Tells who the players in the system are.
class LogicCommandAddPlayerInfosToSolarSystem : public CommandOfType<60> {
 public:
  std::vector<LogicPlayerInfo> playerInfoList;

  void Io(Wire& a) override { Carry(a, playerInfoList); }
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
  bool IsNeededForReplay(const LogicSolarSystem& ss) const override;
};

/// Adds to the system's history.
class LogicCommandAddLogEntry : public CommandOfType<68> {
 public:
  LogicStarSystemLogEntry m_entry;

  void Io(Wire& a) override { Carry(a, m_entry); }
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
  bool IsNeededForReplay(const LogicSolarSystem&) const override { return false; }
};

/// Raises a player's ships to the levels of their designs.
class LogicCommandSetShipsUpgradeLevel : public CommandOfType<69> {
 public:
  int64_t PlayerId = 0;
  std::map<int, int> UpgradeLevels;  // by the index of the ship's row

  void Io(Wire& a) override { Carry(a, PlayerId, UpgradeLevels); }
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// Tells which players the diplomacy buildings link to.
class LogicCommandSetPlayersInDiplomaticRelations : public CommandOfType<71> {
 public:
  std::vector<DiplomacyContact> DiplomacyContacts;

  void Io(Wire& a) override { Carry(a, DiplomacyContacts); }
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// Forgets a player who has left.
class LogicCommandRemovePlayerFromSolarSystem : public CommandOfType<72> {
 public:
  int64_t PlayerToRemoveID = 0;

  void Io(Wire& a) override { Carry(a, PlayerToRemoveID); }
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// Raises a module on all ships of a player.
class LogicCommandSetPlayerModuleLevel : public CommandOfType<74> {
 public:
  int64_t m_applyToPlayerId = 0;
  int m_moduleId = 0;  // index of its row
  int m_moduleLevel = 0;

  void Io(Wire& a) override { Carry(a, m_applyToPlayerId, m_moduleId, m_moduleLevel); }
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// One of the owner's ships was lost elsewhere.
class LogicCommandUnregisterShip : public CommandOfType<77> {
 public:
  int shipDataIdx = 0;
  int cost = 0;  // for the server's log

  void Io(Wire& a) override { Carry(a, shipDataIdx); }
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// Tells the owner's miners whether there is room for more hydrogen.
class LogicCommandSetHydrogenStatus : public CommandOfType<80> {
 public:
  bool IsHydrogenFull = false;

  void Io(Wire& a) override { Carry(a, IsHydrogenFull); }
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// Counts one ship more or less, by an administrator's hand.
class LogicCommandAdminAdjustShipCount : public CommandOfType<82> {
 public:
  int ShipDataIdx = 0;
  int Adjustment = 0;  // above 0 = one more, else one less

  void Io(Wire& a) override { Carry(a, ShipDataIdx, Adjustment); }
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// The owner has bought a shipment of crystals a day.
class LogicCommandSetCrystalShipments : public CommandOfType<83> {
 public:
  int NumDays = 0;
  LogicPlanet* client_planetToFocusOn = nullptr;  // the one that got a shipment at once

  void Io(Wire& a) override { Carry(a, NumDays); }
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// A Korvath destroyer arrives in a red star.
class LogicCommandAddKorvathDestroyer : public CommandOfType<84> {
 public:
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// Gives the owner's shipment relay fragments of a blue star.
class LogicCommandAddStarFragmentsToRelay : public CommandOfType<92> {
 public:
  int m_fragmentsToAdd = 0;

  void Io(Wire& a) override { Carry(a, m_fragmentsToAdd); }
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};
