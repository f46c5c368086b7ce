#pragma once

#include "client/core/input/engineutils.h"
#include "engine/base/spring.h"
#include "engine/draw/camera.h"

/// Looks at the shown star system. The zoom factor goes from 0.2, near, to 1. The player moves it with fingers or mouse
/// while nothing else does: a glide, a zoom on its way, or a ship dragged to the edge.
class SolarSystemCamera : public Tracked {
 public:
  SolarSystemCamera();
  static inline Ref<SolarSystemCamera> Instance;

  static constexpr float MinZoomFactor = 0.2f, MaxZoomFactor = 1;
  static constexpr float MinOrthoSize = 1.5f, MaxOrthoSize = 50;              // half the visible height, near and far
  static constexpr float MoonRevealZoomFactor = 0.15f;                        // moons show from here on
  static constexpr float MaxScaleZoomLevel = 0.2f, MinScaleZoomLevel = 0.8f;  // between them icons change their size

  /// A frame, after the input and before the views.
  void Update();
  const Camera& GetCamera() const { return m_camera; }

  vec2 GetCameraPosition() const { return m_lookAtPoint; }
  float GetZoomFactor() const { return m_zoomFactor; }
  float GetNormalizedZoomFactor() const { return (m_zoomFactor - MinZoomFactor) / (1 - MinZoomFactor); }
  float GetWorldUnitsPerPixel() const { return m_camera.UnitsPerPixel(); }
  float GetSelectionBoundsGrowFactor(float minZoomFactor, float maxZoomFactor) const;

  // Ways to move it
  void InterpolateTo(vec2 targetPos, float timeInterval);
  void InterpolateTo_Offset(vec2 offset, float timeInterval) { InterpolateTo(m_lookAtPoint + offset, timeInterval); }
  void ZoomInterpolateTo(float targetZoom, float timeInterval, bool linear);
  bool IsZoomInterpolating() const { return m_zoomInterpolating; }
  void SetCameraPosition(vec2 pos, bool zoomIn);
  void ResetInterpolation();
  void CancelInterpolation() { m_interpolateTimeRemaining = 0; }
  void ProcessDoubleTap(vec2 tapWorldPos);
  void UpdateAutoscroll(vec2 pixel);  // every frame in which a ship is dragged
  void ZoomAt(vec2 pixel, float amount);
  int FocusObjectId = -1;  // fly there as soon as it is shown

  // Views of a system: where a player looked, as a short text that others can open
  static inline std::string HomeEncodedZoomPos, NextEncodedZoomPos;
  void GoToDefaultPositionAndZoomForCurrentSystem();
  std::string GetEncodedPositionAndZoom() const;
  void GotoEncodedPositionAndZoom(std::string_view encodedPosZoom);

  bool IsSupernovaImminent() const;  // of the shown red or white star

 private:
  void Autoscroll();
  void Interpolate();
  void FollowPlayer();
  void ForceCameraWithinSystemBounds();
  void RefreshCameraPosition();
  void FocusObject();
  bool SetCameraPositionFromShipsInSystem(const LogicSolarSystem& ss);
  vec2 FindOwnPlace(const LogicSolarSystem& ss) const;

  Camera m_camera;
  vec2 m_lookAtPoint;
  float m_zoomFactor = 0.85f;

  float m_interpolateTimeRemaining = 0, m_originalInterpolationInterval = 0;
  vec2 m_interpolationOrigin, m_interpolationTarget;

  bool m_zoomInterpolating = false, m_linearZoomInterpolation = false;
  Spring m_zoom;
  float m_zoomInterpolateTime = 0, m_originalZoomInterpolationInterval = 0;
  float m_zoomInterpolationOrigin = 0, m_targetZoomInterpolationFactor = 0;

  vec2 m_autoscrollSpeed;
  bool m_doAutoscroll = false;
};
