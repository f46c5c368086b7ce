#include "client/ui/layer.h"

#include <ranges>

#include "client/ui/dialog.h"
#include "client/ui/popup.h"
#include "client/ui/screen.h"
#include "client/ui/tooltip.h"
#include "engine/ui/stage.h"

static constexpr struct {
  const char* Name;
  bool TakesInput, PersistsBetweenSolarSystems;
} c_layers[UILayer::NumLayers] = {
    {"UILayer_Background_NonInteractive", false, false},
    {"UILayer_Background", true, false},
    {"UILayer_Foreground_NonInteractive", false, false},
    {"UILayer_Foreground", true, false},
    {"UILayer_HUD", true, true},
    {"UILayer_HUDOverlay", true, true},
    {"UILayer_Chat", true, true},
    {"UILayer_TutorialHint", true, true},
    {"UILayer_FloatingDialog", true, false},
    {"UILayer_BlockingModalDialog", true, false},
    {"UILayer_Popups", true, false},
    {"UILayer_Messages", true, true},
    {"UILayer_Topmost", true, true},
};

N UILayer::View() {
  if (Type != UILayer_BlockingModalDialog) return N();
  const auto close = [this](const Pointer& pointer) {
    if (pointer.Id >= -1 && pointer.CanClick && pointer.Under == m_modalBackground) CloseAllLayerModalDialogs();
  };
  N background = N().frame("frame/dim").solid().off().as(m_modalBackground).name("dim");
  return stack(background.on(Event::Down, [](const Pointer&) {}).on(Event::Up, close));
}

void UILayer::OnUpdate() {
  if (UILayers::Instance->IsStarNeeded) HoldBack();
  else
    for (const Widget& screen : std::exchange(m_heldBack, {})) screen.Show(true);
  if (m_modalBackground) PlaceBackground();
}

/// What lay beneath a dialog that closes now.
void UILayer::HoldBack() {
  std::vector<Rect> closing;
  for (const Widget& screen : GetScreens()) {
    const ModalDialogBase* const dialog = screen.As<ModalDialogBase>();
    if (!dialog || !screen.Shown()) continue;
    const Rect place = screen.GetRect();
    if (dialog->Closing) {
      if (dialog->IsFloatingDialog()) closing.push_back(place);
    } else if (std::ranges::any_of(closing, [&](const Rect& above) { return Overlap(above, place); })) {
      screen.Show(false);
      m_heldBack.push_back(screen);
    }
  }
}

/// Right beneath the topmost screen.
void UILayer::PlaceBackground() {
  auto& children = Root.Get()->Children;
  const auto isScreen = [this](const auto& child) { return child->IsShown && child.get() != m_modalBackground.Get(); };
  const auto top = std::ranges::find_if(children | std::views::reverse, isScreen).base();
  m_modalBackground.Show(top != children.begin());
  if (top == children.begin()) return;
  const auto background = std::ranges::find(children, m_modalBackground.Get(), &std::unique_ptr<Node>::get);
  if (background < top) std::rotate(background, background + 1, top - 1);
  else std::rotate(top - 1, background, background + 1);
}

std::vector<Widget> UILayer::GetScreens() const {
  std::vector<Widget> screens;
  for (size_t i = Root.ItemCount(); i-- > 0;)
    if (const Widget child = Root.Item(i); child != m_modalBackground) screens.push_back(child);
  return screens;
}

Widget UILayer::GetTopScreen() const {
  const std::vector<Widget> screens = GetScreens();
  const auto top = std::ranges::find_if(screens, &Widget::Shown);
  return top == screens.end() ? Widget() : *top;
}

void UILayer::MakeRoom() {
  if (Type == UILayer_Popups) CloseAllPopups();
  if (Type == UILayer_FloatingDialog || Type == UILayer_BlockingModalDialog) UILayers::Instance->CloseAllPopups();
}

void UILayer::CloseLastChild() {
  for (const Widget& screen : GetScreens())
    if (ModalDialogBase* const dialog = screen.As<ModalDialogBase>(); screen.Shown() && !(dialog && dialog->Closing)) {
      if (dialog) dialog->OnBackButtonPressed();
      return;
    }
}

void UILayer::CloseAllPopups(bool keepInfoSection) {
  for (const Widget& screen : GetScreens())
    if (PopupBase* const popup = screen.As<PopupBase>(); popup && !(keepInfoSection && popup->IsInfoSection))
      popup->ClosePopup();
}

void UILayer::CloseAllLayerModalDialogs() {
  UILayers::Instance->CloseAllPopups();
  for (const Widget& screen : GetScreens()) {
    ModalDialogBase* const dialog = screen.As<ModalDialogBase>();
    if (dialog && screen.Shown() && !dialog->PreventCancellation) return dialog->OnCancelled();
  }
}

void UILayer::OnLevelTransition() {
  if (c_layers[Type].PersistsBetweenSolarSystems) return;
  for (const Widget& screen : GetScreens()) {
    const ModalDialogBase* const dialog = screen.As<ModalDialogBase>();
    if (!(m_modalBackground && dialog && dialog->SurviveLevelTransitions)) Destroy(screen);
  }
}

int UILayer::GetNumModalChildren() const {
  return int(std::ranges::count_if(GetScreens(), [](const Widget& screen) { return screen.As<ModalDialogBase>(); }));
}

ModalDialogBase* UILayer::GetBottomModalDialog() const {
  for (const Widget& screen : GetScreens() | std::views::reverse)
    if (ModalDialogBase* const dialog = screen.As<ModalDialogBase>()) return dialog;
  return nullptr;
}

UILayers::UILayers() {
  Instance = this;
  for (int type = 0; type < UILayer::NumLayers; ++type) {
    const Widget place = Stage::The().Layer(c_layers[type].Name, c_layers[type].TakesInput);
    m_layers[type] = Make<UILayer>(place, UILayer::UILayerType(type));
  }
  Make<MouseTooltip>(GetUILayer(UILayer::UILayer_Topmost)->Root);
}

UILayers::~UILayers() {
  Instance = nullptr;
  for (const Ref<UILayer>& layer : m_layers)
    if (layer) Destroy(layer->Root.Get()->Parent);
}

UILayer& UILayers::GetDialogLayer() const {
  return *GetUILayer(IsLandscape() ? UILayer::UILayer_FloatingDialog : UILayer::UILayer_BlockingModalDialog);
}

/// From the top down, each beneath those before it.
void UILayers::FollowShape() const {
  const UILayer &to = GetDialogLayer(), &floating = *GetUILayer(UILayer::UILayer_FloatingDialog);
  const UILayer& from = &to == &floating ? GetBlockingLayer() : floating;
  for (const Widget& screen : from.GetScreens()) {
    const ModalDialogBase* const dialog = screen.As<ModalDialogBase>();
    if (!IsLandscape() || (dialog && dialog->IsFloatingDialog())) MoveToBottom(screen, to.Root);
  }
  if (&from == &floating) to.SetBackgroundAlpha(1);  // they have come already, without it
}

void UILayers::CloseAllPopups(bool keepInfoSection) const {
  if (UILayer* const popups = GetUILayer(UILayer::UILayer_Popups))
    popups->CloseAllPopups(keepInfoSection);  // at the end
}

void UILayers::CloseDialogs() const {
  CloseAllPopups();
  for (const auto type : {UILayer::UILayer_FloatingDialog, UILayer::UILayer_BlockingModalDialog})
    for (const Widget& screen : GetUILayer(type)->GetScreens())
      if (ModalDialogBase* const dialog = screen.As<ModalDialogBase>();
          dialog && !dialog->PreventCancellation && !dialog->SurviveLevelTransitions)
        dialog->OnCancelled();
}

bool UILayers::IsShowingModalContent() const { return GetBlockingLayer().HasOpenChildren(); }

bool UILayers::CloseTopDialog() const {
  UILayer& popups = *GetUILayer(UILayer::UILayer_Popups);  // over all dialogs
  if (popups.HasOpenChildren()) return popups.CloseAllPopups(), true;
  for (const auto type : {UILayer::UILayer_BlockingModalDialog, UILayer::UILayer_FloatingDialog})
    if (UILayer& layer = *GetUILayer(type); layer.HasOpenChildren()) return layer.CloseLastChild(), true;
  return false;
}

void UILayers::OnLevelTransition() const {
  for (const Ref<UILayer>& layer : m_layers) layer->OnLevelTransition();
}

bool IsLandscape() { return IsWide(Stage::The().Size()); }
