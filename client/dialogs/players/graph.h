#pragma once

#include "client/ui/popup.h"

class LogicDailyNumbersReport;

/// What came in each day, today at the right, and below the line what was spent. A press on a day tells both.
class Timegraph2 : public Panel {
 public:
  /// Credits (0) or hydrogen (1). The reports outlive the graph; without expenses there is one row.
  void SetReports(int resource, LogicDailyNumbersReport& income, LogicDailyNumbersReport* expenses = nullptr);

  N View() override;
  void OnUpdate() override;

 private:
  N Bars(std::string_view look, float height, Widget& bars);
  void OnBarClicked(int slot);

  LogicDailyNumbersReport *m_income = nullptr, *m_expenses = nullptr;
  Widget m_icon, m_maxValue, m_incomeBars, m_expensesArea, m_expensesBars;
  PopupToggle m_details;
  int m_detailsSlot = -1;  // whose details were opened last
};

/// The highest number that the scale shows: a round one, and none of the report's is above it.
int64_t GetScaleTop(int64_t highest);

/// What came in on one day and what was spent.
class IncomeExpenseDetailsPopup : public PopupBase {
 public:
  void Initialize(int income, int expense);

  N View() override;

 private:
  Widget m_income, m_expense;
};
