#pragma once

// Where the camera looks in the star that is shown now.

/// At home it shows where the player began; elsewhere it swoops in on his ships, or near his base.
void GoToDefaultPositionAndZoomForCurrentSystem();

/// Brings the player's ship into view when it reaches the match after him.
void FollowLateShip();

/// Flies to the object that the camera is to focus on and selects it, as soon as its system is shown.
void FocusObject();
