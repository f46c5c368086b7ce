#include "client/view/loadingscreen.h"

#include "client/ui/layer.h"
#include "client/ui/pieces.h"
#include "client/ui/texts.h"
#include "client/view/layers.h"
#include "client/view/shownstar.h"
#include "engine/ui/stage.h"
#include "net/client/clientapplication.h"

N LoadingScreen::View() {
  constexpr vec2 middle{0.5f, 0.5f}, foot{0.5f, 0};
  N progress = col(txt("", "strong").as(m_text).align(0.5f), N().frame("frame/bar").tint("cyan").h(14).as(m_fillBar));
  N terms = col(txt("TID_INTRO_MESSAGE_TITLE", "title"), LinkText(m_termsText),
                Button("TID_INTRO_MSG_ACCEPT", "own", [this] { OnAccepted(); }));
  N name = stack(img("Logo").place({middle, middle, middle, {0, 420}, {420, 420}}),
                 txt("VELLMOOR", "title").size(92).align(0.5f).place({middle, middle, middle, {0, 225}, {900, 0}}));
  return stack(img("LoadingGalaxy").as(m_backdrop), name.place({}).as(m_name),
               progress.gap(24).place({foot, foot, foot, {0, 220}, {760, 0}}).as(m_progressArea),
               terms.gap(24)
                   .pad(32)
                   .frame("frame/window")
                   .place({foot, foot, foot, {0, 220}, {860, 0}})
                   .as(m_terms)
                   .off())
      .frame("frame/cover")
      .solid();
}

void LoadingScreen::ShowLoadingScreen() {
  m_progress = {};
  m_receivedStarData = false;
  m_progressArea.Show(!m_terms.Shown());
  if (m_alpha == 0) m_shownFor = 0;
  m_state = Showing;  // from where it is: what it still covers stays covered
  Root.Show(true);
}

void LoadingScreen::AskToAccept(std::string_view text, std::function<void()> onAccepted) {
  m_termsText.SetText(text);
  m_onAccepted = std::move(onAccepted);
  m_progressArea.Show(false);
  m_terms.Show(true);
}

void LoadingScreen::OnAccepted() {
  m_terms.Show(false);
  HideLoadingScreen();
  m_onAccepted();
}

void LoadingScreen::HideLoadingScreen() {
  if (m_terms.Shown()) return;
  if (!m_wasSeen) m_alpha = Dark;  // the star rises at once
  m_state = Hiding;
  Root.Show(true);
}

void LoadingScreen::SetSolarSystemToLoad(std::shared_ptr<LogicSolarSystem> system) {
  if (m_state == Hiding) ShowLoadingScreen();  // the server has sent it unasked
  m_solarSystemToLoad = std::move(system);
  m_receivedStarData = true;
}

float LoadingScreen::GetTargetProgress() const {
  const ClientApplication& app = *ClientApplication::Instance;
  return 0.05f + (app.m_localPlayer ? 0.1f : 0) + (m_receivedStarData ? 0.35f : 0) +
         (ShownStar::Instance->IsCurrentSystemShown() ? 0.5f : 0);
}

void LoadingScreen::RefreshLoadingStatus() {
  m_text.SetTextId(!ClientApplication::Instance->m_localPlayer ? "TID_LOADINGSCREEN_LOADING_PLAYER"
                   : !m_receivedStarData                       ? "TID_LOADINGSCREEN_LOADING_STAR"
                                                               : "TID_LOADINGSCREEN_LOADING_STAR_CLIENT");
}

void LoadingScreen::DrawVeil(Canvas& canvas) {
  m_wasSeen = true;
  if (m_alpha == 0) return;
  Colour dark = FindColour("ink");
  dark.a = m_alpha > Dark ? (1 - m_alpha) / (1 - Dark) : m_alpha / Dark;
  canvas.Veil({uint8_t(Layers().UI + 1 + UILayer::UILayer_HUDOverlay), 1}, dark);
}

void LoadingScreen::OnUpdate() {
  RefreshLoadingStatus();
  const float height = Stage::The().Size().y, dt = Clock::The().Dt, target = GetTargetProgress();
  constexpr vec2 middle{0.5f, 0.5f};
  m_backdrop.SetLook(IsLandscape() ? "Skybox/VornaSkybox_Landscape" : "LoadingGalaxy");
  m_backdrop.SetPlace({middle, middle, middle, {}, {height, height}});
  m_fillBar.SetFill(std::min(1.f, m_progress.Step(target, target <= 0.1f ? 2 : 0.1f, dt)));
  m_name.Show(!UILayers::Instance || !UILayers::Instance->IsShowingModalContent());  // a dialog lies on the picture

  const float step = FadeSpeed * std::min(dt, LongestFrame);
  if (m_state == Hiding) m_alpha = std::max(0.f, m_alpha - step);
  if (m_state == Showing) m_alpha = std::min(1.f, m_alpha + step);
  if (m_state == Showing && m_alpha == 1) m_state = Shown;
  if (m_state == Shown) m_shownFor += dt;
  m_backdrop.SetAge(std::max(0.f, m_shownFor - 1));  // it moves for those who have to wait: each frame takes work
  Root.SetAlpha(HidesStar());
  Root.SetTouchable(HidesStar() || m_state != Hiding);
  Root.Show(m_alpha > 0 || m_state != Hiding);
  if (m_alpha == 1 && m_solarSystemToLoad)
    ShownStar::Instance->LoadSolarSystem(std::exchange(m_solarSystemToLoad, nullptr));
}
