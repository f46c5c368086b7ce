#include "client/view/staticobject.h"

#include "client/view/scene.h"
#include "logic/core/datatables.h"
#include "logic/players/trade/transportitem.h"
#include "logic/world/staticobjectnamesdata.h"

ClientStaticObject::ClientStaticObject(StarScene& scene, LogicStaticObject& object) : ClientObject(scene, &object) {}

LogicStaticObject& ClientStaticObject::GetStaticObject() const { return static_cast<LogicStaticObject&>(*Object); }

std::string ClientStaticObject::GetObjectName() const {
  const LogicStaticObject& object = GetStaticObject();
  if (!object.m_customName.empty() || object.m_originalNameDataIdx == -1) return object.m_customName;
  return LogicDataTables::Instance->m_lstStaticObjectNamesData[object.m_originalNameDataIdx].m_name;
}

std::string ClientStaticObject::GetObjectName(const LogicStaticObject* object) {
  const auto* const view = ViewOf<ClientStaticObject>(object);
  return view ? view->GetObjectName() : "";
}

void ClientStaticObject::OnCrystalShipmentCountChanged() {
  m_hasCrystals = std::ranges::any_of(GetStaticObject().m_lstTradeJobs,
                                      [](const auto& job) { return job->IsPaidCrystalShipment(); });
}
