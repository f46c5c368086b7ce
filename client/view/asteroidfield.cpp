#include "client/view/asteroidfield.h"

#include "base/clock.h"
#include "client/ui/texts.h"
#include "client/view/layers.h"
#include "client/view/scene.h"
#include "logic/core/datatables.h"
#include "logic/world/solarsystem.h"

static const Input s_mined("mined");

ClientAsteroidField::ClientAsteroidField(StarScene& scene, const LogicAsteroidField& field)
    : ClientStaticObject(scene, field), Field(field) {}

void ClientAsteroidField::Update() {
  Root.at = Xf::At(ToWorld(Field.GetPosition()));
  ScaleRoot.at = Xf::At(Root.at.at, GetPop());
  m_miningFxTime = std::max(m_miningFxTime - Clock::The().Dt, 0.f);
  Scene.WorldEffects.Keep(m_miningFx, m_miningFxTime > 0, "AsteroidFieldBeingMinedFx",
                          {&Root, {}, Layers().SolarSystem, 2});
  ClientStaticObject::Update();
}

/// One of four pictures for each kind of star: the next from so much hydrogen on.
static const Look* FindPicture(const LogicSolarSystem& system, int hydrogen) {
  const auto& sizes = Globals().AsteroidDisplaySizes;
  const auto reached = std::ranges::count_if(sizes, [&](int size) { return hydrogen >= size; });
  static const auto looks = [] {
    std::array<std::array<const Look*, 4>, 3> all{};
    const char* const kinds[] = {"home", "white", "blue"};
    for (size_t kind = 0; kind < 3; ++kind)
      for (size_t i = 0; i < 4; ++i) all[kind][i] = FindLook(Text("asteroids/", kinds[kind], i + 1));
    return all;
  }();
  return looks[system.IsWhiteStar() ? 1 : system.IsBlueStar() ? 2 : 0][std::min(size_t(reached), size_t(3))];
}

void ClientAsteroidField::Draw(Canvas& canvas, const Xf& toScreen) const {
  constexpr float EdgeSpeed = 0.0055f;  // of the largest asteroid, as it turns
  LookArgs args = GetLookArgs();
  args.Set(s_mined, m_miningFxTime > 0);
  if (m_miningFxTime <= 0) MoveInSteps(args, EdgeSpeed, toScreen);
  FindPicture(*Scene.System, Field.GetMineralQuantityRemainingInteger())
      ->Draw(canvas, {Layers().SolarSystem}, toScreen * ScaleRoot.at * Xf::At({}, 1, GetTurnToStar()), args);
}

std::string ClientAsteroidField::GetObjectName() const { return Loc("TID_ASTEROID_FIELD"); }

Status ClientAsteroidField::GetSelectionAreaDescription() {
  const std::string text = Loc("TID_ASTEROID_HYDROGEN_REMAINING", HydrogenAmount(Field.MineralQuantityRemainingFP));
  return {ReplaceColorBlock(ReplaceSingleQuotesWithDoubleQuotes(text), FindColour("PurplePreset_Light"))};
}
