#include "base/log.h"
#include "client/dialogs/missions/redstar.h"
#include "client/dialogs/modules/shipmodules.h"
#include "client/dialogs/modules/technology.h"
#include "client/dialogs/objectinfo.h"
#include "client/dialogs/players/playerinfo.h"
#include "client/dialogs/production.h"
#include "client/dialogs/research/research.h"
#include "client/dialogs/research/rewards.h"
#include "client/dialogs/research/shop.h"
#include "client/dialogs/settings.h"
#include "client/dialogs/trade/jump.h"
#include "client/dialogs/trade/trade.h"
#include "client/hud/hud.h"
#include "client/ui/commondialogs.h"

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

void HUD::ShowNameChangeDialog(std::string_view text, std::string_view warningText, std::string_view oldName,
                               bool allowCancellation, DialogConfirmCallback callback, int maxLength) {
  UILayers::Instance->GetBlockingLayer().AddObject<ChangeNameDialog>()->InitChangeNameDialog(
      text, warningText, oldName, maxLength, std::move(callback), allowCancellation);
}

// Screens

static void ToggleInfo(ClientObject& object, bool isUpgradeScreen) {
  Toggle<ClientObjectInfoDialog>(
      [&](ClientObjectInfoDialog& dialog) { dialog.InitClientObjectInfoDialog(object, isUpgradeScreen); });
}
void HUD::ShowObjectInfoDialog(ClientObject& object) { ToggleInfo(object, false); }
void HUD::ShowUpgradeDialog(ClientObject& planetOrBuilding) { ToggleInfo(planetOrBuilding, true); }
void HUD::ShowProductionDialog(const LogicGameObject& planetOrShipyard) {
  Toggle<ProductionDialog>([&](ProductionDialog& dialog) { dialog.InitProductionDialog(planetOrShipyard); });
}

void HUD::ShowTradeJobsDialog(const LogicStaticObject& obj, const LogicCapitalShip* transportFleet) {
  Toggle<TradeDialog>([&](TradeDialog& dialog) { dialog.InitTradeDialog(obj, transportFleet); });
}

void HUD::ShowShipModulesDialog(const LogicCapitalShip& ship) {
  Toggle<ShipUpgradeDialog>([&](ShipUpgradeDialog& dialog) { dialog.SetShipToUpgrade(ship); });
}

void HUD::ShowJumpDialog(const LogicCapitalShip& ship) {
  UILayers::Instance->GetDialogLayer().AddObject<JumpDialog>()->InitJumpDialog(ship);
}

void HUD::ShowRedStarDialog(const LogicSpaceBuilding& scanner) {
  Toggle<RedStarDialog>([&](RedStarDialog& dialog) { dialog.InitRedStarDialog(scanner); });
}

void HUD::ShowResearchDialog(const LogicSpaceBuilding& station) {
  Toggle<ResearchDialog>([&](ResearchDialog& dialog) { dialog.SetSpaceBuilding(station); });
}

void HUD::ShowBuyArtifactDialog() { UILayers::Instance->GetDialogLayer().AddObject<BuyArtifactDialog>(); }

/// They lie over the research, if that is open.
void HUD::ShowResearchRewardsDialog(const LogicMessageArtifactRewards& msg) {
  ResearchDialog* const research = ResearchDialog::Instance.Get();
  const bool isOpen = research && !research->Closing;
  if (isOpen) research->SetContentsHidden(true);
  auto* const rewards = isOpen ? Make<ResearchAwardsDialog>(research->Root, true)
                               : UILayers::Instance->GetBlockingLayer().AddObject<ResearchAwardsDialog>(false);
  rewards->InitResearchAwardsDialog(msg);
}

void HUD::ShowTechnologyDialog() { Toggle<TechnologyDialog>(); }

void HUD::ShowPlayerInfoDialog() { Toggle<PlayerInfoDialog>(); }
void HUD::ShowSettingsDialog() { Toggle<SettingsDialog>(); }

/// For a screen that the game does not have yet.
static void Miss(std::string_view screen) {
  WriteLog(Severity::Information, "This version has no " + std::string(screen));
}

void HUD::ShowIAPDialog() { Miss("store"); }
void HUD::ShowLeaderboardsDialog(int) { Miss("leaderboards"); }
void HUD::ShowAlliancesDialog(int64_t) { Miss("alliances"); }
void HUD::ShowOfflineReportDialog() { Miss("report on what happened while the player was away"); }
