#include "client/dialogs/store/store.h"

#include "client/player/purchaseguard.h"
#include "client/player/queries.h"
#include "client/ui/messages.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/humanplayer.h"
#include "logic/players/storedata.h"
#include "net/client/clientapplication.h"

N IAPDialog::SectionButton(Currencies currency) {
  const ResourceLook& look = c_resources[currency];
  Section& section = m_sections[currency];
  N amount = txt("", "number").ink(look.Ink).fit(28).as(section.Amount);
  N face = row(gap(), img(look.Icon, 40), std::move(amount), gap()).gap(14).h(96).pad(12, 0);
  return btn([&] { m_items->ScrollToItem(section.FirstItem, 0.15f); }, std::move(face))
      .frame("frame/button")
      .tint("edge")
      .w(0)
      .grow()
      .as(section.Button);
}

N IAPDialog::View() {
  const float height = CrystalShipmentPack::IsOffered(*LocalPlayer()) ? 1230 : 948;
  N buttons = row(SectionButton(Crystals), SectionButton(Hydrogen), SectionButton(Credits)).gap(12).as(m_buttons);
  return Window("TID_UI_STORE", std::move(buttons), List(m_items, 12).h(height).grow());
}

void IAPDialog::InitializeDialog() {
  Dialog::InitializeDialog();
  std::vector<const LogicIAPData*> rows;
  for (const LogicIAPData& row : LogicDataTables::Instance->m_lstInAppPurchases) rows.push_back(&row);
  std::ranges::stable_sort(rows, {}, &LogicIAPData::DisplayOrder);
  const Widget& list = m_items->Container;
  const auto begin = [&](Currencies currency, std::string_view title) {
    if (m_sections[currency].FirstItem > 0) return;
    m_sections[currency].FirstItem = m_items->ItemCount();
    Add(list, Heading(title));
  };
  for (const LogicIAPData* row : rows) {
    if (row == LogicDataTables::Instance->GetCrystalShipmentPack())
      Make<CrystalShipmentPack>(list)->Root.Show(CrystalShipmentPack::IsOffered(*LocalPlayer()));
    if (row->IsRealMoneyTransaction) continue;
    row->CreditsFillPct > 0 ? begin(Credits, "TID_IAP_SECTION_CREDITS") : begin(Hydrogen, "TID_IAP_SECTION_HYDROGEN");
    const auto* const fill = Make<StoreItem>(list, *row);
    fill->Root.Show(!fill->IsNeedless(*LocalPlayer()));  // for good: what follows must not slide under the finger
  }
}

bool IAPDialog::HasReached(const Section& section) const {
  const Widget first = m_items->Container.Item(size_t(section.FirstItem));
  return m_items->GetScrollPosY() + 1 >= m_items->Container.GetRect().hi.y - first.GetRect().hi.y;
}

/// The section at the top of the list is lit, or all where nothing can scroll.
void IAPDialog::OnUpdate() {
  Dialog::OnUpdate();
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!player) return;
  m_sections[Credits].Amount.SetText(Amount(player->EconomyManager.GetStoredBC()));
  m_sections[Hydrogen].Amount.SetText(Amount(player->EconomyManager.GetStoredFuel()));
  m_sections[Crystals].Amount.SetText(Amount(player->GetPremiumCurrency()));
  const Currencies shown = HasReached(m_sections[Credits])    ? Credits
                           : HasReached(m_sections[Hydrogen]) ? Hydrogen
                                                              : Crystals;
  const bool canScroll = m_items->GetMaxY() > 0;
  m_buttons.SetTouchable(canScroll);
  for (const Currencies currency : {Credits, Hydrogen, Crystals}) {
    const Widget& button = m_sections[currency].Button;
    const bool isLit = currency == shown || !canScroll;
    button.SetAlpha(isLit ? 1 : 0.5f);
    button.SetTint(isLit ? Mix(FindColour("deep"), FindColour(c_resources[currency].Ink), 0.5f) : FindColour("edge"));
  }
}

// What fills a storage

Currencies StoreItem::GetCurrency() const { return m_data.CreditsFillPct > 0 ? Credits : Hydrogen; }

N StoreItem::View() {
  const ResourceLook& look = c_resources[GetCurrency()];
  m_request.PurchaseIndex = m_data.m_dataIndex;
  N texts =
      col(txt("", "number").size(44).ink(look.Ink).fit(28).as(m_amount), txt("", "small").fit(28).as(m_description));
  N price = row(gap(), img("icons/crystals", 40), txt("", "number").as(m_price), gap()).gap(10).h(90);
  N buy = PurchaseGuard::Around(btn([this] { OnItemSelected(); }, std::move(price)));
  return row(img("iap/" + m_data.Model, 104), texts.gap(4).grow(),
             buy.frame("frame/button").tint("green").w(212).name("buy").as(m_buy))
      .gap(24)
      .pad(20, 12)
      .frame("frame/row")
      .tint(look.Ink);
}

static int GetShare(const LogicIAPData& data) { return std::max(data.CreditsFillPct, data.FuelFillPct); }

static int GetAmount(const LogicIAPData& data, const LogicHumanPlayer& player) {
  LogicMessageBuyStoreItem request;
  request.PurchaseIndex = data.m_dataIndex;
  return data.CreditsFillPct > 0 ? request.GetNumCreditsToPurchase(player) : request.GetNumFuelToPurchase(player);
}

/// What it fills, in percent: where less is missing, less.
static int GetFilledShare(const LogicIAPData& data, const LogicHumanPlayer& player) {
  const LogicEconomyManager& economy = player.EconomyManager;
  const int storage = data.CreditsFillPct > 0 ? economy.MaxBCStorage : economy.MaxFuelStorage;
  return int(std::lround(100. * GetAmount(data, player) / std::max(storage, 1)));
}

bool StoreItem::IsNeedless(const LogicHumanPlayer& player) const {
  return std::ranges::any_of(LogicDataTables::Instance->m_lstInAppPurchases, [&](const LogicIAPData& other) {
    const bool fillsTheSame = (m_data.CreditsFillPct > 0 ? other.CreditsFillPct : other.FuelFillPct) > 0;
    return fillsTheSame && GetShare(other) < GetShare(m_data) && GetAmount(other, player) == GetAmount(m_data, player);
  });
}

/// One for which there is no room is pale.
void StoreItem::OnUpdate() {
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!player) return;
  const int price = m_request.GetNumPremiumCurrencyRequiredForPurchase(*player);
  const bool hasRoom = price > 0;
  m_amount.Show(hasRoom);
  m_amount.SetText("+ " + Amount(GetAmount(m_data, *player)));
  m_description.SetText(hasRoom ? Loc("TID_IAP_DIALOG_FILL_BY", GetFilledShare(m_data, *player))
                                : Loc("TID_IAP_RESOURCE_FULL"));
  m_buy.Show(hasRoom);
  m_price.SetText(Amount(price));
  Root.SetAlpha(hasRoom ? 1 : 0.5f);
}

void StoreItem::OnItemSelected() {
  const LogicHumanPlayer& player = *LocalPlayer();
  const int price = m_request.GetNumPremiumCurrencyRequiredForPurchase(player);
  if (price < 1) return AddHUDMessage(Loc("TID_IAP_RESOURCE_FULL"), true);
  if (GetSpendable(Crystals) < price) return AddHUDMessage(Loc("TID_NOT_ENOUGH_CRYSTALS"), true);
  Buy(m_request, {LogicCommand::Price::Crystals, price});
}

// Crystals for nothing

static int GetSecondsLeft(const LogicHumanPlayer& player) {
  return LogicTime::GetSecondsUntilFutureTimestamp(player.BoosterPackExpireTime);
}

bool CrystalShipmentPack::IsOffered(const LogicHumanPlayer& player) {
  return GetSecondsLeft(player) > 0 || LogicMessageBuyFreeCrystalShipmentsPack::CanClaimFreeCrystalShipmentPack(player);
}

N CrystalShipmentPack::View() {
  const LogicIAPData& pack = *LogicDataTables::Instance->GetCrystalShipmentPack();
  const int days = pack.CrystalShipmentNumDays, crystals = pack.CrystalShipmentAmount;
  const auto take = [] {
    ClientApplication::Instance->SendMessageToServer(LogicMessageBuyFreeCrystalShipmentsPack());
    if (IAPDialog::Instance) IAPDialog::Instance->OnCancelled();
  };
  N button = Button("TID_BOOSTER_PACK_FIRST_FREE", "green", take).w(250).name("take").as(m_take);
  N time = row(img("icons/time", 36), txt("", "number").as(m_timeLeft)).gap(12).h(88);
  N texts = col(txt(pack.TID, "title").size(44).fit(30),
                txt(Loc("TID_BOOSTER_PACK_DETAILS", days, crystals, Amount(days * crystals)), "body").wrap(),
                row(gap(), std::move(time), std::move(button)));
  return row(img("grand/Crystals", 230), texts.gap(12).grow()).gap(16).pad(24, 20).frame("frame/row").tint("green");
}

void CrystalShipmentPack::OnUpdate() {
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!player) return;
  const int seconds = GetSecondsLeft(*player);
  m_take.Show(LogicMessageBuyFreeCrystalShipmentsPack::CanClaimFreeCrystalShipmentPack(*player));
  Widget(m_timeLeft.Get()->Parent).Show(seconds > 0);
  m_timeLeft.SetText(Duration(std::max(seconds, 0)));
}
