#pragma once

#include <utility>
#include <vector>

#include "client/view/fwd.h"
#include "engine/base/ref.h"

/// The views that the player has selected. The HUD hears of a change in the next frame.
class Selection {
 public:
  std::vector<ClientObject*> GetObjects() const;
  bool Contains(const ClientObject* obj) const;
  /// The selected one, when it is the only one.
  ClientObject* GetSingle() const;
  template <class View> View* GetSingle() const { return dynamic_cast<View*>(GetSingle()); }
  /// Selects this one alone, or nothing.
  void SetSingle(ClientObject* obj);
  void SetObjectSelected(ClientObject* obj, bool selected);
  void Clear();

  /// Whether it has changed since the last call.
  bool TakeChange() { return std::exchange(m_selectionDirty, false); }

 private:
  std::vector<Ref<ClientObject>> m_objects;
  bool m_selectionDirty = false;
};

/// Of the shown star.
Selection& Selected();
