#pragma once

#include <optional>
#include <string>

#include "engine/draw/geometry.h"
#include "logic/world/solarsystem.h"

// What screens and views ask about the player and the shown star system.

LogicSolarSystem* CurrentSolarSystem();
LogicHumanPlayer* LocalPlayer();
bool IsInLocalPlayersHome();
/// In the time machine. Nobody gives orders there.
bool IsBrowsingPast();
/// In another time an order can only be planned, and not every kind can. What is planned is paid when it is due.
bool IsPlanning();

/// The colour of a player's ships and pings there. None: they keep their own.
std::optional<Colour> GetPlayerColor(int64_t playerId, int64_t allianceId, bool isBlueStarBot);

/// An object of the shown star, if it is still there and of that kind.
template <class Object> Object* FindObject(int id) {
  const LogicSolarSystem* const ss = CurrentSolarSystem();
  return ss ? dynamic_cast<Object*>(ss->GetGameObjectById(id)) : nullptr;
}

/// A new player is asked for his name after his first steps. Much of the game begins with it.
bool HasChosenName();
/// By the player's name, once he has chosen one.
std::string GetYourEmpireName();
/// Whether a shipment is for the player, or for the one whom he watches.
bool DisplayJobForCurrentPlayer(const LogicSolarSystem& ss, const LogicTransportItem& job);
