#pragma once

#include <functional>
#include <string>

#include "client/view/fwd.h"
#include "engine/draw/geometry.h"
#include "logic/core/logicmath.h"

struct LogicMessagePlayerInfoResponse;

/// What many screens and views need and none owns: places on the screen and in the world, links, other players.
struct EngineUtils {
  // The interface counts in units of its own: at least 1080 x 1920 of them on an upright screen.
  static inline int UIReferenceWidth = 1080, UIReferenceHeight = 1920;
  static inline vec2 ScreenSize;  // in pixels
  static inline float PixelsPerUnit = 1;
  /// Call it at the start, and when the window has another size. The stage becomes as large as the screen.
  static void CalculateUIReferenceSizes(vec2 screenSize, bool isLandscape);
  static vec2 ToPixels(vec2 units) { return units * PixelsPerUnit; }
  static vec2 ConvertScreenPointToUIRefPoint(vec2 pixel) { return pixel * (1 / PixelsPerUnit); }

  static float LogicToClientWorldCoordinate(int logicCoord) { return float(logicCoord) * 0.002f; }
  static int ClientToLogicWorldCoordinate(float clientCoord) { return int(clientCoord / 0.002f); }
  static LogicVector2 createLogicVector(vec2 world) {
    return {ClientToLogicWorldCoordinate(world.x), ClientToLogicWorldCoordinate(world.y)};
  }
  /// What lies under a pixel in the shown star system.
  static vec2 screenToWorldPos(vec2 pixel);

  /// Goes where a link in a text leads: to a page, or to a place in the game.
  static void OnLinkClicked(std::string_view name);

  /// Asks the server what another player shows of himself. A later question about the same one takes the answer.
  using OnPlayerInfoRetrievedCallback = std::function<void(const LogicMessagePlayerInfoResponse&)>;
  static void AskServerForPlayerInfo(int64_t playerId, OnPlayerInfoRetrievedCallback cb);
  static void OnPlayerInfoRetrieved(const LogicMessagePlayerInfoResponse& msg);

  /// By the player's name, once he has chosen one.
  static std::string GetYourEmpireName();
  /// Whether a shipment is for the player, or for the one whom he watches.
  static bool DisplayJobForCurrentPlayer(const LogicSolarSystem& ss, const LogicTransportItem& job);
};
