#pragma once

#include "logic/core/datarow.h"

/// The prices of a store item on the desktop, a column for each currency.
struct LogicSteamPricesData : LogicData {
  CsvRow m_row;

  void Load(const CsvRow& row) override {
    m_name = row.Name;
    m_row = row;
  }
  /// A currency without a column becomes US dollars.
  int GetPriceForCurrency(std::string& currency) const;
};

/// Something to buy with crystals or money.
struct LogicIAPData : LogicData {
  std::string Model, GooglePlayName;
  bool IsRealMoneyTransaction = false, IsStarterPack = false;
  int PremiumCurrencyAmount = 0;            // crystals
  int CreditsFillPct = 0, FuelFillPct = 0;  // of the player's storage
  int CrystalShipmentNumDays = 0, CrystalShipmentAmount = 0;
  int RefPrice = 0, DisplayOrder = 0;
  const LogicSteamPricesData* SteamPrice = nullptr;  // none where those prices are not loaded

  void Load(const CsvRow& row) override;
};
