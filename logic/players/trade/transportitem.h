#pragma once

#include <cstdint>
#include <string>

#include "logic/fwd.h"

/// A piece of cargo: a shipment, an artifact or a relic. Within a star system its uid tells it from all others.
struct LogicTransportItem {
  int ShipmentUID = 0;
  int ShipmentSlots = 1;
  int LoadingTimerTicks = 0;             // until a ship has it on board
  int64_t RestrictPickupToPlayerId = 0;  // 0 = anyone may load it

  const LogicArtifactData* Artifact = nullptr;
  int ArtifactYieldBonus = 0;  // percent
  bool IsRelic = false;

  // A shipment
  int ShipmentResourceType = 0;  // 0 credits, 1 hydrogen, 2 crystals
  int ShipmentReward = 0;
  int ShipmentDestinationObjectId = 0;
  int64_t ShipmentOriginPlayerId = 0;
  uint8_t ShipmentNameIdx = 0;        // among the names of its resource
  bool RewardPriceIncreased = false;  // which happens once

  bool IsArtifactOrRelic() const { return Artifact || IsRelic; }
  bool IsArtifactButNotRelic() const { return Artifact; }
  bool IsSalvageableArtifact() const;
  bool IsPaidCrystalShipment() const { return ShipmentResourceType == 2 && ShipmentReward > 10; }
  bool SupportsShipmentTeleport() const { return !IsArtifactOrRelic() && ShipmentResourceType == 0; }
  int GetSlotsUsed() const;
  int GetTimeToLoadInTicks() const;
  std::string GetTID() const;

  friend bool operator==(const LogicTransportItem& a, const LogicTransportItem& b) {
    return a.ShipmentUID == b.ShipmentUID;
  }
  void Fields(SaveFields& f, struct LogicTransportItemSaveDataT& data);
};
