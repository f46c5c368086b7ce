#pragma once

#include "client/ui/dialog.h"
#include "client/ui/layer.h"

/// Docked dialogs lie on one another, and each can be open without being seen. What covers this one, if anything does.
inline ModalDialogBase* FindDialogOver(const ModalDialogBase& dialog) {
  if (!UILayers::Instance || !IsLandscape()) return nullptr;
  const Widget layer = UILayers::Instance->GetDialogLayer().Root;
  if (dialog.Root.Get()->Parent != layer.Get()) return nullptr;
  for (size_t i = layer.ItemCount(); i-- > 0;)
    if (auto* const top = layer.Item(i).As<ModalDialogBase>(); top && !top->Closing)
      return top == &dialog ? nullptr : top;
  return nullptr;
}
