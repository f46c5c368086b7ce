/*
 * Builds a button with a title and a price, and sends each press through the confirm functions for
 * credits or hydrogen. SetPrice stores what OnClick later asks for, while OnUpdate compares it
 * with the player's stock and only changes colours: a press is still accepted when he has too
 * little, because the confirm functions deal with that.
 */
#include "client/player/spendbutton.h"

#include "client/player/purchaseguard.h"
#include "client/player/queries.h"
#include "logic/players/humanplayer.h"

N SpendButton::View() {
  N price = row(img(c_resources[m_currency].Icon, 40), txt("", "number").as(m_amount)).gap(10).as(m_priceArea);
  N face = row(gap(), txt(m_title, "strong").fit(28).as(m_caption), std::move(price), gap()).gap(20).h(88).pad(20, 0);
  N button = btn([this] { OnClick(); }, std::move(face)).frame("frame/button").tint("green").name("spend");
  return m_currency == Credits ? PurchaseGuard::Around(std::move(button)) : std::move(button);
}

void SpendButton::SetPrice(int price, std::string_view analyticsName) {
  m_price = price;
  PurchaseGuard::SetPurchase(Root, analyticsName);
  m_analyticsName = analyticsName;
  // A price of 0 hides icon and number, which leaves the title alone between the two gaps.
  m_priceArea.Show(price > 0);
  m_amount.SetText(m_currency == Credits ? Amount(price) : std::to_string(price));
}

void SpendButton::OnUpdate() {
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!player) return;
  const LogicEconomyManager& economy = player->EconomyManager;
  const int stored = m_currency == Credits ? economy.GetStoredBC() : economy.GetStoredFuel();
  const bool isShort = stored < m_price;
  Root.SetTint(FindColour(isShort ? "edge" : "green"));  // red on green is hard to read
  m_amount.SetInk(FindColour(isShort ? "RedPreset_Light" : c_resources[m_currency].Ink));
}

void SpendButton::OnClick() const {
  // Both callbacks have to be set before the first press, as calling an empty std::function
  // throws.
  if (!IsSpendValidCallback()) return;
  // The callback is passed as a copy, so the button keeps its own and can be pressed again.
  if (m_currency == Credits) ConfirmBCSpend(m_price, SpendSuccessCallback, m_analyticsName);
  else ConfirmFuelSpend(m_price, SpendSuccessCallback, m_analyticsName);
}

N SpendCRButton(Ref<SpendButton>& button, std::string_view text) { return Build(button, Credits, text); }
N SpendFuelButton(Ref<SpendButton>& button, std::string_view text) { return Build(button, Hydrogen, text); }
