/*
 * Ties the names of tutorial steps and objectives to the functions that lead through them.
 * FindGuide looks a name up in the table, and Lead decides whether that guide has its turn or
 * whether claiming, closing the profile or a red star comes first. MakeTutorialStep dresses an
 * objective as a step, so that the helper can treat both alike. The guides for viewing and
 * claiming objectives share OpenObjectives.
 */
#include "client/tutorial/guides/guides.h"

#include "client/dialogs/players/playerinfo.h"
#include "client/hud/topbar.h"
#include "client/player/orders.h"
#include "client/tutorial/guides/find.h"
#include "logic/commands/server/server.h"
#include "logic/players/goals/goaldata.h"

// Leads to the first tab of the profile. An empty result means that it is open there, and both
// callers take it as leave to go on.
static std::string OpenObjectives(ClientTutorialHelper& guide) {
  const PlayerInfoDialog* const profile = GetOpen<PlayerInfoDialog>();
  if (!profile) return guide.PointAt(TopBar::Instance->PlayerInfoButton, "TID_TUT_SELECT_PROFILE");
  if (profile->m_Tabs->CurrentTab == 0) return "";
  return guide.PointAt(profile->m_Tabs->Tabs[0], "TID_TUT_SELECT_OBJECTIVES_TAB");
}

/// Seeing them is all that the step asks for.
static std::string ViewObjectives(ClientTutorialHelper& guide) {
  if (!IsAtHome()) return guide.ReturnHome();
  const std::string way = OpenObjectives(guide);
  // The flag is only touched once the tab is open, since the left side is tested first. The
  // exchange then sends the command a single time, though this runs in each frame.
  if (way.empty() && !std::exchange(guide.HasReported, true))
    SendOrder(std::make_shared<LogicCommandFinishViewObjectivesTutorialStep>());
  return way;
}

/// For steps that only wait: meanwhile, the first achievement can be claimed.
static std::string ClaimAchievement(ClientTutorialHelper& guide) {
  const LogicAchievementManager& achievements = LocalPlayer()->AchievementManager;
  const PlayerInfoDialog* const profile = GetOpen<PlayerInfoDialog>();
  // The player is not told to open the profile for this: the button is pointed at only if he has
  // it open already and the first achievement has no level unlocked yet.
  if (!achievements.CanAchievementBeClaimed(0) || achievements.GetUnlockedLevelForAchievement(0) != 0 || !profile)
    return "";
  return guide.PointAt(profile->Achievements->GetFirstClaimButton(), "TID_TUT_CLAIM_ACHIEVEMENT");
}

static std::string Wait(ClientTutorialHelper&) { return ""; }

// Names have to match those in the data rows exactly. A filled second column marks an objective
// for Lead, which is why InstallModule can stand here twice, once as a step and once as an
// objective.
static constexpr Guide c_guides[] = {
    {"", "", ClaimAchievement},
    {"FirstColonize", "", FirstColonize},
    {"SecondColonize", "", SecondColonize},
    {"ThirdColonize", "", ThirdColonize},
    {"DiscoverNewPlanet", "", Wait},
    {"BuildTradeOutpost", "", UpgradeHome},
    {"RevealSector", "", RevealSector},
    {"ConstructBuilding", "", ConstructBuilding},
    {"UpgradeBuilding", "", UpgradeBuilding},
    {"ConstructFleet", "", ConstructFleet},
    {"DefeatKorvath", "", DefeatKorvath},
    {"DoMining", "", DoMining},
    {"TradeFirstItem", "", TradeFirstItem},
    {"SearchForMission", "", SearchForMission},
    {"JumpTransport", "", JumpTransport},
    {"BringArtifact", "", BringArtifact},
    {"ResearchArtifact", "", ResearchArtifact},
    {"InstallModule", "", InstallModule},
    {"ViewObjectives", "", ViewObjectives},

    {"TUT_ExpandSector", "TID_OBJECTIVE_EXPLORE_SECTOR", ExpandToNewSector},
    {"TUT_DoShipments", "TID_OBJECTIVE_DELIVER_SHIPMENTS", DeliverShipments},
    {"TUT_DoRedStar", "TID_OBJECTIVE_RS_DETAILS", ExploreRedStar},
    {"TUT_DoResearch", "TID_OBJECTIVE_DO_RESEARCH_TUT_TEXT", ResearchFirstModule},
    {"TUT_InstallModule", "TID_OBJECTIVE_DO_INSTALL_MODULE_TUT_TEXT", InstallModule},
};

const Guide* FindGuide(std::string_view name) {
  // Compares by name from the top, so of two equal names the first would count.
  const auto guide = std::ranges::find(c_guides, name, &Guide::Name);
  return guide == std::end(c_guides) ? nullptr : guide;
}

static std::string ClaimObjective(ClientTutorialHelper& guide) {
  const std::string way = OpenObjectives(guide);
  // The dialog can be used without a test, because an empty way is only returned while it is open.
  return way.empty() ? guide.PointAt(GetOpen<PlayerInfoDialog>()->GetFirstClaimButton(), "TID_TUT_CLAIM_OBJECTIVE")
                     : way;
}

/// Whatever the objective is: whoever flies to a red star meanwhile is led through it, and home with his ships.
std::string Lead(ClientTutorialHelper& helper, const Guide& guide) {
  const bool isObjective = !guide.DetailsTID.empty();
  // Claiming has to come before closing: in the other order, the player would be told to close the
  // very profile that ClaimObjective has just made him open.
  if (isObjective && LocalPlayer()->GoalManager.CanClaimGoal(0)) return ClaimObjective(helper);
  const PlayerInfoDialog* const profile = GetOpen<PlayerInfoDialog>();
  if (isObjective && profile) return helper.Close(*profile);
  // Ships left in a red star take precedence over the objective's own guide. A step of the
  // tutorial skips all this and goes straight to its function.
  return isObjective && HasShipsInRedStar() ? ExploreRedStar(helper) : guide.GetAction(helper);
}

std::optional<LogicTutorialStepData> MakeTutorialStep(const LogicPlayerGoal& objective) {
  const LogicPlayerGoalData& row = objective.GetData();
  const Guide* const guide = FindGuide(row.m_name);
  if (!guide) return {};
  LogicTutorialStepData step;
  // The one name serves twice: GetCurrentAction later finds the guide through the second field, so
  // it must be a name that FindGuide knows.
  step.m_name = step.ClientTutorialHelper = row.m_name;
  step.TID = row.TID;
  // The details come from the guide and not from the objective's row, unlike those of a real step.
  step.TID_Description = guide->DetailsTID;
  step.BCReward = objective.CreditsReward;
  step.FuelReward = objective.FuelReward;
  return step;
}
