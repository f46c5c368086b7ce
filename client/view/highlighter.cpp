#include "client/view/highlighter.h"

#include "client/ui/dialog.h"
#include "client/ui/layer.h"
#include "client/ui/screen.h"
#include "client/view/object.h"
#include "client/view/touch/camera.h"
#include "engine/ui/stage.h"

static const Input s_tipX("tipx"), s_tipY("tipy");

DialogHighlighter::DialogHighlighter(const ClientObject* objectToHighlight) : m_object(objectToHighlight) {}

N DialogHighlighter::View() {
  return N().frame("frame/highlighter").touchable(false).place({{1, 0}, {1, 1}, {0, 0.5f}});
}

void DialogHighlighter::OnUpdate() {
  const SolarSystemCamera* const camera = SolarSystemCamera::Instance.Get();
  const Widget parent(Root.Get()->Parent);
  const auto* const dialog = parent.As<ModalDialogBase>();
  const float left = parent.GetRect().hi.x;
  const vec2 tip = camera && m_object ? ToUnits(camera->GetCamera().ToScreen(m_object->GetWorldPosition())) : vec2{};
  const bool isShown = IsLandscape() && tip.x > left && !(dialog && FindDialogOver(*dialog));
  m_pulseTimer = isShown ? m_pulseTimer + Clock::The().Dt : 0;
  Root.SetAlpha(isShown ? std::clamp(std::cos(3 * m_pulseTimer) + 1.6f, 0.f, 1.f) : 0);
  Root.SetPlace({{1, 0}, {1, 1}, {0, 0.5f}, {}, {Stage::The().Size().x - left, 0}});
  Root.Set(s_tipX, tip.x - left);
  Root.Set(s_tipY, tip.y);
}

void CreateHighlighter(const Widget& dialog, const ClientObject* objectToHighlight) {
  for (size_t i = dialog.ItemCount(); i-- > 0;)
    if (dialog.Item(i).As<DialogHighlighter>()) Destroy(dialog.Item(i));
  if (objectToHighlight) Make<DialogHighlighter>(dialog, objectToHighlight);
}
