#pragma once

#include "client/ui/screen.h"
#include "engine/base/ref.h"
#include "engine/base/spring.h"
#include "engine/draw/camera.h"

/// Looks at the shown star system. The zoom factor goes from 0.2, near, to 1. The player moves it with fingers or mouse
/// while it does not glide or zoom by itself; a ship that he drags to the edge takes it along.
class SolarSystemCamera : public Tracked {
 public:
  SolarSystemCamera() { Instance = this; }
  static inline Ref<SolarSystemCamera> Instance;

  static constexpr float MinZoomFactor = 0.2f, MaxZoomFactor = 1;
  static constexpr float MoonRevealZoomFactor = 0.15f;  // moons show from here on, as GetNormalizedZoomFactor counts

  /// A frame, after the input and before the views.
  void Update();
  const Camera& GetCamera() const { return m_camera; }

  vec2 GetCameraPosition() const { return m_lookAtPoint; }
  float GetZoomFactor() const { return m_zoomFactor; }
  float GetNormalizedZoomFactor() const { return Normalize(m_zoomFactor); }
  static float Normalize(float zoomFactor) { return (zoomFactor - MinZoomFactor) / (MaxZoomFactor - MinZoomFactor); }
  float GetWorldUnitsPerPixel() const { return m_camera.UnitsPerPixel(); }

  // Moving it. Its targets may lie nearer than the player can zoom.
  void InterpolateTo(vec2 targetPos, float timeInterval);
  void ZoomInterpolateTo(float targetZoom, float timeInterval, bool linear);
  bool IsZoomInterpolating() const { return m_zoomInterpolating; }
  /// Whether no finger is down and it does not zoom by itself: only then do ships show where they stay.
  bool IsAtRest() const;
  /// For what happens by itself. While the player chooses, the map stays where he aims, and this returns false.
  bool ShowEvent(vec2 lookAt, float zoom, float timeInterval);
  void SetCameraPosition(vec2 pos, bool zoomIn);
  void SetZoomFactor(float zoomFactor) { m_zoomFactor = zoomFactor; }
  void ResetInterpolation() { m_glide.TimeLeft = 0, m_zoomInterpolating = m_showsEvent = false; }
  /// Whether nothing covers or cuts off an area now.
  bool Shows(const Rect& area) const;
  /// Where to look, so that at this zoom a place lies in the middle of what nothing covers.
  vec2 FindViewOf(vec2 place, float zoomFactor) const;
  /// Where to look instead, as near as can be, so that at this zoom nothing covers or cuts off an area.
  static vec2 FindViewWith(const Rect& area, vec2 lookAt, float zoomFactor);
  /// From how far one sees so much, upright and wide.
  static float FindZoomFor(float extent);
  /// From how far an area fits into what nothing covers.
  static float FindZoomWith(const Rect& area);
  void ProcessDoubleTap(vec2 tapWorldPos);
  void UpdateAutoscroll(vec2 pixel);  // every frame in which a ship is dragged
  int FocusObjectId = -1;             // see FocusObject
  bool AwaitsShip = false;            // see FollowLateShip
  bool HasBlur = true;                // behind dialogs
  std::optional<Eye> FreeEye;         // of a developer, who flies through the star

  // Where a player looked, as a short text that others can open too. The home's last view comes back with the home.
  static inline std::string HomeEncodedZoomPos, NextEncodedZoomPos;
  std::string GetEncodedPositionAndZoom() const;
  void GotoEncodedPositionAndZoom(std::string_view encodedPosZoom);

 private:
  struct Glide {
    vec2 Origin, Target;
    float Interval = 0, TimeLeft = 0;
  };

  void Autoscroll();
  void ZoomByItself();
  void GlideByItself();
  void FollowPlayer();
  void ChangeZoom(vec2 pixel, float change);
  void ForceCameraWithinSystemBounds();
  void RefreshCameraPosition();

  Camera m_camera;
  vec2 m_lookAtPoint;
  float m_zoomFactor = 0.85f;
  Glide m_glide;
  bool m_showsEvent = false;

  bool m_zoomInterpolating = false, m_linearZoomInterpolation = false;
  Spring m_zoom;
  float m_zoomOrigin = 0, m_zoomTarget = 0, m_zoomInterval = 0, m_zoomTimeLeft = 0;

  bool m_doAutoscroll = false;  // the pointer has been inside the zone
  vec2 m_autoscrollSpeed;       // a share of the fastest
};

/// What lies under a pixel in the shown star system.
vec2 ScreenToWorld(vec2 pixel);
