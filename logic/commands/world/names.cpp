#include "logic/commands/world/names.h"

#include "logic/core/callbacks.h"
#include "logic/missions/whitestar.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/world/solarsystem.h"

bool LogicChangeFleetNameCommand::IsNameValid(const std::string& name, std::string& errorTid) {
  const int length = GetUtf16Length(name);
  if (length < 3) errorTid = "TID_ERROR_NAME_TOO_SHORT";
  if (length > 16) errorTid = "TID_ERROR_NAME_TOO_LONG";
  return length >= 3 && length <= 16;
}

LogicChangeFleetNameCommand::LogicChangeFleetNameCommand(const LogicCapitalShip& ship, std::string newName)
    : m_objectId(ship.ObjectID), m_newName(std::move(newName)) {}

bool LogicChangeFleetNameCommand::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicCapitalShip* ship = ss.GetCapitalShipByObjectId(m_objectId);
  return ship && ship->CanChangeName() && ship->OwnerPlayerId == playerId && IsNameValid(m_newName, ErrorTID) &&
         !ship->GetCapitalShipData()->IsDrone;
}

void LogicChangeFleetNameCommand::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  LogicCapitalShip& ship = *ss.GetCapitalShipByObjectId(m_objectId);
  ship.FleetName = m_newName;
  LogicCallbacks::Instance->OnObjectNameUpdated(ship);
  if (ship.m_wsEventStats) ship.m_wsEventStats->OnNameChanged(ship);
  server_ssid = ss.SolarSystemID;
}

void LogicChangeFleetNameCommand::PostProcessForPlayer(LogicHumanPlayer& player, bool commandSucceeded) {
  if (commandSucceeded && player.ShipInventory.SetCustomShipName(server_ssid, m_objectId, m_newName)) player.SetDirty();
}

LogicChangeStaticObjectNameCommand::LogicChangeStaticObjectNameCommand(const LogicStaticObject& so, std::string newName)
    : m_objectId(so.ObjectID), m_newName(std::move(newName)) {}

bool LogicChangeStaticObjectNameCommand::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicStaticObject* object = ss.GetStaticObjectByObjectId(m_objectId);
  return object && object->CanChangeName() && object->OwnerPlayerId == playerId && IsNameValid(m_newName, ErrorTID);
}

void LogicChangeStaticObjectNameCommand::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  LogicStaticObject& object = *ss.GetStaticObjectByObjectId(m_objectId);
  object.SetCustomName(m_newName);
  LogicCallbacks::Instance->OnObjectNameUpdated(object);
}
