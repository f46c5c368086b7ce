#pragma once

#include <string>

#include "logic/players/alliance/badge.h"

/// What everybody may know of an alliance.
struct LogicAllianceHeader {
  int64_t m_allianceId = 0;
  std::string m_allianceName;
  uint8_t m_numMembers = 0;
  int m_alliancePoints = 0;
  int m_numRelics = 0;
  int m_eventScore = 0;
  int AllianceLevel = 0;
  LogicBadge m_badge = LogicBadge::GetDefaultBadge();

  int GetMaxAllowedMembers() const;
  void Io(Wire& a);
  void Fields(SaveFields& f, struct LogicAllianceHeaderSaveDataT& data);
};
