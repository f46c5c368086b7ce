#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

/// A number that nothing else bears: 16 bytes, the first three groups with their low bytes first.
struct Guid {
  std::array<uint8_t, 16> Bytes{};

  static Guid New();  // by the machine's own chance, so nothing that is simulated may depend on it
  static Guid FromText(std::string_view text);
  std::string ToText() const;  // 8-4-4-4-12 hexadecimal digits

  friend auto operator<=>(const Guid&, const Guid&) = default;
  void Io(auto& a) { a(Bytes); }
};
