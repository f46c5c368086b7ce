#pragma once

#include "client/view/fwd.h"
#include "engine/ui/panel.h"

/// A wedge of light from the edge of a docked dialog to the object in the star system that it is about.
class DialogHighlighter : public Panel {
 public:
  explicit DialogHighlighter(const ClientObject* objectToHighlight);

  N View() override;
  void OnUpdate() override;

 private:
  Ref<const ClientObject> m_object;
  float m_pulseTimer = 0;
};

/// In landscape, a dialog points at the object that it is about, or no longer.
void CreateHighlighter(const Widget& dialog, const ClientObject* objectToHighlight);
