#include "client/hud/selectionbar.h"

#include "client/dialogs/chat/viewmessage.h"
#include "client/dialogs/objectinfo.h"
#include "client/hud/modulebutton.h"
#include "client/hud/related.h"
#include "client/player/purchaseguard.h"
#include "client/ui/freeroom.h"
#include "client/ui/hints.h"
#include "client/ui/lists.h"
#include "client/ui/sounds.h"
#include "client/view/ship.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/pickmode.h"
#include "client/view/touch/selection.h"
#include "logic/ships/mining/miningcomponent.h"
#include "logic/ships/modules/module.h"
#include "logic/ships/shipdata.h"
#include "net/client/clientapplication.h"

// One button for an order

N ActionButton::View() {
  N price = row(img("icons/credits", 28).as(m_currency), txt("", "number").size(28).as(m_amount)).gap(8);
  N text = col(gap(), txt("", "small").ink("white").fit(24).as(m_caption), price.as(m_price), gap()).gap(4);
  N face = row(img("RadialIcon_Info", 52).as(m_icon), text.grow()).gap(14).h(Height).pad(18, 0);
  const auto press = [this] { RadialSelectionBar::Instance->Run(*m_action); };
  return PurchaseGuard::Around(btn(press, std::move(face))).frame("frame/button").tint("own");
}

void ActionButton::Set(const Offer& offer, bool isInView) {
  Root.Show(bool(offer));
  if (std::exchange(m_action, offer.What) != offer.What && isInView) PurchaseGuard::OnReplaced(Root);
  if (!offer) return;
  Root.SetAlpha(!offer.IsResting);
  Root.SetTouchable(!offer.IsResting);
  Root.Get()->CountsEach = offer.What->TakesSteps;
  PurchaseGuard::SetPurchase(Root, offer.What->IsPurchase ? offer.What->Icon : "");
  const bool isOpen = offer.What->FindDialog && offer.What->FindDialog();
  Root.SetTint(FindColour(isOpen ? "blue" : offer.Tint));
  m_icon.SetLook(offer.What->Icon);
  m_caption.SetTextId(offer.What->TextId);
  m_price.Show(offer.Amount > 0);
  m_currency.SetLook(c_resources[offer.Currency].Icon);
  m_amount.SetInk(FindColour(c_resources[offer.Currency].Ink));
  const std::string amount = Amount(offer.Amount);
  m_amount.SetText(offer.Mark == Offer::From ? amount + "+" : offer.Mark == Offer::Refund ? "+" + amount : amount);
}

// The selected object and its orders

static void ToggleInfo() {
  if (ClientObject* const selected = Selected().GetSingle()) ToggleObjectInfo(*selected, false);
}
static ModalDialogBase* FindInfo() {
  ClientObjectInfoDialog* const info = GetOpen<ClientObjectInfoDialog>();
  return info && !info->UpgradeMode ? info : nullptr;
}
static constexpr Action c_info{"RadialIcon_Info", "TID_UI_INFO", ToggleInfo, FindInfo};

static N OfferButton(Ref<ActionButton>& button, std::string_view name) {
  return Build(button).name(name).w(0).grow().off();
}

N RadialSelectionBar::View() {
  N arrowLeft = StepButton("icons/previous", [this] { SelectNeighbour(-1); }).name("previous").as(m_previous).off();
  N arrowRight = StepButton("icons/next", [this] { SelectNeighbour(1); }).name("next").as(m_next).off();
  N info = IconButton(c_info.Icon, "edge", [this] { Run(c_info); });
  N close = WithTooltip(IconButton("close", "edge", [] { Selected().Clear(); }), Loc("TID_UI_CLOSE"))
                .name("deselect")
                .as(DeselectButton);
  N description = stack(txt("", "small").as(m_description).fit(24)).clip();  // players give long names
  N status = row(description.grow(), txt("", "small").as(m_time)).gap(16);
  N load = row(img("icons/hydrogen", 32), txt("", "number").size(28).as(m_loadAmount)).gap(8).as(m_load);
  N title = row(stack(txt("", "strong").as(m_name).fit(24)).clip().grow(), load.off()).gap(16);
  N texts = col(std::move(title), std::move(status)).gap(6);
  N head = row(std::move(arrowLeft), texts.grow(), std::move(arrowRight),
               WithTooltip(info.name("info").as(m_info), Loc(c_info.TextId)), std::move(close))
               .gap(16);
  N buttons = row(OfferButton(m_left, "left"), OfferButton(m_bottom, "bottom"), OfferButton(m_right, "right"))
                  .gap(14)
                  .h(ActionButton::Height);
  N modules = row(gap(), wrap().cell(ModuleButton2::Size).as(m_modules), gap());
  return col(std::move(head), N().h(10).frame("frame/bar").as(m_fill), std::move(modules), buttons.as(m_buttons))
      .gap(16)
      .pad(24, 20)
      .frame("frame/panel")
      .place({{}, {}, {}, {}, {SideWidth, 0}});
}

/// It comes anew for another object, but not when the time machine has only made the views anew.
void RadialSelectionBar::OnSelectionChanged() {
  FollowDialog();
  std::vector<int> ids;
  for (const ClientObject* const object : Selected().GetObjects())
    ids.push_back(object->Object ? object->Object->ObjectID : -1);
  const bool isRemade = std::exchange(m_shownIds, ids) == ids && ClientApplication::Instance->CurrentTimeMachine;
  if (!isRemade) SFXManager::OnObjectSelectionChanged();
  if (ids.empty()) return;
  if (m_isOpen && !isRemade) m_slide = {};
  const ClientObject* const selected = Selected().GetSingle();
  m_related.clear();
  if (selected && !ClientApplication::Instance->CurrentReplay)
    for (ClientObject* const object : FindRelated(*selected)) m_related.emplace_back(object);
  m_next.Show(m_related.size() > 1);
  m_previous.Show(m_related.size() > 1);
}

void RadialSelectionBar::SelectNeighbour(int step) {
  const ClientObject* const selected = Selected().GetSingle();
  const int count = int(m_related.size());
  for (int i = 0; i < count; ++i)
    if (m_related[size_t(i)].Get() == selected) {
      ClientObject* const next = m_related[size_t((i + step + count) % count)].Get();
      m_keepsButtons = m_buttons.Shown() ? next : nullptr;
      Selected().SetSingle(next);
      if (next) SolarSystemCamera::Instance->InterpolateTo(next->GetSelectionPosition(), 0.25f);
      return;
    }
}

/// What tells of the selected object may have given way to another one, that tells of the next.
void RadialSelectionBar::FollowDialog() {
  auto* const next = UILayers::Instance->GetDialogLayer().GetTopScreen().As<ModalDialogBase>();
  if (next && m_dialog && m_dialog->Closing && typeid(*next) == typeid(*m_dialog.Get())) m_dialog = next;
}

/// Its dialog takes the place of the last one, unless that has led to further ones.
void RadialSelectionBar::Run(const Action& action) {
  const auto find = action.FindDialog;
  if (find && !find() && m_dialog && !m_dialog->Closing && !FindDialogOver(*m_dialog.Get())) m_dialog->OnCancelled();
  action.Run();
  if (find) m_dialog = find();
}

void RadialSelectionBar::OnUpdate() {
  const std::vector<ClientObject*> selected = Selected().GetObjects();
  m_isOpen = !selected.empty() && !PickMode::Instance->IsInPlacementOrMovementMode() && !ViewMessageUI::Instance;
  if (!selected.empty()) {
    ShowTexts(selected);
    ShowOffers();
  }
  Slide();
}

void RadialSelectionBar::ShowTexts(const std::vector<ClientObject*>& selected) {
  ClientObject& object = *selected[0];
  const bool isOne = selected.size() == 1;
  const Status status = isOne ? object.GetSelectionAreaDescription() : Status();
  SetSelectedObjectName(isOne ? object.GetSelectionAreaDisplayName()
                              : Loc("TID_MULTIPLE_SHIPS_SELECTED", selected.size()));
  m_description.SetText(status.Text);
  m_time.SetText(status.Seconds < 0 ? "" : Duration(status.Seconds));
  Widget(m_time.Get()->Parent).Show(!status.Text.empty() || status.Seconds >= 0);
  m_fill.Show(status.Seconds >= 0);
  m_fill.SetFill(status.Fill);
  m_info.Show(isOne);
  m_info.SetTint(FindColour(FindInfo() ? "blue" : "edge"));
  m_load.Show(false);
  if (isOne) ShowLoad(object);
  ShowModules(isOne ? &object : nullptr);
}

/// The hydrogen aboard a miner.
void RadialSelectionBar::ShowLoad(const ClientObject& object) {
  const auto* const view = dynamic_cast<const ClientCapitalShip*>(&object);
  const auto* const miner = view ? view->Ship.GetLogicComponent<LogicMiningComponent>() : nullptr;
  m_load.Show(miner);
  if (miner)
    m_loadAmount.SetText(HydrogenAmount(miner->CarriedHydrogenFP) + " / " +
                         HydrogenAmount(miner->GetTotalMineralCapacityFP()));
}

/// Many stand closer together. More than fit beside each other begin another line.
void RadialSelectionBar::SpaceModules(int count) const {
  constexpr int most = 7;
  const float between = count < 6 ? 60 : 30;
  m_modules.Get()->Gap = between;
  m_modules.SetSize({float(std::clamp(count, 1, most)) * (ModuleButton2::Size + between) - between,
                     count > most ? -1 : ModuleButton2::Height});
}

/// Those of a ship that are ready for use.
static std::vector<const LogicModule*> FindModules(const ClientObject* object) {
  std::vector<const LogicModule*> modules;
  const auto* const view = dynamic_cast<const ClientCapitalShip*>(object);
  if (view && !view->Ship.GetCapitalShipData()->HideModulesOnHUD)
    for (const LogicModule& module : view->Ship.GetModules())
      if (!module.m_data->HideSelection && !module.IsUnderInstallation()) modules.push_back(&module);
  return modules;
}

/// A ship without any keeps their line while the arrows lead to one that has some: so they stay under the thumb.
void RadialSelectionBar::ShowModules(const ClientObject* object) const {
  const std::vector<const LogicModule*> modules = FindModules(object);
  const auto hasModules = [](const Ref<ClientObject>& related) { return !FindModules(related.Get()).empty(); };
  Widget(m_modules.Get()->Parent).Show(!modules.empty() || std::ranges::any_of(m_related, hasModules));
  SpaceModules(int(modules.size()));
  Sync<ModuleButton2>(m_modules, modules,
                      [](ModuleButton2& button, const LogicModule* module) { button.SetModule(*module); });
}

void RadialSelectionBar::ShowOffers() {
  const Offers offers = GetOffers();
  const bool isInView = m_slide.Value > 0;
  m_left->Set(offers.Left, isInView);
  m_right->Set(offers.Right, isInView);
  m_bottom->Set(offers.Bottom, isInView);
  const bool isKept = m_keepsButtons && m_keepsButtons->IsSelected();
  m_buttons.Show(offers.Left || offers.Right || offers.Bottom || isKept);
}

void RadialSelectionBar::Slide() {
  const vec2 size = Root.GetRect().Size();
  const Rect room = FreeRoom(Rank::Bar, size.x, SideOfMiddle(size.x));
  const float closedAt = -size.y - 8, way = room.lo.y - closedAt;
  Place place = Root.GetPlace();
  place.Position = {room.lo.x, closedAt + m_slide.Step(m_isOpen ? way : 0, TimeToOpen, Clock::The().Dt, 1)};
  Root.SetPlace(place);
  TakeRoom(Root, Edge::Bottom, Rank::Bar);
}
