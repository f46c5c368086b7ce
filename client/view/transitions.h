#pragma once

#include "logic/players/records.h"

// The ways from star to star

/// Of a star or a player, as a link or a developer writes it. 0 when it is none.
int64_t ReadId(std::string_view text);

extern const bool& IsTransitioning;  // the next star system is on its way
void EndTransition();                // it is there, or will not come

void StartTransitionToSolarSystem(int64_t targetSystemId, bool force = false);
void StartTransitionToPlayersSystem(int64_t playerId);
void RequestReplay(int64_t ssId, bool isOngoingSystem);
void ReturnHome();
/// He finds it as he leaves it now.
void RememberViewOfHome();
/// Into its star, too, when that is another one. The camera finds the ship there.
void GoToShip(const LogicPlayerShipInventory::PlayerShipInfo& shipInfo);
/// The server will not complete it.
void CancelTransition();
