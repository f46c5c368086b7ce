#include "client/ui/tabs.h"

#include "client/ui/layer.h"
#include "client/ui/sounds.h"

static const Input s_on("on");

TabContainer::TabContainer(std::vector<std::string> titles, std::vector<N> pages)
    : m_titles(std::move(titles)), m_pages(std::move(pages)) {}

N TabContainer::View() {
  N heads = row().gap(8), pages = stack();
  for (const std::string& title : m_titles) {
    const int index = int(Tabs.size());
    N face = row(gap(), txt(title, "strong").fit(28), gap()).pad(12, 20).frame("frame/tab").w(0).grow();
    face.as(Tabs.emplace_back()).on(Event::Click, [this, index](const Pointer&) { OnTabClicked(index, true); });
    heads.add(std::move(face));
  }
  for (N& page : m_pages) pages.add(page.as(Pages.emplace_back()));
  return col(std::move(heads), pages.grow()).gap(16);
}

void TabContainer::OnTabClicked(int tabIndex, bool playSound) {
  const bool isChanged = std::exchange(CurrentTab, tabIndex) != tabIndex;
  if (playSound && isChanged) SFXManager::OnTabClicked();
  for (int i = 0; i < int(Pages.size()); ++i) {
    const bool isCurrent = i == tabIndex;
    Tabs[size_t(i)].Set(s_on, isCurrent);
    Tabs[size_t(i)].SetAlpha(isCurrent ? 1 : 0.6f);
    if (KeepsHiddenPages) Pages[size_t(i)].SetAlpha(isCurrent);
    else Pages[size_t(i)].Show(isCurrent);
  }
  if (UILayers::Instance) UILayers::Instance->CloseAllPopups();
  if (PageClickedCallback) PageClickedCallback(CurrentTab, isChanged);
}
