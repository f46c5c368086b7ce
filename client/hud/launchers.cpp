#include "base/log.h"
#include "client/core/ui/commondialogs.h"
#include "client/hud/hud.h"

// Questions

SimpleDialog* HUD::ShowSimpleDialog(std::string_view title, std::string_view text, std::string_view buttonTextId,
                                    DialogConfirmCallback callback, bool surviveLevelTransition) {
  SimpleDialog* const dialog = UILayers::Instance->GetBlockingLayer().AddObject<SimpleDialog>();
  dialog->InitSimpleDialog(title, text, buttonTextId, std::move(callback));
  dialog->SurviveLevelTransitions = surviveLevelTransition;
  return dialog;
}

void HUD::ShowConfirmDialog(std::string_view text, DialogConfirmCallback callback, SimpleCallback cb_NoPressed,
                            SimpleCallback cb_destroyed, std::string_view titleTID, bool survivesAreaTransition) {
  ConfirmDialog* const dialog = UILayers::Instance->GetBlockingLayer().AddObject<ConfirmDialog>();
  dialog->InitConfirmDialog(text, std::move(callback), std::move(cb_NoPressed), titleTID);
  dialog->OnDialogDestroyed = std::move(cb_destroyed);
  dialog->SurviveLevelTransitions = survivesAreaTransition;
}

// Screens

/// For a screen that the game does not have yet.
static void Miss(std::string_view screen) {
  WriteLog(Severity::Information, "This version has no " + std::string(screen));
}

void HUD::ShowObjectInfoDialog(ClientObject&) { Miss("information on objects"); }
void HUD::ShowIAPDialog() { Miss("store"); }
void HUD::ShowLeaderboardsDialog(int) { Miss("leaderboards"); }
void HUD::ShowAlliancesDialog(int64_t) { Miss("alliances"); }
void HUD::ShowSettingsDialog() { Miss("settings"); }
void HUD::ShowResearchRewardsDialog(const LogicMessageArtifactRewards&) { Miss("rewards of research"); }
void HUD::ShowOfflineReportDialog() { Miss("report on what happened while the player was away"); }
