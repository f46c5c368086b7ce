/*
 * Keeps a player's crystal balance, sums him up in a short record, and turns him into save bytes
 * and back. One pass, Fields, serves both directions: the SaveFields it gets decides whether
 * members go into the save table or come out of it. LoadFromFB runs that pass on a throwaway
 * player and then on this one; SaveToFB runs it once and can then drop the server's tables.
 * Changes to the balance mark the player dirty, so that the server knows it has something to save.
 */
#include "logic/players/humanplayer.h"

#include "logic/core/callbacks.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/goals/goaldata.h"
#include "logic/savedata/savebuffer.h"
#include "logic/savedata/savefields.h"

LogicHumanPlayer::LogicHumanPlayer() {
  if (LogicConfig::IsServer) ServerFields.emplace();
}

// The value counts from the last load, not from now. With an update at 1000 that said 60 seconds,
// 15 are left at 1045, and at 1070 the result is 0 rather than -10.
int LogicHumanPlayer::Client_GetSecondsLeft(int secondsWhenUpdated) const {
  return std::max(0, client_lastUpdateTimestamp + secondsWhenUpdated - LogicTime::GetCurrentTimestamp());
}

bool LogicHumanPlayer::SpendPremiumCurrencyAmount(int amount) {
  // A client gets true for whatever amount it asks, even one beyond the balance, so success here
  // doesn't prove that the player can pay.
  if (!LogicConfig::IsServer) return true;
  LogicCallbacks& host = *LogicCallbacks::Instance;
  if (amount < 0) host.LogErrorFormat("SpendPremiumCurrency [{0}], [pid={1}]", amount, Id);
  // Subtracting a negative amount would raise the balance, so it is refused and logged; a balance
  // that is too low is refused without an error. Zero passes.
  if (amount < 0 || m_premiumCurrency < amount) return false;
  m_premiumCurrency -= amount;
  SetDirty();
  host.LogDebugFormat("Deducted premium currency [pid={0}, amount={1}, newBalance={2}]", Id, amount, m_premiumCurrency);
  return true;
}

void LogicHumanPlayer::ReturnSpentPremiumCurrencyAmount(int amount) {
  if (!LogicConfig::IsServer) return;
  LogicCallbacks& host = *LogicCallbacks::Instance;
  if (amount < 1) return host.LogErrorFormat("ReturnSpentPremiumCurrencyAmount [{0}], [pid={1}]", amount, Id);
  m_premiumCurrency = LogicMath::AddUpToMax(m_premiumCurrency, amount);
  SetDirty();
  host.LogDebugFormat("Returned premium currency [pid={0}, amount={1}, newBalance={2}]", Id, amount, m_premiumCurrency);
}

void LogicHumanPlayer::AddPremiumCurrency(int amount) {
  // Refuses the whole amount, without a log, if the sum would reach INT_MAX. With a balance of
  // INT_MAX - 10, adding 9 works and adding 10 changes nothing.
  if (amount < 1 || m_premiumCurrency >= INT_MAX - amount) return;
  m_premiumCurrency += amount;
  SetDirty();
  LogicCallbacks::Instance->LogDebugFormat("Added premium currency [pid={0}, amount={1}, newBalance={2}]", Id, amount,
                                           m_premiumCurrency);
}

LogicPlayerInfo LogicHumanPlayer::CreateNewPlayerInfo() const {
  LogicPlayerInfo info;
  info.PlayerID = Id;
  info.PlayerName = Name;
  info.PlayerXP = XPManager.XP;
  info.InfluencePoints = InfluencePoints;
  info.BlueStarFragments = BlueStarFragments;
  info.UnlockedDistinctions = {DistinctionManager.UnlockedDistinctions.begin(),
                               DistinctionManager.UnlockedDistinctions.end()};
  info.timeInTop1Spot = DistinctionManager.m_topPositionHeldSeconds;
  info.HasAccessToWhiteStars = HasAccessToWhiteStars;
  info.OptInToWhiteStars = OptInToWhiteStars;
  info.AllianceID = AllianceId;
  info.AllianceName = AllianceName;
  info.AllianceRole = AllianceRole;
  info.AllianceBadge = AllianceBadge;
  return info;
}

int64_t LogicHumanPlayer::GetAllianceIdForCurrentWhiteStar() const {
  // The alliance stored with the current star wins over the player's present one, which may
  // differ. A StarID of 0 counts as no star.
  return WhiteStarInfo && WhiteStarInfo->StarID != 0 ? WhiteStarInfo->AllianceID : AllianceId;
}

void LogicHumanPlayer::LoadFromFB(std::span<const uint8_t> bytes) {
  SaveFields f(true);
  // If this trial throws, the player himself is still untouched. The trial player has Id 0, which
  // keeps the missing-table errors below from being logged twice.
  LogicHumanPlayer().Fields(f, *UnpackSave<LogicHumanPlayerSaveDataT>(bytes));  // what is unsound ends here
  Fields(f, *UnpackSave<LogicHumanPlayerSaveDataT>(bytes));
  // Set only after a load that succeeded, since Client_GetSecondsLeft measures the freshly loaded
  // countdowns from here.
  client_lastUpdateTimestamp = LogicTime::GetCurrentTimestamp();
}

std::vector<uint8_t> LogicHumanPlayer::SaveToFB(bool includeServerFields) {
  SaveFields f(false);
  LogicHumanPlayerSaveDataT data;
  Fields(f, data);
  // Fields has filled all tables by now, so those meant for the server alone are taken out again
  // before packing.
  if (!includeServerFields) {
    data.BlueprintsAwardManager.reset();
    data.ServerFields.reset();
  }
  return PackSave(data, "QPSV");
}

void LogicHumanPlayer::Fields(SaveFields& f, LogicHumanPlayerSaveDataT& data) {
  f(Name, data.Name);
  f(HasDefaultName, data.HasDefaultName);
  f(NumberOfTimesNameHasChanged, data.NumNameChanges);
  f(HomeSolarSystemId, data.HomeSsid);
  f(StartSolarSystemId, data.StartSsid);

  f(AllianceId, data.AllianceId);
  f(AllianceName, data.AllianceName);
  f(AllianceRole, data.AllianceRole);
  f(AllianceLevel, data.AllianceLevel);
  f(LastAllianceStreamEntrySeen, data.LastAllianceStreamEntrySeen);
  f(HasEverJoinedAlliance, data.HasEverJoinedAlliance);
  if (f.Has(true, data.Badge)) f.Table(AllianceBadge, data.Badge);
  else AllianceBadge = LogicBadge::GetDefaultBadge();

  f(InfluencePoints, data.InfluencePoints);
  f(MaxInfluenceReached, data.MaxInfluenceReached);
  // Both values must be loaded before this. A save with 450 points but a maximum of 300 loads with
  // a maximum of 450.
  if (f.IsLoading()) MaxInfluenceReached = std::max(MaxInfluenceReached, InfluencePoints);
  f(BlueStarFragments, data.BlueStarFragments);
  f(CurrentBSEventSeason, data.CurrentBSEventSeason);
  f(HasCompletedRSTutorial, data.HasCompletedRSTutorial);
  f(HasAccessToWhiteStars, data.HasAccessToWhiteStars);
  f(HasAccessToBlueStars, data.HasAccessToBlueStars);
  f(OptInToWhiteStars, data.OptInToWhiteStars);

  f(m_premiumCurrency, data.PremiumCurrency);
  f(PCBought, data.PcBought);
  f(HasPurchasedStarterPack, data.HasPurchasedStarterPack);
  f(ClaimedDec18CrystalShipmentPack, data.ClaimedDec18CrystalShipmentPack);
  f(BoosterPackExpireTime, data.BoosterPackExpireTime);
  f(ShadowBanEndTime, data.ShadowBanEndTime);
  f(ChatBanLevel, data.ChatBanLevel);
  f(IsModerator, data.IsModerator);
  f(m_lastUpdatedTimestamp, data.LastUpdated);

  /// A manager that every save should have. Without its table it keeps what it has. Of a trial nobody needs to hear.
  const auto expect = [&](auto& manager, auto& saved, std::string_view name) {
    if (f.Has(true, saved)) f.Table(manager, saved);
    else if (Id != 0) LogicCallbacks::Instance->debug_error(Text("sd.", name, " null, player=", Id));
    // Tells the caller whether the table was there, so that he can choose a fallback of his own.
    return saved != nullptr;
  };
  expect(RedStarManager, data.RedStarManager, "RedStarManager");
  expect(TutorialManager, data.TutorialManager, "TutorialManager");
  expect(TechManager, data.TechManager, "TechManager");
  expect(XPManager, data.XpManager, "XPManager");
  // Without a table the economy starts from its defaults, where the other expected managers just
  // keep their state.
  if (!expect(EconomyManager, data.BcManager, "BcManager")) EconomyManager.LoadDefault();
  expect(InboxManager, data.EventManager, "EventManager");
  expect(DiplomacyManager, data.DiplomacyManager, "DiplomacyManager");
  expect(AchievementManager, data.AchievementManager, "AchievementManager");

  // A copy that is loaded over and over would otherwise keep its former blue star state when the
  // save has none.
  if (f.Has(true, data.BlueStarManager)) f.Table(BlueStarManager, data.BlueStarManager);
  else BlueStarManager.Reset();
  if (f.Has(true, data.BadgeManager)) f.Table(DistinctionManager, data.BadgeManager);
  if (f.Has(true, data.GoalManager)) f.Table(GoalManager, data.GoalManager);
  if (f.Has(true, data.OfflineReport)) f.Table(OfflineReport, data.OfflineReport);
  f.Table(ModuleAwardManager, data.BlueprintsAwardManager);
  f.Table(ShipInventory, data.ShipInventory);
  f.Table(WhiteStarInfo, data.WhiteStarInfo);
  // The server needs an object to load into, so one is made if there is none. A client ends up
  // without one, whatever the save held.
  if (LogicConfig::IsServer) f.Table(ServerFields ? *ServerFields : ServerFields.emplace(), data.ServerFields);
  else ServerFields.reset();
}
