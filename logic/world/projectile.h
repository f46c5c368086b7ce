#pragma once

#include "logic/ships/travel/travelobject.h"
#include "logic/world/gameobject.h"

/// A rocket or drone on its way. It explodes where its way ends, when it is shot down or when its one target is gone.
class LogicProjectile : public LogicGameObject, public ITravelObject {
 public:
  explicit LogicProjectile(const LogicData* data = nullptr, bool withComponents = false);

  int m_projectileData = 0;  // index of its row
  int m_projectileLevel = 0;
  int m_health = 0;
  bool m_exploded = false;
  int DisableTimer = -1;  // ticks; at 0 it is still disabled
  int64_t m_allianceId = 0;
  int OwnerShipId = -1;
  int SingleTargetObjectID = -1;       // -1 = damages all around
  bool AdditionalWaypointSet = false;  // its owner has redirected it
  LogicSector* m_sector = nullptr;

  void Initialize(const LogicProjectileData& data, int level, int64_t ownerPlayerId);
  const LogicProjectileData& GetProjectileData() const;
  int GetMaxHealth() const;
  LogicWaypointTravelComponent* GetWaypointTravelComponent() const { return m_travelComponent; }

  void DisableFor(int seconds);
  int GetTicksDisabledFor() const { return LogicMath::Max(DisableTimer, 0); }
  bool IsValidProjectileTarget(const LogicCapitalShip& ship, int rangeSquared) const;
  int ApplyDamageToShips(int damage, int range);
  void DestroyProjectile(bool fullImpact);
  void UpdatePosition();
  void UpdateSector();

  int64_t GetAllianceId() const override { return m_allianceId; }
  bool IsDisabled() const override { return DisableTimer >= 0; }
  void OnSolarSystemLoaded() override;
  void Tick() override;
  int GetMaxFastForwardTime() const override;
  void FastForwardTime(int numSeconds) override;
  void OnReachedStaticObject(LogicStaticObject* p, bool isFinalDestination, uint8_t dockAngle,
                             bool isTeleport) override;
  int ApplyDamage(int amount, LogicGameObject* damageDealer, DamageType dmgType) override;
  void AddState(StateSink& s) const override;
  void Fields(SaveFields& f, struct LogicProjectileSaveDataT& data);

  int GetDepartTimeInTicks() const override { return 1; }
  int GetDockedObjectId() const override { return 0; }
  int GetTimeToTravelDistance(int distance, int finalDestinationObjectID) override;
  void OnStartedTravellingOnWarpLane() override {}

 private:
  void HitTargets(int damage, int range);

  LogicWaypointTravelComponent* m_travelComponent = nullptr;  // among its components
};
