#include "server/gameserver.h"
#include "server/handlers.h"

// What players write, and what they show each other. The writer hears of it as all others do.

static LogicStreamEntry MakeEntry(const Player& player, int type, const std::string& text) {
  LogicStreamEntry entry;
  entry.sender = player.Data.CreateNewPlayerInfo();
  entry.EntryType = type;
  entry.entryLine = text;
  return entry;
}

static void TellAlliance(Player& player, LogicStreamEntry entry) {
  Alliance* alliance = player.Server.FindAlliance(player.Data.AllianceId);
  if (alliance) alliance->Tell(std::move(entry));
}

/// Whoever only watches a star has no say there, and in a blue one nobody has.
static bool HasSay(const Player& player) {
  if (!player.Shown) return false;
  const LogicSolarSystem& star = player.Shown->Wake();
  return !star.IsBlueStar() && !star.IsSpectator(player.Data.Id, player.Data.AllianceId);
}

static void Handle(Player& player, LogicMessageSendSolarSystemChatLine& m) {
  if (HasSay(player)) player.Shown->Tell(MakeEntry(player, LogicStreamEntry::ChatLine, m.m_chatLine));
}

static void Handle(Player& player, LogicMessageSendAllianceChatLine& m) {
  TellAlliance(player, MakeEntry(player, LogicStreamEntry::ChatLine, m.m_chatLine));
}

static void Handle(Player& player, LogicMessageConnectToGlobalChat&) {
  const Stream& chat = player.Server.GetChat(0);
  player.Line->GlobalChatHeard = chat.GetLastId();
  LogicMessageGlobalChatEntries history;
  history.m_lstChatEntries = player.Server.GetHistory(chat);
  player.Send(std::move(history));
}

static void Handle(Player& player, LogicMessageGlobalChat& m) {
  player.Server.GetChat(0).Add(MakeEntry(player, LogicStreamEntry::ChatLine, m.m_chatLine));
}

static void Handle(Player& player, LogicMessageSetLastAllianceStreamEntrySeen& m) {
  player.Data.LastAllianceStreamEntrySeen = m.LastStreamEntryId;
}

static void Handle(Player& player, LogicMessageSendPing& m) {
  if (!HasSay(player) || player.Shown->Id != m.StarID || player.Shown->Wake().IsYellowStar()) return;
  LogicStreamEntry entry = MakeEntry(player, LogicStreamEntry::Ping, m.Message);
  entry.LongParam = m.Position.ToLong();
  player.Shown->Tell(std::move(entry));
}

static void Handle(Player& player, LogicMessageShareStarSystemView& m) {
  constexpr size_t longestView = 40;
  if (m.EncodedCameraPosZoom.size() > longestView) return;
  LogicStreamEntry entry = MakeEntry(player, LogicStreamEntry::StarSystemViewShare, m.ShareMessage);
  entry.StringParam = m.EncodedCameraPosZoom;
  entry.LongParam = m.SolarSystemId;
  TellAlliance(player, std::move(entry));
}

/// Of the mission that he was in last.
static void Handle(Player& player, LogicMessageShareReplay& m) {
  const LogicHumanPlayer& data = player.Data;
  if (m.SSID != data.RedStarManager.LastStarId && m.SSID != data.BlueStarManager.LastStarId) return;
  LogicStreamEntry entry = MakeEntry(player, LogicStreamEntry::ShareRedStarReplay, "");
  entry.LongParam = m.SSID;
  TellAlliance(player, std::move(entry));
}

static const Topic s_topic(HandleMessage<Player>);
