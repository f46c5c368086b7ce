#pragma once

#include "client/view/fwd.h"
#include "client/view/units.h"
#include "engine/base/spring.h"
#include "engine/draw/effects.h"
#include "logic/world/gameobject.h"
#include "logic/world/gameobjectlistener.h"

/// What the action bar tells of the selected object. Without a countdown, the seconds are -1.
struct Status {
  std::string Text;
  int Seconds = -1;
  float Fill = 0;
};

/// The view of one object of the shown star system. It stands in the object's listener slot, the only way from the
/// simulation to the picture. Each frame it works out its place, its flags and its numbers, and draws its look; it
/// never changes what is simulated.
class ClientObject : public Tracked, public ILogicGameObjectListener {
 public:
  /// Without an object: a sector's.
  ClientObject(StarScene& scene, const LogicGameObject* object);
  ~ClientObject() override;

  StarScene& Scene;
  const LogicGameObject* const Object;
  bool IsSelectable = true;         // by a tap
  bool m_forceJumpOutAnim = false;  // it leaves through a jump, not in an explosion

  // Where it is, in world units. Effects hang on these.
  Seat Root;       // moves, in its true size
  Seat ScaleRoot;  // moves, and grows as the view does with the zoom
  vec2 GetWorldPosition() const { return Root.at.at; }
  vec2 DrawnAt;  // in pixels, in the last picture

  bool IsOwn() const;  // the local player's

  // Each frame
  virtual void Update();
  virtual void DrawPaths(Canvas& /*canvas*/, const Xf& /*toScreen*/) const {}  // what leads far away from it
  virtual void Draw(Canvas& canvas, const Xf& toScreen) const = 0;

  // Selection
  bool IsSelected() const { return m_selected; }
  void SetSelected(bool selected);
  void StartSelectionAnimation();
  void EndSelectionAnimation() { m_pop = {1}; }
  /// Of an order that the player has given.
  void ShowAsTarget();
  virtual bool ShowDefaultSelectIndicatorEffect() const { return true; }
  virtual void OnSelectionChanged() {}
  virtual bool CanBeMultiSelected() const { return false; }
  virtual std::string GetSelectionAreaDisplayName() const { return ""; }
  virtual Status GetSelectionAreaDescription() { return {}; }
  virtual void FillInfoItems(InfoRows& /*rows*/) const {}  // what its information tells

  // Taps
  virtual int GetSelectionPriority() const { return 100; }
  virtual vec2 GetSelectionPosition() const { return GetWorldPosition(); }
  virtual vec2 GetBeamOriginPosition() const { return GetSelectionPosition(); }      // where its shots begin
  virtual vec2 GetTargetedByBeamPosition() const { return GetSelectionPosition(); }  // and where those of others end
  virtual Rect GetUnscaledBounds() const;
  Rect GetCurrentScaledBounds() const;
  Rect GetScaledBounds(float normalizedZoom) const;  // from farther away, things show larger
  bool BoundsContainsWorldPos(vec2 point) const { return GetCurrentScaledBounds().Contains(point); }
  /// True when it has done something.
  virtual bool ApplyRightClickAction(vec2 /*pixel*/) { return false; }
  virtual IClientObjectDragHandler* GetDragHandler() { return nullptr; }

  /// Plays a look once at its place, in world units: a blast is as large as what it reaches.
  void PlayEffect(const std::string& look) override;
  /// Where it is now, and as large as it shows: for what happens to itself, even to its end.
  Anchor GetSpot() const;
  void OnNewShipProduced() override;
  void BCAwarded(int64_t playerId, int amount, int bonusAmount) override;
  void CrystalsRewarded(int64_t playerId, int amount) override;
  void FuelAwarded(int64_t playerId, int amount, bool showForAllPlayers) override;
  void HydrogenAwardedTowardsRelic(int newRelics, int percentTowardNextRelic) override;
  void ShipmentsAutoPickedUp(int64_t playerId, int amount) override;
  void OnJumpedIntoNewSystem(bool playLongEffect) override;
  void OnShipmentsTeleportedFromThisOutpost() override;
  void ForceJumpOutAnimationOnDestroy() override { m_forceJumpOutAnim = true; }

 protected:
  struct GrowFactors {
    float Near, Far;
  };
  virtual GrowFactors GetBoundsGrowFactors() const { return {1, 2}; }  // of what a tap hits
  virtual float GetSelectionScaleFactor() const { return 1; }          // how much it pops
  virtual float GetSelectionCircleSize() const { return 1; }
  /// 1, but for a moment after it was selected.
  float GetPop() const { return m_pop.Value; }
  /// Its age and its seed, so that two of a kind differ.
  LookArgs GetLookArgs(Colour tint = {}) const;
  /// Lets a picture whose edges move slowly, at most so many world units a second, stand still until one could see it
  /// move: so what lies about it is seldom drawn anew.
  void MoveInSteps(LookArgs& args, float speed, const Xf& toScreen) const;
  /// A square of this width about it, as large as it shows.
  Rect GetBoundsOf(float width) const;
  /// Pictures are lit from the left: so many degrees turn that side to the star.
  float GetTurnToStar() const;

 private:
  bool m_selected = false;
  Spring m_pop{1};
  Spring m_ringSpeed;
  float m_ringAngle = 0;
  Ref<Effect> m_selectionIndicator;
};

/// The view of an object, if it has one of that kind.
template <class View> View* ViewOf(const auto* object) {
  return object ? dynamic_cast<View*>(object->Listener) : nullptr;
}

/// Calls `visit` with the view as what it is: one of these kinds, or none.
template <class... Views> void VisitView(const ClientObject& object, auto visit) {
  const auto visitAs = [&](const auto* view) {
    if (view) visit(*view);
    return view != nullptr;
  };
  (visitAs(dynamic_cast<const Views*>(&object)) || ...);
}

/// Of a bar: four colours, from dying to whole. A whole one is paler, for then all is well.
Colour GetHealthColour(float share);
