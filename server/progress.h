#pragma once

class Player;

/// What a player works towards: his goals, chosen for him, and the milestones of his life. Each pays once.
struct Progress {
  /// Whenever something of his may have changed.
  static void Update(Player& player);

  // As he asks for it, and has a right to
  static void ClaimGoal(Player& player, int slot);
  static void ReplaceGoal(Player& player, int slot);
  static void ClaimAchievement(Player& player, int row);
};
