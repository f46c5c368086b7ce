#include "client/dialogs/chat/emoji.h"
#include "client/dialogs/chat/viewmessage.h"
#include "client/gallery/samplestar.h"
#include "client/player/settings.h"
#include "engine/platform/screen.h"
#include "logic/core/time.h"
#include "logic/players/humanplayer.h"

using Entry = LogicStreamEntry;

/// The chat over a home, with a talk in the alliance.
class ShownChat : public Panel {
 public:
  SampleStar Star{SampleStar::NewHome};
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
    entry.ID = ++m_lastId;
    entry.dateSent = DateTime::Now();
    entry.dateSent.Ticks -= minutesAgo * 60 * DateTime::TicksPerSecond;
    entry.sender->PlayerName = name;
    entry.sender->PlayerID = std::string_view(name) == "Aria" ? 1 : 100 + int64_t(name[0]);
    entry.sender->PlayerXP = name[0] * name[1] * 3;
    entry.sender->AllianceRole = AllianceMemberRole(name[0] % 4);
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

static const Screen s_noAlliance{"chat-without-alliance", [](Widget at) {
                                   ShownChat& chat = *Make<ShownChat>(at);
                                   chat.Say(ChatContainer::Alliance, "Ilka", 3, "Good bye!");
                                   chat.Star.App.m_localPlayer->AllianceId = 0;
                                   chat.Window->SetChatVisible(true);
                                 }};

static const Screen s_shareView{"shareview", [](Widget at) { Make<ShareViewUI>(at); }};
static const Screen s_ping{"ping", [](Widget at) { Make<PingUI>(at); }};
