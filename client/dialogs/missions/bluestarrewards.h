#pragma once

#include "client/ui/hints.h"
#include "logic/fwd.h"

/// What a blue star's match can bring, or has brought: credits, hydrogen and star fragments. A press explains each.
class BlueStarRewards : public Panel {
 public:
  explicit BlueStarRewards(const Ref<InfoPopupWithDim>& hints) : m_hints(hints) {}

  void ShowPossible(const LogicCapitalShip& ship) const;  // every frame: some are countdowns
  void ShowReceived(const LogicStarManager& match) const;

  N View() override;

 private:
  N Tile(N icon, std::string_view title, N amount, std::function<std::string()> explain);

  const Ref<InfoPopupWithDim>& m_hints;  // of the dialog
  Widget m_noCredits, m_credits, m_loser, m_creditsOfLoser, m_hydrogen, m_fragments;
};

/// The most that a match brings. A ship that can flee earns no credits.
int GetMaxCreditsReward(const LogicCapitalShip& ship);
int GetMaxHydrogenReward();
