#pragma once

#include "client/hud/hud.h"
#include "client/player/spending.h"

/// What a button of the action bar can do.
struct Action {
  std::string_view Icon, TextId;
  void (*Run)();
  ModalDialogBase* (*FindDialog)() = nullptr;  // to which it leads, if that is open
  bool IsPurchase = false;                     // for credits or crystals
  bool TakesSteps = false;                     // with each of several quick presses
};

/// An action on a button, with what it costs. An amount of 0 is not shown.
struct Offer {
  enum Marks { Exact, From, Refund };

  const Action* What = nullptr;  // none: the button is empty
  Currencies Currency = Credits;
  int Amount = 0;
  Marks Mark = Exact;
  const char* Tint = "own";  // another one when something waits there
  bool IsResting = false;    // its place stays empty for a moment

  explicit operator bool() const { return What; }
};

struct Offers {
  Offer Left, Right, Bottom;
};

/// What can be done with the selection, as it is now.
Offers GetOffers();
bool OffersUpgrade();    // among it, the next level
void ToggleShipments();  // those of the selection
