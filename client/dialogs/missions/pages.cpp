#include "client/dialogs/missions/pages.h"

#include "client/player/queries.h"
#include "client/ui/commondialogs.h"
#include "client/view/transitions.h"
#include "logic/core/random.h"
#include "logic/core/time.h"
#include "logic/players/humanplayer.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/simulation.h"

N LayOutPage(N star, N texts, N buttons) {
  return col(gap(), star.h(540), texts.gap(12), gap(), buttons.gap(16)).gap(16);
}

FadingPages::FadingPages(N pages) : m_content(std::move(pages)) {
  for (const auto& page : m_content.Get()->Children) page->IsShown = false;
}

void FadingPages::SetShown(int page) {
  if (std::exchange(m_shown, page) != page) m_isDimmed = false;
}

void FadingPages::OnUpdate() {
  const float step = Clock::The().Dt / TransitionFadeTime;
  for (int i = 0; i < int(Root.ItemCount()); ++i) {
    const Widget page = Root.Item(size_t(i));
    const bool isShown = i == m_shown;
    const float alpha = page.Shown() ? page.Get()->Alpha : 0, target = !isShown ? 0 : m_isDimmed ? 0.5f : 1;
    const float next = alpha + std::clamp(target - alpha, -step, step);
    page.Show(next > 0);
    page.SetAlpha(next);
    page.SetTouchable(isShown && !m_isDimmed);
  }
}

N SearchHint::View() { return txt("", "small").wrap().align(0.5f).h(88); }

void SearchHint::OnUpdate() {
  m_scanningTextTimer += Clock::The().Dt;
  if (m_scanningTextTimer > float(m_period)) ShowNextHint();
}

void SearchHint::ShowNextHint() {
  m_scanningTextTimer = 0;
  int next = LogicRandom(int(Clock::The().Now * 1000)).Next(m_count);
  if (next == m_currentScanTextIdx) next = (next + 1) % m_count;
  m_currentScanTextIdx = next;
  Root.SetTextId(m_textIds + std::to_string(next + 1));
}

bool HasNewResult(const LogicStarManager& mission, int64_t ClientSettingsManager::Settings::*lastSeen) {
  const int64_t seen = ClientSettingsManager::Instance ? ClientSettingsManager::Instance->Values.*lastSeen : 0;
  return !mission.Searching && mission.CurrentStarId == 0 && mission.LastStarId != 0 && mission.LastStarId != seen;
}

N ReplayButtons::View() {
  const auto watch = [this] {
    if (m_starId != 0) RequestReplay(m_starId, false);
  };
  return row(Button("TID_UI_WATCH_REPLAY", "edge", watch).w(0).grow().as(m_view),
             Button("TID_UI_SHARE", "edge", [this] { OnShareReplayClicked(); }).w(0).grow().as(m_share))
      .gap(16);
}

void ReplayButtons::Offer(int64_t starId, bool canReplay) {
  m_starId = starId;
  m_view.Show(canReplay);
  m_share.Show(canReplay && LocalPlayer()->AllianceId != 0);
}

void ReplayButtons::OnShareReplayClicked() const {
  if (m_starId == 0 || LocalPlayer()->AllianceId == 0) return;
  ShowConfirmDialog(Loc("TID_MISSIONS_DLG_SHARE_REPLAY_CONFIRM"), [starId = m_starId](std::string_view) {
    LogicMessageShareReplay share;
    share.SSID = starId;
    ClientApplication::Instance->SendMessageToServer(share);
  });
}

N RunningSearch::View(std::string_view star, std::string_view tint) {
  return stack(img(star, 560).place(InMiddle).alpha(0.5f), img("scan", 480).place(InMiddle).tint(tint).as(Progress));
}

void RunningSearch::Show(const LogicStarManager& mission) const {
  Countdown(Time, mission.MaxSearchTimestamp);
  Progress.SetFill(Fraction(float(LogicTime::GetCurrentTimestamp() - mission.SearchStartedTimestamp),
                            float(mission.MaxSearchTimestamp - mission.SearchStartedTimestamp)));
}

N FoundStar::View() {
  return col(txt("", "title").fit(32).align(0.5f).as(Name), txt().wrap().align(0.5f).as(Supernova));
}

void FoundStar::Show(std::string_view name, int supernovaTimestamp) const {
  Name.SetText(name, Trust::Player);
  Supernova.Show(LogicTime::GetSecondsUntilFutureTimestamp(supernovaTimestamp) > 0);
  Countdown(Supernova, supernovaTimestamp, "TID_MISSIONS_DLG_RED_STAR_SUPERNOVA_TIMER");
}
