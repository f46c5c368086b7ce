#include "client/view/star.h"

#include "base/clock.h"
#include "base/log.h"
#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "client/view/layers.h"
#include "client/view/scene.h"
#include "logic/core/datatables.h"
#include "logic/world/stardata.h"
#include "net/client/clientapplication.h"

static const Input s_buildup("buildup");

size_t ClientStar::ChooseModel(int64_t systemId, size_t count) {
  const uint64_t id = uint64_t(systemId);
  return (id < 36900 ? id : id % 36899) % count;
}

/// A star without a picture shows as a plain one.
static const Look* FindPicture(const LogicStar& star, int64_t systemId) {
  const std::vector<std::string>& models = star.GetStarData().Models;
  const std::string model = models.empty() ? "" : models[ClientStar::ChooseModel(systemId, models.size())];
  if (const Look* const look = FindLook("Stars/" + model)) return look;
  Warn("Failed to load Stars/", model, ", data=", star.GetStarData().m_name);
  return FindLook("star/body");
}

ClientStar::ClientStar(StarScene& scene, const LogicStar& star)
    : ClientStaticObject(scene, star), Star(star), m_picture(FindPicture(star, scene.System->SolarSystemID)) {
  if (scene.System->IsTimeModulationActive()) m_timeModulationFactor = 0.99f, m_targetTimeModulationFactor = 1;
}

void ClientStar::Update() {
  Root.at = Xf::At(ToWorld(Star.GetPosition()));
  ScaleRoot.at = Xf::At(Root.at.at, GetPop());
  const float way = m_targetTimeModulationFactor - m_timeModulationFactor, dt = Clock::The().Dt;
  m_timeModulationFactor += std::clamp(way, -dt, dt);
  Scene.WorldEffects.Keep(m_timeModulationFx, m_timeModulationFactor > 0, "TimeModulationFx",
                          {&Root, {}, Layers().SolarSystem, 1});
  if (m_timeModulationFx) m_timeModulationFx->Args.alpha = m_timeModulationFactor;
  UpdateSupernova();
  ClientStaticObject::Update();
}

void ClientStar::UpdateSupernova() {
  const LogicSolarSystem& system = *Scene.System;
  const int ticks = Star.GetTicksUntilStarExplosion();
  if (system.IsYellowStar() || ticks < 0) return;
  const LogicStarData& data = Star.GetStarData();
  // The time machine and replays step over the last seconds of slowed time: there it begins some ticks before.
  const ClientApplication& app = *ClientApplication::Instance;
  const bool isSteppedOver = ticks <= 9 && system.m_tickConfig && (app.CurrentTimeMachine || app.CurrentReplay);
  const int seconds =
      isSteppedOver ? data.SupernovaFXSpawnTimeSec : system.client_ConvertTicksToRemainingTimeInSeconds(ticks);
  if (seconds > 0 && seconds <= data.SupernovaFXSpawnTimeSec && !m_playedSupernovaFx) {
    m_playedSupernovaFx = true;
    Scene.LastingEffects.Play("stars/" + data.SupernovaFX, {nullptr, Root.at, Layers().PlanetOverlays});
  }
  const float span = system.IsWhiteStar() ? 172800 : 600;
  m_buildup = std::clamp(1 - float(seconds) / span, 0.f, 1.f);
}

void ClientStar::Draw(Canvas& canvas, const Xf& toScreen) const {
  LookArgs args = GetLookArgs(FindColour("gold"));
  args.Set(s_buildup, m_buildup);
  constexpr float RaySpeed = 0.02f;
  if (m_buildup <= 0) MoveInSteps(args, RaySpeed, toScreen);
  m_picture->Draw(canvas, {Layers().SolarSystem, -5}, toScreen * ScaleRoot.at, args);
}

float ClientStar::GetSelectionCircleSize() const { return Scene.System->IsRedStar() ? 1.5f : 3; }

Status ClientStar::GetSelectionAreaDescription() {
  const int ticks = Star.GetTicksUntilStarExplosion();
  if (ticks < 1) return {Loc(Star.m_data->TID)};
  const int seconds = Scene.System->client_ConvertTicksToRemainingTimeInSeconds(ticks) - 1;
  return {Loc("TID_STAR_CONDITION_SUPERNOVA_TIMER", Duration(std::max(seconds, 0)))};
}

// Of the shown star

void SetCurrentStarTimeModulationTarget(float val) {
  const LogicSolarSystem* const ss = CurrentSolarSystem();
  if (auto* const star = ss ? ViewOf<ClientStar>(ss->m_star) : nullptr) star->SetTargetTimeModulationFactor(val);
}

bool IsSupernovaImminent() {
  const LogicSolarSystem* const ss = CurrentSolarSystem();
  if (!ss || !ss->m_star || !(ss->IsRedStar() || ss->IsWhiteStar())) return false;
  const int ticks = ss->m_star->GetTicksUntilStarExplosion();
  return ticks != -1 &&
         ss->client_ConvertTicksToRemainingTimeInSeconds(ticks) <= Globals().RedStarFullScreenWarningSeconds;
}
