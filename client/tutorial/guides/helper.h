#pragma once

#include "client/tutorial/hint.h"
#include "client/ui/dialog.h"
#include "logic/fwd.h"
#include "logic/tutorial/tutorialstepdata.h"

/// Leads through one step of the tutorial: its guide makes of the state of the game the one thing that is to be done
/// now, in the words below.
class ClientTutorialHelper {
 public:
  explicit ClientTutorialHelper(const LogicTutorialStepData& step) : Step(step) {}

  const LogicTutorialStepData& Step;
  TutorialTarget HighlightObject;  // of the last instruction
  bool IsTextVisible = true;
  bool HasReported = false;  // to the server, that the step is done

  std::string GetTitleText() const;
  std::string GetCurrentAction();  // empty: the player waits
  /// For what he waits.
  std::string GetWait();
  const ClientObject* GetAwaited() const { return m_awaited.Get(); }
  bool IsMissionComplete() const;

  // Instructions, with what they are about
  std::string PointAt(const Widget& control, std::string_view tid, std::string_view name = "");
  std::string PointAt(const ClientObject* view, std::string_view tid, std::string_view name = "");
  std::string Close(const ModalDialogBase& dialog, std::string_view tid = "TID_TUT_CLOSE_WINDOW_GENERIC");
  std::string ReturnHome();
  std::string Hide();
  /// Explains something once; meanwhile there is nothing to do. Without a text of its own, it is that of the step.
  std::string ShowHint(const TutorialTarget& target, std::string_view tid = "") const;
  std::string ShowHint(const ClientObject* view, std::string_view tid = "") {
    m_awaited = view;
    return ShowHint(TutorialTarget{{}, view}, tid);
  }

  // Ways through the interface that guides share. They mark nothing that the player can't pay.
  std::string Earn(int price);
  std::string WaitForHydrogen(int price) const;
  std::string Upgrade(const ClientObject& building, int price, std::string_view selectTID);
  std::string UpgradePlanet(const ClientPlanet& planet);
  std::string Colonize(const ClientPlanet* planet);
  std::string Build(const LogicSpaceBuildingData& kind, std::string_view hintTID = "");
  /// Or for its upgrade.
  std::string WaitForConstruction(const ClientSpaceBuilding& building,
                                  std::string_view selectTID = "TID_TUT_SELECT_NEW_BUILDING");
  std::string BuildShip(const LogicCapitalShipData& kind);
  std::string MoveShip(const ClientCapitalShip& ship, const LogicStaticObject& destination,
                       std::string_view selectShipTID, std::string_view selectDestinationTID);
  /// Through the gate at which it is docked.
  std::string Jump(const ClientCapitalShip& ship);

 private:
  Ref<const ClientObject> m_awaited;  // with which he was led to do something
  std::string m_wait;
  double m_lookedAt = 0;  // for it

  static inline std::string s_lastHint;
};
