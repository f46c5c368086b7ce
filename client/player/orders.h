#pragma once

#include "client/player/queries.h"
#include "client/player/spending.h"
#include "logic/commands/command.h"

/// An order as a player gives it: it is checked, he is asked, he pays what it costs, and it is sent. What is left out
/// does not happen.
struct Order {
  std::function<CommandRef()> Make;  // none when what it is for is gone: he may answer late
  std::string Item;                  // what he buys, for analytics
  bool IsAgreed = false;             // he has been asked already to buy what he lacks

  bool CheckFirst = false;  // of an order for crystals: whether he has them
  std::string Question;
  bool AsksAlways = false;  // in the tutorial, too
  int Seconds = 0;          // that it takes
  std::function<void()> Sent;
};
void PlaceOrder(const Order& order);

// Its steps. A refused order is told.
bool CheckCommandValidity(LogicCommand& cmd);
bool SendOrder(const CommandRef& order);
inline std::function<void()> OnOrderSent;  // the tutorial hears that the player has done something

/// The command for an object of the shown star, as long as it is there.
template <class Command, class Object, class... Rest>
std::function<CommandRef()> MakeFor(const Object& object, const Rest&... rest) {
  return [id = object.ObjectID, rest...]() -> CommandRef {
    const Object* const target = FindObject<Object>(id);
    return target ? std::make_shared<Command>(*target, rest...) : nullptr;
  };
}
