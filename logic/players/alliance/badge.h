#pragma once

#include <cstdint>

#include "logic/fwd.h"

/// An alliance's badge: a symbol, a border and their colours, as indices of badge rows.
struct LogicBadge {
  uint8_t SymbolIdx = 0, BorderIdx = 0, Color1Idx = 0, Color2Idx = 0;

  static constexpr LogicBadge GetDefaultBadge() { return {0, 1, 0, 6}; }
  /// A badge that cannot be becomes the default one, and gives false.
  bool Validate();

  friend bool operator==(const LogicBadge&, const LogicBadge&) = default;
  void Io(auto& a) { a(SymbolIdx, BorderIdx, Color1Idx, Color2Idx); }
  void Fields(SaveFields& f, struct LogicBadgeSaveDataT& data);
};

/// A member's rank. The lower the number, the higher the rank.
enum class AllianceMemberRole : uint8_t { Leader, CoLeader, Elder, Member };
