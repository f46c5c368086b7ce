#include "client/dialogs/players/playerlevel.h"
#include "client/gallery/samplestar.h"
#include "engine/platform/screen.h"
#include "logic/core/datatables.h"
#include "logic/players/distinctiondata.h"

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
