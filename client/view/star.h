#pragma once

#include "client/view/staticobject.h"
#include "logic/world/star.h"

/// The star in the middle. That of a mission shows its end coming.
class ClientStar : public ClientStaticObject {
 public:
  ClientStar(StarScene& scene, const LogicStar& star);
  const LogicStar& Star;

  void Update() override;
  void Draw(Canvas& canvas, const Xf& toScreen) const override;
  /// 1 while time is modulated, else 0.
  void SetTargetTimeModulationFactor(float target) { m_targetTimeModulationFactor = target; }

  Status GetSelectionAreaDescription() override;
  void FillInfoItems(InfoRows& rows) const override;
  Rect GetUnscaledBounds() const override { return GetBoundsOf(2); }

  /// One of a kind's models for each system, always the same.
  static size_t ChooseModel(int64_t systemId, size_t count);

 private:
  GrowFactors GetBoundsGrowFactors() const override { return {1, 6}; }
  float GetSelectionCircleSize() const override;

  void UpdateSupernova();

  const Look* m_picture;
  float m_timeModulationFactor = 0, m_targetTimeModulationFactor = 0;
  float m_buildup = 0;  // towards the end
  bool m_playedSupernovaFx = false;
  Ref<Effect> m_timeModulationFx;
};

// Of the shown star
void SetCurrentStarTimeModulationTarget(float val);
/// Whether a red or white one ends so soon that everybody should know.
bool IsSupernovaImminent();
