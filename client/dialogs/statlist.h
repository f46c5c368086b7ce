#pragma once

#include "client/ui/hints.h"
#include "client/ui/lists.h"
#include "client/view/info/inforows.h"

/// Shows what can be told of something, line by line. Hints lie over the dialog that holds the list.
inline void ShowStats(const Ref<ScrollArea2>& list, const InfoRows& rows, const Ref<InfoPopupWithDim>& hints = {}) {
  Sync<StatItem>(list->Container, rows.Items, [&](StatItem& item, const InfoDialogItem& line) {
    item.StatName.SetText(line.Label);
    item.StatValue.SetText(line.Value);
    if (hints) item.SetHintText(line.Popup);
    item.SetResourceIcon(line.ResourceIconIndex);
    item.PopupContainer = hints;
  });
}
