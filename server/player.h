#pragma once

#include "logic/players/humanplayer.h"
#include "server/clientline.h"
#include "server/devices.h"
#include "server/pace.h"

class GameServer;
class HostedSystem;

/// A player in the server's care: all that he has, what runs for him, and the line to him when he plays. He hears of no
/// change but by Push.
class Player final : public LogicHumanPlayerListener {
 public:
  Player(GameServer& server, int64_t id);

  GameServer& Server;
  LogicHumanPlayer Data;
  ClientLine* Line = nullptr;
  HostedSystem* Shown = nullptr;  // the star system he looks at
  DeviceLinks Devices;
  Pace SpeakingPace;  // over all his lines

  // Timestamps
  int NextIncomeAt = 0;
  int ResearchEndsAt = 0, ShipDesignEndsAt = 0;  // 0 = nothing runs

  bool HasNewShipDesign = false;  // finished while he was away, and he has yet to hear of it
  bool WasOfferedLink = false;    // by a native: once is enough

  // His search for a mission
  bool SearchesWithAlliance = false;
  bool AwaitsRunningStar = false;  // which will soon say whether it has room for him
  int BlueStarScore = 0;           // of the ship he has committed

  void Send(LogicMessage& message);
  void Send(LogicMessage&& message) { Send(message); }
  void Notify(int simpleInfoType, bool isError = false, const std::string& param = "");
  void NotifyInWords(const std::string& textId);  // of an error
  /// He is told soon, once for all changes until then.
  void Push() { m_isUpdateDue = true; }
  void SendUpdate();

  // As for an order: crystals buy what is missing. False when he cannot pay
  bool PayCredits(int price);
  bool PayHydrogen(int price);
  /// All that he has last paid so: crystals come back as crystals.
  void GiveBackHydrogen();
  /// What his home has earned until now: while he is away, he gets it when somebody reckons with it.
  void CollectIncome();
  /// Pays the hours until a timestamp as his home is now.
  void PayIncome(int until);
  /// What he has won is his, also what his storages cannot hold. While he is away it waits for him, for what his home
  /// earns comes first.
  void Reward(int credits, int hydrogen, int crystals = 0);
  /// By the result of a mission. It never falls below 0.
  void ChangeInfluence(int change);

  /// Once a turn.
  void Update();
  /// What a save and the rules read: the seconds that are left of what runs.
  void RefreshCountdowns();
  void Io(Wire& a);

 private:
  static constexpr int MillisecondsBetweenUpdates = 250;

  struct Prize {
    int Credits = 0, Hydrogen = 0, WonAt = 0;
    void Io(Wire& a) { a(Credits, Hydrogen, WonAt); }
  };

  void IntroduceContacts();
  void ProgressTutorial();

  // What his data reports
  void RecordPremiumCurrencyPurchase(int numCrystals, const std::string& purchaseDescription) override;
  void OnGainedLevel() override;
  void StartBlueStarSearch(int committedShipId, int matchmakingScore, int crReward) override;

  int m_hydrogenPaid = 0, m_crystalsPaid = 0;  // by PayHydrogen
  std::vector<Prize> m_prizes;                 // that wait for him
  bool m_isUpdateDue = false;
  int64_t m_lastUpdateAt = 0;  // milliseconds, like the next one
  int64_t m_lastTutorialCheckAt = 0;
  bool m_isLarge = false;  // and the log tells it
};
