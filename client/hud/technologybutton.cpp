#include "client/hud/technologybutton.h"

#include "client/dialogs/modules/technology.h"
#include "client/hud/hud.h"
#include "client/player/queries.h"
#include "client/ui/pieces.h"
#include "logic/players/humanplayer.h"

N TechnologyButton::View() {
  N button = IconButton("icons/technology", "edge", [] { Toggle<TechnologyDialog>(); })
                 .name("technology")
                 .add(img("ring").tint("cyan").place({}).as(m_research));
  return stack(WithCount(m_count, std::move(button)).off().as(m_button));
}

/// It comes when the player has a name.
void TechnologyButton::OnUpdate() {
  const LogicHumanPlayer* const player = LocalPlayer();
  m_button.Show(player && CurrentSolarSystem() && player->NumberOfTimesNameHasChanged > 0);
  if (!m_button.Shown()) return;
  ShowProgress(player->TechManager);
  const int count = m_research.Shown() || TechnologyDialog::SeenAvailableUpgradeModulesThisSession
                        ? 0
                        : TechnologyDialog::GetNumUpgradeableModules(*player);
  SetCount(m_count, count);
}

void TechnologyButton::ShowProgress(const LogicTechManager& tech) const {
  const LogicModuleData* const module = tech.ModuleUnderResearch;
  const int seconds = module ? tech.Client_GetSecondsRemainingForResearch() : 0;
  m_research.Show(seconds > 0);
  if (seconds < 1) return;
  const int total = module->UnlockTime[tech.GetModuleUnlockLevel(module->m_dataIndex) + 1];
  m_research.SetFill(1 - Fraction(float(seconds), float(total)));
}
