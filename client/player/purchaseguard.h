#pragma once

#include "engine/ui/panel.h"

/// Keeps a press from buying what it was not meant for. Around a button that spends credits or crystals it lets no
/// press through until the player has had time to see it there, and what it buys. After a press it begins anew when
/// that has been answered:
///
///   PurchaseGuard::Around(btn(buy, price)).name("buy")
class PurchaseGuard : public Panel {
 public:
  explicit PurchaseGuard(N button) : m_button(std::move(button)) {}
  static N Around(N button) { return Build<PurchaseGuard>(std::move(button)); }

  // All take the button or a part of it.
  /// For a button that changes: what a press buys now. Nothing: it hears every press.
  static void SetPurchase(const Widget& button, std::string_view what);
  /// It has just taken the place of another that was in view: it must be seen first, whatever it does.
  static void OnReplaced(const Widget& button);
  /// Whether a press would be heard.
  static bool LetsThrough(const Widget& control);

  N View() override;
  void OnUpdate() override;
  void OnHide() override { m_seenAt = {}; }

 private:
  static constexpr double TimeToSeeIt = 0.3, TimeToSeeAnother = 0.5;  // who expects the one before looks less closely
  static PurchaseGuard* Find(const Widget& control);
  bool IsSettled() const;

  N m_button;
  std::string m_purchase = "always the same";
  std::optional<vec2> m_seenAt;
  double m_cameAt = 0, m_changedAt = -TimeToSeeAnother, m_replacedAt = -TimeToSeeAnother;
  bool m_wasPressed = false;
};
