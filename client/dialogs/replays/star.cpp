#include "client/dialogs/replays/star.h"

#include "client/dialogs/missions/whitestarscores.h"
#include "client/dialogs/players/actions.h"
#include "client/dialogs/replays/timemachine.h"
#include "client/player/queries.h"
#include "client/player/settings.h"
#include "client/view/star.h"
#include "client/view/staticobject.h"
#include "logic/core/datatables.h"
#include "logic/missions/bluestar.h"
#include "logic/missions/whitestar.h"
#include "logic/players/humanplayer.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/shipdata.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/star.h"
#include "logic/world/stardata.h"
#include "net/client/clientapplication.h"

N StarDialog::View() {
  const auto about = [](std::string_view text) { return txt(text, "small").wrap(); };
  N home = col(txt("", "strong").as(m_explored), Bar(m_exploredBar), txt().as(m_credits), txt().as(m_hydrogen));
  N bombers = WithSwitch(txt("TID_STAR_BOMBER_REACH").fit(28), m_bombers);
  N red = col(about("TID_ROW_STAR_REDSTAR_DESCR"), bombers.off().as(m_bombersArea));
  N blue = col(about("TID_ROW_STAR_BLUESTAR_DESCR").as(m_matchInfo),
               txt("TID_STAR_NO_WINNER", "strong").off().as(m_noWinner), col().gap(8).as(m_standings));
  N relics = row(img("icons/relic", 48), txt("x2", "number")).gap(12).off().as(m_doubleRelics);
  N timeMachine = Button("icons/timemachine", "TID_UI_TIME_MACHINE", "own", TimeMachineHUD::Open);
  N white = col(about("TID_ROW_STAR_WHITESTAR_DESCR"), std::move(relics), Build<WhiteStarScores>(),
                timeMachine.as(m_timeMachine));
  N info =
      col(home.gap(20).as(m_areas[OwnHome]), about("TID_ROW_STAR_YELLOWSTAR_DESCR").as(m_areas[OtherHome]),
          red.gap(20).as(m_areas[RedStar]), blue.gap(16).as(m_areas[BlueStar]), white.gap(20).as(m_areas[WhiteStar]));
  N log = stack(List(m_log), txt("TID_STAR_NO_EVENTS", "small").align(0.5f).as(m_noEntries)).h(640).grow();

  constexpr vec2 right{0.72f, 0.5f}, middle{0.5f, 0.5f};
  N head = stack(N().place({right, right, middle, {}, {400, 400}}).as(m_picture),
                 col(txt("", "strong").ink("cyan").as(m_type), gap()));
  return Window(" ", head.h(210),
                WithTabs(m_tabs, {"TID_UI_INFO", "TID_UI_EVENTS"}, info.pad(8, 16).h(640), std::move(log)))
      .clip();
}

/// The star's own name and picture stay while the dialog is open.
void StarDialog::InitializeDialog() {
  Dialog::InitializeDialog();
  const LogicSolarSystem& star = *CurrentSolarSystem();
  const auto [picture, type] = star.IsRedStar()     ? std::pair("grand/Red", "TID_RED_STAR")
                               : star.IsBlueStar()  ? std::pair("grand/Blue", "TID_BLUE_STAR")
                               : star.IsWhiteStar() ? std::pair("grand/White", "TID_WHITE_STAR")
                                                    : std::pair("grand/Yellow", "TID_YELLOW_STAR");
  m_picture.SetLook(picture);
  m_type.SetTextId(star.m_star ? star.m_star->GetStarData().TID : type);
  if (star.m_star) TitleField.SetText(star.m_star->m_customName, Trust::Player);

  m_bombersArea.Show(star.SolarSystemGenLevel > 6);
  m_bombers->SetChecked(ClientSettingsManager::Instance->Values.BomberVizEnabled, true);
  m_bombers->OnToggleChanged = [](bool isOn) { ClientSettingsManager::Instance->Values.BomberVizEnabled = isOn; };
  m_timeMachine.Show(!ClientApplication::Instance->CurrentReplay);
  m_doubleRelics.Show(star.WhiteStarStats && star.WhiteStarStats->DoubleRelics);
  for (const LogicStarSystemLogEntry& entry : star.SystemLog) AddLogEntry(entry);
  m_log->ScrollToBottom(0);
}

static bool IsOver(const LogicSolarSystem& star) { return star.BlueStarStats && star.BlueStarStats->MatchEnded; }

void StarDialog::OnUpdate() {
  Dialog::OnUpdate();
  const LogicSolarSystem* const star = CurrentSolarSystem();
  if (!star) return;
  const Areas area = star->OwnerPlayerId == LocalPlayer()->Id ? OwnHome
                     : star->IsYellowStar()                   ? OtherHome
                     : star->IsRedStar()                      ? RedStar
                     : star->IsBlueStar()                     ? BlueStar
                                                              : WhiteStar;
  for (int i = 0; i < NumAreas; ++i) m_areas[i].Show(i == area);
  if (area == OwnHome) ShowHome(*star);
  if (area == BlueStar && IsOver(*star) && m_matchInfo.Shown()) ShowFinalStandings(*star);
}

static std::pair<int, int> GetEconomyStats(const LogicSolarSystem& star) {
  int credits = 0, hydrogen = 0;
  for (const LogicStaticObject& object : star.SortedStaticObjects) {
    if (const auto* const asteroids = dynamic_cast<const LogicAsteroidField*>(&object))
      hydrogen += asteroids->GetMineralQuantityRemainingInteger();
    for (const auto& job : object.m_lstTradeJobs)
      if (!job->IsArtifactOrRelic() && job->ShipmentResourceType == 0) credits += job->ShipmentReward;
  }
  return {credits, hydrogen};
}

void StarDialog::ShowHome(const LogicSolarSystem& star) {
  const int explored = star.HexGrid.GetNumExploredSectors(), others = int(star.HexGrid.Sectors.size()) - 1;
  const float share = others > 0 ? float(explored) / float(others) : 0;
  m_explored.SetText(Loc("TID_STAR_GOALS_HOMESTAR_PCT_EXPLORED", int(std::ceil(share * 100))));
  m_exploredBar.SetFill(share);
  if (std::exchange(m_hasTotals, true)) return;
  const auto [credits, hydrogen] = GetEconomyStats(star);
  const auto colour = [](const std::string& text, const char* ink) { return ReplaceColorBlock(text, FindColour(ink)); };
  m_credits.SetText(colour(Loc("TID_STAR_TOTAL_CREDITS", Amount(credits)), "YellowPreset_Light"));
  m_hydrogen.SetText(colour(Loc("TID_STAR_TOTAL_HYDRO", Amount(hydrogen)), "PurplePreset_Light"));
}

void StarDialog::ShowFinalStandings(const LogicSolarSystem& star) {
  const auto standings = star.BlueStarStats->GetFinalStandings();
  m_matchInfo.Show(false);
  m_noWinner.Show(standings.empty() || standings.front().Standing != 0);
  for (const auto& standing : standings) {
    const auto player = star.m_lstAllPlayersInThisSystem.find(standing.PlayerId);
    const bool isPlayer = player != star.m_lstAllPlayersInThisSystem.end();
    Make<BlueStarPlayerStandingItem>(m_standings)
        ->SetElement(standing.Standing + 1, isPlayer ? &*player->second : nullptr);
  }
}

void StarDialog::AddLogEntry(const LogicStarSystemLogEntry& entry) {
  m_noEntries.Show(false);
  Make<StarLogItem>(m_log->Container)->SetEntry(entry);
}

// A place in a match

N BlueStarPlayerStandingItem::View() {
  const auto showActions = [this] {
    if (m_player) ShowPlayerActions(m_actions, Root, *m_player);
  };
  return btn(showActions, row(txt("", "number").align(0.5f).w(64).as(m_position),
                              stack(Build(m_level, 76.f), img("icons/ships", 76).tint("mist").as(m_ship)),
                              txt().fit(28).as(m_name).grow())
                              .gap(20)
                              .pad(16, 10))
      .frame("frame/row");
}

void BlueStarPlayerStandingItem::SetElement(int position, const LogicPlayerInfo* player) {
  const bool isWinner = position == 1, isOwn = player && player->PlayerID == LocalPlayer()->Id;
  m_position.SetText(std::to_string(position));
  m_position.SetInk(FindColour(isWinner ? "gold" : "mist"));
  Root.SetTint(FindColour(isWinner ? "gold" : isOwn ? "own" : "edge"));
  m_level->Root.Show(player);
  m_ship.Show(!player);
  if (!player) return m_name.SetTextId("TID_BS_BOT_SHIP_NAME");
  m_player = *player;
  m_level->RefreshForCustomPlayer(*player);
  m_name.SetText(player->PlayerName, Trust::None);
}

// The log

static constexpr struct {
  const char *Look, *Text;
} c_entries[] = {{"events/jumped", "TID_CHAT_ENTRY_JUMP"},
                 {"events/colonized", "TID_CHAT_ENTRY_COLONIZED"},
                 {"events/lost", "TID_CHAT_ENTRY_LOST_FLEET"},
                 {"events/destroyed", "TID_CHAT_ENTRY_DESTROYED_KORV_FLEET"},
                 {"events/destroyed", "TID_CHAT_ENTRY_DESTROYED_BASE"},
                 {"events/abandoned", "TID_CHAT_ENTRY_ABANDONED_SYSTEM"}};

static std::string DescribeEntry(const LogicStarSystemLogEntry& entry) {
  if (entry.EntryType == LogicStarSystemLogEntry::PlanetAbandoned) return "";
  if (size_t(entry.EntryType) >= std::size(c_entries)) return "<LOG_DNF>";
  const char* const text = c_entries[entry.EntryType].Text;
  std::string place = ClientStaticObject::GetObjectName(FindObject<LogicStaticObject>(entry.ObjectID));
  if (place.empty()) place = Loc("TID_OBJ_EMPTY_SPACE");  // it is gone
  if (entry.EntryType != LogicStarSystemLogEntry::FleetLost) return Loc(text, place);
  const auto& ships = LogicDataTables::Instance->m_lstShipData;
  return Loc(text, size_t(entry.DataIdx) < ships.size() ? Loc(ships[size_t(entry.DataIdx)].TID) : "", place);
}

N StarLogItem::View() {
  N who = row(txt("", "strong").fit(28).as(m_player), txt("", "small").as(m_level), gap()).gap(12);
  return row(N().w(64).h(64).as(m_icon), col(std::move(who), txt().wrap().as(m_description)).gap(4).grow(),
             txt("", "small").align(1).as(m_age))
      .gap(20)
      .pad(20, 12)
      .frame("frame/row")
      .tint("edge");
}

void StarLogItem::SetEntry(const LogicStarSystemLogEntry& entry) {
  m_entry = entry;
  if (size_t(entry.EntryType) < std::size(c_entries)) m_icon.SetLook(c_entries[entry.EntryType].Look);
  m_description.SetText(DescribeEntry(entry));
}

void StarLogItem::OnUpdate() {
  const std::string age = Age(m_entry.Timestamp);
  m_age.Show(!age.empty());
  m_age.SetText(age);
  const LogicSolarSystem* const star = CurrentSolarSystem();
  if (!star || !m_player.GetText().empty()) return;
  const auto player = star->m_lstAllPlayersInThisSystem.find(m_entry.PlayerID);
  if (player == star->m_lstAllPlayersInThisSystem.end()) return;
  m_player.SetText(player->second->PlayerName, Trust::None);
  m_level.SetText(Loc("TID_CORP_LEVEL", LogicXPManager::CalculateLevelFromXP(player->second->PlayerXP)));
}
