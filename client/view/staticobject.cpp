#include "client/view/staticobject.h"

#include "client/view/layers.h"
#include "client/view/scene.h"
#include "logic/core/datatables.h"
#include "logic/players/trade/transportitem.h"
#include "logic/world/staticobjectnamesdata.h"

std::string ClientStaticObject::GetObjectName() const {
  const LogicStaticObject& object = GetStaticObject();
  const auto& names = LogicDataTables::Instance->m_lstStaticObjectNamesData;
  const size_t index = size_t(object.m_originalNameDataIdx);
  return object.m_customName.empty() && index < names.size() ? names[index].m_name : object.m_customName;
}

std::string ClientStaticObject::GetObjectName(const LogicStaticObject* object) {
  const auto* const view = ViewOf<ClientStaticObject>(object);
  return view ? view->GetObjectName() : "";
}

void ClientStaticObject::Update() {
  const int radius = GetStaticObject().GetMinDistanceForBuildingPlacement();
  const bool hasCrystals = std::ranges::any_of(GetStaticObject().m_lstTradeJobs,
                                               [](const auto& job) { return job->IsPaidCrystalShipment(); });
  Scene.WorldEffects.Keep(m_placementIndicator, m_isPlacing && radius > 0, "PlacementIndicatorNotAllowed",
                          {&Root, Xf::At({}, float(radius) * WorldUnitsPerLogicUnit), Layers().PlanetOverlays});
  Scene.WorldEffects.Keep(m_crystalShipmentFx, hasCrystals, "CrystalShipmentFx",
                          {&ScaleRoot, {}, Layers().PlanetOverlays});
  ClientObject::Update();
}
