/*
 * Moves a free eye through the world and shows a frame counter beside it. Each frame FlyCamera
 * reads the cursor lock, lets Fly or Orbit change the angles and the eye, and then Show hands the
 * eye to SolarSystemCamera with a flat position and zoom to match. The wheel and Fly both write
 * m_zoom, which Orbit takes as its radius. What OnAwake adds to the background's parent, OnDestroy
 * has to remove.
 */
#include "client/devtools/flycamera.h"

#include "client/ui/screen.h"
#include "client/view/touch/background.h"
#include "client/view/touch/camera.h"
#include "engine/platform/outside.h"
#include "engine/ui/stage.h"

N FPSMeter::View() { return txt("", "small"); }

void FPSMeter::OnUpdate() {
  constexpr double updatePeriod = 0.5;
  const Clock& clock = Clock::The();
  const double elapsed = clock.Now - m_cycleStartTime;
  // Also keeps the division below away from zero. Dividing by the real time instead of the period
  // stays right when a long frame overshoots: 33 frames in 0.55 s still give 60.
  if (elapsed < updatePeriod) return;
  const double frames = double(clock.Frame - std::exchange(m_cycleStartFrame, clock.Frame));
  Root.SetText(std::to_string(std::lround(frames / elapsed)) + " fps");
  m_cycleStartTime = clock.Now;
}

// World units and degrees, a second
static constexpr float c_normalMoveSpeed = 2, c_fastMoveFactor = 3, c_slowMoveFactor = 0.25f, c_climbSpeed = 4;
static constexpr float c_orbitSpeed = 1;
static constexpr float c_cameraSensitivity = 0.1f;  // degrees a pixel
static constexpr float c_zoomSpeed = 2;             // world units a notch

N FlyCamera::View() {
  constexpr float edge = 5;
  return stack(
      txt("", "small").ink("white").alpha(0.4f).align(0.5f).as(m_help).place({{}, {1, 0}, {0.5f, 0}, {0, edge}, {}}),
      Build<FPSMeter>().place({{}, {}, {}, {edge, edge}, {}}));
}

void FlyCamera::OnAwake() {
  const auto tap = [](const Pointer& pointer) {
    if (pointer.Id >= -1) BackgroundClickHandler::Instance->OnTap(ToPixels(pointer.At));
  };
  // Below 0, Orbit would put the eye beyond the middle, looking away from it.
  const auto zoom = [this](const Pointer& mouse) { m_zoom = std::max(0.f, m_zoom - mouse.Wheel * c_zoomSpeed); };
  N world = N().solid().each().on(Event::Click, tap).on(Event::Scroll, zoom);
  m_world = Add(BackgroundClickHandler::Instance->Root.Get()->Parent,
                world.on(Event::Drag, [](const Pointer&) {}));  // which is no tap
}

void FlyCamera::OnUpdate() {
  Display& display = *TheOnly<Display>();
  if (Stage::The().Keys.WentDown(Key::Space)) display.LockCursor(!display.IsCursorLocked());
  // Read after the toggle, so the new mode takes over in the same frame.
  const bool isLocked = display.IsCursorLocked();
  isLocked ? Fly() : Orbit();
  m_help.SetText(isLocked ? "'Space' - switch orbit camera."
                          : "'Space' - switch free fly camera. \n Click and Drag to rotate view");
  Show();
}

void FlyCamera::OnDestroy() {
  Destroy(m_world);
  TheOnly<Display>()->LockCursor(false);
  if (SolarSystemCamera::Instance) SolarSystemCamera::Instance->FreeEye.reset();
}

void FlyCamera::Turn(vec2 way) {
  // The axes are built afresh from the two angles, so no rounding errors pile up in them. At 0 and
  // 0, Right is x, Up is y and Ahead is z.
  m_rotation = m_rotation + way;
  const vec2 side = Direction(m_rotation.x), up = Direction(m_rotation.y);
  m_eye.Right = {side.x, 0, -side.y};
  m_eye.Up = {-up.y * side.y, up.x, -up.y * side.x};
  m_eye.Ahead = {up.x * side.y, up.y, up.x * side.x};
}

void FlyCamera::Fly() {
  const Keyboard& keys = Stage::The().Keys;
  const vec2 way = TheOnly<Display>()->CursorMoved * c_cameraSensitivity;
  // Turn adds what it gets, so it is given only the part that fits: at 85 degrees, 10 more become
  // 5. Past 90 the view would tip over.
  Turn({way.x, std::clamp(m_rotation.y + way.y, -90.f, 90.f) - m_rotation.y});
  const float dt = Clock::The().GameDt;
  const float factor = keys.IsHeld(Key::Shift) ? c_fastMoveFactor : keys.IsHeld(Key::Control) ? c_slowMoveFactor : 1;
  const vec2 step = keys.GetArrows() * (c_normalMoveSpeed * factor * dt);
  const float climb = float(int(keys.IsHeld(Key::Q)) - int(keys.IsHeld(Key::E))) * c_climbSpeed * dt;
  m_eye.At = m_eye.At + m_eye.Ahead * step.y + m_eye.Right * step.x + m_eye.Up * climb;
  m_zoom = std::sqrt(Dot(m_eye.At, m_eye.At));  // from there it circles on
}

void FlyCamera::Orbit() {
  Turn(IsHeld() ? TheOnly<Display>()->CursorMoved * c_cameraSensitivity : vec2{c_orbitSpeed * Clock::The().GameDt, 0});
  // Stepping back along Ahead keeps the middle in the centre of the view. After a flight the
  // angles and the distance carry over, but not the place.
  m_eye.At = m_eye.Ahead * -m_zoom;
}

bool FlyCamera::IsHeld() const {
  const auto mouse = Stage::The().Pointers().find(-1);
  // A drag that began on some other widget does not turn the eye.
  return mouse != Stage::The().Pointers().end() && mouse->second.IsDown && mouse->second.PressedOn == m_world;
}

/// The flat picture shows what he looks at, as large as it appears to him. There the camera stays when he has landed.
void FlyCamera::Show() const {
  // The way along the gaze to the plane z = 0, but no farther than m_zoom: from z = -10 with
  // Ahead.z 0.8 it is 12.5, which a zoom of 10 cuts to 10. If the plane lies behind or the gaze
  // runs along it, m_zoom is used.
  const float way = -m_eye.At.z / m_eye.Ahead.z, away = way > 0 ? std::min(way, m_zoom) : m_zoom;
  const vec3 seen = m_eye.At + m_eye.Ahead * away;
  SolarSystemCamera& camera = *SolarSystemCamera::Instance.Get();
  camera.FreeEye = m_eye;
  camera.SetCameraPosition({seen.x, seen.y}, false);
  camera.SetZoomFactor(SolarSystemCamera::FindZoomFor(2 * Eye::Reach * away));
}
