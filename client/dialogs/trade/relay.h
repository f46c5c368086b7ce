#pragma once

#include "client/ui/dialog.h"
#include "client/ui/lists.h"
#include "logic/fwd.h"

/// The sectors whose shipments a relay delivers by itself, and a way to add one.
class ShipmentRelayDialog : public Dialog<ShipmentRelayDialog> {
 public:
  void Show(const LogicSpaceBuilding& relay);

  N View() override;
  void OnUpdate() override;

 private:
  struct Stat {
    Widget Amount, Bar;
    void Set(int part, int whole) const;
  };
  static N StatView(Stat& stat, std::string_view icon, std::string_view text);
  void OnPlusButtonClicked() const;

  int m_relayId = 0;
  Stat m_sectors, m_fragments;
  Ref<ScrollArea2> m_items;
  Widget m_add, m_price, m_hydroPrice, m_collectFragmentsPrompt;
};

/// A sector that is relayed: for how long, and what still waits there.
class RelaySectorItem : public Panel {
 public:
  void Show(const LogicSector& sector, int totalTicks);

  N View() override;

 private:
  void OnViewSectorButtonClicked() const;

  int m_q = 0, m_r = 0;
  Widget m_name, m_outposts, m_timeRemaining, m_timeBar, m_shipments, m_nextDelivery;
};
