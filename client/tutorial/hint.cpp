#include "client/tutorial/hint.h"

#include "client/hud/hud.h"
#include "client/ui/freeroom.h"
#include "client/ui/layer.h"
#include "client/ui/pieces.h"
#include "client/ui/screen.h"
#include "client/view/object.h"
#include "client/view/touch/camera.h"
#include "client/view/transitions.h"
#include "engine/ui/stage.h"
#include "logic/core/datatables.h"

static const Input s_tipX("tipx"), s_tipY("tipy"), s_beside("beside");

static Ref<TutorialHint> s_current;

void TutorialHint::Dismiss() {
  if (s_current) s_current->m_isClosing = true;
}

void TutorialHint::Activate(const TutorialTarget& target, std::string_view text) {
  if (s_current) Destroy(s_current->Root);
  UILayer& layer = *UILayers::Instance->GetUILayer(UILayer::UILayer_TutorialHint);
  s_current = layer.AddObject<TutorialHint>(target, text);
}

N TutorialHint::View() {
  N close = IconButton("close", "edge", [this] { m_isClosing = true; });
  N bubble = row(txt(m_text).wrap().grow(), std::move(close)).gap(20).pad(28, 20).frame("frame/bubble");
  N wedge = N().frame("frame/hintwedge").touchable(false).place({}).as(m_wedge);
  return stack(std::move(bubble), std::move(wedge)).place({{}, {}, {}, {0, -400}, {900, 0}});
}

void TutorialHint::OnUpdate() {
  const float most = float(Globals().MaxTutorialHintDisplayTime);
  m_age += Clock::The().Dt;
  const bool isLeaving = HUD::Instance && IsTransitioning;  // for another star
  m_isClosing |= !m_target || isLeaving || (most > 0 && m_age > most);
  const vec2 size = Root.GetRect().Size();
  const Rect room = FreeRoom(Rank::Hint, size.x, IsLandscape() ? 1 : 0.5f);
  const float way = IsLandscape() ? size.x + Stage::The().Size().x - room.hi.x : size.y + room.lo.y;
  const float gone = m_slide.Step(m_isClosing ? 0 : way, 0.15f, Clock::The().Dt, 1);
  if (m_isClosing && gone == 0) return Destroy(Root);
  Root.SetAlpha(std::min(1.f, gone / way));
  const vec2 foot{IsLandscape() ? 1 : 0.5f, 0};
  const vec2 at = IsLandscape() ? vec2{size.x - gone, room.lo.y} : vec2{0, gone - size.y};
  Root.SetPlace({foot, foot, foot, at, {size.x, 0}});
  TakeRoom(Root, Edge::Bottom, Rank::Hint);
  UncoverSelected();
  UpdateLine();
}

/// Wherever it has come to rest, that is seen to once: afterwards the player moves the map as he likes.
void TutorialHint::UncoverSelected() {
  const Rect place = Root.GetRect();
  if (std::exchange(m_place, place) != place) m_mayCover = true;
  else if (HUD::Instance && SolarSystemCamera::Instance->IsAtRest() && std::exchange(m_mayCover, false))
    HUD::Instance->UncoverSelected(place);
}

void TutorialHint::UpdateLine() {
  const SolarSystemCamera* const camera = SolarSystemCamera::Instance.Get();
  if (!camera || !m_target) return m_wedge.Show(false);
  const Rect bubble = Root.GetRect();
  const ClientObject* const view = m_target.View.Get();
  const vec2 tip =
      view ? ToUnits(camera->GetCamera().ToScreen(view->GetWorldPosition())) : m_target.Control.GetRect().Centre();
  const bool isAbove = tip.y > bubble.hi.y;
  m_wedge.Show(isAbove || (IsLandscape() && tip.x < bubble.lo.x));
  m_wedge.Set(s_beside, !isAbove);
  m_wedge.Set(s_tipX, tip.x - bubble.lo.x);
  m_wedge.Set(s_tipY, tip.y - bubble.lo.y);
  m_wedge.SetAlpha(std::clamp(std::cos(3 * m_age) + 1.6f, 0.f, 1.f));
}
