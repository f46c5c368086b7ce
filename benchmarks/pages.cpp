#include "benchmarks/frame.h"
#include "benchmarks/measure.h"
#include "client/dialogs/alliances/alliances.h"
#include "client/dialogs/leaderboards/leaderboards.h"
#include "client/dialogs/players/playerinfo.h"
#include "client/gallery/samplestar.h"
#include "client/ui/screen.h"

/// What it costs to open the pages about players, all frames until they stand, and to scroll a board of thousands
/// beside one of ten.
int main() {
  ReadLooks("engine/skin/base.look");
  ReadLooks("client/look");
  Stage stage({1080, 1920});
  FitStage({1080, 1920});
  const SampleStar star(SampleStar::RichHome);
  const UILayers layers;
  Canvas canvas;
  const auto open = [&]<class Page>(const char* name, Page*) {
    Widget page;
    const auto show = [&] {
      Destroy(page);
      page = layers.GetDialogLayer().AddObject<Page>()->Root;
      for (int frame = 0; frame < 10; ++frame) RunFrame(stage, canvas);  // until it has faded in
    };
    Measure(name, 5000, show, 100);
    Destroy(page);
    RunFrame(stage, canvas);
  };
  open("profile_opened", static_cast<PlayerInfoDialog*>(nullptr));
  open("alliances_opened", static_cast<AlliancesDialog*>(nullptr));
  open("leaderboards_opened", static_cast<LeaderboardsDialog*>(nullptr));
  for (const int numRows : {10, 5000}) {
    auto* const board = layers.GetDialogLayer().AddObject<LeaderboardsDialog>();
    RunFrame(stage, canvas);
    board->ReceiveLeaderboards(std::vector<LogicPlayerLeaderboardEntry>(size_t(numRows)), 0, 0, 0, {});
    RunFrame(stage, canvas);
    const auto scroll = [&] {
      stage.Scroll(stage.Size() * 0.5f, -1);
      RunFrame(stage, canvas);
    };
    Measure(Text("board_of_", numRows, "_scrolled").c_str(), 1000, scroll, 500);
    Destroy(board->Root);
    RunFrame(stage, canvas);
  }
  stage.Clear();
}
