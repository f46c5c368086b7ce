/*
 * Declares the orders with which a player finishes, claims, buys or salvages artifacts. Each one
 * carries only small numbers, such as object ids, slots and an artifact index, and looks the real
 * objects up again in the star system where it runs. A command is checked first and executed after
 * that. The two that cost crystals inherit payment and refund from
 * LogicPremiumCurrencyCostCommand, while salvaging has a step of its own for the player
 * afterwards.
 */
#pragma once

#include "logic/commands/command.h"

/// Finishes the research of an artifact at once.
class LogicCommandFinishArtifactResearchNow
    : public CommandOfType<63, AllowedInTutorial<LogicPremiumCurrencyCostCommand>> {
 public:
  LogicCommandFinishArtifactResearchNow() = default;
  LogicCommandFinishArtifactResearchNow(const LogicSpaceBuilding& researchStation, int slot);

  int m_researchStationId = 0;
  int m_slot = 0;

  void Io(Wire& a) override { Carry(a, m_researchStationId, m_slot); }
  // The crystals are taken in the inherited IsValidCommandForPlayer. If this check refuses, the
  // inherited PostProcessForPlayer hands them back.
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;

  static int GetPremiumCurrencyCost(const LogicResearchComponent& rc, int slot);
};

/// Collects what a researched artifact has brought.
class LogicCommandClaimResearchedArtifactRewards : public CommandOfType<64, AllowedInTutorial<>> {
 public:
  LogicCommandClaimResearchedArtifactRewards() = default;
  LogicCommandClaimResearchedArtifactRewards(const LogicSpaceBuilding& researchStation, int slot);

  int m_researchStationId = 0;
  int m_slot = 0;

  void Io(Wire& a) override { Carry(a, m_researchStationId, m_slot); }
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// Buys an artifact, which goes straight to the research station.
class LogicCommandBuyArtifact : public CommandOfType<75, AllowedInTutorial<LogicPremiumCurrencyCostCommand>> {
 public:
  LogicCommandBuyArtifact() = default;
  explicit LogicCommandBuyArtifact(const LogicArtifactData& artifact);

  int m_artifactIdx = 0;

  void Io(Wire& a) override { Carry(a, m_artifactIdx); }
  // Hides the inherited check that takes the crystals, so payment happens only if this override
  // calls it, as LogicRefreshTradeJobsNowCommand does.
  bool IsValidCommandForPlayer(LogicHumanPlayer& player) override;
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;

  static LogicResearchComponent* GetResearchComponentForPlayer(const LogicSolarSystem& ss, int64_t playerId);
  static bool CanBuyForSolarSystem(const LogicSolarSystem& ss, const LogicArtifactData& artifact);
};

/// Turns an artifact into credits and hydrogen instead of researching it, or all that the docked ships carry.
class LogicCommandSalvageArtifact : public CommandOfType<78> {
 public:
  LogicCommandSalvageArtifact() = default;
  LogicCommandSalvageArtifact(const LogicSpaceBuilding& researchStation, int slot);

  int m_researchStationId = 0;
  int m_slot = 0;  // -1 = of the docked ships

  // The rewards and the artifact list are not carried, so they exist only on the machine that
  // worked them out.
  void Io(Wire& a) override { Carry(a, m_researchStationId, m_slot); }
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
  bool NeedsPlayerPostProcess() const override { return true; }
  void PostProcessForPlayer(LogicHumanPlayer& player, bool commandSucceeded) override;

  static void GetSalvageAllDockedShipRewards(const LogicSpaceBuilding& researchStation, int& credits, int& hydrogen,
                                             std::vector<const LogicArtifactData*>* artifacts = nullptr);
  static void RemoveAllSalvageableArtifactsFromDockedShips(const LogicSpaceBuilding& researchStation);

 private:
  // ExecuteForSolarSystem is given no player and PostProcessForPlayer no star system, so fields
  // like these are what can take the rewards from one to the other.
  int m_crystalReward = 0;  // credits, in spite of its name
  int m_hydrogenReward = 0;
  std::vector<const LogicArtifactData*> server_artifacts;
};
