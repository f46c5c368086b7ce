#pragma once

#include "client/ui/dialog.h"
#include "client/ui/motion.h"
#include "net/messages/answers/account.h"

/// What a researched artifact has given, one after the other. A press goes on.
class ResearchAwardsDialog : public ModalDialogBase {
 public:
  /// Over the open research, or alone.
  explicit ResearchAwardsDialog(bool coversResearch) : m_coversResearch(coversResearch) {}
  void InitResearchAwardsDialog(const LogicMessageArtifactRewards& rewards);

  N View() override;
  void OnUpdate() override;

 protected:
  bool IsFloatingDialog() const override { return false; }
  void HandleCancel() override;

 private:
  struct Award {
    std::string Look, Caption, Amount, Ink;
    const LogicModuleData* Module = nullptr;  // with its blueprints, before and after
    int OldBalance = 0, Balance = 0;
  };
  static Award DescribeBlueprints(const LogicMessageArtifactRewards::Blueprints& blueprints);
  void MoveToNextReward();
  void ShowModule(const Award& award);

  const bool m_coversResearch;
  std::vector<Award> m_awards;
  size_t m_next = 0;
  int m_nextLevelBlueprints = 0;  // 0: there is no higher level
  NumberDisplayAnimator m_moduleQuantity;
  Widget m_picture, m_moduleIcon, m_caption, m_amount, m_moduleArea, m_quantity, m_fill;
};

/// They lie over the research, if that is open.
void ShowResearchRewards(const LogicMessageArtifactRewards& rewards);
