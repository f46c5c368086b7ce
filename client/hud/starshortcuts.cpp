#include "client/hud/starshortcuts.h"

#include "base/clock.h"
#include "client/hud/hud.h"
#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "client/view/transitions.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/humanplayer.h"

N StarShortcuts::View() {
  const auto shortcut = [](Shortcut& star, std::string_view picture, std::string_view name) {
    N texts =
        col(txt("", "small").size(28).ink("white").fit(28).as(star.Name), txt("", "number").size(28).as(star.Time));
    N sign = stack(img("OwnShipGlow", 56).off().as(star.Glow), img(picture, 56));
    N button = btn([&star] { StartTransitionToSolarSystem(star.StarId); },
                   row(std::move(sign), texts.gap(2)).gap(12).pad(18, 8));
    return row(button.frame("frame/button").tint("edge").name(name), gap()).off().as(star.Area);
  };
  return col(shortcut(m_red, "Stars/star_red", "visit-red-star"),
             shortcut(m_white, "Stars/star_white", "visit-white-star"),
             shortcut(m_blue, "Stars/star_blue", "visit-blue-star"))
      .gap(8);
}

void StarShortcuts::Show(Shortcut& shortcut, int64_t starId, std::string_view name, int supernovaTimestamp) {
  const float x = shortcut.Slide.Step(starId != 0 ? 0 : Hidden, 0.1f, Clock::The().Dt, 1);
  shortcut.Area.Get()->Shift.x = x;
  shortcut.Area.Show(x > Hidden);
  shortcut.Area.SetTouchable(starId != 0);
  if (starId == 0) return;  // it leaves as it was
  const int seconds = LogicTime::GetSecondsUntilFutureTimestamp(supernovaTimestamp);
  shortcut.StarId = starId;
  shortcut.Name.SetText(name, Trust::Player);
  shortcut.Name.Show(!name.empty());
  shortcut.Time.Show(seconds > 0);
  shortcut.Time.SetText(seconds < 1 ? "" : Duration(seconds));
}

void StarShortcuts::OnUpdate() {
  const LogicHumanPlayer* const player = LocalPlayer();
  const bool isShown = player && Globals().ShowActiveStars && IsInLocalPlayersHome();
  const auto show = [&](Shortcut& shortcut, int64_t starId, std::string_view name, int timestamp) {
    Show(shortcut, isShown ? starId : 0, name, timestamp);
  };
  if (!player) return;
  const auto& white = player->WhiteStarInfo;
  const LogicStarManager &red = player->RedStarManager, &blue = player->BlueStarManager;
  show(m_red, red.CurrentStarId, red.StarName, red.CurrentStarSupernovaTimestamp);
  show(m_white, white ? white->StarID : 0, white ? white->StarName : "", white ? white->SupernovaTimestamp : 0);
  show(m_blue, blue.CurrentStarId, blue.StarName, blue.CurrentStarSupernovaTimestamp);
  m_blue.Glow.Show(blue.OwnShipAliveInBlueStar());
}
