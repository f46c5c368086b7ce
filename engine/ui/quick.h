#pragma once

#include "engine/ui/panel.h"

class Field;

/// Controls for developer tools, called in every frame: what is not called any more is gone. Places and sizes are in
/// pixels, from the top left of the screen.
///   quick.Area({x, y}, {300, 400}, [&] { if (quick.Button("Generate")) Generate(); quick.Edit(m_name); });
class Quick : public Panel {
 public:
  void Label(vec2 at, vec2 size, std::string_view text);
  /// Shows one below the other what `fill` calls. What does not fit scrolls.
  void Area(vec2 at, vec2 size, const std::function<void()>& fill);
  void Row(const std::function<void()>& fill);    // side by side
  void Lines(const std::function<void()>& fill);  // the same, in lines that break
  void Text(std::string_view text, Trust trust = Trust::None);
  bool Button(std::string_view text, Trust trust = Trust::None);  // whether it was pressed
  void Edit(std::string& text);
  void Edit(int& number);  // what is none changes nothing

  N View() override;
  void OnUpdate() override;

 private:
  /// A box that is filled anew in every frame.
  struct Box {
    Widget Node;
    size_t Used = 0;
  };
  Widget Next(const char* kind, const std::function<N()>& make);
  std::pair<Field*, bool> NextField();
  void Fill(const Widget& box, const std::function<void()>& fill);
  void End(Box& box);

  std::vector<Box> m_open;  // the innermost last
  Widget m_pressed, m_edited;
};
