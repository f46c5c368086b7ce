#include "client/hud/resources.h"

#include "client/dialogs/store/store.h"
#include "client/player/queries.h"
#include "client/ui/sounds.h"
#include "logic/players/alliance/alliance.h"
#include "logic/players/humanplayer.h"

static constexpr struct {
  const char *Text, *Mark, *StorageText;
} c_explanations[] = {{"TID_HUD_CREDITS_EXPLANATION", "<creditColor>", "TID_PLANET_UPG_CREDIT_STORE"},
                      {"TID_HUD_HYDROGEN_EXPLANATION", "<hydrogenColor>", "TID_PLANET_UPG_HYDROGEN_STORE"},
                      {"TID_HUD_CRYSTAL_EXPLANATION", "<crystalColor>", ""}};

namespace {
struct Resource {
  int Stored, Most, PerHour;
};
}  // namespace

static Resource GetResource(const LogicHumanPlayer& player, Currencies currency) {
  const LogicEconomyManager& economy = player.EconomyManager;
  if (currency == Credits) return {economy.GetStoredBC(), economy.MaxBCStorage, economy.TotalBCChangePerHr};
  if (currency == Hydrogen) return {economy.GetStoredFuel(), economy.MaxFuelStorage, economy.TotalFuelChangePerHr};
  return {player.GetPremiumCurrency(), 0, 0};
}

// In the top bar

N ResourcePanel::View() {
  N amount =
      row(img(c_resources[m_currency].Icon, 36).as(m_icon), txt("", "number").size(30).fit(26).as(m_number).grow())
          .gap(8);
  m_display.TextField = m_number;
  constexpr vec2 left{0, 0}, right{1, 0}, corner{1, 1};
  N storage = N().frame("frame/bar").place({left, right, {0.5f, 0}, {0, 10}, {-24, 8}}).off().as(m_storage);
  const auto explain = [this] {
    m_popup.Press<ResourcePopup>(Root, [this](ResourcePopup& popup) { popup.InitializePopup(m_currency); });
  };
  N full = img("icons/warning").place({corner, corner, corner, {4, 6}, {32, 32}}).off().as(m_full);
  return btn(explain, stack(std::move(amount), std::move(storage), std::move(full)))
      .h(86)
      .pad(10, 0)
      .frame("frame/chip")
      .tint("edge");
}

void ResourcePanel::OnUpdate() {
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!player) return;
  const Resource resource = GetResource(*player, m_currency);
  const int before = std::exchange(m_amount, resource.Stored);
  if (before >= 0 && before < m_amount && m_flash <= 0) {
    SFXManager::OnGainResource(m_currency);
    m_flash = 1;
  }
  m_display.SetTargetValue(resource.Stored);
  m_display.Update();
  Flash();
  if (resource.Most > 0) ShowStorage(resource.Stored >= resource.Most, resource.Most);
}

void ResourcePanel::Flash() {
  m_flash = std::max(0.f, m_flash - Clock::The().Dt * 2);
  const float size = 1 + 0.4f * std::sin(m_flash * std::numbers::pi_v<float>);
  m_icon.SetScale({size, size});
}

/// As full as the number tells, which still counts.
void ResourcePanel::ShowStorage(bool isFull, int most) {
  const float fill = Fraction(float(m_display.GetCurrentValue()), float(most));
  m_storage.Show(true);
  m_storage.SetFill(std::min(fill, 1.f));
  m_storage.SetTint(GetStorageColor(fill, isFull));
  m_full.Show(fill >= 1);
}

/// A full storage pulses between orange and red.
Colour ResourcePanel::GetStorageColor(float fill, bool isFull) {
  if (fill <= 0.8f) return FindColour(c_resources[m_currency].Ink);
  if (!isFull) return FindColour("orange");
  m_pulseTimer = std::fmod(m_pulseTimer + Clock::The().Dt, 2.f);
  const float phase = 1 - std::abs(1 - m_pulseTimer);
  return Mix(FindColour("orange"), FindColour("red"), phase * phase * (3 - 2 * phase));
}

// What a resource is for, and how full its storage is

N ResourcePopup::View() {
  const auto line = [](std::string_view text, Widget& value) {
    return row(txt(text, "small").grow(), txt("", "number").size(28).as(value)).gap(12);
  };
  N storage = row(txt("", "small").as(m_storageName).grow(), txt("", "number").size(28).as(m_storage)).gap(12);
  N details = col(std::move(storage), line("TID_UI_INCOME", m_income), line("TID_UI_TIME", m_nextInstallment));
  N store = Button("icons/store", "TID_UI_STORE", "green", [this] {
    ClosePopup();
    Toggle<IAPDialog>();
  });
  return Box(560, txt("", "small").wrap().as(m_description), details.gap(8).as(m_details), store.as(m_store));
}

void ResourcePopup::InitializePopup(Currencies currency) {
  const LogicHumanPlayer& player = *LocalPlayer();
  const Resource resource = GetResource(player, currency);
  const auto& explanation = c_explanations[currency];
  m_details.Show(resource.Most > 0);
  m_store.Show(currency == Crystals);
  m_description.SetText(
      ReplaceColorBlock(Loc(explanation.Text), FindColour(c_resources[currency].Ink), explanation.Mark));
  if (resource.Most > 0 && resource.Stored >= resource.Most) {
    m_description.SetText(Loc("TID_HUD_STORAGE_FULL"));
    m_description.SetInk(FindColour("RedPreset_Light"));
  }
  const int income = LogicAlliance::ModifyPassiveIncomeAmount(resource.PerHour, player.AllianceLevel);
  const int bonus = income - resource.PerHour;
  m_storageName.SetTextId(explanation.StorageText);
  m_storage.SetText(Amount(resource.Most));
  m_income.SetText(
      Loc("TID_INFO_VALUE_PER_HR", Amount(resource.PerHour)) +
      (bonus ? ReplaceColorBlock(" <color>+" + Amount(bonus) + "</color>", FindColour("RelicColor")) : ""));
}

void ResourcePopup::OnUpdate() {
  PopupBase::OnUpdate();
  if (const LogicHumanPlayer* const player = LocalPlayer())
    m_nextInstallment.SetText(Duration(player->EconomyManager.Client_GetSecondsRemainingForHourlyDrop()));
}
