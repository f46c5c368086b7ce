#include "base/log.h"
#include "client/app/callbacks.h"
#include "client/app/replays.h"
#include "client/dialogs/objectinfo.h"
#include "client/dialogs/replays/star.h"
#include "client/dialogs/replays/timemachine.h"
#include "client/hud/selectionbar.h"
#include "client/player/queries.h"
#include "client/ui/messages.h"
#include "client/ui/texts.h"
#include "client/view/ship.h"
#include "client/view/shownstar.h"
#include "client/view/staticobject.h"
#include "client/view/touch/selection.h"
#include "client/view/transitions.h"
#include "logic/world/projectile.h"
#include "net/client/clientapplication.h"
#include "net/messages/answers/stars.h"

// The star system on show

void EngineCallbacks::onFleetAddedToSolarSystem(LogicCapitalShip& ship) { ShownStar::Instance->OnObjectAdded(ship); }
void EngineCallbacks::onProjectileAddedToSolarSystem(LogicProjectile& projectile) {
  ShownStar::Instance->OnObjectAdded(projectile);
}
void EngineCallbacks::OnStaticObjectAddedToSolarSystem(LogicStaticObject& object) {
  ShownStar::Instance->OnObjectAdded(object);
}
void EngineCallbacks::onGameObjectDestroyed(LogicGameObject& object) { ShownStar::Instance->OnObjectDestroyed(object); }

void EngineCallbacks::OnShipJumping(LogicCapitalShip& ship) {
  auto* const view = ViewOf<ClientCapitalShip>(&ship);
  if (!view) return;
  view->IsJumping = true;
  view->IsSelectable = false;
  if (Selected().Contains(view)) Selected().Clear();
  view->Scene.WorldEffects.Play("WarpJumpEffectTemplate", view->GetSpot());
}

void EngineCallbacks::OnShipJumpFailed(LogicCapitalShip& ship) {
  if (const auto* player = LocalPlayer(); player && player->Id == ship.OwnerPlayerId)
    Refuse("TID_MSG_CANNOT_JUMP_SHIP");
}

void EngineCallbacks::OnObjectNameUpdated(LogicGameObject& object) {
  const ClientObject* const selected = Selected().GetSingle();
  if (!selected || selected->Object != &object) return;
  RadialSelectionBar::Instance->SetSelectedObjectName(selected->GetSelectionAreaDisplayName());
  ClientObjectInfoDialog* const info = ClientObjectInfoDialog::Instance.Get();
  if (info && info->ObjectToShowInfoFor.Get() == selected) info->RefreshObjectName();
}

void EngineCallbacks::onSolarSystemExploded(LogicSolarSystem& system) {
  const auto& scene = ShownStar::Instance->Scene;
  if (scene && scene->System.get() == &system) scene->Explode();
}

/// What covers no area is as large as a ship.
void EngineCallbacks::PlayEffectAtPosition(LogicVector2 position, const std::string& effect) {
  const auto& scene = ShownStar::Instance->Scene;
  const std::string name = "module_fx/" + effect;
  const Look* const look = FindLook(name);
  if (!scene || !look) return;
  const float size = look->Point("area") ? 1 : scene->GetShipSize();
  scene->LastingEffects.Play(name, {nullptr, Xf::At(ToWorld(position), size), FindLayer("Fleets")});
}

void EngineCallbacks::OnNewPlayerJoinedRedStar(const std::string& playerName) {
  AddHUDMessage(Loc("TID_PLAYER_JOIN_RED_STAR", playerName));
}

void EngineCallbacks::OnLogEntryAdded(const LogicStarSystemLogEntry& entry) {
  if (auto* const open = StarDialog::Instance.Get()) open->AddLogEntry(entry);
}

void EngineCallbacks::OnCommandFailed(const std::string& TID, const std::string& stringParams) {
  AddHUDMessage(Loc(TID, stringParams), true);
}

// Star systems and replays from the server. It answers in the order in which it was asked: what the time machine has
// asked for is its own, also when the player is on his way out of it.

void EngineCallbacks::OnSolarSystemDataReceived(std::shared_ptr<LogicSolarSystem> system) {
  auto* const timeMachine = TimeMachineHUD::Instance.Get();
  if (timeMachine && timeMachine->IsWaitingForPresent(*system))
    return timeMachine->OnStarSystemReceived(std::move(system));
  ClientApplication::Instance->CurrentReplay = nullptr;
  ClientApplication::Instance->CurrentTimeMachine = nullptr;
  ShownStar::Instance->ShowWhenReady(std::move(system));
}

void EngineCallbacks::OnReplayDataReceived(std::shared_ptr<LogicReplay> replay, bool error) {
  if (auto* const open = TimeMachineHUD::Instance.Get(); open && open->IsWaitingForPast())
    return open->OnPastReplayDataReceived(replay.get());
  if (replay) try {
      return PlayReplay(std::move(replay));
    } catch (const std::exception& problem) {
      Warn("The replay cannot be played: ", problem.what());
      error = true;
    }
  CancelTransition();
  Refuse(error ? "TID_REPLAY_ERROR" : "TID_REPLAY_FAILED");
}

void EngineCallbacks::HandleFutureCommandsList(const LogicMessageFutureCommandsForAllianceResponse& answer) {
  if (auto* const open = TimeMachineHUD::Instance.Get()) open->SetFutureCommands(answer.FutureCommands);
}
