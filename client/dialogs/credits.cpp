#include "client/dialogs/credits.h"

#include "logic/core/creditsdata.h"
#include "logic/core/datatables.h"

N CreditsScreenDialog::View() {
  N lines = col().gap(12).place({{0, 0}, {1, 0}, {0.5f, 1}}).as(m_lines);
  N close = IconButton("close", "edge", [this] { OnCancelled(); }).name("close").as(CloseButton);
  N screen = stack(std::move(lines), close.place({{1, 1}, {1, 1}, {1, 1}, {-32, -24}}))
                 .clip()
                 .solid()
                 .frame("frame/window")
                 .place({{0.5f, 0}, {0.5f, 1}, {0.5f, 0.5f}, {}, {1032, -96}});
  return screen.on(Event::Click, [this](const Pointer&) { OnCancelled(); });
}

void CreditsScreenDialog::InitializeDialog() {
  ModalDialogBase::InitializeDialog();
  const auto add = [this](std::string_view text, std::string_view style) {
    Add(m_lines, txt(text, style).align(0.5f).fit(28));
  };
  int type = 0;
  for (const LogicCreditsData& row : LogicDataTables::Instance->m_lstGameCredits) {
    if (std::exchange(type, row.CreditType) != row.CreditType) {
      add(" ", "body");
      add(row.CreditType == 1 ? "TID_CREDITS_SCREEN_DESIGN_SECTION" : "TID_CREDITS_SCREEN_SPECIAL_THANKS", "head");
    }
    add(row.m_name, "body");
  }
  add(" ", "body");
  add("TID_CREDITS_SCREEN_FOOTER", "strong");
}

void CreditsScreenDialog::OnUpdate() {
  Place place = m_lines.GetPlace();
  place.Position.y += ScrollSpeed * Clock::The().Dt;
  m_lines.SetPlace(place);
  if (place.Position.y > End) OnCancelled();
}
