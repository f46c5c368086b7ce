#pragma once

#include "logic/fwd.h"

class Player;

/// What players research: modules and the designs of their ships. It goes on while they are away.
struct Research {
  static void StartModule(Player& player, const LogicModuleData& module);
  static void FinishModuleNow(Player& player);
  static void StartShipDesign(Player& player, const LogicCapitalShipData& ship, int level, int cost);
  static void FinishShipDesignNow(Player& player);
  /// Ends what its time has come for.
  static void Update(Player& player);

  /// What is found in an artifact: credits, hydrogen, experience and blueprints.
  static void GiveArtifactRewards(Player& player, const LogicTransportItem& artifact);
};
