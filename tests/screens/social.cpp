#include "client/dialogs/players/badge.h"
#include "client/dialogs/players/graph.h"
#include "client/dialogs/players/playerlevel.h"
#include "client/gallery/samplestar.h"
#include "engine/platform/screen.h"
#include "logic/core/datatables.h"
#include "logic/players/alliancedata.h"
#include "logic/players/distinctiondata.h"
#include "logic/players/economy.h"

// Other players, and what they write.

static LogicPlayerInfo MakePlayer(int64_t id, std::string name, int xp) {
  LogicPlayerInfo info;
  info.PlayerID = id;
  info.PlayerName = std::move(name);
  info.PlayerXP = xp;
  return info;
}

static const Screen s_nameAndLevel{
    "player-name", [](Widget at) {
      LogicPlayerInfo info = MakePlayer(7, "Wwwwwwwwwwwwwwww", 100000000);
      info.InfluencePoints = info.BlueStarFragments = 1234567;
      for (const auto& row : LogicDataTables::Instance->m_lstDistinctions)
        info.UnlockedDistinctions.push_back(row.m_dataIndex);
      Make<PlayerNameAndLevel>(Add(at, stack().place({{}, {1, 0}, {}, {40, 900}, {-80, 200}})))->SetPlayerInfo(info);
    }};

static const Screen s_badges{
    "badges", [](Widget at) {
      const LogicDataTables& data = *LogicDataTables::Instance;
      std::vector<uint8_t> ofLayer[4];  // symbols, borders and their colours
      for (const auto& icon : data.m_lstBadgeIconData) ofLayer[icon.Layer].push_back(uint8_t(icon.m_dataIndex));
      for (const auto& colour : data.m_lstBadgeColorData)
        ofLayer[2 + colour.Layer].push_back(uint8_t(colour.m_dataIndex));
      const auto pick = [&](int layer, size_t i) { return ofLayer[layer][i % ofLayer[layer].size()]; };
      const Widget all = Add(at, wrap().gap(20).place({{0, 1}, {1, 1}, {0, 1}, {40, -80}, {-80, 0}}));
      for (size_t i = 0; i < ofLayer[0].size(); ++i)
        for (const float size : {32.f, 96.f, 200.f})
          Make<CorporationBadge>(all, size)->SetBadge({pick(0, i), pick(1, i), pick(2, i), pick(3, i + i / 6)}, int(i));
    }};

static const Screen s_graph{"graph", [](Widget at) {
                              static LogicDailyNumbersReport s_income, s_expenses;
                              for (LogicDailyNumbersReport* const report : {&s_income, &s_expenses})
                                report->Initialize();
                              s_income.StoredNumbersPerPeriod = {12000, 51000, 47000, 33000, 38000, 0, 21000};
                              s_expenses.StoredNumbersPerPeriod = {900, 8000, 31000, 0, 5000, 100, 17000};
                              Make<Timegraph2>(Add(at, stack().place({{}, {1, 0}, {}, {40, 900}, {-80, 450}})))
                                  ->SetReports(0, s_income, &s_expenses);
                            }};
