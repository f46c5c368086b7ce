#pragma once

#include "engine/ui/widget.h"

/// What lies at the edges of the screen shares it, in this order: each piece finds its place in what those before it
/// leave, and the last of the room is the star's.
enum class Rank {
  Guide,   // what leads through the star or its time: the controls of a replay and of the time machine
  Chat,    // an open one in a wide window, where he talks and plays on
  Corner,  // who plays, what he has, and the buttons
  Side,    // docked dialogs and the chat's handle
  Bar,     // the action bar
  Notice,  // what the player should know
  Prompt,  // what he is asked for
  Hint,
  Star
};
enum class Edge { Top, Bottom, Left, Right };

/// Docked dialogs lie on the chat: one width, so that they cover it.
constexpr float SideWidth = 1032;

/// While it shows, a piece takes the strip between it and this edge.
void TakeRoom(const Widget& piece, Edge edge, Rank rank);
void LeaveRoom(const Widget& piece);
/// The room that is left for a rank in a column of this width: at the left (0), in the middle (0.5), at the right (1).
Rect FreeRoom(Rank rank, float width, float side = 0.5f);
/// The side for a piece of the middle that stays clear of what docks at the left, before it does: it would jump, and a
/// second press would hit another button.
float SideOfMiddle(float width);
/// Puts a piece at the top of its room, and takes it. Call it in every frame: the others move.
void StandAtTop(const Widget& piece, Rank rank, float side = 0.5f);
