#include "client/hud/preparation.h"

#include "client/dialogs/replays/timemachine.h"
#include "client/player/queries.h"
#include "logic/world/solarsystem.h"
#include "net/client/clientapplication.h"

namespace {
/// What it will be about. The time machine shows already how it may go, unless one looks through it or at a replay.
class PreparationHint : public PopupBase {
 public:
  N View() override {
    N advice = col(txt("TID_WHITE_STAR_SEARCH_HINT_3", "small").wrap(),
                   Button("icons/timemachine", "TID_UI_TIME_MACHINE", "own", TimeMachineHUD::Open));
    return Box(640, txt("TID_ROW_STAR_WHITESTAR_DESCR", "small").wrap(), advice.gap(12).name("advice").as(m_advice));
  }
  void OnUpdate() override {
    m_advice.Show(!IsPlanning() && !ClientApplication::Instance->CurrentReplay);
    PopupBase::OnUpdate();
  }

 private:
  Widget m_advice;
};
}  // namespace

N WSPreparationIndicator::View() {
  const auto showHint = [this] { m_popup.Press<PreparationHint>(m_notice, [](PreparationHint&) {}); };
  N face = row(img("icons/time", 40), txt("", "strong").fit(28).as(m_time), img("RadialIcon_Info", 36).tint("cyan"));
  return col(btn(showHint, face.gap(16).pad(24, 12)).frame("frame/chip").name("preparation").off().as(m_notice));
}

void WSPreparationIndicator::OnUpdate() {
  const LogicSolarSystem* const system = CurrentSolarSystem();
  const bool isShown = system && system->IsInPreparationMode();
  m_notice.Show(isShown);
  if (!isShown) return;
  const auto& clock = *system->m_tickConfig;
  const int seconds =
      system->client_ConvertTicksToRemainingTimeInSeconds(clock.PreparationEndTick - clock.LastSimulatedTick);
  m_time.SetText(Loc("TID_WS_PREPARATION_ENDS_IN", Duration(seconds)));
}
