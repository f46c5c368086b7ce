#pragma once

#include <map>

#include "client/view/fwd.h"
#include "engine/draw/effects.h"

/// What one sees of a ship's modules: how they prepare, go off and last.
class ModuleEffects {
 public:
  explicit ModuleEffects(const ClientCapitalShip& ship) : m_ship(ship) {}

  void Update();
  void DrawPaths(Canvas& canvas, const Xf& toScreen) const;  // where it is about to jump
  void PlayActivation(const LogicModule& module) const;

 private:
  Anchor GetAnchor(const Look& look, const LogicModule& module) const;
  void KeepLasting(const LogicModule& module);
  void UpdateVengeance(const LogicModule* module);

  const ClientCapitalShip& m_ship;
  std::map<std::string_view, Ref<Effect>> m_lasting;  // by the name that its row gives it
  Ref<Effect> m_vengeance;
};
