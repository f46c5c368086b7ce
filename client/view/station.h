#pragma once

#include "client/view/effects/fire.h"
#include "client/view/staticobject.h"
#include "logic/ships/korvathstation.h"

/// A base of the Korvath, with its shield and its hull over it.
class ClientKorvathStation : public ClientStaticObject {
 public:
  ClientKorvathStation(StarScene& scene, const LogicKorvathStation& station);
  const LogicKorvathStation& Station;

  void Update() override;
  void Draw(Canvas& canvas, const Xf& toScreen) const override;

  std::string GetObjectName() const override;
  Status GetSelectionAreaDescription() override;
  void FillInfoItems(InfoRows& rows) const override;
  Rect GetUnscaledBounds() const override { return GetBoundsOf(1); }

 private:
  float GetSelectionCircleSize() const override { return 2; }
  void UpdateFire();

  const Look* const m_picture;
  Fire m_fire{*this};
  Ref<Effect> m_attackRange;
};
