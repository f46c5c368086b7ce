#pragma once

#include "logic/players/records.h"
#include "net/messages/message.h"

/// What a researched artifact has brought. Each bonus comes on top of its amount.
struct LogicMessageArtifactRewards : MessageOfType<20028> {
  struct Blueprints {
    int ModuleBlueprintsIdx = 0;  // the module's row
    int OldBlueprintsBalance = 0, BlueprintsAwarded = 0, BlueprintsBonuses = 0;
    void Io(Wire& a) { a(ModuleBlueprintsIdx, OldBlueprintsBalance, BlueprintsAwarded, BlueprintsBonuses); }
  };
  int Gold = 0, Fuel = 0, XP = 0;
  int GoldBonus = 0, FuelBonus = 0, XPBonus = 0;
  std::vector<Blueprints> ModuleBlueprints;
  void Io(Wire& a) override { a(Gold, Fuel, XP, GoldBonus, FuelBonus, XPBonus, ModuleBlueprints); }
};

/// The games service's id already belongs to this other account.
struct LogicMessageFoundOtherBoundAccount : MessageOfType<20024> {
  LogicAccount OtherAccountInfo;
  std::string OtherAccountName;
  int OtherAccountXP = 0;
  void Io(Wire& a) override { a(OtherAccountInfo, OtherAccountName, OtherAccountXP); }
};

struct LogicMessageGameCenterIdBoundSuccessfully : MessageOfType<20025> {
  std::string GameCenterId;
  void Io(Wire& a) override { a(GameCenterId); }
};

struct LogicMessageGooglePlayIdBoundSuccessfully : MessageOfType<20030> {
  std::string GooglePlayId;
  void Io(Wire& a) override { a(GooglePlayId); }
};

/// Whoever enters this code on another device plays this account there.
struct LogicMessageNotifyClientOfLinkCode : MessageOfType<20031> {
  std::string Code;
  int NumSecondsRemaining = 0;
  void Io(Wire& a) override { a(Code, NumSecondsRemaining); }
};
