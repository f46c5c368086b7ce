#pragma once

#include "client/view/object.h"
#include "engine/ui/widget.h"
#include "logic/fwd.h"
#include "logic/tutorial/tutorialstepdata.h"

/// What the player has to touch next: a control, or an object of the star.
struct TutorialTarget {
  Widget Control;
  Ref<const ClientObject> View;
};

/// Guides through one step of the tutorial: makes of the state of the game the one thing that is to be done now.
class ClientTutorialHelper {
 public:
  explicit ClientTutorialHelper(const LogicTutorialStepData& step) : Step(step) {}

  const LogicTutorialStepData& Step;
  TutorialTarget HighlightObject;  // of the last instruction
  bool IsTextVisible = true;
  bool HasReported = false;  // to the server, that the step is done

  std::string GetTitleText() const;
  std::string GetCurrentAction();  // empty: the player waits
  bool IsMissionComplete() const;

  // For the steps: instructions, with what they are about
  std::string PointAt(const Widget& control, std::string_view tid, std::string_view name = "");
  std::string PointAt(const ClientObject* view, std::string_view tid, std::string_view name = "");
  std::string ReturnHome();
  /// Explains something once; meanwhile there is nothing to do.
  std::string ShowHint(const ClientObject* view) const;
  std::string Hide();
  std::string BuildShip(const LogicCapitalShipData& ship);
  std::string MoveShip(const ClientCapitalShip& ship, const LogicStaticObject& destination,
                       std::string_view selectShipTID, std::string_view selectDestinationTID);

 private:
  static inline const LogicTutorialStepData* s_lastHint = nullptr;
};
