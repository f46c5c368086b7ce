#include "engine/base/json.h"

#include <nlohmann/json.hpp>
#include <utility>

// Keys keep their order, and floats are written as short as they can be read back.
using Value = nlohmann::basic_json<nlohmann::ordered_map, std::vector, std::string, bool, int64_t, uint64_t, float>;

struct Json::State {
  Value Top;
  bool IsReading;
  std::vector<Value*> Path{&Top};  // from the whole text to the value that is read or written

  Value& Here() { return *Path.back(); }
};

Json::Json() : m_state(new State{Value::object(), false}) {}

Json::Json(std::string_view text) {
  Value top = Value::parse(text, nullptr, false);
  if (top.is_object()) m_state.reset(new State{std::move(top), true});
}

Json::~Json() = default;

std::string Json::Finish() const { return m_state->Top.dump(-1, ' ', false, Value::error_handler_t::replace); }

bool Json::Enter(std::string_view key) {
  Value& here = m_state->Here();
  if (m_state->IsReading) {
    const auto field = here.find(std::string(key));
    if (field == here.end()) return false;
    m_state->Path.push_back(&*field);
  } else {
    m_state->Path.push_back(&here[std::string(key)]);
  }
  return true;
}

bool Json::Enter(size_t element) {
  Value& here = m_state->Here();
  if (m_state->IsReading && !here.is_array()) return false;
  m_state->Path.push_back(&here[element]);
  return true;
}

void Json::Leave() { m_state->Path.pop_back(); }

size_t Json::CountElements(size_t size) {
  Value& here = m_state->Here();
  if (!m_state->IsReading) here = Value::array();
  else if (here.is_array()) return here.size();
  return size;
}

void Json::Copy(bool& value) {
  Value& here = m_state->Here();
  if (!m_state->IsReading) here = value;
  else if (here.is_boolean()) value = here.get<bool>();
}

template <class Number> static void CopyWhole(Value& here, bool isReading, Number& value) {
  if (!isReading) here = value;
  else if (here.is_number_unsigned() && std::in_range<Number>(here.get<uint64_t>())) value = here.get<Number>();
  else if (here.is_number_integer() && std::in_range<Number>(here.get<int64_t>())) value = here.get<Number>();
}
void Json::Copy(int32_t& value) { CopyWhole(m_state->Here(), m_state->IsReading, value); }
void Json::Copy(int64_t& value) { CopyWhole(m_state->Here(), m_state->IsReading, value); }

void Json::Copy(float& value) {
  Value& here = m_state->Here();
  if (!m_state->IsReading) here = value;
  else if (here.is_number()) value = here.get<float>();
}

void Json::Copy(std::string& value) {
  Value& here = m_state->Here();
  if (!m_state->IsReading) here = value;
  else if (here.is_string()) value = here.get<std::string>();
}
