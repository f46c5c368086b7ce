#include "logic/world/asteroidfield.h"

#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/state.h"
#include "logic/players/trade/transportitem.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/mining/miningcomponent.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/solarsystem.h"

LogicAsteroidField::LogicAsteroidField() { m_dockOffsetDistance = 250; }

void LogicAsteroidField::ConvertDeprecatedCapacityToFixedPoint() {
  SetIntegerHydrogenAmount(deprecated_MineralQuantityRemaining);
}

void LogicAsteroidField::AwardPartialMineralsToFleet(LogicMiningComponent& f, int partialAmount,
                                                     bool& mineralFieldDepleted) {
  const int room = f.GetTotalMineralCapacityFP() - f.CarriedHydrogenFP;
  const int amount = std::min({MineralQuantityRemainingFP, partialAmount, room});
  if (amount > 0) f.AddHydrogenFP(amount);
  MineralQuantityRemainingFP -=
      amount;  // a miner that carries too much makes the field grow; saves and peers count on it
  mineralFieldDepleted = MineralQuantityRemainingFP <= 0;
  if (mineralFieldDepleted) DestroyObject();
  else if (Listener) Listener->OnAsteroidFieldAmountChanged();
}

int LogicAsteroidField::GetMinDistanceForBuildingPlacement() const {
  return Globals().MinDistanceBetweenBuildingsAndAsteroids;
}

void LogicAsteroidField::OnSolarSystemLoaded() {
  LogicStaticObject::OnSolarSystemLoaded();
  if (LogicSector* sector = m_solarSystem->HexGrid.GetSectorAtPosition(m_position)) sector->AddAsteroidField(*this);
  else LogicCallbacks::Instance->debug_error("Asteroid field can't find its sector");
}

void LogicAsteroidField::DestroyObject() {
  if (LogicSector* sector = m_solarSystem->HexGrid.GetSectorAtPosition(m_position)) sector->RemoveAsteroidField(*this);
  LogicStaticObject::DestroyObject();
}

void LogicAsteroidField::AddState(StateSink& s) const {
  LogicStaticObject::AddState(s);
  s.Add(MineralQuantityRemainingFP, "astf_", ObjectID, "_mqr");
}

void LogicAsteroidField::Fields(SaveFields& f, LogicAsteroidFieldSaveDataT& data) {
  f.Table<LogicStaticObject>(*this, data.Baseclass);
  f(deprecated_MineralQuantityRemaining, data.DeprecatedMineralQuantityRemaining);
  f(MineralQuantityRemainingFP, data.FpMineralQuantityRemaining);
}
