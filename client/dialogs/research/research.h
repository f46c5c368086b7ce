#pragma once

#include "client/ui/dialog.h"
#include "client/ui/popup.h"
#include "logic/world/components/researchcomponent.h"

/// A slot of a research station, and what its player can do with it.
struct ResearchSlot {
  enum States { None, Empty, ReadyToCollect, UnderResearch, Waiting };

  int StationId = -1, Index = -1;

  const LogicResearchComponent* GetStation() const;             // none when it is gone
  const LogicResearchComponent::ResearchItem* GetItem() const;  // none when there is no such slot
  States GetState() const;

  int GetRushPrice() const;
  void Rush() const;
  void Salvage() const;
  void Collect() const;
};

/// The artifacts of a research station: one after the other is researched, and gives what it holds.
class ResearchDialog : public Dialog<ResearchDialog> {
 public:
  void Show(const LogicSpaceBuilding& station);
  /// The rewards lie over it for as long as they are there.
  void SetContentsHidden(bool areHidden) const;
  void OnBackButtonPressed() override;

  N View() override;
  void OnUpdate() override;

  class ResearchItem* GetItem(int slot) const;

 private:
  void UpdateSalvageArtifactsButton() const;
  void OnSalvageArtifactsPressed() const;

  int m_stationId = -1;
  Widget m_contents, m_slots, m_salvage, m_salvageCredits, m_salvageHydrogen;
};

/// A slot in it, with what its artifact goes through.
class ResearchItem : public Panel {
 public:
  void SetSlot(const ResearchSlot& slot);
  /// The first thing that can be done with its artifact, once it has been pressed.
  Widget GetFirstAction() const;
  void PlaySalvage() { m_salvageTimer = SalvageAnimationDuration; }
  void PlayActivation();

  N View() override;
  void OnUpdate() override;

 private:
  void ShowArtifact(const LogicResearchComponent::ResearchItem& item) const;
  void OnItemClicked();

  static constexpr float SalvageAnimationDuration = 2;

  ResearchSlot m_slot;
  PopupToggle m_actions;
  float m_salvageTimer = 0;
  Widget m_free, m_shine, m_artifact, m_activation, m_shop, m_bonus, m_name, m_progress, m_time;
};

/// What can be done with the artifact of a slot, until that changes.
class ArtifactActionsPopup : public PopupBase {
 public:
  void SetSlot(const ResearchSlot& slot);
  Widget GetFirstButton() const { return m_buttons.Item(0); }

  N View() override;
  void OnUpdate() override;

 private:
  void AddButton(std::string_view text, std::string_view tint, void (ResearchSlot::*action)() const, N price);

  ResearchSlot m_slot;
  ResearchSlot::States m_initialState = ResearchSlot::None;
  Widget m_buttons;
};
