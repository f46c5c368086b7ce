#pragma once

#include "client/player/spending.h"
#include "client/ui/lists.h"
#include "logic/fwd.h"
#include "net/messages/requests/progress.h"

/// The store: hydrogen and credits for crystals, and the crystals that are free for once.
class IAPDialog : public Dialog<IAPDialog> {
 public:
  N View() override;
  void OnUpdate() override;

 protected:
  bool SlideFromLeftInLandscapeMode() const override { return false; }
  void InitializeDialog() override;

 private:
  struct Section {
    Widget Button, Amount;
    int FirstItem = 0;  // of the list
  };
  N SectionButton(Currencies currency);
  bool HasReached(const Section& section) const;

  Section m_sections[3];
  Widget m_buttons;  // theirs
  Ref<ScrollArea2> m_items;
};

/// Fills a part of a storage, as far as there is room.
class StoreItem : public Panel {
 public:
  explicit StoreItem(const LogicIAPData& data) : m_data(data) {}
  /// There is so little room that a smaller share brings as much.
  bool IsNeedless(const LogicHumanPlayer& player) const;

  N View() override;
  void OnUpdate() override;

 private:
  Currencies GetCurrency() const;
  void OnItemSelected();

  const LogicIAPData& m_data;
  LogicMessageBuyStoreItem m_request;
  Widget m_amount, m_description, m_buy, m_price;
};

/// Crystals that come each day for some time.
class CrystalShipmentPack : public Panel {
 public:
  /// It is there to be taken, or still runs.
  static bool IsOffered(const LogicHumanPlayer& player);

  N View() override;
  void OnUpdate() override;

 private:
  Widget m_take, m_timeLeft;
};
