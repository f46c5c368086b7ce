#include "client/view/scene.h"

#include "base/clock.h"
#include "client/view/anomaly.h"
#include "client/view/asteroidfield.h"
#include "client/view/effects/shipments.h"
#include "client/view/layers.h"
#include "client/view/moon.h"
#include "client/view/planet.h"
#include "client/view/projectile.h"
#include "client/view/sector.h"
#include "client/view/ship.h"
#include "client/view/spacebuilding.h"
#include "client/view/star.h"
#include "client/view/station.h"
#include "logic/world/solarsystem.h"

StarScene::StarScene(std::shared_ptr<LogicSolarSystem> system) : System(std::move(system)) {
  ClientCapitalShip::NextTransportLayer = 0;
  for (LogicSector& sector : System->HexGrid.Sectors)
    m_sectors.push_back(std::make_unique<ClientSector>(*this, sector));
  if (System->IsBlueStar()) m_killCircle.emplace(*this);
  for (LogicGameObject& object : System->AllObjects) Add(object);
}

StarScene::~StarScene() = default;

/// Makes the view of an object, when it is of this class.
template <class Object, class View>
static std::unique_ptr<ClientObject> TryMake(StarScene& scene, LogicGameObject& object) {
  auto* const found = dynamic_cast<Object*>(&object);
  return found ? std::make_unique<View>(scene, *found) : nullptr;
}

void StarScene::Add(LogicGameObject& object) {
  std::unique_ptr<ClientObject> view;
  for (const auto tryMake :
       {TryMake<LogicCapitalShip, ClientCapitalShip>, TryMake<LogicPlanet, ClientPlanet>,
        TryMake<LogicMoon, ClientMoon>, TryMake<LogicAsteroidField, ClientAsteroidField>,
        TryMake<LogicStar, ClientStar>, TryMake<LogicSpaceBuilding, ClientSpaceBuilding>,
        TryMake<LogicKorvathStation, ClientKorvathStation>, TryMake<LogicProjectile, ClientProjectile>})
    if (!view) view = tryMake(*this, object);
  if (!view && &object == System->BSAnomaly) view = std::make_unique<ClientBSAnomaly>(*this, object);
  if (!view) return;
  m_views[object.ObjectID] = std::move(view);
}

void StarScene::Explode() {
  m_views.clear();
  m_sectors.clear();
  m_killCircle.reset();
  WorldEffects = {};
}

void StarScene::Update() {
  SeparateShips();
  const auto isSelected = [](const auto& entry) { return entry.second->IsSelected(); };
  Destinations.clear();
  if (std::ranges::count_if(m_views, isSelected) == 1)
    Destinations = CountDestinations(*std::ranges::find_if(m_views, isSelected)->second);
  for (const auto& sector : m_sectors) sector->Update();
  if (m_killCircle) m_killCircle->Update();
  for (const auto& [id, view] : m_views) view->Update();
  SizeEffects();
  WorldEffects.Update();
  LastingEffects.Update();
}

/// Tells effects how large ships are, so that they suit them from wherever one looks.
void StarScene::SizeEffects() const {
  static const Input ship("ship");
  for (const Effects* const effects : {&WorldEffects, &LastingEffects})
    for (const auto& effect : effects->All()) {
      const Seat* const seat = effect->Where.seat.Get();
      const float unit = effect->Where.offset.Scale() * (seat ? seat->at.Scale() : 1);
      effect->Args.Set(ship, GetShipSize() / std::max(unit, 0.001f));
    }
}

// The picture

/// What lies behind everything: clouds that rest, and three layers of stars that shift with the camera, the nearer the
/// more.
void StarScene::DrawSky(Canvas& canvas, const Camera& camera) const {
  constexpr const char* kinds[] = {"YellowStar", "RedStar", "WhiteStar", "BlueStar"};
  constexpr float MovementSpeeds[] = {0.02f, 0.05f, 0.1f};
  constexpr float FrameSize_ZoomedIn = 6, FrameSize_ZoomedOut = 8;  // how much of the stars' own space shows
  const vec2 middle = camera.Screen * 0.5f;
  LookArgs args;
  args.age = Clock::The().GameNow;
  args.seed = uint32_t(System->SolarSystemID % INT32_MAX) + 1;
  if (const Look* const clouds = FindLook(Text("backdrop/", kinds[std::max(System->GetStarType(), 0)])))
    clouds->Draw(canvas, {Layers().Ground}, Xf::At(middle, camera.Screen.y), args);
  if (!HasBackgroundStars) return;
  const float pixels =
      camera.Screen.y / Mix(FrameSize_ZoomedIn, FrameSize_ZoomedOut, std::clamp(NormalizedZoom, 0.f, 1.f));
  for (size_t i = 0; i < std::size(MovementSpeeds); ++i)
    FindLook(Text("BackgroundStars", i + 1))
        ->Draw(canvas, {Layers().BackgroundStars},
               Xf::At(middle - camera.Centre * (MovementSpeeds[i] * pixels), pixels), args);
}

void StarScene::Draw(Canvas& canvas, const Camera& camera) {
  const Xf toScreen = Xf::At(camera.ToPicture({}), 1 / camera.UnitsPerPixel());
  if (camera.Tilt) canvas.Tilted = {Layers().HexesFilled, Layers().UI, *camera.Tilt};
  DrawSky(canvas, camera);
  // What is drawn about an object reaches as far again as it does itself.
  const Rect screen{camera.ToWorld({}), camera.ToWorld(camera.Screen)};
  const auto isVisible = [&](const ClientObject& view) {
    const Rect bounds = view.GetUnscaledBounds();
    const vec2 margin = bounds.Size();
    return bounds.lo.x - margin.x < screen.hi.x && bounds.hi.x + margin.x > screen.lo.x &&
           bounds.lo.y - margin.y < screen.hi.y && bounds.hi.y + margin.y > screen.lo.y;
  };
  const auto draw = [&](ClientObject& view) {
    if (!camera.Tilt && !isVisible(view)) return;
    constexpr float calm = 30;  // pixels a second
    const vec2 at = toScreen(view.GetWorldPosition());
    canvas.IsLively |= Length(at - std::exchange(view.DrawnAt, at)) > calm * Clock::The().Dt;
    view.Draw(canvas, toScreen);
  };
  for (const auto& sector : m_sectors) draw(*sector);
  for (const auto& [id, view] : m_views) view->DrawPaths(canvas, toScreen);
  DrawDestinations(canvas, toScreen, *this);
  for (const auto& [id, view] : m_views) draw(*view);
  WorldEffects.Draw(canvas, toScreen);
  LastingEffects.Draw(canvas, toScreen);
}
