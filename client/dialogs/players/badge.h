#pragma once

#include "engine/ui/panel.h"
#include "logic/players/alliance/badge.h"

struct LogicBadgeColorData;
Colour GetBadgeColour(const LogicBadgeColorData& colour);

/// An alliance's badge: its border, its symbol and, from the second level on, its level.
class CorporationBadge : public Panel {
 public:
  explicit CorporationBadge(float size = 96) : m_size(size) {}

  void SetBadge(LogicBadge badge, int level = 0);

  N View() override;

 private:
  const float m_size;
  Widget m_border, m_outline, m_symbol, m_level;
};
