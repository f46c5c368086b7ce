#include "client/hud/starshortcuts.h"

#include "base/clock.h"
#include "client/dialogs/missions/bluestar.h"
#include "client/dialogs/missions/redstar.h"
#include "client/hud/hud.h"
#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "client/view/touch/pickmode.h"
#include "client/view/transitions.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/humanplayer.h"

template <class Dialog> static void ReadResultIn(const LogicSpaceBuildingData& scanner) {
  if (const LogicSpaceBuilding* const own = CurrentSolarSystem()->GetOwnerPlayerBuilding(scanner)) Toggle<Dialog>(*own);
}

N StarShortcuts::View() {
  m_red.ReadResult = [] { ReadResultIn<RedStarDialog>(*LogicDataTables::Instance->GetRedStarScanner()); };
  m_blue.ReadResult = [] { ReadResultIn<BlueStarDialog>(*LogicDataTables::Instance->GetBlueStarScanner()); };
  const auto shortcut = [](Shortcut& star, std::string_view picture, std::string_view name) {
    N texts =
        col(txt("", "small").size(28).ink("white").fit(28).as(star.Name), txt("", "number").size(28).as(star.Time));
    N sign = stack(img("OwnShipGlow", 56).off().as(star.Glow), img(picture, 56));
    N button = btn([&star] { star.StarId ? StartTransitionToSolarSystem(star.StarId) : star.ReadResult(); },
                   row(std::move(sign), texts.gap(2)).gap(12).pad(18, 8));
    return row(button.frame("frame/button").tint("edge").name(name), gap()).off().as(star.Area);
  };
  return col(shortcut(m_red, "Stars/star_red", "visit-red-star"),
             shortcut(m_white, "Stars/star_white", "visit-white-star"),
             shortcut(m_blue, "Stars/star_blue", "visit-blue-star"))
      .gap(8);
}

void StarShortcuts::Show(Shortcut& shortcut, bool isShown, std::string_view name, int supernovaTimestamp) {
  const float x = shortcut.Slide.Step(isShown ? 0 : Hidden, 0.1f, Clock::The().Dt, 1);
  shortcut.Area.Get()->Shift.x = x;
  shortcut.Area.Show(x > Hidden);
  shortcut.Area.SetTouchable(isShown);
  if (!isShown) return;  // it leaves as it was
  const int seconds = LogicTime::GetSecondsUntilFutureTimestamp(supernovaTimestamp);
  shortcut.Name.SetText(name, Trust::Player);
  shortcut.Name.Show(!name.empty());
  shortcut.Time.Show(seconds > 0);
  shortcut.Time.SetText(seconds < 1 ? "" : Duration(seconds));
}

void StarShortcuts::OnUpdate() {
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!player) return;
  // Who looks for a place for something would lose it on the way to another star.
  const bool isHome =
      Globals().ShowActiveStars && IsInLocalPlayersHome() && !PickMode::Instance->IsInPlacementOrMovementMode();
  const auto show = [&](Shortcut& shortcut, int64_t starId, std::string_view name, int timestamp, bool hasResult) {
    const bool isShown = isHome && (starId != 0 || hasResult);
    if (isShown) shortcut.StarId = starId;
    Show(shortcut, isShown, starId != 0 ? name : Loc("TID_UI_LAST_MISSION"), starId != 0 ? timestamp : 0);
  };
  const auto& white = player->WhiteStarInfo;
  const LogicStarManager &red = player->RedStarManager, &blue = player->BlueStarManager;
  show(m_red, red.CurrentStarId, red.StarName, red.CurrentStarSupernovaTimestamp, RedStarDialog::HasNewResult());
  show(m_white, white ? white->StarID : 0, white ? white->StarName : "", white ? white->SupernovaTimestamp : 0, false);
  show(m_blue, blue.CurrentStarId, blue.StarName, blue.CurrentStarSupernovaTimestamp, BlueStarDialog::HasNewResult());
  m_blue.Glow.Show(blue.OwnShipAliveInBlueStar());
}
