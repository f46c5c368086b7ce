#include "client/view/touch/selection.h"

#include <algorithm>

#include "client/ui/layer.h"
#include "client/view/object.h"

std::vector<ClientObject*> Selection::GetObjects() const {
  std::vector<ClientObject*> objects;
  for (const Ref<ClientObject>& object : m_objects)
    if (object) objects.push_back(object.Get());
  return objects;
}

bool Selection::Contains(const ClientObject* obj) const {
  return std::ranges::any_of(m_objects, [obj](const auto& object) { return object && object.Get() == obj; });
}

ClientObject* Selection::GetSingle() const {
  const std::vector<ClientObject*> objects = GetObjects();
  return objects.size() == 1 ? objects[0] : nullptr;
}

void Selection::SetSingle(ClientObject* obj) {
  Clear();
  SetObjectSelected(obj, true);
}

void Selection::SetObjectSelected(ClientObject* obj, bool selected) {
  if (!obj) return;
  UILayers::Instance->CloseAllPopups(false);
  m_selectionDirty = true;
  std::erase_if(m_objects, [obj](const auto& object) { return !object || object.Get() == obj; });
  if (selected) m_objects.emplace_back(obj);
  obj->SetSelected(selected);
}

void Selection::Clear() {
  if (!m_objects.empty()) m_selectionDirty = true;
  for (ClientObject* object : GetObjects()) object->SetSelected(false);
  m_objects.clear();
}

Selection& Selected() {
  static Selection s_selection;
  return s_selection;
}
