#include "client/dialogs/research/research.h"

#include "client/dialogs/research/shop.h"
#include "client/player/orders.h"
#include "client/player/purchaseguard.h"
#include "client/player/queries.h"
#include "client/ui/commondialogs.h"
#include "client/ui/layer.h"
#include "client/ui/lists.h"
#include "client/view/highlighter.h"
#include "client/view/object.h"
#include "logic/commands/cargo/artifacts.h"
#include "logic/core/time.h"
#include "logic/missions/artifactdata.h"
#include "logic/world/spacebuilding.h"

// Slots

const LogicResearchComponent* ResearchSlot::GetStation() const {
  const auto* const station = FindObject<LogicSpaceBuilding>(StationId);
  return station ? station->GetLogicComponent<LogicResearchComponent>() : nullptr;
}

const LogicResearchComponent::ResearchItem* ResearchSlot::GetItem() const {
  const LogicResearchComponent* const station = GetStation();
  return station && size_t(Index) < station->m_lstResearchItems.size() ? &station->m_lstResearchItems[size_t(Index)]
                                                                       : nullptr;
}

ResearchSlot::States ResearchSlot::GetState() const {
  const LogicResearchComponent::ResearchItem* const item = GetItem();
  if (!item) return None;
  if (!item->Artifact) return Empty;
  return item->readyToCollect ? ReadyToCollect : item->isUnderResearch ? UnderResearch : Waiting;
}

int ResearchSlot::GetRushPrice() const {
  return LogicCommandFinishArtifactResearchNow::GetPremiumCurrencyCost(*GetStation(), Index);
}

template <class Command> static std::function<CommandRef()> MakeForSlot(const ResearchSlot& slot) {
  return [slot]() -> CommandRef {
    const auto* const station = FindObject<LogicSpaceBuilding>(slot.StationId);
    return station ? std::make_shared<Command>(*station, slot.Index) : nullptr;
  };
}

void ResearchSlot::Rush() const {
  PlaceOrder({.Make = MakeForSlot<LogicCommandFinishArtifactResearchNow>(*this),
              .CheckFirst = true,
              .Question = Loc("TID_RESEARCH_ITEM_RUSH_CONFIRM")});
}

/// Shows in the slot that the order has been sent.
static std::function<void()> Play(int slot, void (ResearchItem::*effect)()) {
  return [=] {
    ResearchItem* const item = ResearchDialog::Instance ? ResearchDialog::Instance->GetItem(slot) : nullptr;
    if (item) (item->*effect)();
  };
}

void ResearchSlot::Salvage() const {
  const Order order{.Make = MakeForSlot<LogicCommandSalvageArtifact>(*this),
                    .Sent = Play(Index, &ResearchItem::PlaySalvage)};
  ShowConfirmDialog(Loc("TID_RESEARCH_ITEM_SALVAGE_CONFIRM"), [order](std::string_view) { PlaceOrder(order); });
}

void ResearchSlot::Collect() const {
  PlaceOrder({.Make = MakeForSlot<LogicCommandClaimResearchedArtifactRewards>(*this),
              .Sent = Play(Index, &ResearchItem::PlayActivation)});
}

// The dialog

N ResearchDialog::View() {
  const auto reward = [](int resource, Widget& amount) {
    return row(img(c_resources[resource].Icon, 36), txt("", "number").size(30).as(amount)).gap(8);
  };
  N salvage = btn([this] { OnSalvageArtifactsPressed(); },
                  row(gap(), txt("TID_MODULE_SALVAGE", "strong").fit(28), reward(Credits, m_salvageCredits),
                      reward(Hydrogen, m_salvageHydrogen), gap())
                      .gap(24)
                      .h(88)
                      .pad(20, 0));
  N contents = col(wrap().cell(476).gap(16).as(m_slots), gap(),
                   salvage.frame("frame/button").tint("red").name("salvage-all").off().as(m_salvage));
  return Window("TID_OBJ_ACTION_VIEW_RESEARCH", contents.gap(16).grow().as(m_contents))
      .on(Event::Click, [](const Pointer&) { UILayers::Instance->CloseAllPopups(); });
}

void ResearchDialog::Show(const LogicSpaceBuilding& station) {
  m_stationId = station.ObjectID;
  CreateHighlighter(Root, ViewOf<ClientObject>(&station));
}

void ResearchDialog::SetContentsHidden(bool areHidden) const { m_contents.SetAlpha(areHidden ? 0 : 1); }

/// The rewards go first.
void ResearchDialog::OnBackButtonPressed() {
  auto* const rewards = Root.Item(Root.ItemCount() - 1).As<ModalDialogBase>();
  if (rewards) rewards->OnBackButtonPressed();
  else Dialog::OnBackButtonPressed();
}

void ResearchDialog::OnUpdate() {
  Dialog::OnUpdate();
  const LogicResearchComponent* const station = ResearchSlot{m_stationId}.GetStation();
  if (!station) return OnCancelled();
  int index = 0;
  Sync<ResearchItem>(m_slots, station->m_lstResearchItems, [&](ResearchItem& row, const auto&) {
    row.SetSlot({m_stationId, index++});
  });
  UpdateSalvageArtifactsButton();
}

ResearchItem* ResearchDialog::GetItem(int slot) const { return m_slots.Item(size_t(slot)).As<ResearchItem>(); }

namespace {
struct SalvageRewards {
  int Credits = 0, Hydrogen = 0;
  explicit SalvageRewards(const LogicSpaceBuilding& station) {
    LogicCommandSalvageArtifact::GetSalvageAllDockedShipRewards(station, Credits, Hydrogen);
  }
  explicit operator bool() const { return Credits > 0 || Hydrogen > 0; }
  friend bool operator==(const SalvageRewards&, const SalvageRewards&) = default;
};
}  // namespace

/// Of what the ships have brought that are docked here.
void ResearchDialog::UpdateSalvageArtifactsButton() const {
  const SalvageRewards rewards(*FindObject<LogicSpaceBuilding>(m_stationId));
  m_salvage.Show(bool(rewards));
  m_salvageCredits.SetText("+" + Amount(rewards.Credits));
  m_salvageHydrogen.SetText("+" + Amount(rewards.Hydrogen));
}

void ResearchDialog::OnSalvageArtifactsPressed() const {
  const SalvageRewards rewards(*FindObject<LogicSpaceBuilding>(m_stationId));
  if (!rewards) return;
  const std::string question =
      InkAmounts(Loc("TID_SALVAGE_SHIP_ARTIFACTS_CONFIRM", Amount(rewards.Credits), Amount(rewards.Hydrogen)));
  const auto salvage = [self = Ref(this), rewards, id = m_stationId](std::string_view) {
    const auto* const station = FindObject<LogicSpaceBuilding>(id);
    if (station && SalvageRewards(*station) == rewards)
      PlaceOrder({.Make = MakeForSlot<LogicCommandSalvageArtifact>({id, -1})});
    else if (station && self) self->OnSalvageArtifactsPressed();  // a ship has come or gone while he read
  };
  ShowConfirmDialog(question, salvage);
}

// One artifact in research

static const Input s_group("group"), s_final("final"), s_research("research"), s_salvage("salvage"), s_bonus("bonus");

N ResearchItem::View() {
  constexpr vec2 middle{0.5f, 0.5f}, corner{1, 1};
  N picture = stack(img("artifacts/Tutorial", 250).place({middle, middle}).as(m_artifact),
                    img("icons/plus", 90).tint("mist").place({middle, middle}).as(m_shop),
                    img("Destination_Activate", 250).tint("gold").place({middle, middle}).off().as(m_activation),
                    txt("", "number").size(28).ink("orange").place({corner, corner, corner}).as(m_bonus));
  N face =
      col(picture.h(260), txt("", "strong").size(30).fit(28).align(0.5f).as(m_name),
          N().h(12).frame("frame/bar").as(m_progress), txt("", "small").ink("snow").fit(28).align(0.5f).as(m_time));
  return btn([this] { OnItemClicked(); },
             stack(N().frame("frame/slot").as(m_free), N().frame("frame/claim").tint("own").as(m_shine),
                   face.gap(10).pad(20, 16)))
      .h(410)
      .name("slot");
}

void ResearchItem::SetSlot(const ResearchSlot& slot) { m_slot = slot; }
void ResearchItem::PlayActivation() {
  m_activation.Show(true);
  m_activation.SetAge(0);
}

void ResearchItem::OnUpdate() {
  m_salvageTimer = std::max(0.f, m_salvageTimer - Clock::The().Dt);
  const ResearchSlot::States state = m_salvageTimer > 0 ? ResearchSlot::None : m_slot.GetState();
  const bool isFree = state == ResearchSlot::Empty, isReady = state == ResearchSlot::ReadyToCollect,
             isUnderResearch = state == ResearchSlot::UnderResearch;
  m_free.Show(!isReady);
  m_shine.Show(isReady);
  m_shop.Show(isFree);
  m_artifact.Show(!isFree);
  m_artifact.Set(s_salvage, m_salvageTimer > 0);
  m_artifact.Set(s_group, m_salvageTimer > 0 || isUnderResearch);
  m_artifact.Set(s_research, isUnderResearch);
  m_artifact.Set(s_final, isReady);
  m_progress.Show(isUnderResearch);
  m_time.Show(state > ResearchSlot::Empty);
  m_bonus.Show(false);
  if (isFree) m_name.SetTextId("TID_UI_FREE_SLOT");
  if (state > ResearchSlot::Empty) ShowArtifact(*m_slot.GetItem());
}

void ResearchItem::ShowArtifact(const LogicResearchComponent::ResearchItem& item) const {
  const LogicArtifactData& data = *item.Artifact->Artifact;
  const int bonus = item.Artifact->ArtifactYieldBonus, seconds = item.ticksLeft / LogicTime::TicksPerSecond;
  m_artifact.SetLook("artifacts/" + data.Model);
  m_artifact.Set(s_bonus, bonus > 0);
  m_bonus.Show(bonus > 0);
  m_bonus.SetText("+ " + std::to_string(bonus) + "%");
  m_name.SetTextId(data.TID);
  m_progress.SetFill(1 - Fraction(float(seconds), float(data.TimeToResearch)));
  m_time.SetText(item.readyToCollect ? Loc("TID_RESEARCH_ITEM_VIEW_RESULTS")
                                     : Duration(item.isUnderResearch ? seconds : data.TimeToResearch));
}

Widget ResearchItem::GetFirstAction() const {
  const auto* const actions = dynamic_cast<const ArtifactActionsPopup*>(m_actions.Open.Get());
  return actions ? actions->GetFirstButton() : Widget();
}

void ResearchItem::OnItemClicked() {
  const ResearchSlot::States state = m_slot.GetState();
  if (state == ResearchSlot::ReadyToCollect) return m_slot.Collect();
  if (state == ResearchSlot::Empty) {
    UILayers::Instance->GetDialogLayer().AddObject<BuyArtifactDialog>();
    return;
  }
  m_actions.Press<ArtifactActionsPopup>(Root, [this](ArtifactActionsPopup& popup) { popup.SetSlot(m_slot); });
}

// What can be done with an artifact

N ArtifactActionsPopup::View() { return Box(560, col().gap(12).as(m_buttons)); }

void ArtifactActionsPopup::SetSlot(const ResearchSlot& slot) {
  const auto amount = [](int resource, std::string_view text) {
    return row(img(c_resources[resource].Icon, 34), txt(text, "number").size(28)).gap(8);
  };
  m_slot = slot;
  m_initialState = slot.GetState();
  if (m_initialState <= ResearchSlot::ReadyToCollect) return;
  const LogicTransportItem& artifact = *slot.GetItem()->Artifact;
  AddButton("TID_RESEARCH_ITEM_RUSH", "own", &ResearchSlot::Rush,
            amount(Crystals, std::to_string(slot.GetRushPrice())));
  if (!artifact.IsSalvageableArtifact()) return;
  const LogicArtifactData& data = *artifact.Artifact;
  N rewards =
      row(amount(Credits, "+" + Amount(data.SalvageCRReward)), amount(Hydrogen, "+" + Amount(data.SalvageHydroReward)));
  AddButton("TID_MODULE_SALVAGE", "red", &ResearchSlot::Salvage, rewards.gap(20));
}

/// A press on one closes it: what follows has a place of its own.
void ArtifactActionsPopup::AddButton(std::string_view text, std::string_view tint, void (ResearchSlot::*action)() const,
                                     N price) {
  const auto press = [this, action] {
    ClosePopup();
    (m_slot.*action)();
  };
  N button = btn(press, row(txt(text, "strong").fit(28).grow(), std::move(price)).gap(20).h(88).pad(24, 0));
  const bool isPurchase = action == &ResearchSlot::Rush;
  Add(m_buttons, (isPurchase ? PurchaseGuard::Around(std::move(button)) : std::move(button))
                     .frame("frame/button")
                     .tint(tint)
                     .name(text));
}

void ArtifactActionsPopup::OnUpdate() {
  PopupBase::OnUpdate();
  if (m_slot.GetState() != m_initialState) ClosePopup();
}
