#pragma once

#include "logic/fwd.h"
#include "logic/world/gameobject.h"

/// Destroys the object that its ship is docked at, when it has been there long enough.
class LogicDestroyerComponent : public LogicComponent {
 public:
  explicit LogicDestroyerComponent(LogicGameObject& owner);

  int TicksRemainingForDestruction = -1;  // -1 = not counting

  void Tick() override { UpdateCountdown(1); }
  int GetMaxFastforwardTime() const override;
  void FastForwardTime(int numSeconds) override;
  void AddState(StateSink& s) const override;
  void Fields(SaveFields& f, struct LogicDestroyerComponentSaveDataT& data);

 private:
  void UpdateCountdown(int numTicks);
  void DestroyDockedObject();

  LogicCapitalShip& m_ownerShip;
};
