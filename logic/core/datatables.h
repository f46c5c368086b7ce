#pragma once

#include <map>
#include <memory>

#include "logic/core/globals.h"

// Rows that rules call by name. No file is loaded without them.
#define NAMED_ROWS(ROW)                                                  \
  ROW(LogicSpaceBuildingData, GetShipyard, "Shipyard")                   \
  ROW(LogicSpaceBuildingData, GetTradeStationBuilding, "TradingStation") \
  ROW(LogicSpaceBuildingData, GetStargate, "Stargate")                   \
  ROW(LogicSpaceBuildingData, GetRedStarScanner, "RedStarScanner")       \
  ROW(LogicSpaceBuildingData, GetBlueStarScanner, "BlueStarScanner")     \
  ROW(LogicSpaceBuildingData, GetWhiteStarScanner, "WhiteStarScanner")   \
  ROW(LogicSpaceBuildingData, GetDiplomacyCenter, "DiplomacyCenter")     \
  ROW(LogicSpaceBuildingData, GetShortRangeScanner, "ShortRangeScanner") \
  ROW(LogicSpaceBuildingData, GetShipmentRelay, "ShipmentRelay")         \
  ROW(LogicSpaceBuildingData, GetResearchStation, "ResearchStation")     \
  ROW(LogicSpaceBuildingData, GetWarpLaneHub, "WarpLaneHub")             \
  ROW(LogicSpaceBuildingData, GetTimeModulator, "TimeModulator")         \
  ROW(LogicCapitalShipData, GetBattleship, "Battleship")                 \
  ROW(LogicCapitalShipData, GetTransportShip, "Transport")               \
  ROW(LogicCapitalShipData, GetMinerShip, "Miner")                       \
  ROW(LogicCapitalShipData, GetShipmentDrone, "ShipmentDrone")           \
  ROW(LogicCapitalShipData, GetMiningDrone, "MiningDrone")               \
  ROW(LogicCapitalShipData, GetTutorialBattleship, "TutorialBattleship") \
  ROW(LogicCapitalShipData, GetBlueStarBot, "BlueStarBot")               \
  ROW(LogicCapitalShipData, GetKorvathGuardian, "KorvathGuardian")       \
  ROW(LogicCapitalShipData, GetKorvathColossus, "KorvathColossus")       \
  ROW(LogicCapitalShipData, GetKorvathInterceptor, "KorvathInterceptor") \
  ROW(LogicCapitalShipData, GetKorvathSentinel, "KorvathSentinel")       \
  ROW(LogicCapitalShipData, GetKorvathPhoenix, "KorvathPhoenix")         \
  ROW(LogicCapitalShipData, GetKorvathBomber, "KorvathBomber")           \
  ROW(LogicCapitalShipData, GetKorvathDestroyer, "KorvathDestroyer")     \
  ROW(LogicStarData, GetWhiteStar, "WhiteStar")                          \
  ROW(LogicSolarSystemGenData, GetRedStarGenData, "RedStar")             \
  ROW(LogicSolarSystemGenData, GetBlueStarGenData, "BlueStar")           \
  ROW(LogicSolarSystemGenData, GetWhiteStarGenData, "WhiteStar")         \
  ROW(LogicModuleData, GetLaser, "Laser")                                \
  ROW(LogicModuleData, GetFortify, "Fortify")                            \
  ROW(LogicModuleData, GetDestiny, "Destiny")                            \
  ROW(LogicModuleData, GetTeleport, "Teleport")                          \
  ROW(LogicModuleData, GetColossusLaser, "ColossusLaser")                \
  ROW(LogicModuleData, GetDualLaser, "DualLaser")                        \
  ROW(LogicModuleData, GetBarrage, "Barrage")                            \
  ROW(LogicModuleData, GetEMP, "EMP")                                    \
  ROW(LogicModuleData, GetVengeance, "Vengeance")                        \
  ROW(LogicModuleData, GetStealth, "Stealth")                            \
  ROW(LogicIAPData, GetCrystalShipmentPack, "PCB")                       \
  ROW(LogicPlanetData, GetWhiteStarL1Planet, "whitestar_l1")

/// Everything that people design and computers only read: a list of rows for each data file, loaded once. A row's place
/// in its list is what saves and messages call it by.
class LogicDataTables {
 public:
  /// The digests of the files follow this order.
  static const std::vector<std::string_view> s_csvFilenames;

  static std::unique_ptr<LogicDataTables> Instance;
  /// Puts freshly loaded tables into Instance, or leaves it as it is and throws. All pointers to the old rows end. When
  /// newer copies of the files are broken, the packaged ones are loaded.
  static void LoadAll();

  LogicDataTables();
  ~LogicDataTables();

  LogicGlobals Globals{};

  std::vector<LogicSteamPricesData> m_lstSteamPrices;  // on the server, and where LogicConfig wants them
  std::vector<LogicKorvathGroupData> m_lstKorvathGroups;
  std::vector<LogicIAPData> m_lstInAppPurchases;
  std::vector<LogicStarData> m_lstStarData;
  std::vector<LogicBadgeIconData> m_lstBadgeIconData;
  std::vector<LogicBadgeColorData> m_lstBadgeColorData;
  std::vector<LogicSpaceBuildingData> m_lstSpaceBuildingData;
  std::vector<LogicPlanetData> m_lstPlanetData;
  std::vector<LogicProjectileData> m_lstProjectiles;
  std::vector<LogicModuleData> m_lstModuleData;
  std::vector<LogicCapitalShipData> m_lstShipData;
  std::vector<LogicKorvathStationData> m_lstKorvathStationData;
  std::vector<LogicSolarSystemGenData> m_lstSolarSystemGenData;
  std::vector<LogicAchievementData> m_lstAchievementData;
  std::vector<LogicStaticObjectNamesData> m_lstStaticObjectNamesData, m_lstPlayerDefaultNamesData;
  std::vector<LogicTutorialStepData> m_lstTutorialData;
  std::vector<LogicArtifactData> m_lstArtifactData;
  std::vector<LogicYellowStarSectorData> m_lstYellowStarSectors;
  std::vector<LogicRedStarSectorData> m_lstRedStarSectors;
  std::vector<LogicBlueStarSectorData> m_lstBlueStarSectors;
  std::vector<LogicWhiteStarSectorData> m_lstWhiteStarSectors;
  std::vector<LogicDistinctionData> m_lstDistinctions;
  std::vector<LogicRegionData> m_lstRegions;
  std::vector<LogicAllianceLevelData> m_lstAllianceLevels;
  std::vector<LogicPlayerGoalData> m_lstPlayerGoals;
  std::vector<const LogicPlayerGoalData*> m_lstServerHighPriorityGoals;
  std::vector<LogicLanguageData> m_lstLanguages;
  std::vector<LogicCreditsData> m_lstGameCredits;

  // Levels of players and planets, and the price of a planet by the number of those that one has
  struct PlayerLevelEntry {
    int XpRequired;
  };
  struct PlanetLevelEntry {
    int Cost, CRStorage, FuelStorage, XPAward, CRIncome, FuelIncome, ShipmentsCRValuePerDay, ShipmentsHydroValuePerDay,
        TimeToUpgrade, CrystalsWeight;
  };
  std::vector<PlayerLevelEntry> m_xpTable;
  std::vector<PlanetLevelEntry> m_planetLevelsTable;
  std::vector<int> m_colonizePricesTable;

  int MaxCorpMembers = 25;
  std::map<int, std::vector<const LogicModuleData*>> ModulesPerAwardLevel;

  // Rows by name, or none
  const LogicProjectileData* GetProjectileByName(std::string_view name) const;
  const LogicSpaceBuildingData* GetSpaceBuildingByName(std::string_view name) const;
  const LogicKorvathStationData* GetKorvathStationByName(std::string_view name) const;
  const LogicCapitalShipData* GetShipByName(std::string_view name) const;  // in capitals or not
  const LogicStarData* GetStarByName(std::string_view name) const;
  const LogicPlanetData* GetPlanetByName(std::string_view name) const;
  const LogicSolarSystemGenData* GetSolarSystemGenDataByName(std::string_view name) const;
  const LogicModuleData* GetModuleByName(std::string_view name) const;
  const LogicRedStarSectorData* GetRedStarSectorByName(std::string_view name) const;
  const LogicSteamPricesData* GetSteamPricesByName(std::string_view name) const;

#define ROW(Row, Getter, name) \
  const Row* Getter() const { return m_##Getter; }
  NAMED_ROWS(ROW)
#undef ROW

  // Rows by index, or none
  const LogicSpaceBuildingData* GetSpaceBuildingByIndex(int index) const;
  const LogicCapitalShipData* GetShipByIndex(int index) const;

  // Sectors
  const LogicRedStarSectorData* GetRedStarMiningSectorByRisk(int risk, int level) const;
  const LogicRedStarSectorData* GetRedStarPlanetSectorByLevel(int level) const;
  const LogicBlueStarSectorData& GetBlueStarSector(int distanceFromSun) const;
  const LogicWhiteStarSectorData& GetWhiteStarEntryGateSector() const { return GetWhiteStarSector(0); }
  const LogicWhiteStarSectorData& GetWhiteStarHighYieldAsteroidsSector() const { return GetWhiteStarSector(1); }
  const LogicWhiteStarSectorData& GetWhiteStarLowYieldAsteroidsSector() const { return GetWhiteStarSector(2); }
  const LogicWhiteStarSectorData& GetWhiteStarHighQualityPlanetSector() const { return GetWhiteStarSector(3); }
  const LogicWhiteStarSectorData& GetWhiteStarLowQualityPlanetSector() const { return GetWhiteStarSector(4); }

  // Texts, on a client. An unknown key gives none; {0}, {1} and so on are the places of replacements.
  std::string GetLocString(std::string_view key, const std::vector<std::string>& replacements = {}) const;

 private:
  void LoadRows();
  void LoadLevels();
  void ChooseLanguage() const;
  void LoadTexts();
  void BuildIndexes();
  void CheckRows() const;
  const LogicWhiteStarSectorData& GetWhiteStarSector(int kind) const;

  std::map<std::string, std::string, std::less<>> m_locTable;
  std::vector<const LogicRedStarSectorData*> m_miningSectors[3], m_planetSectors;  // by risk; by level

#define ROW(Row, Getter, name) const Row* m_##Getter = nullptr;
  NAMED_ROWS(ROW)
#undef ROW
};

/// The constants of the game.
inline const LogicGlobals& Globals() { return LogicDataTables::Instance->Globals; }
