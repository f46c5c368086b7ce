#pragma once

#include "client/ui/dialog.h"
#include "client/ui/lists.h"
#include "client/ui/motion.h"
#include "logic/players/trade/transportitem.h"

class JobItem;

/// The shipments that wait at a planet, a moon or a station, and the cargo of the player's transport there. A press on
/// one loads or unloads it. In a red star these are artifacts, in a white one relics.
class TradeDialog : public Dialog<TradeDialog> {
 public:
  void Show(const LogicStaticObject& owner, const LogicCapitalShip* transport);
  bool IsAbout(const LogicGameObject& object) const;
  bool IsOtherPlayerShipments = false;  // they pay a commission

  N View() override;
  void OnUpdate() override;

  Widget GetFirstLoadButton() const { return m_waiting->Container.Item(0); }
  void LoadJob(const LogicTransportItem& shipment, bool isPending);
  void UnloadJob(const LogicTransportItem& shipment, bool isPending);
  /// What comes to stand in a row from which one has just gone.
  void MoveNext(JobItem& row) { m_next = &row; }

 private:
  enum SortKeys { ByDistance, ByName, ByReward };
  struct Order {
    SortKeys Key;
    bool IsDescending;
  };
  static inline Order s_order{};  // of all these dialogs
  void SortByDestination();
  void SortByReward();
  void ShowOrder() const;

  void SetTitles(const LogicStaticObject& owner);
  void ChooseTransport(const LogicStaticObject& owner);
  void Highlight() const;
  void ShowNote(const LogicStaticObject& owner) const;
  void ShowWaiting(const LogicStaticObject& owner, const LogicCapitalShip* transport);
  void ShowLoaded(const LogicStaticObject& owner, const LogicCapitalShip* transport);
  void DivideRoom(const LogicCapitalShip* transport) const;
  void ShowRefresh(const LogicStaticObject& owner);
  void OnRefreshJobsNowClicked();

  int m_ownerId = -1, m_transportId = -1;
  Widget m_outpost, m_timerArea, m_timer, m_sorting, m_byDestination, m_byReward, m_none, m_cargo, m_capacity;
  Widget m_note, m_refresh, m_refreshPrice;
  Ref<ScrollArea2> m_waiting, m_loaded;
  Ref<JobItem> m_next;
};

/// A line of it.
class JobItem : public Panel {
 public:
  struct Job {
    LogicTransportItem Item;
    std::string Destination;
    int Distance = 0, Reward = 0;
    bool IsLoaded = false, IsPending = false, IsAvailable = true;
  };
  void SetJob(const Job& job);
  void Move() const;  // aboard, or from there

  N View() override;

 private:
  void OnPressed();
  void ShowNumber(std::string_view icon, const std::string& number) const;
  void ShowLoading(const LogicTransportItem& item);

  Job m_job;
  Widget m_icon, m_name, m_where, m_slots, m_numberIcon, m_number, m_state, m_loading;
  SmoothProgressBarHelper m_loadingBar;
};
