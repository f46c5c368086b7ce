#include "client/dialogs/playerinfo.h"

#include "client/core/scene/queries.h"
#include "client/hud/hud.h"
#include "logic/core/time.h"
#include "logic/players/goals/goaldata.h"
#include "logic/players/humanplayer.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/progress.h"

N PlayerInfoDialog::View() { return Window("TID_UI_OBJECTIVES", List(m_goals, 12).h(1000).grow()); }

void PlayerInfoDialog::OnUpdate() {
  Dialog::OnUpdate();
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!player) return;
  int index = 0;
  Sync<GoalItem>(m_goals->Container, player->GoalManager.Slots,
                 [&](GoalItem& item, const LogicPlayerGoalSlot& slot) { item.SetGoal(slot, index++); });
}

// Its lines

N GoalItem::View() {
  const auto reward = [](std::string_view icon, Widget& amount) {
    return row(img(icon, 32), txt("", "number").size(28).as(amount)).gap(8);
  };
  N head = row(txt("", "strong").fit(24).as(m_title).grow(), txt("", "small").as(m_time)).gap(16);
  N progress = row(N().h(14).frame("frame/bar").as(m_progress).grow(), txt("", "small").as(m_progressText)).gap(16);
  N rewards = row(reward("icons/credits", m_credits), reward("icons/hydrogen", m_hydrogen),
                  reward("icons/crystals", m_crystals), gap());
  N replace = btn([this] { ReplaceGoal(); },
                  row(txt("TID_UI_REPLACE", "small"), reward("icons/crystals", m_replacePrice)).gap(10).pad(18, 12));
  N claim = Button("TID_UI_CLAIM", "green", [this] { Claim(); }).w(240).off().as(m_claim);
  N foot =
      row(rewards.gap(24).grow(), replace.frame("frame/button").tint("edge").off().as(m_replace), std::move(claim));
  return col(std::move(head), txt("", "small").wrap().as(m_description), progress.as(m_progressArea), foot.gap(12))
      .gap(10)
      .pad(22, 16)
      .frame("frame/row")
      .tint("edge");
}

void GoalItem::SetGoal(const LogicPlayerGoalSlot& slot, int index) {
  m_index = index;
  const LogicPlayerGoal* const goal = slot.Goal && !slot.Goal->Claimed ? &*slot.Goal : nullptr;
  const int seconds = LogicTime::GetSecondsUntilFutureTimestamp(slot.TimeForNextGoal);
  const int price = slot.GetPremiumCurrencyCostToReplaceGoal();
  m_time.SetText(seconds < 1 ? "" : Duration(seconds, false, true));
  m_replace.Show(slot.Goal && !(goal && goal->Completed) && price > 0 && !slot.Goal->GetData().PreventRush);
  m_replacePrice.SetText(Amount(price));
  if (goal) return ShowGoal(*goal);
  m_title.SetTextId("TID_UI_FREE_SLOT");
  for (const Widget& part : {m_description, m_progressArea, m_claim}) part.Show(false);
  for (const Widget& amount : {m_credits, m_hydrogen, m_crystals}) Widget(amount.Get()->Parent).Show(false);
}

void GoalItem::ShowGoal(const LogicPlayerGoal& goal) const {
  const auto show = [](const Widget& amount, int value) {
    amount.SetText(Amount(value));
    Widget(amount.Get()->Parent).Show(value > 0);
  };
  Root.SetTint(FindColour(goal.Completed ? "green" : "edge"));
  m_title.SetText(goal.GetTitle());
  m_description.Show(true);
  m_description.SetText(goal.GetDescription());
  m_progressArea.Show(goal.GoalTarget > 0);
  m_progress.SetFill(std::min(1.f, Fraction(float(goal.Progress), float(goal.GoalTarget))));
  m_progressText.SetText(AmountOf(goal.Progress, goal.GoalTarget));
  show(m_credits, goal.CreditsReward);
  show(m_hydrogen, goal.FuelReward);
  show(m_crystals, goal.CrystalsReward);
  m_claim.Show(goal.Completed);
}

void GoalItem::Claim() const {
  const LogicHumanPlayer& player = *LocalPlayer();
  const LogicEconomyManager& economy = player.EconomyManager;
  if (!player.GoalManager.CanClaimGoal(m_index)) return;
  const LogicPlayerGoal& goal = *player.GoalManager.Slots[size_t(m_index)].Goal;
  const auto claim = [index = m_index](std::string_view) {
    LogicMessageClaimGoal request;
    request.GoalIndex = index;
    ClientApplication::Instance->SendMessageToServer(request);
  };
  const bool hasRoom = economy.GetStoredBC() + goal.CreditsReward <= economy.MaxBCStorage &&
                       economy.GetStoredFuel() + goal.FuelReward <= economy.MaxFuelStorage;
  if (hasRoom || goal.GetData().IsTutorial()) return claim("");
  HUD::Instance->ShowConfirmDialog(Loc("TID_OBJ_CLAIM_WARNING"), claim);
}

void GoalItem::ReplaceGoal() const {
  const int price = LocalPlayer()->GoalManager.Slots.at(size_t(m_index)).GetPremiumCurrencyCostToReplaceGoal();
  const auto replace = [index = m_index](std::string_view) {
    LogicMessageReplaceGoal request;
    request.SlotIndex = index;
    ClientApplication::Instance->SendMessageToServer(request);
  };
  if (HUD::Instance->CheckForPremiumCurrencySpend(price))
    HUD::Instance->ShowConfirmCurrencySpendDialog(HUD::Crystals, price, 0, Loc("TID_NEW_OBJECTIVE_RUSH_CONFIRM"),
                                                  replace);
}
