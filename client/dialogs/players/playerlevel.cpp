#include "client/dialogs/players/playerlevel.h"

#include "client/player/objectives.h"
#include "client/player/queries.h"
#include "logic/core/datatables.h"
#include "logic/players/distinctiondata.h"
#include "logic/players/goals/goaldata.h"
#include "logic/players/humanplayer.h"

N PlayerLevelIndicator::View() {
  constexpr vec2 middle{0.5f, 0.5f};
  const auto medal = [&](float y, Widget& widget) {
    const float size = m_size * 0.44f;
    return img("badges/playerBadges/WhiteChampion", size)
        .place({middle, middle, middle, {0, y * m_size}, {size, size}})
        .off()
        .as(widget);
  };
  return stack(img("ObjectiveGlow", m_size).off().as(m_glow), img("PlayerLevel", m_size),
               img("ring", m_size).off().as(m_fill), txt("", "number").size(m_size * 0.37f).align(0.5f).as(m_level),
               medal(0.46f, m_top), medal(-0.46f, m_bottom))
      .w(m_size)
      .h(m_size);
}

void PlayerLevelIndicator::UpdateForLocalPlayer() {
  const LogicHumanPlayer& player = *LocalPlayer();
  const LogicXPManager& xp = player.XPManager;
  const int level = xp.GetLevel(), reached = LogicXPManager::GetXPForLevel(level);
  m_fill.Show(true);
  const int next = LogicXPManager::GetXPForLevel(level + 1);  // the last level has none
  m_fill.SetFill(next > reached ? Fraction(float(xp.XP - reached), float(next - reached)) : 1);
  m_level.SetText(std::to_string(level + 1));
  RefreshDistinctionIcon(player.DistinctionManager.UnlockedDistinctions);
}

void PlayerLevelIndicator::RefreshForCustomPlayer(const LogicPlayerInfo& pinfo) {
  m_level.SetText(std::to_string(LogicXPManager::CalculateLevelFromXP(pinfo.PlayerXP)));
  RefreshDistinctionIcon(pinfo.UnlockedDistinctions);
}

/// Of several the first one shows.
static constexpr std::string_view c_topMedals[] = {"WhiteChampion"};
static constexpr std::string_view c_bottomMedals[] = {"BlueTop1", "RedTop1",    "BlueTop10",
                                                      "RedTop10", "BlueTop100", "RedTop100"};

void PlayerLevelIndicator::RefreshDistinctionIcon(const auto& unlocked) {
  const auto show = [&](const Widget& place, const auto& medals) {
    const auto& rows = LogicDataTables::Instance->m_lstDistinctions;
    const auto isHeld = [&](std::string_view name) {
      const auto row = std::ranges::find(rows, name, &LogicDistinctionData::m_name);
      return row != rows.end() && std::ranges::find(unlocked, row->m_dataIndex) != unlocked.end();
    };
    const auto found = std::ranges::find_if(medals, isHeld);
    place.Show(found != std::end(medals));
    if (found != std::end(medals)) place.SetLook("badges/playerBadges/" + std::string(*found));
  };
  show(m_top, c_topMedals);
  show(m_bottom, c_bottomMedals);
}

void PlayerLevelIndicator::UpdateTutorialGlow(const LogicHumanPlayer& player) {
  const auto& slots = player.GoalManager.Slots;
  const LogicPlayerGoal* const goal = slots.empty() || !slots[0].Goal ? nullptr : &*slots[0].Goal;
  const bool isOffered = goal && goal->GetData().IsTutorial() && !ShowObjectiveTutorial;
  m_glow.Show(isOffered || (goal && goal->Completed && !goal->Claimed));
}

N PlayerNameAndLevel::View() {
  N numbers =
      row(WithHint(IconText("icons/influence", m_influence), "TID_PLAYER_INFO_INFLUENCE_"),
          WithHint(IconText("icons/fragments", m_fragments), "TID_PLAYER_INFO_STAR_FRAGMENTS_").as(m_fragmentsArea));
  return row(WithHint(Build(m_level, 140.f), "TID_PLAYER_INFO_XP_"),
             col(txt("", "title").fit(30).as(m_name), numbers.gap(40)).gap(12).grow())
      .gap(28)
      .pad(0, 14);  // medals hang over the ring's edge
}

/// The hint's title and text have ids that begin alike.
N PlayerNameAndLevel::WithHint(N piece, std::string_view textId) const {
  const auto show = [this, id = std::string(textId)] {
    if (InfoPopup) InfoPopup->ShowHintText(Loc(id + "DESCR"), Loc(id + "TITLE"));
  };
  return btn(show, std::move(piece));
}

void PlayerNameAndLevel::SetPlayerInfo(const LogicPlayerInfo& pinfo) {
  m_level->RefreshForCustomPlayer(pinfo);
  m_name.SetText(pinfo.PlayerName, Trust::None);
  m_influence.SetText(Amount(pinfo.InfluencePoints));
  m_fragments.SetText(Amount(pinfo.BlueStarFragments));
  m_fragmentsArea.Show(pinfo.BlueStarFragments > 0);
}
