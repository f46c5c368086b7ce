#include "client/ui/pieces.h"

#include "base/clock.h"
#include "logic/core/text.h"

std::string InkAmounts(std::string text) {
  int number = 0;
  for (const ResourceLook& look : c_resources)
    text = ReplaceColorBlock(text, FindColour(look.Ink), Text("<c", ++number, ">"));
  return text;
}

N Button(std::string_view text, std::string_view tint, std::function<void()> click) {
  return Button("", text, tint, std::move(click));
}

N Button(std::string_view icon, std::string_view text, std::string_view tint, std::function<void()> click) {
  N face = row(gap()).gap(12).h(88).pad(20, 0);
  if (!icon.empty()) face.add(img(icon, 44).tint("snow"));
  face.add(txt(text, "strong").fit(28)).add(gap());
  return btn(std::move(click), std::move(face)).frame("frame/button").tint(tint);
}

void SetButtonText(const Widget& button, std::string_view text) {
  button.Item(button.ItemCount() - 2).SetTextId(text);  // between the gaps
}

N IconButton(std::string_view icon, std::string_view tint, std::function<void()> click) {
  return btn(std::move(click), stack(img(icon, 48).tint("snow")).pad(20)).frame("frame/button").tint(tint);
}

N StepButton(std::string_view icon, std::function<void()> click) {
  return IconButton(icon, "edge", std::move(click)).each();
}

N Count(Widget& count) {
  return txt("", "number").size(28).pad(10, 2).frame("frame/count").touchable(false).off().as(count);
}

N WithCount(Widget& count, N control) {
  constexpr vec2 corner{1, 1};
  return control.add(Count(count).place({corner, corner, corner, {10, 10}, {}}));
}

/// It fades in with the frames.
void SetCount(const Widget& count, int number) {
  if (!count) return;
  constexpr float fadeInSpeed = 5;
  count.SetAlpha(count.Shown() ? std::min(1.f, count.Get()->Alpha + Clock::The().Dt * fadeInSpeed) : 0);
  count.Show(number > 0);
  count.SetText(number == 1 ? "!" : std::to_string(number));
}

N Heading(std::string_view text) { return txt(text, "head").fit(28); }
N Heading(std::string_view text, Widget& right) {
  return row(Heading(text).grow(), txt("", "small").as(right)).gap(16);
}

N IconText(std::string_view icon, Widget& text) { return row(img(icon, 40), txt("", "number").as(text)).gap(12); }

N Bar(Widget& bar) { return N().h(20).frame("frame/bar").as(bar); }

N LinkText(Widget& text) {
  return txt().wrap().as(text).on(Event::Click, [](const Pointer& pointer) {
    if (FollowLink) FollowLink(pointer.Link);
  });
}
