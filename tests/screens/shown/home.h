#pragma once

#include "client/gallery/samplestar.h"
#include "client/player/queries.h"
#include "engine/platform/screen.h"
#include "logic/players/humanplayer.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"

/// A rich home, or another star, for as long as the screen is there that speaks of it. Its player is no newcomer, and
/// can pay.
class ShownHome : public Panel {
 public:
  explicit ShownHome(SampleStar::Kinds kind = SampleStar::RichHome) : Star(kind) {
    LogicEconomyManager& economy = LocalPlayer()->EconomyManager;
    economy.MaxBCStorage = 60000, economy.m_StoredBC = 42000;
    economy.MaxFuelStorage = 20000, economy.m_storedFuel = 9000;
    LocalPlayer()->TutorialManager.TutorialStep = 1000;
  }
  SampleStar Star;
  N View() override { return N().off(); }

  template <class Kind> Kind& Find(const std::function<bool(const Kind&)>& fits) const {
    for (LogicGameObject& object : Star.System().AllObjects)
      if (auto* const found = dynamic_cast<Kind*>(&object); found && fits(*found)) return *found;
    throw std::logic_error("the home has no such object");
  }
  LogicSpaceBuilding& FindBuilding(std::string_view name) const {
    return Find<LogicSpaceBuilding>([&](const LogicSpaceBuilding& b) { return b.m_data->m_name == name; });
  }
};
