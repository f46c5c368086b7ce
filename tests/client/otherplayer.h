#pragma once

#include "tests/client/playedclient.h"
#include "tests/play/lineprocess.h"

/// A second player with a client of his own, in a process of his own. His time goes along with the first one's, so
/// whoever waits for him lets the first one play:
///
///   OtherPlayer other(folder.Path / "other", client);
///   other.Tap(Loc("TID_CHAT_SEND"));
///   client.RunUntil([&] { return other.Shows("hello"); });
///
/// What no finger does is a trick. A test puts its own beside itself; they run in his process:
///
///   static const OtherPlayer::Trick countShips("count ships", [](PlayedClient& his, const std::string&) {
///     return std::to_string(his.System().SortedShips.size());
///   });
///   CHECK(other.Do("count ships") == "4");
class OtherPlayer {
 public:
  /// He is in play when this ends: as a new player, or as the one whose folder it was.
  OtherPlayer(const std::filesystem::path& folder, PlayedClient& first, vec2 screen = {1080, 1920});
  ~OtherPlayer();

  bool Shows(std::string_view nameOrText) { return Do("shows", nameOrText) == "yes"; }
  void Tap(std::string_view nameOrText) { Do("tap", nameOrText); }
  void Type(std::string_view text) { Do("type", text); }  // into the field that he has tapped
  void SavePicture(const std::string& path) { Do("save picture", path); }
  int64_t GetId() { return std::stoll(Do("tell id")); }

  struct Trick {
    using Function = std::function<std::string(PlayedClient& his, const std::string& about)>;
    Trick(const std::string& name, Function function);
  };
  std::string Do(std::string_view trick, std::string_view about = "");

  /// Lets him play on for so long, while the first one does the same.
  void Follow(int milliseconds);

 private:
  void WaitForHim();

  PlayedClient& m_first;
  LineProcess m_process;
  bool m_isPlaying = false;
};
