#include "client/dialogs/missions/bluestarrewards.h"

#include "client/player/queries.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "net/client/clientutils.h"

static const LogicStarManager& Match() { return LocalPlayer()->BlueStarManager; }

int GetMaxCreditsReward(const LogicCapitalShip& ship) {
  if (ship.GetSanctuary()) return 0;
  return ship.GetShipCRValueForBlueStar(LocalPlayer()->HasPurchasedStarterPack) * Globals().BlueStar_CRRewardRate / 100;
}

/// Below zero once the day is over.
static int GetSecondsOfHydrogenDay() { return LogicTime::GetSecondsUntilFutureTimestamp(Match().HydroRewardsDayEndTs); }
static int GetHydrogenOfToday() { return GetSecondsOfHydrogenDay() < 0 ? 0 : Match().CurrentBSHydroAwardedSoFarToday; }

int GetMaxHydrogenReward() {
  const LogicEconomyManager& economy = LocalPlayer()->EconomyManager;
  return std::max(
      0, std::min(economy.GetMaxBSFuelRewardPerMatch(), economy.GetMaxBSFuelRewardPerDay() - GetHydrogenOfToday()));
}

// What a press tells

static std::string ExplainCredits() {
  const int seconds = Match().GetSecondsUntilNextWinCreditsReward();
  return Loc("TID_BS_CREDIT_REWARD_DESCR", Globals().BlueStar_CRRewardRate,
             ClientUtils::getFormattedHours(Globals().BlueStar_CRRewardWinLimitPeriod)) +
         "\n\n" +
         (seconds < 1 ? Loc("TID_BS_CREDIT_REWARD_1ST_ACTIVE")
                      : Loc("TID_BS_CREDIT_REWARD_1ST_INACTIVE", Duration(seconds)));
}

static std::string ExplainHydrogen() {
  const int awarded = GetHydrogenOfToday(), perDay = LocalPlayer()->EconomyManager.GetMaxBSFuelRewardPerDay();
  return Loc("TID_BS_HYDRO_REWARD_INFO") + "\n\n" +
         (awarded < perDay ? Loc("TID_BS_HYDRO_REWARD_PROGRESS", Amount(awarded), Amount(perDay))
                           : Loc("TID_BS_HYDRO_REWARD_FULL", Duration(GetSecondsOfHydrogenDay())));
}

static std::string ExplainFragments() {
  return ReplaceSingleQuotesWithDoubleQuotes(Loc("TID_BS_FRAGMENTS_REWARD_DESCR"));
}

// One tile for each reward

N BlueStarRewards::Tile(N icon, std::string_view title, N amount, std::function<std::string()> explain) {
  const auto press = [this, title = std::string(title), explain = std::move(explain)] {
    if (m_hints) m_hints->ShowHintText(explain(), Loc(title));
  };
  N face =
      col(row(gap(), std::move(icon), gap()), gap(), std::move(amount), gap(), txt(title, "small").align(0.5f).fit(28));
  return btn(press, face.h(216).pad(12, 14)).frame("frame/tile").tint("edge").w(0).grow();
}

N BlueStarRewards::View() {
  const auto amount = [](Widget& text) { return txt("", "number").fit(28).align(0.5f).as(text); };
  N creditsIcon = stack(img("icons/credits", 64), img("close", 64).tint("RedPreset").off().as(m_noCredits));
  // The winner keeps his ship; the others are paid for theirs.
  N loser = row(gap(), img("icons/ships", 28).tint("RedPreset"),
                txt("", "number").size(28).ink("YellowPreset_Light").as(m_creditsOfLoser), gap());
  N credits = col(amount(m_credits), loser.gap(8).as(m_loser));
  const auto explainCredits = [this] {
    return m_noCredits.Shown() ? Loc("TID_BS_CREDIT_REWARD_DISABLED") : ExplainCredits();
  };
  return row(Tile(std::move(creditsIcon), "TID_BS_CREDIT_REWARD_TITLE", std::move(credits), explainCredits),
             Tile(img("icons/hydrogen", 64), "TID_BS_HYDRO_REWARD_TITLE", amount(m_hydrogen), ExplainHydrogen),
             Tile(img("icons/fragments", 64), "TID_BS_FRAGMENTS_REWARD_TITLE", amount(m_fragments), ExplainFragments))
      .gap(12);
}

static void Show(const Widget& text, const std::string& amount, std::string_view ink) {
  text.SetText(amount);
  text.SetInk(FindColour(ink));
}

/// Until a reward is paid again, the time to it stands in its place.
static void ShowWait(const Widget& text, int seconds) {
  Show(text, "(" + Duration(seconds) + ")", "RedPreset_Light");
}

void BlueStarRewards::ShowPossible(const LogicCapitalShip& ship) const {
  const bool isPaid = !ship.GetSanctuary();
  const std::string credits = Amount(GetMaxCreditsReward(ship));
  m_noCredits.Show(!isPaid);
  m_credits.Show(isPaid);
  m_loser.Show(isPaid);
  m_creditsOfLoser.SetText(credits);
  const int wait = Match().GetSecondsUntilNextWinCreditsReward();
  if (wait < 1) Show(m_credits, credits, "YellowPreset_Light");
  else ShowWait(m_credits, wait);

  const int hydrogen = GetMaxHydrogenReward(), restOfDay = GetSecondsOfHydrogenDay();
  if (hydrogen > 0 || restOfDay < 0) Show(m_hydrogen, "0 - " + Amount(hydrogen), "PurplePreset_Light");
  else ShowWait(m_hydrogen, restOfDay);

  const std::vector<int>& fragments = Globals().BlueStar_Fragments;
  Show(m_fragments, Text(fragments.back(), " - ", fragments.front()), "BluePreset_Light");
}

void BlueStarRewards::ShowReceived(const LogicStarManager& match) const {
  m_loser.Show(false);
  Show(m_credits, Amount(match.LastMatchCRAwarded), "YellowPreset_Light");
  Show(m_hydrogen, Amount(match.LastMatchHYAwarded), "PurplePreset_Light");
  Show(m_fragments, Amount(match.LastMatchFRAwarded), "BluePreset_Light");
}
