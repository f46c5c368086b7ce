#include "client/dialogs/players/graph.h"

#include "logic/players/economy.h"

static constexpr int c_days = 7;

int64_t GetScaleTop(int64_t highest) {
  if (highest <= 100) return 100;
  int64_t step = 100;
  for (const int64_t larger : {1000, 10000, 100000})
    if (larger < highest) step = larger;
  return (highest + step - 1) / step * step;
}

N Timegraph2::Bars(std::string_view look, float height, Widget& bars) {
  N days = row();
  for (int slot = c_days - 1; slot >= 0; --slot)
    days.add(btn([this, slot] { OnBarClicked(slot); }, stack().frame(look).h(height)).grow());
  return std::move(days).gap(10).as(bars);
}

N Timegraph2::View() {
  N spending = col(Bars("frame/columndown", 88, m_expensesBars).tint("mist"), txt("TID_UI_SPENDING", "small"));
  N top = row(txt("", "small").as(m_maxValue), N().h(2).frame("frame/swatch").tint("edge").grow());  // of full bars
  return col(row(img("icons/credits", 44).as(m_icon), txt("TID_UI_INCOME").grow()).gap(16), top.gap(12),
             Bars("frame/column", 136, m_incomeBars), std::move(spending).gap(12).as(m_expensesArea))
      .gap(12)
      .pad(24)
      .frame("frame/tile")
      .tint("edge");
}

void Timegraph2::SetReports(int resource, LogicDailyNumbersReport& income, LogicDailyNumbersReport* expenses) {
  m_income = &income;
  m_expenses = expenses;
  m_icon.SetLook(c_resources[resource].Icon);
  m_incomeBars.SetTint(FindColour(resource == 0 ? "gold" : "violet"));
  m_expensesArea.Show(expenses);
  m_incomeBars.SetTouchable(expenses);  // else there are no details
}

static void ShowNumbers(const Widget& bars, LogicDailyNumbersReport& report, int64_t top) {
  constexpr float sliver = 0.01f;
  for (int slot = 0; slot < c_days; ++slot)
    bars.Item(c_days - 1 - slot).SetFill(std::max(sliver, Fraction(float(report.GetNumberAtSlot(slot)), float(top))));
}

void Timegraph2::OnUpdate() {
  if (!m_income) return;
  const int64_t top = GetScaleTop(std::max(m_income->GetMaxValue(), m_expenses ? m_expenses->GetMaxValue() : 0));
  m_maxValue.SetText(Amount(top));
  ShowNumbers(m_incomeBars, *m_income, top);
  if (m_expenses) ShowNumbers(m_expensesBars, *m_expenses, top);
}

void Timegraph2::OnBarClicked(int slot) {
  if (!m_expenses) return;
  const bool isOther = std::exchange(m_detailsSlot, slot) != slot;
  if (m_details.Open && isOther) std::exchange(m_details.Open, nullptr)->ClosePopup();
  m_details.Press<IncomeExpenseDetailsPopup>(
      m_incomeBars.Item(c_days - 1 - slot), [&](IncomeExpenseDetailsPopup& popup) {
        popup.Initialize(m_income->GetNumberAtSlot(slot), m_expenses->GetNumberAtSlot(slot));
      });
}

N IncomeExpenseDetailsPopup::View() {
  const auto line = [](std::string_view text, Widget& number) {
    return row(txt(text).grow(), txt("", "number").as(number)).gap(24);
  };
  return Box(440, line("TID_UI_INCOME", m_income), line("TID_UI_SPENDING", m_expense));
}

void IncomeExpenseDetailsPopup::Initialize(int income, int expense) {
  m_income.SetText(Amount(income));
  m_expense.SetText(Amount(expense));
}
