#pragma once

#include "client/hud/hud.h"
#include "client/player/spending.h"
#include "client/ui/motion.h"
#include "client/ui/popup.h"

/// What the player has of one currency. It counts and flashes when he gains some; a press explains it.
class ResourcePanel : public Panel {
 public:
  explicit ResourcePanel(Currencies currency) : m_currency(currency) {}

  N View() override;
  void OnUpdate() override;

 private:
  void Flash();
  void ShowStorage(bool isFull, int most);
  Colour GetStorageColor(float fill, bool isFull);

  const Currencies m_currency;
  Widget m_icon, m_number, m_full, m_storage;
  NumberDisplayAnimator m_display;
  float m_flash = 0, m_pulseTimer = 0;  // seconds
  int m_amount = -1;
  PopupToggle m_popup;
};

/// What a currency is for, and for credits and hydrogen how much comes and how much can be stored.
class ResourcePopup : public PopupBase {
 public:
  void InitializePopup(Currencies currency);

  N View() override;
  void OnUpdate() override;

 private:
  Widget m_description, m_details, m_storageName, m_storage, m_income, m_nextInstallment, m_store;
};
