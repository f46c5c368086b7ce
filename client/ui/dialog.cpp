#include "client/ui/dialog.h"

#include "client/ui/freeroom.h"
#include "client/ui/hints.h"
#include "client/ui/slide.h"
#include "client/ui/sounds.h"
#include "engine/ui/stage.h"

static constexpr float c_fadeInYDistance = 100;
static constexpr float c_fadeInTime = 0.09f, c_horizFadeInTime = 0.1f, c_tutorialOffsetMoveTime = 0.1f;

N ModalDialogBase::Frame(std::string_view title, N content) {
  N close = btn([this] { OnCancelled(); }, stack(img("close", 48)).pad(20))
                .tint("mist")
                .name("close")
                .series("close")
                .as(CloseButton);
  N head = row(txt(title, "title").fit(36).as(TitleField).grow(), WithTooltip(std::move(close), Loc("TID_UI_CLOSE")))
               .gap(16);
  N window = col(std::move(head), content.grow()).gap(8).pad(32, 24).solid().frame("frame/window");
  return window.place({{0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {}, {SideWidth, 0}});
}

void ModalDialogBase::OnAwake() {
  m_basePlace = Root.GetPlace();
  Root.SetAlpha(0);
}

void ModalDialogBase::OnStart() {
  if (ComesAtOnce) Opening = false, SetAlpha(1, false);
  else Slide(false);
  InitializeDialog();
}

void ModalDialogBase::InitializeDialog() { SFXManager::OnDialogOpened(); }

void ModalDialogBase::DestroyDialog() {
  if (UILayers::Instance) UILayers::Instance->CloseAllPopups();
}

/// At a side, from the bottom of the screen to its top.
Place ModalDialogBase::Dock() const {
  const float side = SlideFromLeftInLandscapeMode() ? 0 : 1;
  TakeRoom(Root, side == 0 ? Edge::Left : Edge::Right, Rank::Side);
  return {{side, 0}, {side, 1}, {side, 0.5f}, {}, {m_basePlace.Size.x, 0}};
}

/// Upright it comes from below, in landscape from the side.
void ModalDialogBase::Slide(bool isOut) {
  const bool isWide = IsLandscape();
  const float distance = isWide ? Root.GetRect().Size().x : c_fadeInYDistance;
  const float away = isWide && !SlideFromLeftInLandscapeMode() ? distance : -distance;
  const float time = isWide ? c_horizFadeInTime : c_fadeInTime, target = isOut ? away : 0;
  const auto apply = [=, this](float offset) {
    m_offset = offset;
    SetAlpha(1 - std::abs(offset) / distance, isOut);
    if (offset != target) return;
    if (isOut) Destroy(Root);
    else Opening = false;
  };
  if (m_slide) m_slide->Retire();
  if (!isOut) apply(away);
  m_slide = Run(SlideTo({m_offset, isWide ? 0 : (target - m_offset) / time}, target, time, apply));
}

/// The dim comes with the first dialog and goes with the last.
void ModalDialogBase::SetAlpha(float alpha, bool isForFadeOut) const {
  Root.SetAlpha(alpha);
  if (!UILayers::Instance) return;
  const UILayer& layer = UILayers::Instance->GetBlockingLayer();
  if (layer.GetBottomModalDialog() == this && (!isForFadeOut || layer.GetNumModalChildren() == 1))
    layer.SetBackgroundAlpha(alpha);
}

/// Upright, it keeps clear of the tutorial's panel at the top of the screen.
Place ModalDialogBase::GiveWayToTutorial() {
  Place place = m_basePlace;
  float target = -TutorialPanelHeight * TutorialVerticalOffsetFactor;
  if (ScaleVerticallyToFitWithTutorial) {
    const float margin = TutorialPanelHeight > 0 ? 50 : 120;
    place.AnchorMin.y = 0, place.AnchorMax.y = 1;
    place.Size.y = -TutorialPanelHeight - 2 * margin;
    target = -TutorialPanelHeight / 2;
  }
  m_tutorialYOffset.Step(target, c_tutorialOffsetMoveTime, Clock::The().Dt, 1);
  place.Position.y += m_tutorialYOffset.Value;
  return place;
}

void ModalDialogBase::OnUpdate() {
  const bool isWide = IsLandscape(), isDocked = isWide && IsFloatingDialog(), stays = !isWide && OnlyFadesUpright;
  if (!isDocked) LeaveRoom(Root);
  Place place = isDocked ? Dock() : isWide || stays ? m_basePlace : GiveWayToTutorial();
  if (!stays) (isWide ? place.Position.x : place.Position.y) += m_offset;
  Root.SetPlace(place);
}

void ModalDialogBase::OnConfirm() {
  if (std::exchange(Closing, true)) return;
  if (OnDialogConfirm) OnDialogConfirm(GetConfirmParam());
  FadeOut();
}

void ModalDialogBase::OnCancelled() {
  if (std::exchange(Closing, true)) return;
  HandleCancel();
  FadeOut();
}

void ModalDialogBase::FadeOut() {
  Closing = true;
  if (std::exchange(m_isFadingOut, true)) return;
  if ((Opening && !m_slide) || !Root.Shown()) return Destroy(Root);  // nobody sees it
  Root.SetTouchable(false);
  if (!SkipCloseSound) SFXManager::OnDialogClosed();
  Slide(true);
}

ModalDialogBase* FindDialogOver(const ModalDialogBase& dialog) {
  return FindDialogOver(dialog.Root.GetRect(), Widget(dialog.Root.Get()->Parent), dialog.Root);
}

ModalDialogBase* FindDialogOver(const Rect& place, const Widget& layer, const Widget& lowest) {
  for (size_t i = layer.ItemCount(); i-- > 0 && layer.Item(i) != lowest;)
    if (auto* const dialog = layer.Item(i).As<ModalDialogBase>();
        dialog && !dialog->Closing && dialog->Root.Shown() && Overlap(dialog->Root.GetRect(), place))
      return dialog;
  return nullptr;
}
