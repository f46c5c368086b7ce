#pragma once

#include "client/player/spendbutton.h"
#include "client/ui/controls.h"
#include "client/ui/dialog.h"
#include "logic/commands/jumps/stargate.h"

/// The jump of ships that are docked at one gate, to where it leads. None when it leads nowhere.
std::shared_ptr<LogicCommandActivateStargate> MakeJump(const std::vector<LogicCapitalShip*>& ships);

/// Asks before a ship jumps: whether those beside it come along, and whether the player wants to see them arrive.
class JumpDialog : public Dialog<JumpDialog> {
 public:
  void Show(const LogicCapitalShip& ship);
  Widget GetJumpButton() const { return m_jump->Root; }

  N View() override;
  void OnUpdate() override;  // it only fades, and does not give way

 protected:
  bool IsFloatingDialog() const override { return false; }

 private:
  static std::string DescribeLimits(const LogicCapitalShip& ship);
  std::vector<LogicCapitalShip*> GetAllJumpingShips() const;
  bool CheckValidity();
  std::string_view GetJumpWarning() const;
  void DoJumpNow();

  int m_shipId = -1;
  std::vector<int> m_agreedShips;  // others may dock while he is asked
  Widget m_prompt, m_limits, m_jumpAllArea;
  Ref<Checkbox> m_jumpAll, m_follow;
  Ref<SpendButton> m_jump;
};
