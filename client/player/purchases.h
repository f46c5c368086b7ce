#pragma once

#include "logic/commands/command.h"
#include "net/messages/message.h"

/// What is paid with, by the numbers that data and dialogs use.
enum Currencies { Credits, Hydrogen, Crystals };

// What the player pays. Only the server charges: until it tells what is left, the client counts what it has sent. And
// what was bought for credits or crystals is not bought again before it has been answered.

int GetSpendable(Currencies currency);
/// What he lacks of credits or hydrogen, and what that costs in crystals.
int GetMissing(Currencies currency, int amount);
int GetPriceOfMissing(Currencies currency, int amount);

bool IsAnythingUnderWay();
/// Whether an order for the same waits for its answer.
bool IsUnderWay(LogicCommand& order);
void CountOrder(LogicCommand& order);  // it was sent
/// Buys what is no order for a star system.
void Buy(ClientToServerMessage& request, LogicCommand::Price price);

// Answers
void OnOrderAnswered(const LogicCommand& order);  // it has run, or failed
void OnBalancesTold();                            // also answers what is no order
void ForgetOrders();                              // another star system has come: these are never heard of
