#include "client/dialogs/research/shop.h"

#include <numeric>

#include "client/player/analytics.h"
#include "client/player/orders.h"
#include "client/player/purchaseguard.h"
#include "client/player/queries.h"
#include "logic/commands/cargo/artifacts.h"
#include "logic/core/datatables.h"
#include "logic/missions/artifactdata.h"

N BuyArtifactDialog::View() {
  return Window(
      "TID_UI_ARTIFACT_SHOP",
      txt(Loc("TID_BUY_ARTIFACT_YIELD_BONUS", Globals().StoreArtifactBonusYield), "small").ink("orange").wrap(),
      List(m_items).h(1250).grow());
}

/// The cheapest comes first.
void BuyArtifactDialog::InitializeDialog() {
  Dialog::InitializeDialog();
  std::vector<const LogicArtifactData*> artifacts;
  for (const LogicArtifactData& row : LogicDataTables::Instance->m_lstArtifactData)
    if (row.PriceInCrystals > 0) artifacts.push_back(&row);
  std::ranges::stable_sort(artifacts, {}, &LogicArtifactData::PriceInCrystals);
  Sync<BuyArtifactItem>(m_items->Container, artifacts,
                        [](BuyArtifactItem& item, const LogicArtifactData* row) { item.SetArtifact(*row); });
  m_items->ScrollTo(s_scrollPos, 0);
}

void BuyArtifactDialog::OnUpdate() {
  Dialog::OnUpdate();
  s_scrollPos = m_items->GetScrollPosY();
}

// One artifact for sale

N BuyArtifactItem::View() {
  const auto yield = [](std::string_view icon, Widget& range) {
    return row(img(icon, 30), txt("", "small").size(28).ink("snow").as(range)).gap(8);
  };
  N yields = row(yield("icons/credits", m_credits), yield("icons/hydrogen", m_hydrogen));
  N texts = col(txt("", "strong").size(32).fit(28).as(m_name), txt("", "small").size(28).wrap().as(m_description),
                yields.gap(24));
  N price = row(gap(), img("icons/crystals", 36), txt("", "number").size(32).as(m_price), gap()).gap(10).h(84);
  N buy = PurchaseGuard::Around(btn([this] { OnBuyButtonClicked(); }, std::move(price)));
  return row(img("artifacts/Tutorial", 130).as(m_picture), texts.gap(8).grow(),
             buy.frame("frame/button").tint("green").w(170).name("buy"))
      .gap(20)
      .pad(20, 14)
      .frame("frame/row")
      .tint("edge");
}

static std::string Range(int least, int most) { return Amount(least) + " - " + Amount(most); }

static int Sum(const std::vector<int>& numbers) { return std::accumulate(numbers.begin(), numbers.end(), 0); }

/// One for which the scanner is too low is dim.
void BuyArtifactItem::SetArtifact(const LogicArtifactData& artifact) {
  m_artifact = &artifact;
  Root.SetAlpha(LogicCommandBuyArtifact::CanBuyForSolarSystem(*CurrentSolarSystem(), artifact) ? 1 : 0.5f);
  m_picture.SetLook("artifacts/" + artifact.Model);
  m_name.SetTextId(artifact.TID);
  m_description.SetText(
      ReplaceColorBlock(Loc(artifact.TID_Description, Range(Sum(artifact.BlueprintsMin), Sum(artifact.BlueprintsMax))),
                        FindColour("BluePreset_Light")));
  m_credits.SetText(Range(artifact.CreditsMin, artifact.CreditsMax));
  m_hydrogen.SetText(Range(artifact.HydrogenMin, artifact.HydrogenMax));
  m_price.SetText(Amount(artifact.PriceInCrystals));
}

void BuyArtifactItem::OnBuyButtonClicked() const {
  const auto make = [artifact = m_artifact] { return std::make_shared<LogicCommandBuyArtifact>(*artifact); };
  if (!CheckCommandValidity(*make())) return;
  const int price = m_artifact->PriceInCrystals;
  const auto finish = [price, item = "baf" + std::to_string(m_artifact->m_dataIndex)] {
    GameAnalytics::OnCrystalsSpent(item, price);
    if (BuyArtifactDialog::Instance) BuyArtifactDialog::Instance->OnCancelled();
  };
  PlaceOrder({.Make = make, .CheckFirst = true, .Question = Loc("TID_BUY_ARTIFACT_CONFIRM"), .Sent = finish});
}
