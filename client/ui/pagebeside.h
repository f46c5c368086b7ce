#pragma once

#include "base/clock.h"
#include "engine/base/spring.h"
#include "engine/ui/build.h"

/// A list, and a page on what was chosen in it, which slides in beside it.
class PageBeside {
 public:
  bool IsOpen = false;

  N View(N list, N page) { return stack(list.place({}).as(m_list), page.place({}).off().as(m_page)).clip(); }
  /// At once, so that it can be scrolled before it slides in.
  void Open() { IsOpen = true, m_page.Show(true); }
  void Update() {
    const float width = m_list.Get()->Parent->Size.x;
    const float x = m_slide.Step(IsOpen ? width : 0, 0.075f, Clock::The().Dt, 1);
    m_list.SetPlace({.Position = {-x, 0}});
    m_page.SetPlace({.Position = {width - x, 0}});
    m_list.Show(x < width || x == 0);
    m_page.Show(x > 0);
  }

 private:
  Widget m_list, m_page;
  Spring m_slide;
};
