#pragma once

#include "client/ui/motion.h"
#include "engine/ui/panel.h"
#include "logic/fwd.h"

/// A module of the selected ship: what it is doing, and a press activates it. Under a finger or the mouse
/// it shows its name, and while it is held down also what it reaches.
class ModuleButton2 : public Panel {
 public:
  static constexpr float Size = 112, Height = Size + 32;  // with what stands below

  void SetModule(const LogicModule& module);

  N View() override;
  void OnUpdate() override;

 private:
  void ShowState(const LogicModule& module) const;
  void ShowPrice(const LogicModule& module) const;
  void PlaceName();
  void ShowReach(bool isShown) const;
  void OnButtonClicked();
  bool Use() const;

  int m_shipId = -1;
  bool m_wasRefused = false;
  const LogicModuleData* m_data = nullptr;
  Widget m_icon, m_ring, m_level, m_counter, m_below, m_price, m_priceArea, m_time, m_charge, m_name;
  ShowAndHideByScaling m_nameSize{0.05f};
};
