#pragma once

#include "client/ui/hints.h"
#include "logic/players/records.h"

// Who a player is, wherever one is shown.

/// A player's level in a ring, with the medals by which others know him.
class PlayerLevelIndicator : public Panel {
 public:
  explicit PlayerLevelIndicator(float size = 92) : m_size(size) {}

  /// Tells as well how far he is to the next level.
  void UpdateForLocalPlayer();
  void RefreshForCustomPlayer(const LogicPlayerInfo& pinfo);
  /// It glows while his first objective waits for him.
  void UpdateTutorialGlow(const LogicHumanPlayer& player);

  N View() override;

 private:
  void RefreshDistinctionIcon(const auto& unlocked);

  const float m_size;
  Widget m_glow, m_fill, m_level, m_top, m_bottom;
};

/// A player's name, level, influence and fragments. A press tells what these are.
class PlayerNameAndLevel : public Panel {
 public:
  Ref<InfoPopupWithDim> InfoPopup;
  void SetPlayerInfo(const LogicPlayerInfo& pinfo);

  N View() override;

 private:
  N WithHint(N piece, std::string_view textId) const;

  Ref<PlayerLevelIndicator> m_level;
  Widget m_name, m_influence, m_fragments, m_fragmentsArea;
};
