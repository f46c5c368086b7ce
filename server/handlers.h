#pragma once

#include "net/messages/messages.h"

class ClientLine;
class GameServer;
class Player;

/// Does what a client asks. Before he has logged in that is little, and nobody gets what he may not ask.
void HandleClientMessage(GameServer& server, ClientLine& line, LogicMessage& message);

// One file each, with a function Handle for each kind of message. They tell whether they had one.
bool HandleSimulation(Player& player, LogicMessage& message);
bool HandleProgress(Player& player, LogicMessage& message);
bool HandleStars(Player& player, LogicMessage& message);
bool HandleFutureOrders(Player& player, LogicMessage& message);
bool HandleChat(Player& player, LogicMessage& message);
bool HandleSocial(Player& player, LogicMessage& message);
