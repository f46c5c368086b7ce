#include "logic/core/datatables.h"
#include "logic/core/random.h"
#include "logic/core/time.h"
#include "logic/players/achievementdata.h"
#include "logic/players/alliancedata.h"
#include "logic/ships/moduledata.h"
#include "logic/ships/shipdata.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "logic/world/staticobjectnamesdata.h"
#include "server/gameserver.h"

// How the world is before the first newcomer comes. It is the same each time.

namespace {

constexpr int NumNatives = 45, NumShips = 20;
constexpr int Day = 86400;

using enum LogicAlliance::AllianceJoinType;

struct Charter {
  const char* Name;
  LogicBadge Badge;
  LogicAlliance::AllianceJoinType Who;
  int Region, MinInfluence, Relics;
  int NumMembers;  // 0 = as many as there is room for
  const char* Description;
};

/// One for each way to join, a full one, and one with a long history.
constexpr Charter c_charters[] = {
    {"Comet Wardens", {0, 31, 1, 8}, ApplyToJoin, 3, 800, 300, 6, "White stars every week. Come with a battleship."},
    {"Lantern Fleet", {4, 1, 1, 6}, OpenToAll, 0, 0, 18, 6, "We light the way for those who are new. Ask us anything."},
    {"Quiet Harbor", {8, 29, 4, 7}, ApplyToJoin, 5, 0, 7, 5, "No hurry, no noise, good trade. Tell us who you are."},
    {"Night Orchard", {12, 27, 3, 9}, InviteOnly, 2, 0, 40, 5, "Old friends, and the friends they bring along."},
    {"The Long Table", {18, 28, 2, 10}, OpenToAll, 6, 0, 2, 0, "There is always soup, and hardly ever a free chair."},
};

constexpr const char* c_talkOfTheWorld[] = {
    "Good morning from the far side of the map.",
    "Does anyone trade near the edge? My planets are full of shipments.",
    "Take the small planets first. They pay for the big ones.",
    "Lost a transport in a red star. It had one job.",
    "Always look at the clock before you load the last artifact!",
    "My scanner found nothing but asteroids. I am not complaining.",
    "Looking for company in a red star tonight.",
    "Three miners in one sector get in each other's way. Ask me how I know.",
    "A second trading station was the best thing I ever built.",
    "Welcome to all who are new. It gets bigger.",
};

constexpr const char* c_talkOfAllies[] = {
    "Who is here tonight?",
    "I can take two more artifacts home if somebody clears the planet.",
    "Thank you for the escort yesterday.",
    "My shipyard is busy until tomorrow. Start without me.",
    "Remember to say who may join the next white star.",
    "Found a sector with four asteroid fields. I may cry.",
    "Keep a shield for the way out, not for the way in.",
    "Our relics look good. One more level before winter.",
    "Whose turn is it to name the new battleship?",
    "Not mine. Last time you all laughed.",
    "I will be away for a few days. Look after my planets.",
    "They will still be there. Mostly.",
    "Does the new mining module pay for itself?",
    "After a week, if you do not forget to empty the hold.",
    "Good flight, everybody.",
};

const std::string& GetName(const std::vector<LogicStaticObjectNamesData>& names, int index) {
  return names[size_t(index) % names.size()].m_name;
}

/// A veteran has rank 0. All that he has reached follows from it, for better or worse.
void LiveLife(LogicHumanPlayer& player, int rank, LogicRandom& rng) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const int youth = NumNatives - rank;  // falls with the rank: what it multiplies is earned in years
  player.HasDefaultName = false;
  player.NumberOfTimesNameHasChanged = 1;
  player.TutorialManager.TutorialStep = int(tables.m_lstTutorialData.size());
  player.HasCompletedRSTutorial = true;
  player.HasAccessToWhiteStars = player.HasAccessToBlueStars = true;
  player.XPManager.AddXP(LogicXPManager::GetXPForLevel(2 + youth / 2) + rng.Next(100));
  player.InfluencePoints = player.MaxInfluenceReached = youth * youth * youth / 2 + rng.Next(40);
  player.BlueStarFragments = rng.Next(youth * 8);
  player.RedStarManager.MaxStarLevel = 1 + youth / 6;
  player.DiplomacyManager.m_numDiplomacySlots = 1;  // as his home will have
  player.AddPremiumCurrency(1000000);
  for (const LogicCapitalShipData* ship : {tables.GetTransportShip(), tables.GetMinerShip(), tables.GetBattleship()})
    player.TechManager.m_unlockededShipLevels[ship->m_dataIndex] = (ship->m_levels - 1) * youth / NumNatives;
  for (const LogicAchievementData& row : tables.m_lstAchievementData) {
    const int level = row.m_levels * youth / (NumNatives + 1) - rng.Next(2);
    if (level < 0) continue;
    player.AchievementManager.m_lstUnlockedAchievementLevels[row.m_dataIndex] = level;
    player.AchievementManager.m_lstClaimedAchievementLevels[row.m_dataIndex] = level;
  }
}

AllianceMemberRole GetRole(size_t place) {
  return place == 0   ? AllianceMemberRole::Leader
         : place == 1 ? AllianceMemberRole::CoLeader
         : place < 4  ? AllianceMemberRole::Elder
                      : AllianceMemberRole::Member;
}

LogicStreamEntry Say(const Player& speaker, const char* line) {
  LogicStreamEntry entry;
  entry.sender = speaker.Data.CreateNewPlayerInfo();
  entry.entryLine = line;
  return entry;
}

/// Its white stars so far, against the others in turn.
void Remember(Alliance& alliance, const std::vector<Alliance*>& rivals) {
  for (int week = 6; week > 0; --week) {
    LogicWhiteStarHistoricResult result;
    result.Alliance1 = alliance.Data.m_header;
    result.Alliance2 = rivals[size_t(week) % rivals.size()]->Data.m_header;
    result.Score1 = 8 + week * 5 % 7;
    result.Score2 = 6 + week * 3 % 8;
    result.Timestamp = LogicTime::GetCurrentTimestamp() - week * 7 * Day;
    ++(result.Score1 > result.Score2 ? alliance.Data.WSWins : alliance.Data.WSLosses);
    alliance.Data.WhiteStarHistoricResults.push_back(result);
  }
}

/// The ships that fought best, of the first who have one.
void ShowShips(Boards& boards, const std::vector<Player*>& natives) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  for (int i = 0; i < NumShips; ++i) {
    const Player& owner = *natives[size_t(i)];
    LogicShipInfo ship;
    ship.dataIdx = tables.GetBattleship()->m_dataIndex;
    ship.upgradeLevel = owner.Data.TechManager.m_unlockededShipLevels.at(ship.dataIdx);
    ship.customName = GetName(tables.m_lstPlayerDefaultNamesData, i * 3);
    ship.ownerPlayer = owner.Data.CreateNewPlayerInfo();
    ship.uid.Bytes[0] = uint8_t(i + 1);
    ship.XP = Globals().WSShipMinXP + (NumShips - i) * (NumShips - i) * 30;
    for (const LogicModuleData* module : {i % 2 ? tables.GetBarrage() : tables.GetDualLaser(), tables.GetEMP(),
                                          i % 3 ? tables.GetTeleport() : tables.GetFortify()})
      ship.installedModules.push_back({module->m_dataIndex, (module->m_levels - 1) * (NumShips - i) / NumShips});
    boards.ShowShip(ship);
  }
}

}  // namespace

void Natives::Settle() {
  LogicRandom rng(1);
  std::vector<Player*> natives;
  for (int rank = 0; rank < NumNatives; ++rank) {
    constexpr int stride = 37;  // through the table of names, without a repetition
    Player& native = m_server.AddPlayer((rank + 1) * IdStep,
                                        GetName(LogicDataTables::Instance->m_lstStaticObjectNamesData, rank * stride));
    LiveLife(native.Data, rank, rng);
    natives.push_back(&native);
  }
  FoundAlliances(natives);
  m_server.m_boards.GiveMedals();
  const auto getFragments = [](const Player* native) { return native->Data.BlueStarFragments; };
  (*std::ranges::max_element(natives, {}, getFragments))->Data.DistinctionManager.m_topPositionHeldSeconds = 9 * Day;
  ShowShips(m_server.m_boards, natives);
  TellStories(natives);
}

void Natives::FoundAlliances(const std::vector<Player*>& natives) {
  const auto& levels = LogicDataTables::Instance->m_lstAllianceLevels;
  size_t next = 0;
  std::vector<Alliance*> alliances;
  for (const Charter& charter : c_charters) {
    Alliance& alliance = m_server.AddAlliance();
    LogicAllianceHeader& header = alliance.Data.m_header;
    header.m_allianceName = charter.Name;
    header.m_badge = charter.Badge;
    header.m_numRelics = charter.Relics;
    header.m_eventScore = charter.Relics * 90;
    while (header.AllianceLevel + 1 < std::ssize(levels) &&
           levels[size_t(header.AllianceLevel) + 1].RelicsRequired <= charter.Relics)
      ++header.AllianceLevel;
    alliance.Data.m_description = charter.Description;
    alliance.Data.JoinType = charter.Who;
    alliance.Data.AllianceRegion = charter.Region;
    alliance.Data.MinInfluenceToJoin = charter.MinInfluence;
    const size_t numMembers = size_t(charter.NumMembers ? charter.NumMembers : header.GetMaxAllowedMembers());
    for (; alliance.Data.m_lstMembers.size() < numMembers && next < natives.size(); ++next)
      if (!IsWanderer(natives[next]->Data.Id))
        alliance.Enter(*natives[next], GetRole(alliance.Data.m_lstMembers.size()));
    alliance.Refresh();
    alliances.push_back(&alliance);
  }
  Remember(*alliances.front(), {alliances.begin() + 1, alliances.end()});
}

void Natives::TellStories(const std::vector<Player*>& natives) {
  constexpr int minutesBetweenLines = 17;
  constexpr size_t numLines = 10;
  const auto getAge = [](size_t line) { return int(numLines - line) * minutesBetweenLines * 60; };
  for (size_t i = 0; i < numLines; ++i)
    m_server.GetChat(0).Add(Say(*natives[i * 7 % natives.size()], c_talkOfTheWorld[i]), getAge(i));
  size_t first = 0;
  for (Alliance* alliance : m_server.GetAlliances()) {
    const std::vector<Player*> members = alliance->GetPlayers();
    for (size_t i = 0; i < numLines; ++i) {
      const char* line = c_talkOfAllies[(first + i) % std::size(c_talkOfAllies)];
      alliance->Tell(Say(*members[i * 3 % members.size()], line), getAge(i));
    }
    first += 4;
  }
}
