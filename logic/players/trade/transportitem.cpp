/*
 * Works out how much room a piece of cargo takes, how long it loads and what text names it, and
 * maps its fields to the save record. The queries test the relic flag first, then the artifact
 * row, and otherwise treat the cargo as a shipment.
 */
#include "logic/players/trade/transportitem.h"

#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/artifactdata.h"
#include "logic/savedata/savefields.h"

bool LogicTransportItem::IsSalvageableArtifact() const { return Artifact && Artifact->SalvageCRReward > 0; }

int LogicTransportItem::GetSlotsUsed() const {
  if (IsRelic) return Globals().RelicSize;
  return Artifact ? Artifact->SlotsUsed : ShipmentSlots;
}

int LogicTransportItem::GetTimeToLoadInTicks() const {
  if (IsRelic) return Globals().RelicLoadTicks;
  // The artifact row holds seconds and is converted, while the relic setting is in ticks already.
  // A shipment takes 0 ticks.
  return Artifact ? Artifact->TimeToLoad * LogicTime::TicksPerSecond : 0;
}

std::string LogicTransportItem::GetTID() const {
  const LogicGlobals& g = Globals();
  if (IsRelic) return g.RelicTID;
  if (Artifact) return Artifact->TID;
  // Crystals share one name, so the index matters just for credits and hydrogen.
  if (ShipmentResourceType > 1) return g.CrystalShipmentName;
  const auto& names = ShipmentResourceType == 0 ? g.CreditShipmentNames : g.HydroShipmentNames;
  // An index past the end gives an empty text instead of an invalid read.
  return ShipmentNameIdx < names.size() ? names[ShipmentNameIdx] : "";
}

void LogicTransportItem::Fields(SaveFields& f, LogicTransportItemSaveDataT& data) {
  f.DataRow(Artifact, data.ArtifactDataIdx, LogicDataTables::Instance->m_lstArtifactData, true);
  f(ShipmentDestinationObjectId, data.DestinationObjectId);
  f(ShipmentReward, data.Reward);
  f(ShipmentUID, data.Uid);
  f(ShipmentOriginPlayerId, data.OriginPlayerId);
  f(LoadingTimerTicks, data.LoadingTimerTicks);
  f(ShipmentSlots, data.ShipmentSlots);
  f(ShipmentResourceType, data.ShipmentResourceType);
  f(ShipmentNameIdx, data.ShipmentNameIdx);
  f(RewardPriceIncreased, data.RewardPriceIncreased);
  f(IsRelic, data.IsRelic);
  f(RestrictPickupToPlayerId, data.RestrictPickupToPlayerId);
  f(ArtifactYieldBonus, data.YieldBonus);
}
