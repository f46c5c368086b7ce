#include "client/ui/lists.h"

#include "engine/base/spring.h"

N List(Ref<ScrollArea2>& list, float gap) { return Build(list, gap); }

/// The bar stands beside the list, in the margin of its window.
N ScrollArea2::View() {
  N rows = scroll(col().gap(m_gap).as(Container));
  m_view = Widget(rows.Get()).As<ScrollView>();
  return stack(std::move(rows), N().frame("frame/range").off().touchable(false).name("range").as(m_scrollbar));
}

void ScrollArea2::DeleteAllItems() {
  while (ItemCount() > 0) Destroy(Container.Item(0));
}

float ScrollArea2::DeleteFirstItem() {
  const Widget first = Container.Item(0);
  const float height = first.GetRect().Size().y;
  Destroy(first);
  return height;
}

bool ScrollArea2::IsItemVisible(int itemIndex) const {
  const Rect item = Container.Item(size_t(itemIndex)).GetRect(), own = Root.GetRect();
  return itemIndex < ItemCount() && item.lo.y < own.hi.y && item.hi.y > own.lo.y;
}

float ScrollArea2::GetMaxY() const { return Container.GetRect().Size().y - Root.GetRect().Size().y; }

void ScrollArea2::ScrollTo(float y, float timeToReach) {
  StopScrolling();
  m_view->WasTurned = false;
  if (m_glide) m_glide->Retire();
  if (timeToReach <= 0) m_view->SetPosition(y);
  else m_glide = Run(Glide(y, timeToReach));
}

void ScrollArea2::ScrollToItem(int itemIndex, float timeToReach, float margin) {
  if (itemIndex >= ItemCount()) return;
  ScrollTo(Container.GetRect().hi.y - Container.Item(size_t(itemIndex)).GetRect().hi.y + margin, timeToReach);
}

void ScrollArea2::ScrollToBottom(float timeToReach) {
  if (Root.Get()->IsActive() && GetMaxY() > 0) ScrollTo(GetMaxY(), timeToReach);
}

/// Ends after twice its time at the latest, or when the player takes the list.
Routine ScrollArea2::Glide(float y, float timeToReach) {
  co_await NextFrame{};
  const float target = std::min(y, std::max(0.f, GetMaxY()));
  Spring way{GetScrollPosY(), (target - GetScrollPosY()) / timeToReach};
  for (float elapsed = 0; elapsed <= 2 * timeToReach && way.Value != target; elapsed += Clock::The().Dt) {
    if (!IsGliding()) co_return;
    m_view->SetPosition(way.Step(target, timeToReach / 2, Clock::The().Dt, 1));
    co_await NextFrame{};
  }
  m_view->SetPosition(target);
}

/// The bar is as long as the share of the content that is in view.
void ScrollArea2::OnUpdate() {
  const Rect view = Root.GetRect(), content = Container.GetRect();
  const float height = view.Size().y, whole = content.Size().y;
  m_scrollbar.Show(whole > height);
  if (whole <= height) return;
  Place place{{1, 0}, {1, 1}};
  place.SetCorners({8, height * std::max(0.f, view.lo.y - content.lo.y) / whole},
                   {14, -height * std::max(0.f, content.hi.y - view.hi.y) / whole});
  m_scrollbar.SetPlace(place);
}

float ScrollArea2::GetUnitsScrolledOffBottom() const {
  return GetMaxY() > 0 ? Root.GetRect().lo.y - Container.GetRect().lo.y : 0;
}

GraduallyLoadingScrollList::GraduallyLoadingScrollList(int chunkSize, int maxItems, LoadMoreItemsCallback cb)
    : m_chunkSize(std::max(chunkSize, 1)), m_maxItems(maxItems), m_callback(std::move(cb)) {
  LoadNextChunkSize();
}

void GraduallyLoadingScrollList::LoadNextChunkSize() {
  if (m_maxLoaded >= m_maxItems) return;
  const int start = std::exchange(m_maxLoaded, std::min(m_maxLoaded + m_chunkSize, m_maxItems));
  m_callback(start, m_maxLoaded);
}

void GraduallyLoadingScrollList::Update(const ScrollArea2& ownerArea) {
  if (m_maxLoaded < m_maxItems && ownerArea.IsItemVisible(m_maxLoaded - 1)) LoadNextChunkSize();
}
