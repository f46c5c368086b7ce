/*
 * Destroys its ship at the first update without Korvath in the sector.
 */
#include "logic/ships/ai/tutorialbattleship.h"

#include "logic/ships/capitalship.h"
#include "logic/world/sector.h"

void LogicTutorialBattleshipAIHandler::Update() {
  if (m_fleet.m_sector && !m_fleet.m_sector->HasKorvath()) m_fleet.DestroyFleet();
}
