#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

/// Reads and writes records as JSON. A record lists its fields once, for both ways:
/// void Io(Json& j) { j("MusicEnabled", MusicEnabled), j("Zoom", Zoom); }
class Json {
 public:
  /// One line, with the keys in the order of the listing.
  template <class Record> static std::string Write(Record record) {
    Json json;
    record.Io(json);
    return json.Finish();
  }
  /// False when the text is no record: then nothing changes. A field that is missing or of another kind keeps its
  /// value, and what has no field is ignored.
  template <class Record> static bool Read(std::string_view text, Record& record) {
    Json json(text);
    if (!json.m_state) return false;
    record.Io(json);
    return true;
  }

  void operator()(std::string_view key, auto& field) {
    if (Enter(key)) Copy(field), Leave();
  }

 private:
  struct State;

  Json();
  explicit Json(std::string_view text);
  ~Json();
  std::string Finish() const;

  /// Goes into a field or an element. False when there is none to read.
  bool Enter(std::string_view key);
  bool Enter(size_t element);
  void Leave();
  /// The length of the array that is read, or `size` for the one that is written.
  size_t CountElements(size_t size);

  void Copy(bool& value);
  void Copy(int32_t& value);
  void Copy(int64_t& value);
  void Copy(float& value);
  void Copy(std::string& value);
  void Copy(auto& record) { record.Io(*this); }
  template <class T> void Copy(std::vector<T>& elements) {
    elements.resize(CountElements(elements.size()));
    for (size_t i = 0; i < elements.size(); ++i)
      if (Enter(i)) Copy(elements[i]), Leave();
  }

  std::unique_ptr<State> m_state;  // none: the text was no record
};
