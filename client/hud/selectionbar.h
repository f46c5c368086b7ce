#pragma once

#include "client/hud/actions/offers.h"

/// A button of the action bar: a picture, what it does, and what that costs.
class ActionButton : public Panel {
 public:
  N View() override;
  void Set(const Offer& offer, bool isInView);
  static constexpr float Height = 96;

 private:
  const Action* m_action = nullptr;
  Widget m_icon, m_caption, m_price, m_currency, m_amount;
};

/// The action bar: slides in when something is selected, and tells what it is and what can be done with it.
class RadialSelectionBar : public Panel {
 public:
  static inline Ref<RadialSelectionBar> Instance;

  N View() override;
  void OnAwake() override { Instance = this; }
  void OnUpdate() override;

  void OnSelectionChanged();
  void Run(const Action& action);
  void SetSelectedObjectName(std::string_view name) { m_name.SetText(name); }
  bool IsOpen() const { return m_isOpen; }
  Widget ButtonLeft() const { return m_left->Root; }
  Widget ButtonRight() const { return m_right->Root; }
  Widget ButtonBottom() const { return m_bottom->Root; }
  Widget DeselectButton;

 private:
  void ShowTexts(const std::vector<ClientObject*>& selected);
  void ShowLoad(const ClientObject& object);
  void ShowModules(const ClientObject* object) const;
  void SpaceModules(int count) const;
  void ShowOffers();
  void Slide();
  void SelectNeighbour(int step);
  void FollowDialog();

  static constexpr float TimeToOpen = 0.1f;

  Widget m_name, m_description, m_time, m_fill, m_load, m_loadAmount, m_next, m_previous, m_info, m_modules, m_buttons;
  Ref<ActionButton> m_left, m_right, m_bottom;
  Ref<ModalDialogBase> m_dialog;             // to which a button has led
  std::vector<Ref<ClientObject>> m_related;  // through which the arrows lead, from left to right
  Ref<ClientObject> m_keepsButtons;  // their room, though it may offer nothing: so the arrows stay under the thumb
  std::vector<int> m_shownIds;
  bool m_isOpen = false;
  Spring m_slide;  // how far it has come, in units
};
