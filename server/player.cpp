#include "server/player.h"

#include "base/log.h"
#include "logic/commands/command.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/alliance/alliance.h"
#include "logic/tutorial/tutorialstep.h"
#include "net/messages/answers/session.h"
#include "server/gameserver.h"
#include "server/missions.h"
#include "server/progress.h"
#include "server/research.h"
#include "server/stateversion.h"
#include "server/steadytime.h"

static constexpr int SecondsPerHour = 3600;

Player::Player(GameServer& server, int64_t id) : Server(server) {
  Data.Id = id;
  Data.Listener = this;
}

void Player::Send(LogicMessage& message) {
  if (Line) Line->Say(message);
}

void Player::Notify(int simpleInfoType, bool isError, const std::string& param) {
  LogicMessageSimpleInfo message;
  message.SimpleInfoType = simpleInfoType;
  message.IsError = isError;
  message.Param = param;
  Send(std::move(message));
}

void Player::NotifyInWords(const std::string& textId) {
  LogicMessageSimpleInfo message;
  message.SimpleInfoType = LogicMessageSimpleInfo::CustomTID;
  message.TID = textId;
  message.IsError = true;
  Send(std::move(message));
}

void Player::RefreshCountdowns() {
  const auto getSecondsLeft = [](int end, int otherwise) {
    return end ? std::max(LogicTime::GetSecondsUntilFutureTimestamp(end), 0) : otherwise;
  };
  Data.client_lastUpdateTimestamp = LogicTime::GetCurrentTimestamp();
  if (Line) Data.OfflineReport.LastLogInTimestamp = Data.client_lastUpdateTimestamp;
  Data.EconomyManager.m_secondsRemainingForNextIncomeAdjustment = getSecondsLeft(NextIncomeAt, SecondsPerHour);
  Data.TechManager.m_secondsRemainingForUpgrade = getSecondsLeft(ResearchEndsAt, 0);
  Data.TechManager.SecondsLeftForCurrentDesignUpgrade = getSecondsLeft(ShipDesignEndsAt, -1);
}

void Player::SendUpdate() {
  if (!Line) return;
  RefreshCountdowns();
  LogicMessageFullPlayerUpdate message;
  message.m_playerId = Data.Id;
  message.Timestamp = LogicTime::GetCurrentTimestamp();
  message.m_playerBinary = Data.SaveToFB(false);
  if (message.m_playerBinary.size() > LogicHumanPlayer::PLAYER_BINARY_SAVE_MAX_SIZE && !std::exchange(m_isLarge, true))
    Warn("player ", Data.Id, " takes ", message.m_playerBinary.size(), " bytes");
  Send(std::move(message));
  m_isUpdateDue = false;
  m_lastUpdateAt = GetSteadyTime();
  IntroduceContacts();
}

/// The update names those with whom there is or may be a link by their ids. Who they are comes behind it, once.
void Player::IntroduceContacts() {
  const LogicDiplomacyManager& diplomacy = Data.DiplomacyManager;
  std::vector<int64_t> ids = diplomacy.m_incomingRequests;
  ids.insert(ids.end(), diplomacy.m_outgoingRequests.begin(), diplomacy.m_outgoingRequests.end());
  for (const DiplomacyContact& contact : diplomacy.m_diplomacyContacts) ids.push_back(contact.playerId);
  LogicMessageUpdateDiplomacyPlayerInfos introduction;
  for (const int64_t id : ids)
    if (const Player* other = Server.FindPlayer(id); other && Line->KnownContacts.insert(id).second)
      introduction.m_lstPlayerInfos[id] = other->Data.CreateNewPlayerInfo();
  if (!introduction.m_lstPlayerInfos.empty()) Send(std::move(introduction));
}

namespace {
template <class Cost> struct Payment final : Cost {
  int GetCommandType() const override { return 0; }
};
}  // namespace

bool Player::PayCredits(int price) {
  Payment<LogicCreditsCostCommand> payment;
  payment.m_creditCost = price;
  Push();
  return payment.IsValidCommandForPlayer(Data);
}

bool Player::PayHydrogen(int price) {
  Payment<LogicFuelCostCommand> payment;
  payment.m_fuelCost = price;
  Push();
  const bool isPaid = payment.IsValidCommandForPlayer(Data);
  m_hydrogenPaid = payment.m_resourceActuallySpent;
  m_crystalsPaid = payment.m_crystalsConsumed;
  return isPaid;
}

void Player::GiveBackHydrogen() {
  Data.EconomyManager.GiveBackSpentFuel(std::exchange(m_hydrogenPaid, 0));
  Data.AddPremiumCurrency(std::exchange(m_crystalsPaid, 0));
  Push();
}

void Player::CollectIncome() {
  if (!Natives::Contains(Data.Id)) Server.FindHome(*this)->TryToWake();  // those have plenty, and sleep for months
  PayIncome(LogicTime::GetCurrentTimestamp());
  for (const Prize& prize : std::exchange(m_prizes, {})) {
    Data.EconomyManager.AddBC(prize.Credits, false, true, false, prize.WonAt);
    Data.EconomyManager.AddFuel(prize.Hydrogen, false, true, false, prize.WonAt);
  }
}

/// Behind a prize, what he has earned would find a full storage. At a season's end so many win that nobody's home is
/// woken for it.
void Player::Reward(int credits, int hydrogen, int crystals) {
  Data.AddPremiumCurrency(crystals);
  m_prizes.push_back({credits, hydrogen, LogicTime::GetCurrentTimestamp()});
  if (Line || Natives::Contains(Data.Id)) CollectIncome();
  Push();
}

void Player::ChangeInfluence(int change) {
  Data.InfluencePoints = std::max(Data.InfluencePoints + change, 0);
  Data.MaxInfluenceReached = std::max(Data.MaxInfluenceReached, Data.InfluencePoints);
  Data.GoalManager.UpdateGoal(PlayerGoalType::GainInfluence, nullptr, change, 0);
  Data.GoalManager.UpdateGoal(PlayerGoalType::ReachInfluence, nullptr, Data.InfluencePoints, 0);
  Push();
  if (Alliance* const alliance = Server.FindAlliance(Data.AllianceId)) alliance->ShowSoon();
}

void Player::Update() {
  PayIncome(LogicTime::GetCurrentTimestamp());
  Research::Update(*this);
  const int64_t now = GetSteadyTime();
  if (now - m_lastUpdateAt < MillisecondsBetweenUpdates) return;
  if (m_isUpdateDue || now - m_lastTutorialCheckAt >= 2000) {
    ProgressTutorial();
    Progress::Update(*this);
  }
  if (m_isUpdateDue) SendUpdate();
}

/// An hour at a time, each into the report of its own day. A storage of hydrogen takes weeks to fill: no hour is lost.
void Player::PayIncome(int until) {
  const int now = LogicTime::GetCurrentTimestamp();
  if (NextIncomeAt == 0 || NextIncomeAt > now + SecondsPerHour) NextIncomeAt = now + SecondsPerHour;
  for (; NextIncomeAt <= until; NextIncomeAt += SecondsPerHour) {
    LogicEconomyManager& economy = Data.EconomyManager;
    const int credits = LogicAlliance::ModifyPassiveIncomeAmount(economy.TotalBCChangePerHr, Data.AllianceLevel);
    economy.AddBC(credits, true, true, false, NextIncomeAt);
    economy.AddFuel(economy.TotalFuelChangePerHr, true, true, false, NextIncomeAt);
    Push();
  }
}

/// One step an update: the client celebrates each.
void Player::ProgressTutorial() {
  m_lastTutorialCheckAt = GetSteadyTime();
  const LogicTutorialStepData* row = Data.TutorialManager.GetTutorialStepData();
  if (!row) return;
  const LogicTutorialStep step = row->ConstructMissionFromStep();
  const auto isDoneIn = [&](HostedSystem* system) {
    return system && system->IsRunning() && step.CheckComplete(system->Wake(), Data.Id);
  };
  const bool isDone =
      step.TestCompletionOnPlayer ? step.CheckComplete(Data) : isDoneIn(Shown) || isDoneIn(Server.FindHome(*this));
  if (!isDone) return;
  Data.XPManager.AddXP(row->XPReward);
  Data.EconomyManager.AddBC(row->BCReward, false, true, false);
  Data.EconomyManager.AddFuel(row->FuelReward, true, true, false);
  ++Data.TutorialManager.TutorialStep;
  if (Data.TutorialManager.CanCreateFirstObjective()) Data.GoalManager.CreateNewGoalSlotsIfNeeded();
  Push();
}

/// Others see it, too.
void Player::OnGainedLevel() {
  Push();
  Server.RefreshPlayerInfo(*this);
}

void Player::StartBlueStarSearch(int committedShipId, int matchmakingScore, int crReward) {
  Server.m_missions.OnShipCommitted(*this, committedShipId, matchmakingScore, crReward);
}

void Player::RecordPremiumCurrencyPurchase(int numCrystals, const std::string& purchaseDescription) {
  WriteLog(Severity::Information, Text("player ", Data.Id, " spent ", numCrystals, " crystals: ", purchaseDescription));
}

void Player::Io(Wire& a) {
  std::vector<uint8_t> save;
  if (!a.IsReading()) {
    RefreshCountdowns();
    save = Data.SaveToFB(true);
  }
  a(save, NextIncomeAt, ResearchEndsAt, ShipDesignEndsAt, SearchesWithAlliance, BlueStarScore);
  IoSince(StateVersion::HasDevices, a, Devices);
  IoSince(StateVersion::HasDesignNews, a, HasNewShipDesign);
  IoSince(StateVersion::HasPayments, a, m_hydrogenPaid, m_crystalsPaid);
  IoSince(StateVersion::HasPrizes, a, m_prizes);
  IoSince(StateVersion::HasLinkOffer, a, WasOfferedLink);
  if (!a.IsReading()) return;
  Data.LoadFromFB(save);
  if (ReadStateVersion < StateVersion::HasPayments && Data.RedStarManager.Searching)
    m_hydrogenPaid = GetRedStarSearchCost(Data.RedStarManager.CurrentStarLevel);  // what was paid, nobody has noted
}
