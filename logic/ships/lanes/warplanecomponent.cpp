/*
 * Runs down the ticks of a lane end, one by one or a whole jump at once, with -1 as the idle
 * value, and hands link and ticks to the state and the save.
 */
#include "logic/ships/lanes/warplanecomponent.h"

#include "logic/core/state.h"
#include "logic/core/time.h"
#include "logic/savedata/savefields.h"

void LogicWarpLaneComponent::Tick() { CountDown(m_activationTicksRemaining, 1, -1); }

void LogicWarpLaneComponent::FastForwardTime(int numSeconds) {
  CountDown(m_activationTicksRemaining, numSeconds * LogicTime::TicksPerSecond, -1);
}

void LogicWarpLaneComponent::AddState(StateSink& s) const {
  s.Add(m_linkedObjectId, "WLC_LID_", m_owner.ObjectID);
  s.Add(m_activationTicksRemaining, "WLC_ATR_", m_owner.ObjectID);
}

void LogicWarpLaneComponent::Fields(SaveFields& f, LogicWarpLaneComponentSaveDataT& data) {
  f(m_linkedObjectId, data.LinkedObjectId);
  f(m_activationTicksRemaining, data.ActivationTicksRemaining);
}
