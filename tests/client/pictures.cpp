#include <doctest/doctest.h>

#include "client/dialogs/chat/emoji.h"
#include "client/dialogs/chat/window.h"
#include "client/dialogs/modules/shipmodules.h"
#include "client/gallery/samplestar.h"
#include "client/view/touch/camera.h"
#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/whitestar.h"
#include "logic/ships/shipdata.h"
#include "logic/world/planet.h"
#include "logic/world/spacebuildingdata.h"
#include "tests/client/traveller.h"

namespace {

struct Sent {
  LogicVector2 Offset;
  int64_t Player, Alliance;
  std::initializer_list<const char*> Modules;
};

void SendBattleships(LogicSolarSystem& star, LogicVector2 place, const std::vector<Sent>& ships) {
  for (const auto& [offset, owner, alliance, modules] : ships)
    SampleStar::AddBattleship(star, place + offset, owner, modules).m_allianceId = alliance;
}

/// One who shows his game. The server's time stands still, and he is alone with each star.
struct Photographer {
  PlayedClient& Client;
  const std::string Ending;
  const float BattleZoom;

  void Save(const std::string& name) const { Client.SavePicture("docs/pictures/" + name + Ending); }

  LogicSolarSystem& Visit(SampleStar::Kinds kind) const {
    auto next = std::make_shared<LogicSolarSystem>(1000 + kind);
    LogicSolarSystem& system = *next;
    // A star is made from the clock. One that stands still makes the same star again.
    const auto clock = std::exchange(LogicTime::LocalClock, [] { return int64_t(3); });
    SampleStar::Fill(system, kind, LocalPlayer()->Id);
    LogicTime::LocalClock = clock;
    if (system.m_tickConfig) system.m_tickConfig->PreparationEndTick = 0, system.m_tickConfig->TickPeriodInSec = 1;
    system.VisitSolarSystem(0);
    if (system.IsYellowStar()) LocalPlayer()->HomeSolarSystemId = system.SolarSystemID;
    LogicCallbacks::Instance->OnSolarSystemDataReceived(std::move(next));
    Client.RunUntil([&] { return &Client.System() == &system && Client.IsInPlay(); });
    LocalPlayer()->Name = "Aria";
    return system;
  }
  void LookAt(vec2 place, float zoom) const {
    SolarSystemCamera::Instance->InterpolateTo(place, 0.1f);
    SolarSystemCamera::Instance->ZoomInterpolateTo(zoom, 0.1f, false);
    Client.Run(1);
  }
  void Play(double seconds) const {
    Client.TheGame().App.AcknowledgeCheckpointSubtick(INT32_MAX);
    Client.Run(seconds);
  }

  void ShowHome() const;
  void ShowBattle() const;
  void ShowWhiteStar() const;
  void ShowBlueStar() const;
  void ShowChat() const;
};

}  // namespace

void Photographer::ShowHome() const {
  Visit(SampleStar::BusyHome);
  Play(5);
  LookAt({}, 1);
  Save("map");

  const LogicSolarSystem& home = Visit(SampleStar::RichHome);
  LookAt(ToWorld(home.GetHomePlanet()->GetPosition()), 0.2f);
  Traveller{Client}.Select(*home.GetHomePlanet());
  Client.Run(1);
  Save("home");

  LogicCapitalShip& ship = *FindShip(LogicDataTables::Instance->GetTransportShip());
  ship.UpgradeToLevel(6);
  for (const LogicModuleData& row : LogicDataTables::Instance->m_lstModuleData)
    if (const int slot = row.DoNotAward ? -1 : ship.GetModuleInstallSlot(row.m_dataIndex); slot != -1)
      ship.AddModule(row, 3, slot, true);
  Traveller{Client}.Select(ship);
  Toggle<ShipUpgradeDialog>(ship);
  ShipUpgradeDialog::Instance->SetSelectedSlot(1);
  Client.Run(1);
  Save("modules");
  Client.Press(Key::Escape);
  Client.Run(1);
}

void Photographer::ShowBattle() const {
  LogicSolarSystem& star = Visit(SampleStar::RedStar);
  const LogicVector2 place = SampleStar::FindBattlefield(star);
  LookAt(ToWorld(place), BattleZoom);
  SendBattleships(star, place,
                  {{{-300, -900}, LocalPlayer()->Id, 0, {"Laser", "AreaShield"}},
                   {{900, -500}, 2, 0, {"Battery", "PassiveShield"}},
                   {{-1000, 300}, LocalPlayer()->Id, 0, {"Barrage", "Deflector"}},
                   {{600, 700}, 2, 0, {"DualLaser", "MirrorShield"}}});
  Play(1.25);
  Save("battle");
}

void Photographer::ShowWhiteStar() const {
  LogicSolarSystem& star = Visit(SampleStar::WhiteStar);
  LocalPlayer()->WhiteStarInfo.emplace().StarID = star.SolarSystemID;
  LocalPlayer()->WhiteStarInfo->AllianceID = 1;
  star.WhiteStarStats->Score1 = 7, star.WhiteStarStats->Score2 = 5;
  const LogicVector2 place = SampleStar::FindBattlefield(star);
  LookAt(ToWorld(place), BattleZoom);
  SendBattleships(star, place,
                  {{{-900, -500}, LocalPlayer()->Id, 1, {"Laser", "AreaShield"}},
                   {{-700, 500}, 501, 1, {"Battery", "PassiveShield"}},
                   {{900, -300}, 601, 2, {"DualLaser", "Deflector"}},
                   {{600, 800}, 602, 2, {"Barrage", "MirrorShield"}}});
  Play(4);
  Save("whitestar");
}

void Photographer::ShowBlueStar() const {
  LogicSolarSystem& star = Visit(SampleStar::BlueStar);
  SendBattleships(star, {},
                  {{{2800, -5200}, LocalPlayer()->Id, 0, {"Laser", "AreaShield"}},
                   {{3900, -4600}, 77, 0, {"Battery", "PassiveShield"}}});
  Play(4);
  Save("bluestar");
}

void Photographer::ShowChat() const {
  LogicHumanPlayer& player = *LocalPlayer();
  player.AllianceId = 5;
  player.AllianceName = "Quiet Lanterns";
  player.AllianceLevel = 4;
  using Entry = LogicStreamEntry;
  const std::string end = std::to_string(LogicTime::GetCurrentTimestamp() + 228);
  const struct {
    const char* Name;
    int Minutes, Type, Number;
    std::string Text, Line;
  } talk[] = {
      {"Tovik", 130, Entry::ChatLine, -1, "", "Morning! Two of my transports are back with relics 🎉"},
      {"Ashwen", 125, Entry::AllianceLevelUp, 4, "", ""},
      {"Ashwen", 121, Entry::ChatLine, -1, "", "Thank you all! Twenty places now, and more credits for everyone."},
      {"Ilka", 48, Entry::AllianceJoin, -1, "", ""},
      {"Ilka", 45, Entry::ChatLine, -1, "", "Hello everyone 👋 Is there room for a beginner in tonight’s red star?"},
      {"Aria", 44, Entry::ChatLine, -1, "", "There is. Bring a battleship with a shield 🛡"},
      {"Liss", 20, Entry::StarSystemViewShare, -1, "", "The gate is open again"},
      {"Sable", 9, Entry::AllianceRequestJoin, 0, "", ""},
      {"Corvane", 1, Entry::RedStarSearch, 1 << 8 | 1, "0|" + end, ""}};
  int64_t id = 0;
  for (const auto& [name, minutes, type, number, text, line] : talk) {
    Entry entry;
    entry.ID = ++id;
    entry.EntryType = type;
    entry.IntParam = number;
    entry.StringParam = text;
    entry.entryLine = ReplaceEmojis(line);
    entry.dateSent = DateTime::Now();
    entry.dateSent.Ticks -= minutes * 60 * DateTime::TicksPerSecond;
    entry.sender->PlayerName = name;
    entry.sender->PlayerID = name == player.Name ? player.Id : 100 + id;
    entry.sender->PlayerXP = name[0] * name[1] * 3;
    entry.sender->AllianceRole = AllianceMemberRole(name[0] % 4);
    entry.sender->AllianceID = LocalPlayer()->AllianceId;
    ChatWindow::Instance->AddChatMessage(ChatContainer::Alliance, entry);
  }
  ChatWindow::Instance->SetChatVisible(true);
  Client.Run(1);
  Client.Tap(Loc("TID_UI_ALLIANCE"));
  Client.Run(1);
  Save("chat");
  ChatWindow::Instance->SetChatVisible(false);
}

/// build/clienttests --no-skip -tc='pictures for the documents' draws them anew.
TEST_CASE("pictures for the documents" * doctest::skip()) {
  const struct {
    vec2 Screen;
    const char* Ending;
    float BattleZoom;
  } shapes[] = {{{1280, 720}, ".jpg", 0.23f}, {{720, 1280}, "-upright.jpg", 0.33f}};
  for (const auto& [screen, ending, battleZoom] : shapes) {
    const TestFolder folder;
    ServerProcess server(folder.Path, {"--seed", "7", "--rich-homes"});
    PlayedClient client(folder.Path / "client", server, screen);
    client.Start();
    client.Run(2);
    client.SetServer(nullptr);
    const Photographer he{client, ending, battleZoom};
    he.ShowHome();
    he.ShowChat();
    he.ShowBattle();
    he.ShowWhiteStar();
    he.ShowBlueStar();
  }
}
