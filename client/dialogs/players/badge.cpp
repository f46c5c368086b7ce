#include "client/dialogs/players/badge.h"

#include "engine/ui/build.h"
#include "logic/core/datatables.h"
#include "logic/players/alliancedata.h"

Colour GetBadgeColour(const LogicBadgeColorData& colour) {
  return {colour.ValueR / 255.f, colour.ValueG / 255.f, colour.ValueB / 255.f, 1};
}

static constexpr float c_leastForLevel = 96;  // on a smaller badge it would hide the symbol

N CorporationBadge::View() {
  const float digits = std::max(22.f, m_size * 0.14f);
  constexpr vec2 corner{1, 0}, middle{0.5f, 0.5f};
  N level = txt("", "number").size(digits).align(0.5f).pad(6, 0).frame("frame/chip").as(m_level).off();
  N badge = stack();
  for (Widget* const picture : {&m_border, &m_outline, &m_symbol}) badge.add(N().as(*picture));
  return badge
      .add(std::move(level).place({corner, corner, middle, vec2{-0.1f, 0.1f} * m_size, {digits * 1.4f + 12, 0}}))
      .w(m_size)
      .h(m_size);
}

void CorporationBadge::SetBadge(LogicBadge badge, int level) {
  badge.Validate();
  const LogicDataTables& data = *LogicDataTables::Instance;
  const LogicBadgeIconData& border = data.m_lstBadgeIconData[badge.BorderIdx];
  const Colour ofSymbol = GetBadgeColour(data.m_lstBadgeColorData[badge.Color1Idx]);
  m_border.SetLook("badges/" + border.IconFile);
  m_border.SetTint(GetBadgeColour(data.m_lstBadgeColorData[badge.Color2Idx]));
  m_outline.Show(!border.OutlineFile.empty());
  if (!border.OutlineFile.empty()) m_outline.SetLook("badges/" + border.OutlineFile);
  m_outline.SetTint(ofSymbol);
  m_symbol.SetLook("badges/" + data.m_lstBadgeIconData[badge.SymbolIdx].IconFile);
  m_symbol.SetTint(ofSymbol);
  m_level.Show(level > 0 && m_size >= c_leastForLevel);
  m_level.SetText(std::to_string(level + 1));
}
