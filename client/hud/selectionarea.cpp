#include "client/hud/selectionarea.h"

#include "client/core/app/game.h"
#include "client/core/ui/pieces.h"
#include "client/core/ui/texts.h"
#include "client/view/object.h"

N SelectionArea::View() {
  constexpr vec2 foot{0.5f, 0};
  N status = row(txt("", "small").as(m_description).grow().fit(22), txt("", "small").as(m_time)).gap(16);
  return col(txt("", "strong").as(m_name).fit(26), std::move(status), N().h(10).frame("frame/bar").as(m_fill))
      .gap(10)
      .pad(32, 22)
      .frame("frame/panel")
      .place({foot, foot, foot, {0, 40}, {720, 0}});
}

void SelectionArea::Refresh() {
  const std::vector<ClientObject*> selected = Game::Instance->Selected.GetObjects();
  Root.Show(!selected.empty());
  if (selected.empty()) return;
  ClientObject& object = *selected[0];
  const bool isOne = selected.size() == 1;
  const Status status = isOne ? object.GetSelectionAreaDescription() : Status();
  m_name.SetText(isOne ? object.GetSelectionAreaDisplayName() : Loc("TID_MULTIPLE_SHIPS_SELECTED", selected.size()));
  m_description.SetText(status.Text);
  m_time.SetText(status.Seconds < 0 ? "" : Duration(status.Seconds));
  m_fill.Show(status.Seconds >= 0);
  m_fill.SetFill(status.Fill);
}
