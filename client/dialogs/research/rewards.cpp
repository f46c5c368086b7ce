#include "client/dialogs/research/rewards.h"

#include "client/dialogs/research/research.h"
#include "client/player/queries.h"
#include "client/ui/layer.h"
#include "client/ui/sounds.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/moduledata.h"

N ResearchAwardsDialog::View() {
  constexpr vec2 middle{0.5f, 0.5f};
  N picture = stack(img("rewards/XP", 480).place({middle, middle}).as(m_picture),
                    img("icons/module", 200).place({middle, middle}).off().as(m_moduleIcon));
  N balance = row(N().h(20).frame("frame/bar").as(m_fill).grow(), txt("", "number").align(1).w(120).as(m_quantity));
  N window = Window("TID_UI_REWARDS", gap(), picture.h(520), txt("", "head").fit(28).align(0.5f).as(m_caption),
                    txt("", "number").size(44).wrap().align(0.5f).as(m_amount), balance.gap(24).h(60).as(m_moduleArea),
                    gap(), txt("TID_UI_CONTINUE", "small").align(0.5f).pad(0, 12));
  if (m_coversResearch) window.place({});
  return window.each().on(Event::Click, [this](const Pointer&) { MoveToNextReward(); });
}

/// A bonus stands behind the amount, in gold.
static std::string AddBonus(const std::string& amount, int bonus) {
  return bonus < 1 ? amount : amount + " <color=#FFB800FF>(+ " + Amount(bonus) + ")</color>";
}

ResearchAwardsDialog::Award ResearchAwardsDialog::DescribeBlueprints(
    const LogicMessageArtifactRewards::Blueprints& blueprints) {
  const LogicModuleData& module = LogicDataTables::Instance->m_lstModuleData[size_t(blueprints.ModuleBlueprintsIdx)];
  const int old = blueprints.OldBlueprintsBalance, awarded = blueprints.BlueprintsAwarded,
            bonus = blueprints.BlueprintsBonuses;
  const std::string name = Loc(module.TID);
  return {.Look = "rewards/Module",
          .Caption =
              old != 0 ? "TID_RESEARCH_REWARDS_LABEL_MODULE_BLUEPRINTS" : "TID_RESEARCH_REWARDS_LABEL_MODULE_UNLOCKED",
          .Amount = bonus < 1 ? name + " (+ " + std::to_string(awarded) + ")"
                              : AddBonus(name + " + " + Amount(awarded), bonus),
          .Ink = "white",
          .Module = &module,
          .OldBalance = old,
          .Balance = std::min(old + awarded + bonus, *std::prev(module.UnlockBlueprints.end()))};
}

void ResearchAwardsDialog::InitResearchAwardsDialog(const LogicMessageArtifactRewards& rewards) {
  const auto add = [this](std::string_view look, std::string_view caption, int amount, int bonus,
                          std::string_view ink) {
    m_awards.push_back({.Look = std::string(look),
                        .Caption = std::string(caption),
                        .Amount = AddBonus("+ " + Amount(amount), bonus),
                        .Ink = std::string(ink)});
  };
  add("rewards/XP", "TID_RESEARCH_REWARDS_LABEL_XP", rewards.XP, rewards.XPBonus, "BluePreset_Light");
  if (rewards.Gold >= 1)
    add("rewards/Gold", "TID_RESEARCH_REWARDS_LABEL_CREDITS", rewards.Gold, rewards.GoldBonus, "YellowPreset_Light");
  if (rewards.Fuel >= 1)
    add("rewards/Fuel", "TID_RESEARCH_REWARDS_LABEL_FUEL", rewards.Fuel, rewards.FuelBonus, "PurplePreset_Light");
  for (const auto& blueprints : rewards.ModuleBlueprints)
    if (size_t(blueprints.ModuleBlueprintsIdx) < LogicDataTables::Instance->m_lstModuleData.size())
      m_awards.push_back(DescribeBlueprints(blueprints));
  m_moduleQuantity.TextField = m_quantity;
  MoveToNextReward();
}

void ResearchAwardsDialog::MoveToNextReward() {
  if (m_next == m_awards.size()) return OnCancelled();
  const Award& award = m_awards[m_next++];
  SFXManager::OnArtifactRewards();
  m_picture.SetLook(award.Look);
  m_picture.SetAge(0);
  m_caption.SetTextId(award.Caption);
  m_amount.SetText(award.Amount);
  m_amount.SetInk(FindColour(award.Ink));
  m_moduleIcon.Show(award.Module);
  m_moduleArea.SetAlpha(award.Module ? 1 : 0);
  if (award.Module) ShowModule(award);
}

void ResearchAwardsDialog::ShowModule(const Award& award) {
  const int next = LocalPlayer()->TechManager.GetModuleUnlockLevel(award.Module->m_dataIndex) + 1;
  const auto& levels = award.Module->UnlockBlueprints;
  m_nextLevelBlueprints = next < std::distance(levels.begin(), levels.end()) ? levels[next] : 0;
  m_moduleIcon.SetLook("modules/" + award.Module->Icon);
  m_fill.SetAlpha(m_nextLevelBlueprints > 0);
  m_moduleQuantity.Reset();
  m_moduleQuantity.SetTargetValue(award.OldBalance);
  m_moduleQuantity.SetTargetValue(award.Balance);
}

void ResearchAwardsDialog::OnUpdate() {
  m_moduleQuantity.Update();
  m_fill.SetFill(std::min(1.f, Fraction(float(m_moduleQuantity.GetCurrentValue()), float(m_nextLevelBlueprints))));
}

void ResearchAwardsDialog::HandleCancel() {
  if (ResearchDialog::Instance) ResearchDialog::Instance->SetContentsHidden(false);
}

void ShowResearchRewards(const LogicMessageArtifactRewards& rewards) {
  ResearchDialog* const research = ResearchDialog::Instance.Get();
  const bool isOpen = research && !research->Closing;
  if (isOpen) research->SetContentsHidden(true);
  auto* const dialog = isOpen ? Make<ResearchAwardsDialog>(research->Root, true)
                              : UILayers::Instance->GetBlockingLayer().AddObject<ResearchAwardsDialog>(false);
  dialog->InitResearchAwardsDialog(rewards);
}
