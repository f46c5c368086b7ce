#pragma once

#include "client/dialogs/players/badge.h"
#include "client/dialogs/players/playerlevel.h"
#include "client/ui/dialog.h"
#include "client/ui/lists.h"

struct LogicMessagePlayerInfoResponse;
class LogicSpaceBuilding;

/// What another player shows of himself: his name and medals, his alliance and his achievements.
class OtherPlayerInfoDialog : public Dialog<OtherPlayerInfoDialog> {
 public:
  void Show(int64_t playerId);

  N View() override;

 private:
  void OnPlayerInfoRetrieved(const LogicMessagePlayerInfoResponse& answer);
  void OnRequestDiplomacyClicked() const;

  LogicPlayerInfo m_player;
  Ref<InfoPopupWithDim> m_hints;
  Ref<PlayerNameAndLevel> m_nameAndLevel;
  Ref<class DistinctionList> m_distinctions;
  Ref<class AllianceCard> m_alliance;
  Ref<ScrollArea2> m_achievements;
  Widget m_tiles, m_waiting, m_content, m_invite, m_diplomacy;
};

/// A player's medals. A press tells what one is for.
class DistinctionList : public Panel {
 public:
  void Refresh(const LogicPlayerInfo& player, Ref<InfoPopupWithDim> hints);

  N View() override;

 private:
  Widget m_medals;
};

/// A player's alliance and his rank in it. A press leads there.
class AllianceCard : public Panel {
 public:
  void Refresh(const LogicPlayerInfo& player, int level = 0);

  N View() override;

 private:
  int64_t m_allianceId = 0;
  Ref<CorporationBadge> m_badge;
  Widget m_name, m_role;
};
