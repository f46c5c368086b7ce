#pragma once

#include "engine/ui/scroll.h"

/// Gives a list one row for each item. Rows are used again, so nothing flickers or loses its place.
template <class Row> void Sync(const Widget& list, const auto& items, auto fill) {
  while (list.ItemCount() > items.size()) Destroy(list.Item(list.ItemCount() - 1));
  size_t i = 0;
  for (const auto& item : items) {
    Row* const row = i < list.ItemCount() ? list.Item(i).template As<Row>() : Make<Row>(list);
    fill(*row, item);
    ++i;
  }
}

/// For a list that is made anew only when other things are in it.
bool KeysChanged(auto& shown, auto now) { return std::exchange(shown, now) != now; }

/// A scrolling list. A bar beside it tells which part of it is in view.
class ScrollArea2 : public Panel {
 public:
  explicit ScrollArea2(float gap = 8) : m_gap(gap) {}

  Widget Container;  // of the rows, in the order in which they show

  int ItemCount() const { return int(Container.ItemCount()); }
  void DeleteAllItems();
  float DeleteFirstItem();  // its height
  bool IsItemVisible(int itemIndex) const;

  // How far it has moved up, in units
  float GetScrollPosY() const { return m_view->GetPosition(); }
  float GetMaxY() const;  // negative when everything fits
  float GetUnitsScrolledOffBottom() const;
  bool IsDragging() const { return m_view->IsDragging; }
  /// It is on its way to where ScrollTo sent it, and the player has not taken it since.
  bool IsGliding() const { return m_glide && !IsDragging() && !m_view->WasTurned; }
  void StopScrolling() { m_view->Velocity = 0; }
  /// Makes up for rows that came or went above: nothing in view moves.
  void AdjustScrollPos(float dy) { m_view->Shift(dy); }
  void ScrollTo(float y, float timeToReach);
  void ScrollToItem(int itemIndex, float timeToReach, float margin = 0);
  void ScrollToBottom(float timeToReach);

  void SetMovement(ScrollView::Ends end) { m_view->End = end; }

  N View() override;
  void OnUpdate() override;

 private:
  Routine Glide(float y, float timeToReach);

  const float m_gap;
  Ref<ScrollView> m_view;
  Ref<RunningRoutine> m_glide;
  Widget m_scrollbar;
};

/// List(m_ships).h(510).grow()
N List(Ref<ScrollArea2>& list, float gap = 8);

/// Fills a long list piece by piece as the player scrolls.
class GraduallyLoadingScrollList {
 public:
  /// Makes the rows from `startIndex` up to, but without, `endIndex`.
  using LoadMoreItemsCallback = std::function<void(int startIndex, int endIndex)>;

  GraduallyLoadingScrollList(int chunkSize, int maxItems, LoadMoreItemsCallback cb);
  void Update(const ScrollArea2& ownerArea);  // every frame

 private:
  void LoadNextChunkSize();

  int m_chunkSize, m_maxItems, m_maxLoaded = 0;
  LoadMoreItemsCallback m_callback;
};
