#include "logic/commands/cargo/artifacts.h"

void LogicCommandFinishArtifactResearchNow::Io(Wire& a) {
  LogicPremiumCurrencyCostCommand::Io(a);
  a(m_researchStationId, m_slot);
}

void LogicCommandClaimResearchedArtifactRewards::Io(Wire& a) {
  LogicCommand::Io(a);
  a(m_researchStationId, m_slot);
}

void LogicCommandBuyArtifact::Io(Wire& a) {
  LogicPremiumCurrencyCostCommand::Io(a);
  a(m_artifactIdx);
}

void LogicCommandSalvageArtifact::Io(Wire& a) {
  LogicCommand::Io(a);
  a(m_researchStationId, m_slot);
}
