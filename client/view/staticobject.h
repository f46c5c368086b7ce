#pragma once

#include "client/view/object.h"
#include "engine/draw/markup.h"
#include "logic/world/staticobject.h"

/// The view of what does not travel.
class ClientStaticObject : public ClientObject {
 public:
  ClientStaticObject(StarScene& scene, const LogicStaticObject& object) : ClientObject(scene, &object) {}
  const LogicStaticObject& GetStaticObject() const { return static_cast<const LogicStaticObject&>(*Object); }

  virtual std::string GetObjectName() const;
  /// Empty for an object without a view.
  static std::string GetObjectName(const LogicStaticObject* object);
  std::string GetSelectionAreaDisplayName() const override { return Escape(GetObjectName()); }

  /// While a building is placed: the circle in which nothing else may stand.
  void SetPlacementIndicatorVisible(bool placingBuilding) { m_isPlacing = placingBuilding; }
  virtual bool SupportsPlacementIndicators() const { return false; }

  void Update() override;

 private:
  bool m_isPlacing = false;
  Ref<Effect> m_placementIndicator, m_crystalShipmentFx;
};
