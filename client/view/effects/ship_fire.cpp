#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "client/view/layers.h"
#include "client/view/scene.h"
#include "client/view/ship.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/combat/combatcomponent.h"
#include "logic/ships/mining/miningcomponent.h"
#include "logic/ships/modules/module.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/solarsystem.h"
#include "logic/world/star.h"

static const Input s_len("len"), s_width("width");

/// A beam tells friend from foe.
const char* ClientCapitalShip::ChooseBeam() const {
  if (IsOwn()) return "beam/friendly";
  if (Ship.OwnerPlayerId == 0) return "beam/enemy";
  const LogicPlayerInfo* const owner = Ship.GetOwnerPlayer();
  const LogicStar* const star = Scene.System->m_star;
  const bool isWarOfAlliances = star && star->GetSecurityRating() == 1;
  if (!isWarOfAlliances || !owner || !LocalPlayer()) return "beam/neutral";
  return owner->AllianceID == LocalPlayer()->AllianceId ? "beam/friendly" : "beam/enemy";
}

/// A weapon that heats up sends an ever stronger beam.
Fire::Weapon ClientCapitalShip::GetWeapon(const LogicModule& module) const {
  const LogicModuleData& data = *module.m_data;
  const Colour tint = m_colour.value_or(FindColour("AIFleetColor"));
  if (data.WeaponEffectType == "bullets")
    return {"vfx/" + data.WeaponFx, tint, 1,
            float(module.client_DisplayModuleLevel * Globals().BarrageEmissionRatePerEnemyInRange)};
  if (data.WeaponEffectType != "beam") return {"", tint};
  const float heat = Fraction(float(module.m_rampUpTickCounter), float(module.MaxRampUpTicks()));
  return {ChooseBeam(), tint, Mix(float(Globals().BeamMinSize), float(Globals().BeamMaxSize), heat) / 100};
}

void ClientCapitalShip::UpdateFire() {
  if (Ship.GetCapitalShipData() == LogicDataTables::Instance->GetKorvathDestroyer()) return UpdateDestroyerFire();
  std::vector<LogicGameObject*> targets;
  const LogicModule* const weapon = Ship.GetWeaponModule();
  const LogicCombatComponent* const combat = Ship.GetCombatComponent();
  if (weapon && combat && combat->HasAnyTargetId() && combat->CanFire()) combat->client_AddAllValidTargets(targets);
  if (targets.empty() && m_fire.IsEmpty()) return;
  m_fire.Update(weapon ? GetWeapon(*weapon) : Fire::Weapon(), targets);
}

void ClientCapitalShip::OnSelectionChanged() {
  m_aim = {};
  if (Globals().RefreshWeaponFxOnSelect) m_fire.Cease();
}

/// It burns what it is docked at.
void ClientCapitalShip::UpdateDestroyerFire() {
  std::vector<LogicGameObject*> targets;
  LogicStaticObject* const dock = Ship.GetDockedObject();
  if (dock && !Ship.IsDisabled() && Ship.SupressTicks < 0) targets.push_back(dock);
  m_fire.Update({ChooseBeam(), FindColour("AIFleetColor"), float(Globals().BeamMaxSize) / 100}, targets);
}

void ClientCapitalShip::OnDestroyedOtherShip(LogicGameObject& target) {
  const auto* const ship = dynamic_cast<const LogicCapitalShip*>(&target);
  const LogicModule* const weapon = Ship.GetWeaponModule();
  if (ship && ship->MaxHP() == 1 && weapon) m_fire.ShowLastShot(GetWeapon(*weapon), target);
}

/// Beams to all asteroids of the sector, for a miner that reaches them from where it is.
void ClientCapitalShip::UpdateMiningBeams() {
  const auto* const miner = Ship.GetLogicComponent<LogicMiningComponent>();
  std::vector<LogicGameObject*> fields;
  if (miner && miner->m_mining && miner->m_miningFromAllAsteroidsInSector && Ship.m_sector)
    for (LogicAsteroidField& field : Ship.m_sector->SortedAsteroidFields) fields.push_back(&field);
  m_miningBeams.Update({.Picture = "RemoteMiningBeam", .MarksTargets = false}, fields);
}

/// A flare from the star.
void ClientCapitalShip::PlaySunDamageFx() {
  const vec2 way = GetWorldPosition();
  Effect* const flare =
      Scene.WorldEffects.Play("StarDamageFx", {nullptr, Xf::At({}, 1, GetTurnAlong(way)), Layers().Fleets, 1});
  if (flare) flare->Args.Set(s_len, Length(way)).Set(s_width, ScaleRoot.at.Scale());
}
