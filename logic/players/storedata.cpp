/*
 * Looks up the desktop price for a currency and fills a store item from its table row, linking it
 * to its prices by name.
 */
#include "logic/players/storedata.h"

#include "logic/core/datatables.h"

int LogicSteamPricesData::GetPriceForCurrency(std::string& currency) const {
  // The caller's string is changed too, so it names the currency of the returned number.
  if (!m_row.Columns.contains(currency)) currency = "USD";
  if (m_row.GetText(currency).empty()) m_row.Refuse(currency, "has no price");
  return m_row.GetNumber(currency);
}

void LogicIAPData::Load(const CsvRow& row) {
  LogicData::Load(row);
  COLUMNS(row, Model, GooglePlayName, IsRealMoneyTransaction, IsStarterPack, PremiumCurrencyAmount, CreditsFillPct,
          FuelFillPct, CrystalShipmentNumDays, CrystalShipmentAmount, RefPrice, DisplayOrder);
  SteamPrice = LogicDataTables::Instance->GetSteamPricesByName(row.GetText("SteamPrice"));
}
