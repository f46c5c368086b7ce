#pragma once

#include "client/view/object.h"

/// What one object sends at others: a beam or a stream of shots to each, as long as it has them in its sights. While it
/// is selected, they are marked.
class Fire {
 public:
  struct Weapon {
    std::string Picture;  // empty: it sends rockets, which have views of their own
    Colour Tint;
    float Width = 1;  // of a beam
    float Rate = 0;   // shots a second; 0: as many as its picture has
    bool MarksTargets = true;
  };

  explicit Fire(const ClientObject& owner) : m_owner(owner) {}
  Fire(const Fire&) = delete;
  ~Fire() { Cease(); }

  bool IsEmpty() const { return m_lines.empty(); }
  vec2 GetAim() const { return m_lines.at(0).End; }  // at the first of its targets
  /// Each frame, with all that are its targets now.
  void Update(const Weapon& weapon, std::span<LogicGameObject* const> targets);
  /// One shot was enough. It stays for a moment, or nobody would see it.
  void ShowLastShot(const Weapon& weapon, const LogicGameObject& target);
  void Cease();  // at once. Who has targets fires anew in the next frame

 private:
  struct Line {
    int TargetId;
    Ref<Effect> Shots, Mark;
    vec2 End;
    bool HitsShield = false;
    float TimeLeft = 0;  // after its target is gone
  };

  Line& FindLine(int targetId);
  void Aim(Line& line, const Weapon& weapon, const LogicGameObject& target, const ClientObject& view);
  void Place(Line& line, const Weapon& weapon);

  const ClientObject& m_owner;
  std::vector<Line> m_lines;
};
