#pragma once

#include "client/view/fwd.h"
#include "engine/draw/geometry.h"

// Where the camera looks in the star that is shown now.

/// At home it shows where the player began; elsewhere it swoops in on his ships, or near his base.
void GoToDefaultPositionAndZoomForCurrentSystem();

/// Brings the player's ship into view when it reaches the match after him.
void FollowLateShip();

/// Brings an object whole into what nothing covers, as near to `lookAt` as can be and from farther away if it must be.
/// Another one comes with it, as long as moons stay in reach of a tap.
void ShowWhole(const ClientObject& view, const ClientObject* company, vec2 lookAt);

/// Flies to the object that the camera is to focus on and selects it, as soon as its system is shown.
void FocusObject();
