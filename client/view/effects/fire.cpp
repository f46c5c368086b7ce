#include "client/view/effects/fire.h"

#include "base/clock.h"
#include "client/view/layers.h"
#include "client/view/scene.h"

static const Input s_len("len"), s_distance("distance"), s_width("width"), s_rate("rate"), s_hullHit("hullhit"),
    s_shieldHit("shieldhit");

static void End(const Ref<Effect>& effect) {
  if (effect) effect->Retire();
}

void Fire::Cease() {
  for (const Line& line : m_lines) End(line.Shots), End(line.Mark);
  m_lines.clear();
}

Fire::Line& Fire::FindLine(int targetId) {
  const auto line = std::ranges::find(m_lines, targetId, &Line::TargetId);
  return line == m_lines.end() ? m_lines.emplace_back(targetId) : *line;
}

void Fire::Update(const Weapon& weapon, std::span<LogicGameObject* const> targets) {
  for (const LogicGameObject* const target : targets)
    if (const auto* const view = ViewOf<ClientObject>(target)) Aim(FindLine(target->ObjectID), weapon, *target, *view);
  std::erase_if(m_lines, [&](Line& line) {
    if (std::ranges::find(targets, line.TargetId, &LogicGameObject::ObjectID) != targets.end()) return false;
    End(line.Mark);
    line.TimeLeft -= Clock::The().Dt;
    if (line.TimeLeft > 0) return Place(line, weapon), false;
    End(line.Shots);
    return true;
  });
}

void Fire::ShowLastShot(const Weapon& weapon, const LogicGameObject& target) {
  const auto* const view = ViewOf<ClientObject>(&target);
  if (!view) return;
  Line& line = FindLine(target.ObjectID);
  line.TimeLeft = 2;
  Aim(line, weapon, target, *view);
}

void Fire::Aim(Line& line, const Weapon& weapon, const LogicGameObject& target, const ClientObject& view) {
  line.End = view.GetTargetedByBeamPosition();
  line.HitsShield = target.client_LastDamageAppliedToShield;
  Place(line, weapon);
  m_owner.Scene.WorldEffects.Keep(line.Mark, m_owner.IsSelected() && weapon.MarksTargets, "TargetHighlight",
                                  {&view.ScaleRoot, Xf::At({}, 2), Layers().Fleets, 300}, weapon.Tint);
}

/// Shots are as large as the one who fires them, so they suit him at every zoom.
void Fire::Place(Line& line, const Weapon& weapon) {
  if (line.Shots && line.Shots->Picture != FindLook(weapon.Picture)) line.Shots->Retire();  // another weapon
  if (weapon.Picture.empty()) return;
  const vec2 start = m_owner.GetBeamOriginPosition(), way = line.End - start;
  const float scale = m_owner.ScaleRoot.at.Scale(), length = Length(way) / scale;
  const Xf place = Xf::At(start, scale, GetTurnAlong(way));
  m_owner.Scene.WorldEffects.Keep(line.Shots, true, weapon.Picture, {nullptr, place, Layers().Fleets, 200},
                                  weapon.Tint);
  if (line.Shots) line.Shots->IsLively = weapon.MarksTargets;
  if (!line.Shots) return;
  line.Shots->Where.offset = place;
  line.Shots->Args.Set(s_len, length).Set(s_distance, length).Set(s_width, weapon.Width).Set(s_rate, weapon.Rate);
  line.Shots->Args.Set(s_hullHit, !line.HitsShield).Set(s_shieldHit, line.HitsShield);
}
