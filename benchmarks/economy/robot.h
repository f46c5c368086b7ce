#pragma once

#include <functional>
#include <set>

#include "logic/ships/capitalship.h"
#include "server/gameserver.h"
#include "tests/play/testfolder.h"

/// How somebody plays.
struct Habits {
  const char* Name;
  int VisitsPerDay, MinutesPerVisit;
  int Transports, Miners, Battleships;  // percent of his ships
  bool FliesRedStars;                   // else only the first, for the objectives
};

/// Somebody whom the program plays, on a server of his own and by the orders of a client. He does what his habits are,
/// and always buys the cheapest thing there is. The clock is the program's, so a year takes seconds.
class Robot {
 public:
  Robot(const Habits& habits, int homeSeed);

  void Visit(int minutes);
  /// The visits that are his habit, and the night.
  void PlayDay();

  LogicHumanPlayer& GetData() const { return m_player.Data; }

  /// For the caller to read and to empty.
  struct Diary {
    int Minutes = 0, MinutesWithoutHydrogen = 0;  // in which a ship had to stay
    double Stored = 0;                            // hydrogen: the part of the storage, summed over the minutes
    int Purchases = 0, LongestWait = 0;           // minutes in the game without buying
  } Notes;

 private:
  struct Offer {
    int Price;
    std::function<bool()> Buy;  // false when it cannot be had now
  };
  using Ships = std::vector<LogicCapitalShip*>;

  // What he has
  LogicSolarSystem& GetHome() const { return m_home.Wake(); }
  const LogicEconomyManager& GetEconomy() const { return GetData().EconomyManager; }
  bool IsOwn(const LogicGameObject& object) const { return object.OwnerPlayerId == GetData().Id; }
  template <class Object> std::vector<Object*> GetObjects() const {
    std::vector<Object*> found;
    for (LogicStaticObject& object : GetHome().SortedStaticObjects)
      if (auto* candidate = dynamic_cast<Object*>(&object)) found.push_back(candidate);
    return found;
  }
  LogicSpaceBuilding* GetBuilding(const LogicSpaceBuildingData* row) const;
  Ships GetIdleShips(const LogicCapitalShipData* kind) const;
  std::set<int> GetDestinations(const LogicCapitalShipData* kind) const;
  bool HasHydrogen(int price);

  // What he says to the server. False when it is not allowed
  bool Give(const CommandRef& order);
  bool Ask(ClientToServerMessage&& request);

  void SkipTime(int seconds);
  void Wait(int seconds);

  // Flights
  void Send(const LogicCapitalShip& ship, const LogicStaticObject& target, int reserve = 0);
  std::map<int, int> Load(const LogicCapitalShip& ship);
  std::map<int, int> CountWaitingRewards(const LogicStaticObject& dock, const std::set<int>& exceptions) const;
  std::set<const LogicSector*> GetMinedSectors() const;
  void SendTransports();
  void SendMiners();
  void SendBattleships();
  void UseModules();

  // Missions and rewards
  void FlyRedStar();
  void BringHome(const LogicSolarSystem& star);
  void End(HostedSystem& star);
  void ClaimRewards();

  // Purchases
  void Spend();
  bool Colonize(const LogicPlanet& planet);
  bool Build(const LogicSpaceBuildingData& row);
  const LogicModuleData* ChooseModule(const LogicCapitalShip& ship, const LogicModuleSlot& slot) const;
  void OfferOrder(const CommandRef& order);
  void OfferPlanets();
  void OfferBuildings();
  void OfferSectors();
  void OfferShips();
  void OfferModules();

  const Habits m_habits;
  const TestFolder m_folder;
  GameServer m_server;
  Player& m_player;
  HostedSystem& m_home;
  std::vector<Offer> m_offers;
  bool m_lacksHydrogen = false;  // in this minute
  int m_minutesWaited = 0;       // since he last bought something
};
