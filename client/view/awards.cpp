#include "client/view/awards.h"

#include "base/clock.h"
#include "client/ui/layer.h"
#include "client/ui/screen.h"
#include "client/ui/texts.h"
#include "client/view/scene.h"
#include "client/view/touch/camera.h"
#include "logic/world/solarsystem.h"

static constexpr struct {
  const char *Icon, *Ink;
} c_kinds[] = {{"icons/credits", "YellowPreset_Light"},
               {"icons/hydrogen", "PurplePreset_Light"},
               {"icons/crystals", "GreenPreset_Light"},
               {"icons/relic", "orange"},
               {"icons/cargo", "snow"}};

N AwardIndicator::View() {
  const auto& kind = c_kinds[m_kind];
  N award = row(img(kind.Icon, 44), txt(m_text, "number").size(38).ink(kind.Ink)).gap(12).pad(16, 4);
  return award.frame("frame/chip").tint(kind.Ink).touchable(false);
}

/// Below what the same object has brought a moment ago: ships that fly together deliver together.
void AwardIndicator::OnAwake() {
  const float height = 60 * PixelsPerUnit;
  for (const auto& node : Root.Get()->Parent->Children) {
    const auto* const other = Widget(node.get()).As<AwardIndicator>();
    if (other && other != this && other->m_object.Get() == m_object.Get())
      m_rise = std::min(m_rise, other->m_rise - height);
  }
  UpdatePosition();
}

void AwardIndicator::OnUpdate() {
  constexpr float Lifetime = 5, RiseSpeed = 100, FadeTime = 1;
  const float dt = Clock::The().Dt;
  UpdatePosition();
  m_age += dt;
  m_rise += RiseSpeed * dt;
  const float left = std::clamp((Lifetime - m_age) / FadeTime, 0.f, 1.f);
  Root.SetAlpha(left * left * (3 - 2 * left));
  if (m_age > Lifetime) Destroy(Root);
}

/// It stays where it is when its object has gone.
void AwardIndicator::UpdatePosition() {
  const SolarSystemCamera* const camera = SolarSystemCamera::Instance.Get();
  if (!camera || !m_object) return;
  const vec2 pixel = camera->GetCamera().ToScreen(m_object->GetWorldPosition()) + vec2{0, m_rise};
  Root.SetPlace({{}, {}, {0.5f, 0.5f}, ToUnits(pixel)});
}

static void Show(const ClientObject& object, AwardIndicator::Kinds kind, std::string_view text) {
  if (!UILayers::Instance) return;
  UILayers::Instance->GetUILayer(UILayer::UILayer_Background_NonInteractive)
      ->AddObject<AwardIndicator>(object, kind, text);
}

void ShowBCAwardIndicator(const ClientObject& object, int totalAmount, int bonusAmount) {
  const std::string plain = "+" + Amount(totalAmount - std::max(bonusAmount, 0));
  Show(object, AwardIndicator::Credits, bonusAmount < 1 ? plain : plain + " (+" + Amount(bonusAmount) + ")");
}

void ShowFuelAwardIndicator(const ClientObject& object, int amount) {
  Show(object, AwardIndicator::Hydrogen, "+" + Amount(amount));
}

void ShowCrystalAwardIndicator(const ClientObject& object, int amount) {
  Show(object, AwardIndicator::Crystals, "+" + Amount(amount));
}

void ShowExtraShipmentAwardIndicator(const ClientObject& object, int amount) {
  Show(object, AwardIndicator::Shipments, "+" + Amount(amount));
}

void ShowRelicAwardIndicator(const ClientObject& object, int newRelics, int partialAmountPCt) {
  if (object.Scene.System->IsInFastForward()) return;
  Show(object, AwardIndicator::Relics,
       newRelics > 1    ? Loc("TID_NEW_RELICS_CREATED", newRelics)
       : newRelics == 1 ? Loc("TID_NEW_RELIC_CREATED")
                        : Loc("TID_PARTIAL_PROGRESS_TO_NEW_RELIC", partialAmountPCt));
}
