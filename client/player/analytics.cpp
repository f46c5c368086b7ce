#include "client/player/analytics.h"

#include "engine/platform/outside.h"
#include "logic/core/datatables.h"

void GameAnalytics::Start() { TheOnly<AnalyticsService>()->Start(ANALYTICS_KEY, "com.Tovrin.Korvath"); }

static void Send(const std::string& event, const std::map<std::string, std::string>& values = {}) {
  if (Globals().MarketingAnalyticsAndroid) TheOnly<AnalyticsService>()->Send(event, values);
}

void GameAnalytics::OnPlayerLeveledUp(int newLevel) {
  Send("af_level_achieved", {{"af_level", std::to_string(newLevel)}});
}

void GameAnalytics::OnTutorialStepComplete(std::string_view tutorialStepName) {
  Send(CutToUtf16Length(Text("ts", tutorialStepName), 40));
}

void GameAnalytics::OnTutorialFinish() { Send("af_tutorial_completion"); }

void GameAnalytics::OnCrystalsSpent(std::string_view itemDescr, int numCrystalsSpent) {
  Send("af_spent_credits",
       {{"af_content_type", CutToUtf16Length(itemDescr, 32)}, {"af_price", std::to_string(numCrystalsSpent)}});
}
