#include <sys/wait.h>

#include "benchmarks/economy/robot.h"
#include "logic/core/callbacks.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"

// Plays three years as people of different habits would, on the server's own rules: what do they earn, pay and wait
// for? Only the fights of red stars are left out. benchmarks/fights.cpp has them.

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
class Page {
 public:
  Page(std::FILE* file, const char* player) : m_file(file), m_player(player) {}
  std::string When;

  void Print(const char* name, double value, const char* unit, double aim) const {
    std::fprintf(m_file, "%s_%s_%s %.0f %s %.0f\n", m_player, When.c_str(), name, value, unit, aim);
  }

 private:
  std::FILE* m_file;
  const char* m_player;
};

/// The worst of several homes: where planets lie far apart, a newcomer earns less.
static void PlayFirstHour(const Habits& habits, Page& page) {
  int purchases = INT_MAX, longestWait = 0;
  for (const int home : {7, 8, 9}) {
    Robot robot(habits, home);
    robot.Visit(60);
    purchases = std::min(purchases, robot.Notes.Purchases);
    longestWait = std::max(longestWait, robot.Notes.LongestWait);
  }
  page.When = "first_hour";
  page.Print("purchases", purchases, "purchases", 20);
  page.Print("longest_wait", longestWait, "min", 15);
}

/// Who waits for days has nothing left to wish for.
static void PlayYears(const Habits& habits, Page& page) {
  Robot robot(habits, 7);
  robot.Visit(60);
  LogicHumanPlayer& player = robot.GetData();
  const struct {
    int Day, Planets, Income, Influence, LongestWait;
  } aims[] = {{7, 5, 25000, 100, 20},        {30, 10, 150000, 1000, 40},     {90, 15, 400000, 4500, 80},
              {180, 18, 700000, 10000, 120}, {365, 22, 1500000, 25000, 200}, {1095, 27, 4000000, 75000, 600}};
  int day = 0;
  for (const auto& aim : aims) {
    while (day < aim.Day - Span) robot.PlayDay(), ++day;
    Robot::Diary& notes = robot.Notes = {};
    while (day < aim.Day) robot.PlayDay(), ++day;
    page.When = Text("day_", day);
    page.Print("planets", player.EconomyManager.TotalPlanetsColonized, "planets", aim.Planets);
    page.Print("income", GetPerDay(player.EconomyManager.CreditIncomePerDayReport), "credits/day", aim.Income);
    page.Print("longest_wait", notes.LongestWait, "min", aim.LongestWait);
    page.Print("without_hydrogen", 100.0 * notes.MinutesWithoutHydrogen / notes.Minutes, "%_of_minutes", 20);
    if (!habits.FliesRedStars) continue;
    page.Print("hydrogen_stored", 100 * notes.Stored / notes.Minutes, "%_of_storage", 95);
    page.Print("influence", player.InfluencePoints, "influence", aim.Influence);
  }
}

/// A process has one clock, so each player has a process. They play side by side.
int main() {
  LogicCallbacks::Instance = std::make_unique<LogicCallbacks>();
  LogicConfig::initialize(true, "LogicData");
  LogicDataTables::LoadAll();
  std::vector<std::pair<pid_t, std::FILE*>> players;
  for (const Habits& habits : Kinds) {
    std::FILE* file = std::tmpfile();
    const pid_t child = fork();
    if (child == 0) {
      Page page(file, habits.Name);
      PlayFirstHour(habits, page);
      PlayYears(habits, page);
      std::fflush(file);
      std::_Exit(0);
    }
    players.emplace_back(child, file);
  }
  bool isDone = true;
  for (const auto& [child, file] : players) {
    int result = 0;
    waitpid(child, &result, 0);
    isDone &= result == 0;
    std::rewind(file);
    for (int c; (c = std::fgetc(file)) != EOF;) std::putchar(c);
  }
  return isDone ? 0 : 1;
}
