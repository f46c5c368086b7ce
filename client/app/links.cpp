#include "client/app/links.h"

#include "client/dialogs/alliances/alliances.h"
#include "client/dialogs/leaderboards/leaderboards.h"
#include "client/dialogs/settings.h"
#include "client/dialogs/store/store.h"
#include "client/player/queries.h"
#include "client/view/transitions.h"
#include "engine/platform/address.h"
#include "logic/core/datatables.h"

static void ShowReplay(std::string_view id) {
  if (const int64_t systemId = ReadId(id)) RequestReplay(systemId, false);
}

void OnLinkClicked(std::string_view name) {
  constexpr std::string_view address = "lnk:", alliance = "_corp:", replay = "_replay:";
  if (name.empty()) return;  // the text was pressed beside its links
  if (name.starts_with(address)) OpenAddress(std::string(name.substr(address.size())));
  else if (name == "__rate") OpenAddress(Globals().GooglePlayDownloadURL);
  else if (!name.starts_with('_')) OpenAddress(std::string(name));
  else if (name == "__support") SettingsDialog::SendContactSupportEmail();
  else if (!LocalPlayer()) return;  // the screens behind the others are about him, and nobody has logged in yet
  else if (name == "__store") Open<IAPDialog>();
  else if (name == "__xpldb" || name == "__bsldb") Open<LeaderboardsDialog>(LeaderboardsDialog::ByBlueStars);
  else if (name == "__rsldb") Open<LeaderboardsDialog>(LeaderboardsDialog::ByRedStars);
  else if (name == "__joincorp") Open<AlliancesDialog>();
  else if (name.starts_with(alliance)) ShowAlliance(ReadId(name.substr(alliance.size())));
  else if (name.starts_with(replay)) ShowReplay(name.substr(replay.size()));
}
