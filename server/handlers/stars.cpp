#include "server/gameserver.h"
#include "server/handlers.h"

/// Whoever searches now would never see his star.
static bool IsRefusedInMaintenance(Player& player) {
  if (!player.Server.IsInMaintenance) return false;
  player.Push();  // he has counted the price as spent
  player.Notify(LogicMessageSimpleInfo::CannotStartRedStarSearchDuringMaintenance, true);
  return true;
}

static void Handle(Player& player, LogicMessageSearchForRedStar& m) {
  if (IsRefusedInMaintenance(player)) return;
  player.Server.m_missions.SearchRedStar(player, m);
}

static void Handle(Player& player, LogicMessageAbandonStar&) { player.Server.m_missions.LeaveRedStar(player); }

static void Handle(Player& player, LogicMessageSearchForBlueStar& m) {
  if (IsRefusedInMaintenance(player)) return;
  player.Server.m_missions.SearchBlueStar(player, m.CommittedShipId);
}

static void Handle(Player& player, LogicMessageSetOptInToWhiteStar& m) {
  player.Data.OptInToWhiteStars = m.OptIn;
  if (!m.OptIn) player.Server.m_whiteStars.CancelWithout(player, player);
  if (const Alliance* alliance = player.Server.FindAlliance(player.Data.AllianceId))
    player.Server.m_whiteStars.TellAll(*alliance);  // an officer may be choosing who goes
  player.Push();
}

static void Handle(Player& player, LogicMessageSearchForWhiteStar& m) {
  if (IsRefusedInMaintenance(player)) return;
  player.Server.m_whiteStars.Search(player, m.MatchSize, m.ExclusionList);
}

static void Handle(Player& player, LogicMessageCancelWhiteStarSearch&) { player.Server.m_whiteStars.Cancel(player); }

static void Handle(Player& player, LogicMessageAskForWhiteStarStatus& m) {
  player.Server.m_whiteStars.SendStatus(player, !m.SkipEligibleMembers);
}

/// Long recordings go in pieces. Without one, a single empty piece says so.
static void Handle(Player& player, LogicMessageAskForReplayData& m) {
  constexpr size_t maxPiece = 59000;
  const std::vector<uint8_t> replay = player.Server.FindReplay(m.SolarSystemId);
  for (size_t start = 0;; start += maxPiece) {
    const size_t end = std::min(start + maxPiece, replay.size());
    LogicMessagePartialReplayResponse piece;
    piece.CompressedReplayData.assign(replay.begin() + start, replay.begin() + end);
    piece.IsFinalChunk = end == replay.size();
    const bool isLast = piece.IsFinalChunk;
    player.Send(std::move(piece));
    if (isLast) return;
  }
}

static const Topic s_topic(HandleMessage<Player>);
