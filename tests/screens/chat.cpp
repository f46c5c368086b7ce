#include <doctest/doctest.h>

#include "client/dialogs/chat/emoji.h"
#include "client/dialogs/chat/viewmessage.h"
#include "client/gallery/samplestar.h"
#include "client/player/otherplayers.h"
#include "client/player/settings.h"
#include "engine/platform/outside.h"
#include "engine/platform/screen.h"
#include "engine/ui/field.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/gendata.h"
#include "logic/players/humanplayer.h"
#include "logic/world/star.h"
#include "tests/screens/interface.h"

using Entry = LogicStreamEntry;

namespace {
/// The chat over a home, with a talk in the alliance.
class ShownChat : public Panel {
 public:
  explicit ShownChat(SampleStar::Kinds kind = SampleStar::NewHome) : Star(kind) {}

  SampleStar Star;
  ClientSettingsManager Settings{std::filesystem::temp_directory_path()};
  Ref<ChatWindow> Window;

  N View() override { return Build(Window); }
  void OnAwake() override {
    ClientSettingsManager::Instance = &Settings;
    LogicHumanPlayer& player = *Star.App.m_localPlayer;
    player.AllianceId = 5;
    player.AllianceName = "Quiet Lanterns";
    player.AllianceRole = AllianceMemberRole::CoLeader;
    player.AllianceLevel = 4;
  }
  void OnDestroy() override { ClientSettingsManager::Instance = nullptr; }

  void Add(ChatContainer::Pages page, const char* name, int minutesAgo, Entry entry) {
    if (entry.ID == 0) entry.ID = ++m_lastId;
    entry.dateSent = DateTime::Now();
    entry.dateSent.Ticks -= minutesAgo * 60 * DateTime::TicksPerSecond;
    entry.sender->PlayerName = name;
    entry.sender->PlayerID = std::string_view(name) == "Aria" ? 1 : 100 + int64_t(name[0]);
    entry.sender->PlayerXP = name[0] * name[1] * 3;
    entry.sender->AllianceRole = AllianceMemberRole(name[0] % 4);
    entry.sender->AllianceID = Star.App.m_localPlayer->AllianceId;
    Window->AddChatMessage(page, entry);
  }
  void Say(ChatContainer::Pages page, const char* name, int minutesAgo, const char* text) {
    Entry entry;
    entry.entryLine = ReplaceEmojis(text);
    Add(page, name, minutesAgo, entry);
  }

 private:
  int64_t m_lastId = 0;
};
}  // namespace

static Entry MakeEntry(int type, int number = -1, std::string text = "", std::string line = "") {
  Entry entry;
  entry.EntryType = type;
  entry.IntParam = number;
  entry.StringParam = std::move(text);
  entry.entryLine = std::move(line);
  return entry;
}

static const Screen s_alliance{
    "chat", [](Widget at) {
      ShownChat& chat = *Make<ShownChat>(at);
      constexpr auto page = ChatContainer::Alliance;
      chat.Say(page, "Tovik", 130, "Morning! Two of my transports are back with relics 🎉");
      chat.Add(page, "Ashwen", 125, MakeEntry(Entry::AllianceLevelUp, 4));
      chat.Say(page, "Ashwen", 121, "Thank you all! Twenty places now, and more credits for everyone.");
      chat.Add(page, "Ilka", 48, MakeEntry(Entry::AllianceJoin));
      chat.Say(page, "Ilka", 45, "Hello everyone 👋 Is there room for a beginner in tonight’s red star?");
      chat.Say(page, "Aria", 44, "There is. Bring a battleship with a shield 🛡");
      chat.Add(page, "Ashwen", 30, MakeEntry(Entry::AllianceMemberPromoted, -1, "Tovik"));
      chat.Add(page, "Liss", 20, MakeEntry(Entry::StarSystemViewShare, -1, "", "The gate is open again"));
      chat.Add(page, "Sable", 9, MakeEntry(Entry::AllianceRequestJoin, 0));
      chat.Add(page, "Jorrick", 8, MakeEntry(Entry::AllianceRequestJoin, 1, "Ashwen"));
      chat.Add(page, "Corvane", 7, MakeEntry(Entry::RedStarSearch, 2, "2350"));
      const std::string end = std::to_string(LogicTime::GetCurrentTimestamp() + 228);
      chat.Add(page, "Corvane", 1, MakeEntry(Entry::RedStarSearch, 2 << 8 | 1, "0|" + end));
      chat.Window->SetChatVisible(true);
    }};

static const Screen s_star{"chat-star", [](Widget at) {
                             ShownChat& chat = *Make<ShownChat>(at);
                             chat.Say(ChatContainer::LocalStar, "Ilka", 3, "What a home!");
                             chat.Add(ChatContainer::LocalStar, "Ilka", 2,
                                      MakeEntry(Entry::Ping, -1, "", "Look <color=red>here</color>!"));
                             chat.Window->SetChatVisible(true);
                           }};

static const Screen s_empty{"chat-empty", [](Widget at) { Make<ShownChat>(at)->Window->SetChatVisible(true); }};

static const Screen s_noAlliance{"chat-without-alliance", [](Widget at) {
                                   ShownChat& chat = *Make<ShownChat>(at);
                                   chat.Say(ChatContainer::Alliance, "Ilka", 3, "Good bye!");
                                   chat.Star.App.m_localPlayer->AllianceId = 0;
                                   chat.Window->SetChatVisible(true);
                                 }};

static const Screen s_shareView{"shareview", [](Widget at) { Make<ShareViewUI>(at); }};
static const Screen s_ping{"ping", [](Widget at) { Make<PingUI>(at); }};

// How it behaves

static constexpr auto c_page = ChatContainer::Alliance;

static ShownChat& OpenChat(Interface& ui, SampleStar::Kinds kind = SampleStar::NewHome) {
  ShownChat& chat = *Make<ShownChat>(ui.Layers.GetUILayer(UILayer::UILayer_Chat)->Root, kind);
  ui.Run();
  chat.Window->SetChatVisible(true);
  ui.Run(60);
  return chat;
}

TEST_CASE("lines that come move nothing for a player who reads older ones, and his own takes him to the end") {
  Interface ui;
  ShownChat& chat = OpenChat(ui);
  const auto say = [&](const char* name, int from, int to, int framesBetween = 0) {
    for (int i = from; i < to; ++i) {
      chat.Say(c_page, name, 0, Text("line ", i).c_str());
      ui.Run(framesBetween);
    }
    ui.Run(40);
  };
  const auto find = [&](int line) { return Find(chat.Root, Text("line ", line)); };
  const auto isInView = [&](int line) {
    const Rect place = find(line).GetRect();
    return place.lo.y > 100 && place.hi.y < 1500;
  };
  say("Ilka", 0, 120);
  CHECK((!find(19) && find(20) && isInView(119)));
  CHECK(chat.Window->GetNumUnreadChats(c_page) == 0);

  ui.Screen.Scroll({540, 900}, 10);
  ui.Run(60);
  const Rect before = find(100).GetRect();
  REQUIRE(isInView(100));
  say("Ilka", 120, 130);
  CHECK(find(100).GetRect().lo.y == doctest::Approx(before.lo.y));
  CHECK((!find(29) && chat.Window->GetNumUnreadChats(c_page) == 10));
  say("Aria", 130, 131);
  CHECK((isInView(130) && chat.Window->GetNumUnreadChats(c_page) == 0));

  constexpr int tenASecond = 6;
  say("Ilka", 131, 170, tenASecond);
  CHECK((isInView(169) && chat.Window->GetNumUnreadChats(c_page) == 0));
  chat.Say(c_page, "Ilka", 0, "line 170");
  ui.Run(6);
  ui.Screen.Scroll({540, 900}, 10);  // while the list moves
  say("Ilka", 171, 180, tenASecond);
  CHECK((!isInView(179) && chat.Window->GetNumUnreadChats(c_page) > 0));
}

TEST_CASE("who is blocked adds no line, and those that are there still tell what becomes of them") {
  Interface ui;
  ShownChat& chat = OpenChat(ui);
  Entry request = MakeEntry(Entry::AllianceRequestJoin, 0);
  request.ID = 1000;
  chat.Add(c_page, "Sable", 0, request);
  BlockedChatMembers.insert(100 + 'S');
  request.IntParam = 1;
  request.StringParam = "Ashwen";
  chat.Add(c_page, "Sable", 0, request);
  chat.Say(c_page, "Sable", 0, "Hello");
  ui.Run();
  BlockedChatMembers.clear();
  CHECK(Find(chat.Root, Loc("TID_CHAT_REQUEST_ACCEPT", "Ashwen")).Shown());
  CHECK(!Find(chat.Root, "Hello"));
}

TEST_CASE("the row of a red star tells who is in it and what it costs, and later its score") {
  Interface ui;
  ShownChat& chat = OpenChat(ui);
  const auto& stars = *LogicDataTables::Instance->GetRedStarGenData();
  const auto shows = [&](const std::string& text) {
    const Widget found = Find(chat.Root, text);
    return found && found.Get()->IsActive();
  };
  const int end = LogicTime::GetCurrentTimestamp() + 90;
  Entry entry = MakeEntry(Entry::RedStarSearch, 1 << 8 | 2, Text("1|", end));
  entry.ID = 1000;
  entry.LongParam = 0;  // the star is not there yet
  chat.Add(c_page, "Corvane", 0, entry);
  ui.Run();
  CHECK(shows(Text("1/", stars.NumPlayersWithAccess[2])));
  CHECK(shows(std::to_string(stars.HydrogenSearchCost[2])));
  CHECK(shows(Duration(LogicTime::GetSecondsUntilFutureTimestamp(end))));
  for (const char* const nonsense : {"", "x", "1|soon"}) {
    entry.StringParam = nonsense;
    chat.Add(c_page, "Corvane", 0, entry);
    ui.Run();
  }
  CHECK(shows("0s"));
  entry.StringParam = "2350";
  chat.Add(c_page, "Corvane", 0, entry);
  ui.Run();
  CHECK((shows("350") && !shows("0s") && !shows("watch-replay")));
  entry.LongParam = 77;
  chat.Add(c_page, "Corvane", 0, entry);
  ui.Run();
  CHECK(shows("watch-replay"));
}

TEST_CASE("only those who have a part in a star write there") {
  const auto getNotice = [](SampleStar::Kinds kind, int64_t owner) {
    Interface ui;
    ShownChat& chat = OpenChat(ui, kind);
    LogicSolarSystem& star = chat.Star.System();
    if (owner != 0) star.OwnerPlayerId = owner, star.m_lstAllPlayersInThisSystem.clear();
    ui.Screen.Tap(Find(chat.Root, star.m_star->m_customName));
    ui.Run(2);
    for (const char* const notice : {"TID_LOCAL_STAR_CHAT_DISABLED", "TID_CHAT_LOCAL_LOCKED_INFO"})
      if (const Widget text = Find(chat.Root, Loc(notice)); text && text.Get()->IsActive()) return notice;
    return "";
  };
  CHECK(getNotice(SampleStar::NewHome, 0) == std::string());
  CHECK(getNotice(SampleStar::NewHome, 99) == std::string("TID_CHAT_LOCAL_LOCKED_INFO"));
  CHECK(getNotice(SampleStar::BlueStar, 0) == std::string("TID_LOCAL_STAR_CHAT_DISABLED"));
}

TEST_CASE("a line that the server would refuse stays in the field, over a phone's keyboard") {
  static struct : Device {
    float GetKeyboardHeight() const override { return 600; }
  } s_phone;
  Device* const desktop = std::exchange(TheOnly<Device>(), &s_phone);
  Interface ui;
  ShownChat& chat = OpenChat(ui);
  CHECK(chat.Root.GetRect().lo.y == 600);
  const Widget line = Find(chat.Root, "chat line");
  const auto send = [&](const std::string& text) {
    line.As<Field>()->SetText(text);
    line.Tell(Event::Submit);
    return line.As<Field>()->GetText();
  };
  std::string smiles;
  for (int i = 0; i < 40; ++i) smiles += "😀";
  for (const auto& [text, rest] : {std::pair<std::string, std::string>{smiles, smiles}, {"hi 😀", ""}, {"   ", ""}})
    CHECK(send(text) == rest);
  TheOnly<Device>() = desktop;
}
