#include "client/dialogs/settings.h"
#include "client/player/settings.h"
#include "client/view/loadingscreen.h"
#include "client/view/shownstar.h"
#include "tests/screens/shown/home.h"

namespace {
struct LoadedHome : ShownHome {
  ShownStar Shown;
};
}  // namespace
static const Screen s_welcome{"welcome", [](Widget at) {
                                Make<LoadedHome>(at);
                                Make<LoadingScreen>(at)->AskToAccept(
                                    Loc("TID_INTRO_MESSAGE", Tagged{"\"privacy\""}, Tagged{"\"terms\""}), [] {});
                              }};

static const Screen s_languages{"languages", [](Widget at) { Make<LanguageDialog>(at); }};

static void GiveDesktop() {
  static struct : Display {
    std::vector<Mode> Modes() const override {
      return {{1920, 1080, 60}, {1920, 1080, 50}, {1366, 768, 60}, {1024, 768, 60}, {640, 480, 60}};
    }
    Mode GetMode() const override { return {1366, 768, 60}; }
  } s_desktop;
  TheOnly<Display>() = &s_desktop;
}
static const Screen s_resolutions{"resolutions", [](Widget at) {
                                    GiveDesktop();
                                    Make<ResolutionsDialog>(at);
                                  }};
static const Screen s_settings{"settings", [](Widget at) {
                                 static ClientSettingsManager s_preferred{std::filesystem::temp_directory_path()};
                                 ClientSettingsManager::Instance = &s_preferred;
                                 GiveDesktop();
                                 Make<ShownHome>(at);
                                 Make<SettingsDialog>(at);
                               }};
