#include "client/view/object.h"

#include "base/clock.h"
#include "client/player/queries.h"
#include "client/view/awards.h"
#include "client/view/layers.h"
#include "client/view/scene.h"
#include "client/view/spacebuilding.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuildingdata.h"

static const Input s_angle("angle");

ClientObject::ClientObject(StarScene& scene, const LogicGameObject* object) : Scene(scene), Object(object) {
  if (!object) return;
  object->Listener = this;
  Root.at = ScaleRoot.at = Xf::At(ToWorld(object->GetPosition()));
}

ClientObject::~ClientObject() {
  if (Object && Object->Listener == this) Object->Listener = nullptr;
}

bool ClientObject::IsOwn() const {
  const LogicHumanPlayer* const player = LocalPlayer();
  return player && Object && Object->OwnerPlayerId == player->Id;
}

void ClientObject::Update() {
  constexpr float EndRotateSpeed = -30, TimeToReachMaxRotation = 2;
  const float dt = Clock::The().Dt;
  if (m_pop.Value > 1) m_pop.Step(1, 0.2f, dt, 0.001f);
  Scene.WorldEffects.Keep(
      m_selectionIndicator, m_selected && ShowDefaultSelectIndicatorEffect(), "SelectionIndicatorFx",
      {&ScaleRoot, Xf::At({}, GetSelectionCircleSize()), Layers().SolarSystem}, FindColour("OwnFleetColor"));
  if (!m_selectionIndicator) return;
  m_ringAngle = std::fmod(m_ringAngle + dt * m_ringSpeed.Step(EndRotateSpeed, TimeToReachMaxRotation, dt), 360.f);
  m_selectionIndicator->Args.Set(s_angle, m_ringAngle);
}

// Drawing

LookArgs ClientObject::GetLookArgs(Colour tint) const {
  LookArgs args;
  args.age = Clock::The().GameNow;
  if (Object) args.seed = uint32_t(Object->ObjectID);
  args.tint[0] = tint;
  return args;
}

void ClientObject::MoveInSteps(LookArgs& args, float speed, const Xf& toScreen) const {
  constexpr float unseen = 1 / 8.f;  // of a pixel
  const double step = unseen / (speed * toScreen.Scale());
  const double turn = args.seed % 16 / 16.;  // not all move in the same frame
  args.age = std::max(0., (std::floor(args.age / step + turn) - turn) * step);
}

Rect ClientObject::GetBoundsOf(float width) const {
  const float half = width / 2 * ScaleRoot.at.Scale();
  return {GetWorldPosition() - vec2{half, half}, GetWorldPosition() + vec2{half, half}};
}

float ClientObject::GetTurnToStar() const {
  const vec2 place = GetWorldPosition();
  return std::atan2(place.y, place.x) * (180 / std::numbers::pi_v<float>);
}

// Selection

void ClientObject::SetSelected(bool selected) {
  if (selected == m_selected) return;
  m_selected = selected;
  if (selected && ShowDefaultSelectIndicatorEffect()) {
    StartSelectionAnimation();
    m_ringSpeed = {-80, 25};
  }
  OnSelectionChanged();
}

void ClientObject::StartSelectionAnimation() {
  if (Object && Object->m_data == LogicDataTables::Instance->GetBlueStarScanner())
    if (auto* const anomaly = ViewOf<ClientObject>(Scene.System->BSAnomaly)) anomaly->StartSelectionAnimation();
  const float factor = GetSelectionScaleFactor();
  const float share = std::clamp((Scene.NormalizedZoom - 0.03f) / 0.97f, 0.f, 1.f);
  m_pop = {Mix(factor * 1.4f, factor * 4, share)};
}

void ClientObject::ShowAsTarget() {
  Scene.WorldEffects.Play("Destination_Activate", {&ScaleRoot, {}, Layers().PlanetOverlays, 2},
                          FindColour("BluePreset"));
  StartSelectionAnimation();
}

// Taps

Rect ClientObject::GetUnscaledBounds() const {
  return {GetWorldPosition() - vec2{1, 1}, GetWorldPosition() + vec2{1, 1}};
}

Rect ClientObject::GetCurrentScaledBounds() const { return GetScaledBounds(Scene.NormalizedZoom); }

Rect ClientObject::GetScaledBounds(float normalizedZoom) const {
  const Rect bounds = GetUnscaledBounds();
  const GrowFactors grow = GetBoundsGrowFactors();
  const vec2 half = bounds.Size() * (0.5f * Mix(grow.Near, grow.Far, std::clamp(normalizedZoom, 0.f, 1.f)));
  return {bounds.Centre() - half, bounds.Centre() + half};
}

// Events

Anchor ClientObject::GetSpot() const { return {nullptr, ScaleRoot.at, Layers().Fleets, 1}; }

void ClientObject::PlayEffect(const std::string& look) {
  Scene.WorldEffects.Play(look, {nullptr, Xf::At(GetWorldPosition()), Layers().Fleets, 1});
}

void ClientObject::OnNewShipProduced() {
  Scene.WorldEffects.Play("NewShipProducedFx", {&ScaleRoot, {}, Layers().Fleets, 1}, FindColour("OwnFleetColor"));
}

void ClientObject::OnJumpedIntoNewSystem(bool playLongEffect) {
  Scene.WorldEffects.Play(playLongEffect ? "WarpLongJumpEffectTemplate" : "WarpJumpEffectTemplate",
                          {&ScaleRoot, {}, Layers().Fleets, 1});
}

void ClientObject::OnShipmentsTeleportedFromThisOutpost() {
  const LogicSpaceBuildingData& row = *LogicDataTables::Instance->GetShipmentRelay();
  auto* const relay = ViewOf<ClientSpaceBuilding>(Scene.System->GetOwnerPlayerBuilding(row));
  if (relay) relay->ShowShipmentTeleportBeam(*this);
}

static bool IsLocal(int64_t playerId) { return LocalPlayer() && LocalPlayer()->Id == playerId; }

void ClientObject::FuelAwarded(int64_t playerId, int amount, bool showForAllPlayers) {
  if (showForAllPlayers || IsLocal(playerId)) ShowFuelAwardIndicator(*this, amount);
}

void ClientObject::HydrogenAwardedTowardsRelic(int newRelics, int percentTowardNextRelic) {
  ShowRelicAwardIndicator(*this, newRelics, percentTowardNextRelic);
}

void ClientObject::ShipmentsAutoPickedUp(int64_t playerId, int amount) {
  if (IsLocal(playerId)) ShowExtraShipmentAwardIndicator(*this, amount);
}

void ClientObject::BCAwarded(int64_t playerId, int amount, int bonusAmount) {
  if (IsLocal(playerId)) ShowBCAwardIndicator(*this, amount, bonusAmount);
}

void ClientObject::CrystalsRewarded(int64_t playerId, int amount) {
  if (IsLocal(playerId)) ShowCrystalAwardIndicator(*this, amount);
}

Colour GetHealthColour(float share) {
  const int state = share < 0.2f ? 3 : share < 0.5f ? 2 : share < 1 ? 1 : 0;
  Colour tint = FindColour(Text("HealthStateColors", state));
  if (state == 0) tint.a = 0.4f;
  return tint;
}
