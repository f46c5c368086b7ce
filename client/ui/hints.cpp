#include "client/ui/hints.h"

#include "client/ui/layer.h"
#include "client/ui/tooltip.h"
#include "engine/ui/stage.h"

N InfoPopupWithDim::View() {
  const auto close = [this](const Pointer& pointer) {
    if (m_popup && pointer.CanClick) m_popup->ClosePopup();
  };
  return N().frame("frame/shade").alpha(0).touchable(false).place({}).on(Event::Down, close);
}

/// What the player has just pressed: he wants to know about it.
static Widget FindPressed() {
  for (const auto& [id, pointer] : Stage::The().Pointers())
    if (pointer.WentUp) return pointer.LastPressed;
  return {};
}

void InfoPopupWithDim::ShowHintText(std::string_view text, std::string_view title) {
  if (!m_popup) {
    m_popup = UILayers::Instance->GetUILayer(UILayer::UILayer_Popups)->AddObject<StatInfoPopup>();
    m_popup->IsInfoSection = true;
    m_popup->OwnerTransform = FindPressed();
    const vec2 middle = Root.GetRect().Centre();  // of the dialog
    m_popup->Root.SetPlace({{}, {}, {0.5f, 0.5f}, middle, {m_popup->Root.GetPlace().Size.x, 0}});
  }
  m_popup->DescriptionText.SetText(text);
  m_popup->Title.SetText(title);
}

void InfoPopupWithDim::ClosePopup(std::string_view title) {
  if (m_popup && m_popup->Title.GetText() == title) std::exchange(m_popup, nullptr)->ClosePopup();
}

/// The dim comes and goes with the popup.
void InfoPopupWithDim::OnUpdate() {
  const Node* const popup = m_popup ? m_popup->Root.Get() : nullptr;
  Root.SetAlpha(popup ? popup->Alpha : 0);
  Root.SetTouchable(popup);
}

N WithHints(Ref<InfoPopupWithDim>& hints, N window) { return window.add(Build(hints)); }

N StatItem::View() {
  N name = row(txt("", "small").fit(28).as(StatName), img("RadialIcon_Info", 32).tint("cyan").off().as(m_hintMark))
               .gap(12)
               .grow();
  N face = row(std::move(name), img(c_resources[0].Icon, 32).off().as(m_icon), txt("", "strong").as(StatValue));
  const auto explain = [this] {
    if (PopupContainer) PopupContainer->ShowHintText(m_hintText, StatName.GetText());
  };
  return stack(btn(explain, face.gap(12).pad(20, 14)).frame("frame/row").tint("edge"));
}

void StatItem::SetResourceIcon(int index) {
  const bool isKnown = index >= 0 && index < 4;
  m_icon.Show(isKnown);
  if (isKnown) m_icon.SetLook(c_resources[index].Icon);
}

void StatItem::OnUpdate() {
  m_hintMark.Show(!m_hintText.empty());
  Root.SetTouchable(!m_hintText.empty());
}

N WithTooltip(N piece, std::string_view text) {
  return WithTooltip(std::move(piece), [text = std::string(text)] { return text; });
}

N WithTooltip(N piece, std::function<std::string()> text) {
  const Widget owner = piece.Get();
  const auto show = [owner, text = std::move(text)](const Pointer& pointer) {
    if (!MouseTooltip::Instance || pointer.Id >= 0) return;
    MouseTooltip::Instance->ShowTooltip(text(), owner);
    owner.SetAlpha(0.8f);
  };
  const auto hide = [owner](const Pointer&) {
    owner.SetAlpha(1);
    if (MouseTooltip::Instance) MouseTooltip::Instance->Hide();
  };
  return piece.on(Event::Enter, show).on(Event::Exit, hide);
}
