#include "client/app/links.h"

#include <charconv>

#include "base/log.h"
#include "client/dialogs/leaderboards/leaderboards.h"
#include "client/dialogs/settings.h"
#include "client/view/transitions.h"
#include "engine/platform/address.h"
#include "logic/core/datatables.h"

static void ShowReplay(std::string_view id) {
  int64_t systemId = 0;
  const char* const last = id.data() + id.size();
  if (const auto [end, error] = std::from_chars(id.data(), last, systemId); error == std::errc() && end == last)
    RequestReplay(systemId, false);
}

/// In place of a board that is open.
static void ShowLeaderboards(int mode) {
  if (auto* const open = LeaderboardsDialog::Instance.Get()) open->OnCancelled();
  Toggle<LeaderboardsDialog>(mode);
}

/// For a screen that the game does not have yet.
static void Miss(std::string_view screen) { WriteLog(Severity::Information, Text("This version has no ", screen)); }

void OnLinkClicked(std::string_view name) {
  constexpr std::string_view address = "lnk:", replay = "_replay:";
  if (name.starts_with(address)) OpenAddress(std::string(name.substr(address.size())));
  else if (name == "__rate") OpenAddress(Globals().GooglePlayDownloadURL);
  else if (!name.starts_with('_')) OpenAddress(std::string(name));
  else if (name == "__support") SettingsDialog::SendContactSupportEmail();
  else if (name == "__store") Miss("store");
  else if (name == "__xpldb" || name == "__bsldb") ShowLeaderboards(LeaderboardsDialog::ByBlueStars);
  else if (name == "__rsldb") ShowLeaderboards(LeaderboardsDialog::OfAlliances + LeaderboardsDialog::ByRedStars);
  else if (name == "__joincorp" || name.starts_with("_corp:")) Miss("alliances");  // or the one with this id
  else if (name.starts_with(replay)) ShowReplay(name.substr(replay.size()));
}
