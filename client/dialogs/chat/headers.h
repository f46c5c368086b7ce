#pragma once

#include "client/dialogs/players/badge.h"
#include "engine/ui/build.h"

// What stands over the lines of a page

/// The star with the number of others in it. In a mission, the player can point at a place.
class StarChatHeader : public Panel {
 public:
  N View() override;
  void OnUpdate() override;

 private:
  Widget m_star, m_name, m_participants, m_ping;
};

/// The player's alliance. He can show it what he sees.
class AllianceInfoChatHeader : public Panel {
 public:
  N View() override;
  void OnUpdate() override;

 private:
  Ref<CorporationBadge> m_badge;
  Widget m_name;
};
