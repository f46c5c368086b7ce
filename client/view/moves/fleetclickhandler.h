#pragma once

#include "client/view/moves/movehelper.h"
#include "client/view/moves/moveinfopopup.h"
#include "client/view/touch/draghandler.h"

/// A ship that the player drags somewhere; all selected ones go along. On the way it shows how they would get to what
/// lies under the finger, and what that takes. Where the player lets go, there they go.
class FleetClickHandler : public IClientObjectDragHandler {
 public:
  explicit FleetClickHandler(ClientCapitalShip& fleet) : m_fleet(fleet) {}
  ~FleetClickHandler() override;

  void OnInitializePotentialDrag(Pointer& pointer) override;
  void OnDrag(Pointer& pointer) override;
  void OnEndDrag(Pointer& pointer) override;

  bool IsDragging() const;
  LogicStaticObject* GetTarget() const;                          // under the finger
  vec2 GetNextWaypointPos() const { return m_nextWaypointPos; }  // where the way ends

  void Update();
  void Draw(Canvas& canvas, const Xf& toScreen) const;

 private:
  struct Course {
    Ref<ClientCapitalShip> Ship;
    ShipMoveHelper2::Leg Leg;
  };
  std::vector<Course> FindCourses(const LogicStaticObject& target) const;
  const LogicStaticObject* FindTarget() const;
  void ShowInfo(const LogicStaticObject* target);
  void HideInfo();

  ClientCapitalShip& m_fleet;
  bool m_dragging = false;
  vec2 m_dragStart, m_pixel;      // where the finger came down, and where it is
  int m_targetId = -1;            // what lies there
  std::vector<Course> m_courses;  // the ways to it, its own first
  vec2 m_nextWaypointPos;
  Ref<MoveInfoPopup> m_popup;
};
