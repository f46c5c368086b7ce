#pragma once

#include "client/view/fwd.h"
#include "engine/ui/panel.h"

/// What an object has just brought. It rises over it, and fades.
class AwardIndicator : public Panel {
 public:
  enum Kinds { Credits, Hydrogen, Crystals, Relics, Shipments };
  AwardIndicator(const ClientObject& object, Kinds kind, std::string_view text)
      : m_object(&object), m_kind(kind), m_text(text) {}

  N View() override;
  void OnAwake() override;
  void OnUpdate() override;

 private:
  void UpdatePosition();

  const Ref<const ClientObject> m_object;
  const Kinds m_kind;
  const std::string m_text;
  float m_age = 0, m_rise = 0;  // seconds, pixels
};

// Each over the object that has brought it
void ShowBCAwardIndicator(const ClientObject& object, int totalAmount, int bonusAmount);
void ShowFuelAwardIndicator(const ClientObject& object, int amount);
void ShowCrystalAwardIndicator(const ClientObject& object, int amount);
void ShowRelicAwardIndicator(const ClientObject& object, int newRelics, int partialAmountPCt);
void ShowExtraShipmentAwardIndicator(const ClientObject& object, int amount);
