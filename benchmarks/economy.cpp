#include <sys/wait.h>

#include "benchmarks/economy/robot.h"
#include "logic/core/callbacks.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"

// Plays a year as people of different habits would, on the server's own rules: what do they earn, pay and wait for?
// Only the fights of red stars are left out. benchmarks/fights.cpp has them.

constexpr Habits Kinds[] = {{"allrounder", 3, 20, 50, 25, 25, true},
                            {"trader", 3, 20, 70, 15, 15, false},
                            {"miner", 3, 20, 25, 60, 15, true},
                            {"fighter", 3, 20, 30, 20, 50, true},
                            {"visitor", 1, 10, 50, 25, 25, true}};

constexpr int Span = 6;  // days that each line looks back: the game's own reports hold so many full ones

static double GetPerDay(LogicDailyNumbersReport& report) {
  double sum = 0;
  for (int i = 1; i <= Span; ++i) sum += report.GetNumberAtSlot(i);
  return sum / Span;
}

/// Prints each figure with what it should be at least, or at most for a time and for hydrogen.
static void PlayYear(const Habits& habits, std::FILE* page) {
  Robot robot(habits);
  Robot::Diary& notes = robot.Notes;
  LogicHumanPlayer& player = robot.GetData();
  std::string when;
  const auto print = [&](const char* name, double value, const char* unit, double aim) {
    std::fprintf(page, "%s_%s_%s %.0f %s %.0f\n", habits.Name, when.c_str(), name, value, unit, aim);
  };
  when = "first_hour";
  robot.Visit(60);
  print("purchases", notes.Purchases, "purchases", 20);
  print("longest_wait", notes.LongestWait, "min", 15);

  const struct {
    int Day, Planets, Income, Influence, LongestWait;
  } aims[] = {{7, 5, 25000, 100, 20},
              {30, 10, 150000, 1000, 40},
              {90, 15, 400000, 4500, 80},
              {180, 18, 700000, 10000, 120},
              {365, 22, 1500000, 25000, 200}};
  int day = 0;
  for (const auto& aim : aims) {
    while (day < aim.Day - Span) robot.PlayDay(), ++day;
    notes = {};
    while (day < aim.Day) robot.PlayDay(), ++day;
    when = Text("day_", day);
    print("planets", player.EconomyManager.TotalPlanetsColonized, "planets", aim.Planets);
    print("income", GetPerDay(player.EconomyManager.CreditIncomePerDayReport), "credits/day", aim.Income);
    print("longest_wait", notes.LongestWait, "min", aim.LongestWait);
    print("without_hydrogen", 100.0 * notes.MinutesWithoutHydrogen / notes.Minutes, "%_of_minutes", 20);
    if (!habits.FliesRedStars) continue;
    print("hydrogen_stored", 100 * notes.Stored / notes.Minutes, "%_of_storage", 95);
    print("influence", player.InfluencePoints, "influence", aim.Influence);
  }
}

/// A process has one clock, so each player has a process. They play side by side.
int main() {
  LogicCallbacks::Instance = std::make_unique<LogicCallbacks>();
  LogicConfig::initialize(true, "LogicData");
  LogicDataTables::LoadAll();
  std::vector<std::pair<pid_t, std::FILE*>> players;
  for (const Habits& habits : Kinds) {
    std::FILE* page = std::tmpfile();
    const pid_t child = fork();
    if (child == 0) {
      PlayYear(habits, page);
      std::fflush(page);
      std::_Exit(0);
    }
    players.emplace_back(child, page);
  }
  bool isDone = true;
  for (const auto& [child, page] : players) {
    int result = 0;
    waitpid(child, &result, 0);
    isDone &= result == 0;
    std::rewind(page);
    for (int c; (c = std::fgetc(page)) != EOF;) std::putchar(c);
  }
  return isDone ? 0 : 1;
}
