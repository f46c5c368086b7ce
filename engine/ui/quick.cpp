#include "engine/ui/quick.h"

#include <charconv>

#include "engine/ui/field.h"
#include "engine/ui/stage.h"

static constexpr float c_letters = 24;

N Quick::View() {
  N screen = stack();
  m_open = {{screen.Get()}};
  return screen;
}

/// What this frame has not called goes.
void Quick::OnUpdate() { End(m_open[0]); }

void Quick::End(Box& box) {
  while (box.Node.ItemCount() > box.Used) Destroy(box.Node.Item(box.Used));
  box.Used = 0;
}

/// The next piece in the open box: that of the last frame, if it was of the same kind.
Widget Quick::Next(const char* kind, const std::function<N()>& make) {
  Box& box = m_open.back();
  if (Widget piece = box.Node.Item(box.Used); piece && piece.Get()->Name == kind) return ++box.Used, piece;
  while (box.Node.ItemCount() > box.Used) Destroy(box.Node.Item(box.Used));
  ++box.Used;
  return Add(box.Node, make().name(kind));
}

void Quick::Fill(const Widget& box, const std::function<void()>& fill) {
  m_open.push_back({box});
  fill();
  End(m_open.back());
  m_open.pop_back();
}

/// Pixels from the top left become units from there.
static Place ToPlace(vec2 at, vec2 size) {
  const float units = 1 / Stage::The().PixelsPerUnit;
  return {{0, 1}, {0, 1}, {0, 1}, vec2{at.x, -at.y} * units, size * units};
}

static N MakeText() { return txt(" ").ink("white"); }

/// The letters keep their pixels when the window has another size.
static void Write(const Widget& label, std::string_view text, Trust trust) {
  Node& node = *label.Get();
  const float size = c_letters / Stage::The().PixelsPerUnit;
  if (std::exchange(node.TextStyle.size, size) != size) node.Touch();
  label.SetText(text, trust);
}

/// No wider than it must be: presses beside it are for what lies below.
static N Narrow(N control) { return wrap(std::move(control)); }

void Quick::Label(vec2 at, vec2 size, std::string_view text) {
  const Widget label = Next("label", [] { return MakeText().wrap(); });
  label.SetPlace(ToPlace(at, size));
  Write(label, text, Trust::None);
}

void Quick::Area(vec2 at, vec2 size, const std::function<void()>& fill) {
  const Widget area = Next("area", [] { return scroll(col().gap(8)).solid(false); });
  area.SetPlace(ToPlace(at, size));
  Fill(area.Item(0), fill);
}

void Quick::Row(const std::function<void()>& fill) {
  Fill(Next("row", [] { return row().gap(8); }), fill);
}

void Quick::Lines(const std::function<void()>& fill) {
  Fill(Next("lines", [] { return wrap().gap(8); }), fill);
}

void Quick::Text(std::string_view text, Trust trust) {
  Write(Next("text", [] { return Narrow(MakeText().wrap().pad(8, 2).frame("frame/dim")); }).Item(0), text, trust);
}

bool Quick::Button(std::string_view text, Trust trust) {
  const Widget button = Next("button", [this] {
                          N face = MakeText().pad(12, 12).frame("frame/button");
                          Node* const self = face.Get();
                          return Narrow(btn([this, self] { m_pressed = self; }, std::move(face)).each());
                        }).Item(0);
  Write(button, text, trust);
  const bool isPressed = m_pressed && m_pressed == button;
  if (isPressed) m_pressed = nullptr;
  return isPressed;
}

/// The next field, and whether somebody has typed there.
std::pair<Field*, bool> Quick::NextField() {
  const Widget node = Next("field", [this] {
    N typed = field(1000).w(300).grow();
    Node* const self = typed.Get();
    return typed.on(Event::Change, [this, self](const Pointer&) { m_edited = self; });
  });
  const bool isEdited = m_edited && m_edited == node;
  if (isEdited) m_edited = nullptr;
  return {node.As<Field>(), isEdited};
}

void Quick::Edit(std::string& text) {
  const auto [field, isEdited] = NextField();
  if (isEdited) text = field->GetText();
  else if (field->GetText() != text) field->SetText(text);
}

void Quick::Edit(int& number) {
  const auto [field, isEdited] = NextField();
  const std::string shown = std::to_string(number), &text = field->GetText();
  if (isEdited || Stage::The().Selected == field->Root) {
    const char* const end = text.data() + text.size();
    int typed = 0;
    const auto [last, error] = std::from_chars(text.data(), end, typed);
    if (error == std::errc() && last == end) number = typed;
  } else if (text != shown) {
    field->SetText(shown);
  }
}
