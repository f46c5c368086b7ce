#include "client/dialogs/players/playerinfo.h"

#include "client/dialogs/alliances/alliances.h"
#include "client/player/analytics.h"
#include "client/player/objectives.h"
#include "client/player/orders.h"
#include "client/player/purchaseguard.h"
#include "client/player/queries.h"
#include "client/ui/commondialogs.h"
#include "client/ui/hints.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/goals/goaldata.h"
#include "logic/players/humanplayer.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/login.h"
#include "net/messages/requests/progress.h"

N PlayerInfoDialog::View() {
  N none = col(gap(), row(gap(), img("icons/lock", 96).tint("edge"), gap()),
               txt("TID_UI_OBJECTIVES_LOCKED", "small").wrap().align(0.5f).pad(60, 0), gap())
               .gap(24)
               .as(m_noObjectives);
  Ref<PlayerInfoPage> page;
  N view = WithHints(
      m_hints, Window("TID_UI_PROFILE", WithTabs(m_Tabs, {"TID_UI_OBJECTIVES", "TID_UI_ACHIEVEMENTS", "TID_UI_INCOME"},
                                                 stack(List(m_goals, 12), std::move(none)).h(1200).grow(),
                                                 Build(Achievements).grow(), Build(page))));
  page->PopupContainer = m_hints;
  Add(m_Tabs->Tabs[1], Count(m_numClaimable));
  return view;
}

/// Before there are objectives, he has come to claim an achievement.
void PlayerInfoDialog::InitializeDialog() {
  Dialog::InitializeDialog();
  const LogicHumanPlayer* const player = LocalPlayer();
  if (player && player->GoalManager.Slots.empty() && player->AchievementManager.GetNumberOfUnclaimedAchievements() > 0)
    m_Tabs->SetCurrentPage(1);
}

void PlayerInfoDialog::OnUpdate() {
  Dialog::OnUpdate();
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!player) return;
  int index = 0;
  Sync<GoalItem>(m_goals->Container, player->GoalManager.Slots, [&](GoalItem& item, const LogicPlayerGoalSlot& slot) {
    item.PopupContainer = m_hints;
    item.SetGoal(slot, index++);
  });
  m_noObjectives.Show(player->GoalManager.Slots.empty());
  SetCount(m_numClaimable, player->AchievementManager.GetNumberOfUnclaimedAchievements());
  PointOutGuide();
}

/// A new player may overlook the switch that leads him to his objective: he is told of it once.
void PlayerInfoDialog::PointOutGuide() {
  const GoalItem* const first = m_goals->Container.Item(0).As<GoalItem>();
  const Widget guide = first ? first->GetGuideSwitch() : Widget();
  const bool isOffered = guide && guide.Get()->IsActive() && !ShowObjectiveTutorial && !FindDialogOver(*this);
  m_guideSeen = isOffered ? m_guideSeen + Clock::The().Dt : 0;
  if (!isOffered && m_guideHint) m_guideHint->ClosePopup();
  if (m_guideSeen < 1 || std::exchange(m_hasPointedOutGuide, true)) return;
  m_guideHint = UILayers::Instance->GetUILayer(UILayer::UILayer_Popups)->AddObject<SimplePopup>();
  m_guideHint->OwnerTransform = guide;
  m_guideHint->Text.SetTextId("TID_UI_SHOW_ME_HOW_HINT");
}

Widget PlayerInfoDialog::GetFirstClaimButton() const {
  const GoalItem* const first = m_goals->Container.Item(0).As<GoalItem>();
  return first ? first->GetClaimButton() : Widget();
}

// The player himself

void ShowOwnNameDialog(bool isFirstName) {
  const std::string name = LocalPlayer()->Name;
  const auto send = [=](std::string_view newName) {
    LogicMessageChangePlayerName request;
    request.RequestedName = newName;
    if (isFirstName || newName != name) ClientApplication::Instance->SendMessageToServer(request);
  };
  ShowNameChangeDialog(Loc("TID_CHANGE_NAME_PROMPT"), isFirstName ? "" : Loc("TID_CHANGE_NAME_WARNING"), name,
                       !isFirstName, send, 1, Globals().MaxPlayerNameLength);
}

N PlayerInfoPage::View() {
  N changeName = WithTooltip(IconButton("icons/edit", "edge", [] { ShowOwnNameDialog(false); }), Loc("TID_UI_EDIT"))
                     .as(m_changeName);
  N join = Button("icons/alliance", "TID_UI_ALLIANCES", "own", [] { Toggle<AlliancesDialog>(); }).as(m_joinAlliance);
  return col(row(Build(m_nameAndLevel).grow(), std::move(changeName)), Build(m_alliance), std::move(join),
             Build(m_distinctions), Build(m_credits), Build(m_hydrogen))
      .gap(20);
}

void PlayerInfoPage::OnStart() {
  LogicEconomyManager& economy = LocalPlayer()->EconomyManager;
  m_credits->SetReports(0, economy.CreditIncomePerDayReport, &economy.CreditSpendPerDayReport);
  m_hydrogen->SetReports(1, economy.HydrogenIncomePerDayReport, &economy.HydrogenSpendPerDayReport);
  m_nameAndLevel->InfoPopup = PopupContainer;
}

void PlayerInfoPage::OnUpdate() {
  const LogicHumanPlayer& player = *LocalPlayer();
  const LogicPlayerInfo info = player.CreateNewPlayerInfo();
  m_nameAndLevel->SetPlayerInfo(info);
  m_alliance->Refresh(info, player.AllianceLevel);
  m_joinAlliance.Show(player.AllianceId == 0);
  if (KeysChanged(m_shownDistinctions, info.UnlockedDistinctions)) m_distinctions->Refresh(info, PopupContainer);
  m_changeName.Show(player.NumberOfTimesNameHasChanged < Globals().MaxPlayerNameChangesAllowed);
}

// Objectives

N GoalItem::View() {
  const auto reward = [](std::string_view icon, Widget& amount) {
    return row(img(icon, 32), txt("", "number").size(28).as(amount)).gap(8);
  };
  N hint = WithTooltip(btn([this] { ShowHint(); }, img("RadialIcon_Info", 44).tint("cyan")), Loc("TID_UI_INFO"));
  N time = row(img("icons/time", 32).tint("mist"), txt("", "small").as(m_time)).gap(8);
  N head = row(txt("", "strong").fit(28).as(m_title).grow(), txt("", "small").as(m_level), time.as(m_timeArea),
               hint.name("hint").as(m_hint));
  N progress = row(N().h(14).frame("frame/bar").as(m_progress).grow(), txt("", "small").as(m_progressText)).gap(16);
  N rewards = row(reward("icons/credits", m_credits), reward("icons/hydrogen", m_hydrogen),
                  reward("icons/crystals", m_crystals), gap());
  N offer = row(txt("", "small").as(m_replaceText), reward("icons/crystals", m_replacePrice).as(m_replaceCost));
  N replace = PurchaseGuard::Around(btn([this] { ReplaceGoal(); }, offer.gap(10).pad(18, 12)));
  N claim =
      Button("TID_UI_CLAIM", "green", [this] { Claim(); }).frame("frame/claim").w(240).name("claim").off().as(m_claim);
  N toggle = Build<Checkbox>();
  m_showMeHow = Widget(toggle.Get()).As<Checkbox>();
  m_showMeHow->OnToggleChanged = [](bool isOn) { ShowObjectiveTutorial = isOn; };
  N guide = row(txt("TID_UI_SHOW_ME_HOW", "small"), toggle.name("show-me-how")).gap(12);
  N foot = row(rewards.gap(24).grow(), guide.off().as(m_guide),
               replace.frame("frame/button").tint("edge").name("replace").off().as(m_replace), std::move(claim));
  return col(head.gap(20), txt("", "small").wrap().as(m_description), progress.as(m_progressArea), foot.gap(12))
      .gap(10)
      .pad(22, 16)
      .frame("frame/row")
      .tint("edge");
}

/// A goal that has been claimed leaves its place free until its time is over.
void GoalItem::SetGoal(const LogicPlayerGoalSlot& slot, int index) {
  m_index = index;
  const bool isOpen = slot.Goal && !slot.Goal->Claimed;
  for (const Widget& part : {m_description, m_progressArea}) part.Show(isOpen);
  m_hint.Show(isOpen && !slot.Goal->GetData().TID_HINT.empty());
  m_claim.Show(false);
  ShowTime(slot);
  ShowGuide(isOpen ? &*slot.Goal : nullptr);
  if (isOpen) return ShowGoal(*slot.Goal);
  ShowRewards(0, 0, 0);
  m_title.SetTextId("TID_UI_FREE_SLOT");
  Root.SetTint(FindColour("edge"));
}

void GoalItem::ShowRewards(int credits, int hydrogen, int crystals) const {
  const std::pair<const Widget&, int> rewards[] = {
      {m_credits, credits}, {m_hydrogen, hydrogen}, {m_crystals, crystals}};
  for (const auto& [amount, value] : rewards) {
    amount.SetText(Amount(value));
    Widget(amount.Get()->Parent).Show(value > 0);
  }
}

void GoalItem::ShowGoal(const LogicPlayerGoal& goal) {
  Root.SetTint(FindColour(goal.Completed ? "green" : "own"));
  m_title.SetText(goal.GetTitle());
  m_description.SetText(goal.GetDescription(), Trust::Player);  // it may name a planet as he has named it
  m_progressArea.Show(goal.GoalTarget > 0);
  const int progress = goal.Completed ? goal.GoalTarget : goal.Progress;
  m_progress.SetFill(std::min(1.f, Fraction(float(progress), float(goal.GoalTarget))));
  m_progressText.SetText(AmountOf(progress, goal.GoalTarget));
  ShowRewards(goal.CreditsReward, goal.FuelReward, goal.CrystalsReward);
  if (goal.DataIdx != m_claimedRow) m_claimedRow = -1;
  m_claim.Show(goal.Completed && m_claimedRow == -1);
}

/// Whether the player may ask for another goal, for that many crystals.
static bool IsReplaceable(const LogicPlayerGoalSlot& slot, int price) {
  if (!slot.Goal || slot.Goal->GetData().IsTutorial()) return false;
  if (slot.Goal->Claimed) return price > 0;
  return !slot.Goal->Completed && (price == 0 || !slot.Goal->GetData().PreventRush);
}

void GoalItem::ShowTime(const LogicPlayerGoalSlot& slot) const {
  const int seconds = LogicTime::GetSecondsUntilFutureTimestamp(slot.TimeForNextGoal);
  const int price = slot.GetPremiumCurrencyCostToReplaceGoal();
  m_timeArea.Show(seconds > 0);
  m_time.SetText(Duration(seconds, false, true));
  m_replace.Show(IsReplaceable(slot, price));
  m_replaceText.SetTextId(slot.Goal && slot.Goal->Claimed ? "TID_UI_NEW" : "TID_UI_REPLACE");
  m_replaceCost.Show(price > 0);
  m_replacePrice.SetText(Amount(price));

  const int numLevels = slot.Goal ? slot.Goal->GetData().m_levels : 0;
  const bool hasNextLevel = slot.Goal && !slot.Goal->Completed && slot.Goal->GoalLevel < numLevels - 1;
  m_level.Show(hasNextLevel && seconds > 0);
  if (hasNextLevel) m_level.SetText(Loc("TID_UI_LEVEL") + " " + AmountOf(slot.Goal->GoalLevel + 1, numLevels));
}

/// Those of the tutorial can be shown step by step.
void GoalItem::ShowGuide(const LogicPlayerGoal* goal) const {
  m_guide.Show(goal && !goal->Completed && goal->GetData().IsTutorial());
  m_showMeHow->SetChecked(ShowObjectiveTutorial);
}

void GoalItem::ShowHint() const {
  const LogicPlayerGoalSlot& slot = LocalPlayer()->GoalManager.Slots.at(size_t(m_index));
  if (slot.Goal && PopupContainer)
    PopupContainer->ShowHintText(Loc(slot.Goal->GetData().TID_HINT), slot.Goal->GetTitle());
}

void GoalItem::Claim() {
  const LogicHumanPlayer& player = *LocalPlayer();
  const LogicEconomyManager& economy = player.EconomyManager;
  if (!player.GoalManager.CanClaimGoal(m_index)) return;
  const LogicPlayerGoal& goal = *player.GoalManager.Slots[size_t(m_index)].Goal;
  const auto claim = [index = m_index, row = goal.DataIdx, item = Ref<GoalItem>(this)](std::string_view) {
    LogicMessageClaimGoal request;
    request.GoalIndex = index;
    ClientApplication::Instance->SendMessageToServer(request);
    if (item) item->m_claimedRow = row;
    const LogicPlayerGoalData& data = LogicDataTables::Instance->m_lstPlayerGoals[size_t(row)];
    ShowObjectiveTutorial = false;
    if (data.IsTutorial()) GameAnalytics::OnTutorialStepComplete(data.m_name);
  };
  const bool hasRoom = economy.GetStoredBC() + goal.CreditsReward <= economy.MaxBCStorage &&
                       economy.GetStoredFuel() + goal.FuelReward <= economy.MaxFuelStorage;
  if (hasRoom || goal.GetData().IsTutorial()) return claim("");
  ShowConfirmDialog(Loc("TID_OBJ_CLAIM_WARNING"), claim);
}

void GoalItem::ReplaceGoal() const {
  const int price = LocalPlayer()->GoalManager.Slots.at(size_t(m_index)).GetPremiumCurrencyCostToReplaceGoal();
  const std::string question = Loc("TID_NEW_OBJECTIVE_RUSH_CONFIRM");
  const auto replace = [index = m_index, price](std::string_view) {
    LogicMessageReplaceGoal request;
    request.SlotIndex = index;
    Buy(request, {LogicCommand::Price::Crystals, price});
  };
  if (price < 1) return ShowConfirmDialog(question, replace);
  if (CheckForPremiumCurrencySpend(price)) ShowConfirmCurrencySpendDialog(Crystals, price, 0, question, replace);
}
