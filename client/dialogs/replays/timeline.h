#pragma once

#include "engine/ui/panel.h"
#include "logic/commands/command.h"

/// The hours around now, with the player's orders and the moment that he looks at. It reaches from half a day back to a
/// day and a half ahead, and moves along when he looks beyond.
class TimeLine : public Panel {
 public:
  void ShowTime(float seconds);
  void ShowOrders(const std::vector<float>& times) { m_orderTimes = times; }

  N View() override;
  void OnUpdate() override;

 private:
  void PlaceMark(const Widget& mark, float time) const;

  float m_time = 0, m_start = 0;
  std::vector<float> m_orderTimes;
  Widget m_hours, m_now, m_shown, m_orders;
};

/// An order of the player that waits for its time, and how long that is from the moment he looks at.
class ScheduledOrderItem : public Panel {
 public:
  void Show(const CommandRef& order);
  std::function<void(int tick)> OnCancelled;

  N View() override;
  void OnUpdate() override;

 private:
  void OnCancelPressed();

  CommandRef m_order;
  bool m_isCancelled = false;
  Widget m_picture, m_title, m_description, m_time, m_done, m_refused, m_cancel;
};
