#pragma once

#include <optional>

#include "client/tutorial/guides/helper.h"
#include "client/tutorial/section.h"

/// Leads a new player: each frame it asks what he has to do next, tells him, and marks what he has to touch. After the
/// steps come objectives, for which he has to ask. It ends itself with the last of them.
class ClientTutorialManager : public Panel {
 public:
  static inline Ref<ClientTutorialManager> Instance;

  /// The first that a new player sees: his planet, and the ships that arrive there. Then his star comes to life.
  void StartNewGameAnimation();

  /// What is marked now: nothing while the player waits.
  TutorialTarget GetTarget() const;

  N View() override;
  void OnAwake() override;
  void OnUpdate() override;
  void OnDestroy() override { ModalDialogBase::TutorialPanelHeight = 0; }  // the next account may have no tutorial

 private:
  static Routine LetShipsArrive();
  void UpdateStep();
  void ShowAction();
  void HoldRoom(bool isInDialog);
  ModalDialogBase* FindDialogToLeave();
  void MarkControl(const Widget& control) const;
  void MarkView(const ClientObject& view);
  Routine Uncover(Ref<const ClientObject> view);
  void MarkInWorld(const ClientObject* view);
  void WatchFight();
  static Routine Watch(Ref<const ClientCapitalShip> fighter);
  void Rest();
  void FocusOnHintObject() const;

  std::optional<LogicTutorialStepData> m_objective;
  std::unique_ptr<ClientTutorialHelper> m_helper;
  std::vector<Ref<ModalDialogBase>> m_dialogs;  // into which it has led, the last one last
  Ref<TutorialSection> m_section;
  bool m_wasOfUse = false;  // in the last frame
  Widget m_box, m_arrow, m_room;
  const LogicTutorialStepData* m_roomIsFor = nullptr;
  Ref<RunningRoutine> m_fight;  // that is being watched

  // The mark in the world
  Seat m_seat;
  Ref<Effect> m_frame, m_sector;
};
