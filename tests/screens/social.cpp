#include "client/dialogs/inbox/inbox.h"
#include "client/dialogs/inbox/news.h"
#include "client/dialogs/inbox/offlinereport.h"
#include "client/dialogs/linkdevice.h"
#include "client/dialogs/players/badge.h"
#include "client/dialogs/players/graph.h"
#include "client/dialogs/players/playerlevel.h"
#include "client/gallery/samplestar.h"
#include "client/player/settings.h"
#include "engine/platform/screen.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/alliancedata.h"
#include "logic/players/distinctiondata.h"
#include "logic/players/economy.h"
#include "logic/players/humanplayer.h"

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

// Letters, news, and what has happened meanwhile

namespace {
/// A player without a home, for as long as the screen is there.
class ShownPlayer : public Panel {
 public:
  ClientApplication App{"LogicData", LinkSettings()};
  ShownPlayer() { App.m_localPlayer = std::make_unique<LogicHumanPlayer>(); }
  N View() override { return N().off(); }
};
}  // namespace

static const Screen s_inbox{
    "inbox", [](Widget at) {
      using Kind = LogicInboxMessage::InboxMessageType;
      static ClientSettingsManager s_settings{std::filesystem::temp_directory_path()};
      ClientSettingsManager::Instance = &s_settings;
      static const NewsManager s_news;
      auto& letters = Make<ShownPlayer>(at)->App.m_localPlayer->InboxManager.m_messagesList;
      const auto add = [&](Kind kind, int age, std::string text, std::string numbers = "") {
        LogicInboxMessage& letter = letters.emplace_back();
        letter.MessageType = kind;
        letter.Timestamp = LogicTime::GetCurrentTimestamp() - age;
        letter.Unread = age < 5000;
        letter.StringParam = std::move(text);
        letter.TIDParam = std::move(numbers);
      };
      add(Kind::ALLIANCE_INVITE, 720, "Sennet|&|Ninefold Orbit");
      letters.back().LongParam = 5;
      add(Kind::INBOXMESSAGE_ALLIANCEMESSAGE, 3700,
          "Tonight at eight we enter the white star. Whoever wants to come along: repair your ships.");
      letters.back().CustomPlayerInfo = MakePlayer(7, "Ashwen", 0);
      add(Kind::DIPLOMACY_REQUEST_ACCEPTED, 18000, "Isolde");
      add(Kind::INBOXMESSAGE_CUSTOMTID_RESOURCES, 90000, "TID_INBOX_REWARD_SHIPS", "3!12500");
      add(Kind::INBOXMESSAGE_CUSTOMTID_RESOURCES, 95000, "TID_INBOX_WHITE_STAR_DRAWN", "12!12!60000!2000");
      add(Kind::INCOMING_DIPLOMACY_REQUEST, 200000, "Caldo");
      add(Kind::KICKED_FROM_ALLIANCE, 600000, "Long Way Home@Jorrick");
      Make<InboxDialog>(at);
    }};

static const Screen s_news{
    "news", [](Widget at) {
      const Widget list = Add(at, col().gap(16).place({{0, 1}, {1, 1}, {0, 1}, {54, -80}, {-108, 0}}));
      for (const char* name : {"trade", "season"}) {
        const Files files("server/pages/news");
        Make<NewsItem>(list)->SetData({Loc("TID_BLUE_STAR"), Loc("TID_BLUE_STAR_ANOMALY_DESCR"), "", 1, 12, 3},
                                      Photo::Decode(files.Read(Text(name, ".jpg")).value()));
      }
    }};

static const Screen s_offlineReport{"offline-report", [](Widget at) {
                                      Make<ShownPlayer>(at)->App.m_localPlayer->OfflineReport = {
                                          0,
                                          90061,
                                          12450,
                                          210,
                                          3180,
                                          640,
                                          {{"Driftwood", 0, 7}, {"", 3, 4}},
                                          {{0, 3, "Old Patience", "Ember Reach", 1}},
                                          "Ember Reach",
                                          7,
                                          120,
                                          false};
                                      Make<OfflineReportDialog>(at);
                                    }};

static const Screen s_linkDevice{"link-device", [](Widget at) { Make<LinkDeviceDialog>(at); }};
static const Screen s_linkCode{"link-code", [](Widget at) {
                                 Make<ShownPlayer>(at);
                                 auto* const dialog = Make<LinkDeviceDialog>(at);
                                 Find(dialog->Root, Loc("TID_LINK_DEVICE_THIS_IS_OLD")).Tell(Event::Click);
                                 dialog->SetCode("abcdefghijkl", 599);
                               }};
