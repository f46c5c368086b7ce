#include "client/dialogs/research/research.h"

#include "client/dialogs/research/rewards.h"
#include "client/dialogs/research/shop.h"
#include "logic/core/datatables.h"
#include "logic/missions/artifactdata.h"
#include "tests/screens/shown/home.h"

/// One artifact is ready, one under research, one waits.
static LogicSpaceBuilding& FillResearchStation(const ShownHome& home) {
  LogicSpaceBuilding& station = home.FindBuilding("ResearchStation");
  auto& research = *station.GetLogicComponent<LogicResearchComponent>();
  for (const int row : {4, 8, 12}) {
    LogicTransportItem artifact;
    artifact.Artifact = &LogicDataTables::Instance->m_lstArtifactData[size_t(row)];
    artifact.ArtifactYieldBonus = row == 8 ? 25 : 0;
    research.AddResearchItem(artifact);
  }
  research.OnItemResearched(*research.GetItemUnderResearch());
  research.GetItemUnderResearch()->ticksLeft /= 3;
  return station;
}
static const Screen s_research{"research", [](Widget at) {
                                 const auto* const home = Make<ShownHome>(at);
                                 Make<ResearchDialog>(at)->Show(FillResearchStation(*home));
                               }};
static const Screen s_artifact{"research-artifact", [](Widget at) {
                                 const auto* const home = Make<ShownHome>(at);
                                 const LogicSpaceBuilding& station = FillResearchStation(*home);
                                 Make<ArtifactActionsPopup>(at)->SetSlot({station.ObjectID, 1});
                               }};
static const Screen s_artifactShop{"research-shop", [](Widget at) {
                                     Make<ShownHome>(at);
                                     Make<BuyArtifactDialog>(at);
                                   }};
static const Screen s_rewards{"research-rewards", [](Widget at) {
                                Make<ShownHome>(at);
                                LogicMessageArtifactRewards rewards;
                                rewards.ModuleBlueprints.push_back({0, 2, 4, 1});
                                auto* const dialog = Make<ResearchAwardsDialog>(at, false);
                                dialog->InitResearchAwardsDialog(rewards);
                                dialog->Root.Tell(Event::Click);
                              }};
