#pragma once

#include "client/ui/controls.h"
#include "client/ui/dialog.h"
#include "client/ui/lists.h"
#include "engine/platform/outside.h"

/// What the player prefers, and the ways to help, terms and credits. Switches act at once.
class SettingsDialog : public Dialog<SettingsDialog> {
 public:
  static void SendContactSupportEmail();
  /// Tells the support how much a player has bought.
  static std::string GetCurrentPlayerSupportCode();

  N View() override;
  void OnUpdate() override;

 protected:
  bool SlideFromLeftInLandscapeMode() const override { return false; }
  void InitializeDialog() override;

 private:
  Widget AddButton(std::string_view picture, std::string_view label, std::function<void()> click) const;
  Checkbox& AddToggle(std::string_view label, bool isOn, std::function<void(bool)> change) const;

  Widget m_accountName, m_accountDescription, m_resolution;
  Ref<Checkbox> m_landscape;
  Ref<ScrollArea2> m_rows;
};

/// The languages of the game. Another one starts it again.
class LanguageDialog : public Dialog<LanguageDialog> {
 public:
  N View() override;

 protected:
  bool SlideFromLeftInLandscapeMode() const override { return false; }
  void InitializeDialog() override;

 private:
  void OnLanguageSelected(const std::string& code);

  Ref<ScrollArea2> m_languages;
};

/// The sizes that the screen offers for the game. One is taken at once, and the dialog stays open to compare.
class ResolutionsDialog : public Dialog<ResolutionsDialog> {
 public:
  N View() override;
  void OnUpdate() override;

 protected:
  bool SlideFromLeftInLandscapeMode() const override { return false; }
  void InitializeDialog() override;

 private:
  std::vector<Display::Mode> m_modes;  // one a row
  Ref<ScrollArea2> m_rows;
};
