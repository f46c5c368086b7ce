#include "logic/commands/jumps/stargate.h"

void LogicCommandActivateStargate::Io(Wire& a) {
  LogicFuelCostCommand::Io(a);
  int version = 2;
  a(version, m_follow, m_targetSolarSystemId, m_isBSGoingToRedStar, m_isBSReturningFromRedStar, m_numBattleships,
    m_stargate, m_ships, m_isBSGoingToWhiteStar, m_isOtherGoingToWhiteStar, m_isBSReturningFromWhiteStar,
    m_isOtherReturningFromWhiteStar);
  if (version >= 1) {
    bool goingToRedStar = m_isBSGoingToRedStar;
    a(m_numTransports, goingToRedStar);
    if (a.IsReading()) m_goingToRS = goingToRedStar;
  }
  if (version >= 2) a(m_sourceSolarSystemId);
}
