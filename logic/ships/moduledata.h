#pragma once

#include "logic/core/datarow.h"
#include "logic/fwd.h"

NAMED_ENUM(ModuleSlotType, Trade, Mining, Support, Weapon, Shield, MAX);
NAMED_ENUM(ModuleActivationType, Passive, Activated);

/// For what a player has to pick a target.
enum class ModuleAim { None, Teleport, Suppress, Pull, Entrust, ShipmentBeam, TradeStation, Rocket, Drone, MAX };

/// A kind of module. What it does follows from what its columns hold; a row may combine several effects, and its first
/// level decides which. Values for white and blue stars are 0 where the normal ones hold.
struct LogicModuleData : LogicData {
  using ModuleSlotType = ::ModuleSlotType;
  using ModuleActivationType = ::ModuleActivationType;

  /// What a system's CustomStarType holds: 2 in white stars, 3 in blue ones.
  struct StarType {
    StarType(int type) : Type(type) {}
    StarType(const LogicSolarSystem* system) : Type(GetCustomStarType(system)) {}
    int Type;
  };

  ModuleSlotType SlotType{};
  ModuleActivationType ActivationType{};
  int AwardLevel = 0;
  bool DoNotAward = false, Hide = false, HideSelection = false;

  // Research and installation
  PerLevel<int> UnlockBlueprints, UnlockPrice, UnlockTime, BCCost;
  PerLevel<int> WhiteStarScore, BSScore;
  int InitialBlueprints = 0;

  // Activation
  PerLevel<int> ActivationFuelCost, ActivationDelay;
  PerLevel<int> EffectRadius, EffectRadiusWS, EffectRadiusBS;
  PerLevel<int> EffectDurationx10, EffectDurationx10WS, EffectDurationx10BS;  // tenths of a second
  int ActivationPrep = 0, ActivationPrepBS = 0;                               // seconds
  PerLevel<int> ActivationPrepWS;
  PerLevel<int> ActivationPrepTicksPerItemOnTeleportTargetPlanet;
  int AutoActivateHealth = 0;
  static inline int Cached_VengeanceActivateHealth = 0;  // the first of the file serves all

  // Where and when it may be used
  std::vector<int> AllowedStarTypes;  // none = everywhere
  int MinPublicRSLevel = 0;
  bool BSOnly = false;  // for combat ships only
  bool ReqEnemyShipsInSector = false, PreventUseOnWsJumpgate = false, DeactivateOnJump = false;
  bool StopCountdownOnDisable = false, DisableActivationDuringPrep = false, PreventShieldDuringActivation = false;

  // Trade
  PerLevel<int> ExtraTradeSlots, JobPayoutIncreasePercent, WaypointShipmentRewardBonus, SpeedIncreasePerShipment;
  PerLevel<int> TradeBurstShipmentsStart, TradeBurstShipmentBonus, TeleportShipments, TradeStationDeliverReward;
  bool SwapLoadWithOtherTransport = false, TeleportToTradeStation = false;

  // Mining
  PerLevel<int> MiningSpeedModifierPct, ExtraMineralStorage, HydroUploadPct, InstantHydrogenCollected;
  PerLevel<int> IncreaseSectorHydroPct, MaxNewAsteroids, HydroPerNewAsteroid;
  bool MineAllInSector = false;

  // Weapons
  PerLevel<int> BaseDPS, MaxDPS, AdditionalDPSPerTargetInRange, MaxTargets = 1;
  int MaxDPSTime = 0, MaxDPSTime_BS = 0;
  const LogicProjectileData* Projectile = nullptr;
  bool IsProjectileWeapon = false, FireOnAllInRange = false;
  PerLevel<int> AOEDamage, AOEDamage_WS, AOEDamage_BS;
  bool ApplyAOEDamageOnDestroy = false;

  // Shields and repairs
  PerLevel<int> ShieldStrength, MirrorDamagePct, DamageReductionPct, RepairHullPointsPerSecond;
  bool IsAreaShield = false, IsAOEOnlyShield = false;
  int ShieldRegenDelay = 0, TimeToFullyRegen = 0;  // above 0, the shield is passive
  PerLevel<std::vector<int>> SalvageHullPercent;   // normal, white star, blue star

  // Support
  PerLevel<int> FuelUseIncrease, UnityBoostPercent, TimeWarpFactor, SpeedIncrDuringActivation, MaxImpulse;
  PerLevel<int> RedStarLifeExtention;
  bool IsStealth = false, IsTaunt = false, IsEMP = false, IsSupress = false, IsBarrier = false, PullShips = false;
  bool IsTeleport = false, TeleportToRandomSector = false, TeleportToClosestCombat = false, JumpToSafety = false;

  // Drones
  int SpawnedShip = -1;
  PerLevel<int> SpawnLifetime, SpawnLifetime_WS, SpawnCapacity, DroneShipmentBonus;

  // How it shows
  std::string Icon, WeaponEffectType, WeaponFx, ClientActivationFx, ActivateFX, SustainedFX;
  bool ActivateFXStaysInPlace = false, ScaleEffectsWithZoom = false, ShowWSInfo = false, ShowBSInfo = false;

  void Load(const CsvRow& row) override;

  ModuleAim GetAim() const;
  static int GetCustomStarType(const LogicSolarSystem* system);  // 0 without a system
  int GetEffectRadius(int level, StarType star) const;
  int GetEffectDurationx10(int level, StarType star) const;
  int GetAOEDamage(int level, StarType star) const;
  int GetMaxDPSTime(StarType star) const;
  int GetSalvageHullPercent(int level, StarType star) const;
  int GetSimpleActivationPrepInSeconds(StarType star, int level) const;
  int GetSpawnLifetime(bool isWhiteStar, int level) const;
  bool IsAllowedOnStarType(int star) const;
};
