#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/geometry.h"

/// A sound written as text: a pure function of time, so that music needs no memory and starts anywhere.
struct Sound {
  struct Tone {
    float From, To, Length;  // hertz at its start and end, seconds
    bool IsPad = false;      // it swells and fades; others are struck
    float At = 0, Every = 0, Gain = 1, Pan = 0, Attack = 0.004f;

    /// Calls `hear` with the age of each time it sounds at a moment.
    void ForEach(double seconds, auto hear) const;
    float Loudness(double age) const;
    float Swing(double age) const;
  };
  std::vector<Tone> Tones;
  float Length = 0, Loop = 0;  // seconds; 0: it ends

  /// What the left and the right ear hear at a moment.
  vec2 operator()(double seconds) const;
  /// Makes all tones together as loud as that.
  void SetLoudest(float gain);
};

/// Null when there is no such sound.
const Sound* FindSound(std::string_view name);
/// Adds the sounds of a file, or of all in a folder, before anything plays. A line that cannot be read is noted in the
/// log and left out.
void ReadSounds(const std::string& path);
