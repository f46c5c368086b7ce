#pragma once

#include <functional>

#include "client/fwd.h"
#include "engine/draw/geometry.h"
#include "logic/core/logicmath.h"

struct LogicMessagePlayerInfoResponse;
struct LogicTransportItem;

/// Places on the screen and in the world, and what links in texts do.
struct EngineUtils {
  // The interface counts in units of its own: at least 1080 x 1920 of them upright.
  static inline int UIReferenceWidth = 1080, UIReferenceHeight = 1920;
  static inline vec2 ScreenSize{1080, 1920};  // in pixels
  /// Call it at the start and when the window has another size. The stage takes the size that follows.
  static void CalculateUIReferenceSizes(vec2 screenSize, bool isLandscape);
  static vec2 GetPixelsPerUnit();
  static vec2 ToPixels(vec2 units) { return units * GetPixelsPerUnit(); }
  static vec2 ConvertScreenPointToUIRefPoint(vec2 pixel);

  static float LogicToClientWorldCoordinate(int logicCoord) { return float(logicCoord) * 0.002f; }
  static int ClientToLogicWorldCoordinate(float clientCoord) { return int(clientCoord / 0.002f); }
  static LogicVector2 createLogicVector(vec2 world);
  /// Where a pixel of the shown star system lies.
  static vec2 screenToWorldPos(vec2 pixel);

  /// A link in a text, by its name: an address, or a place in the game.
  static void OnLinkClicked(std::string_view name);

  /// The callback hears of the answer, unless another one asks for the same player before.
  using OnPlayerInfoRetrievedCallback = std::function<void(const LogicMessagePlayerInfoResponse&)>;
  static void AskServerForPlayerInfo(int64_t playerId, OnPlayerInfoRetrievedCallback cb);
  static void OnPlayerInfoRetrieved(const LogicMessagePlayerInfoResponse& msg);

  static std::string GetYourEmpireName();
  static bool DisplayJobForCurrentPlayer(const LogicSolarSystem& ss, const LogicTransportItem& job);
};
