#pragma once

#include "client/view/touch/placement.h"
#include "engine/ui/panel.h"

/// The player picks an object or a place, for an order or for a building. Its prompt tells what he is asked for, and
/// gives a way out.
class PickMode : public Panel {
 public:
  static inline Ref<PickMode> Instance;
  Widget CancelButton;

  enum PickObjectType { StaticObject, Fleet, Sector, WarpLane };
  using OnGameObjectPicked = std::function<bool(ClientObject&)>;  // false: he has to pick another
  using OnPickModeCancelled = std::function<void()>;
  void EnterPickGameObjectMode(std::string_view prompt, OnGameObjectPicked callback, PickObjectType objectType,
                               OnPickModeCancelled cbCancel = nullptr);
  bool IsPicking(PickObjectType type) const { return m_pick && m_pick->Type == type; }
  /// The player chooses where a building is to stand: EnterPlacementMode(kind, builder), or (building) to move it.
  void EnterPlacementMode(const auto&... building) {
    OnCancelPlacementButtonClicked();
    m_placement = std::make_unique<BuildingPlacement>(building...);
    ShowPlacement();
  }

  bool IsPlacingNew(const LogicSpaceBuildingData& kind) const { return m_placement && m_placement->IsForNew(kind); }
  bool IsInPlacementOrMovementMode() const { return m_pick || m_placement; }
  void OnTap(vec2 pixel);
  void OnCancelPlacementButtonClicked();

  N View() override;
  void OnAwake() override { Instance = this; }
  void OnUpdate() override;

 private:
  struct Pick {
    OnGameObjectPicked Callback;
    PickObjectType Type;
    OnPickModeCancelled Cancelled;
  };

  void CompletePickGameObjectMode(vec2 pixel);
  ClientObject* FindPick(vec2 pixel) const;
  void EndPick();
  void ShowPlacement();
  void Show(bool isShown) const;

  std::optional<Pick> m_pick;
  int m_numPicks = 0;  // tells whether an answer has led to another pick
  std::unique_ptr<BuildingPlacement> m_placement;
  Widget m_promptText;
};

/// A place, where a ship that he drags is to go, or the answer to a question.
bool IsPlayerChoosing();
