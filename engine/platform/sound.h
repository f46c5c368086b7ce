#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/geometry.h"

/// A sound written as text: a pure function of time, so that music needs no memory and starts anywhere.
struct Sound {
  struct Tone {
    float From = 0, To = 0, Length = 0;  // hertz at its start and end, seconds
    bool IsPad = false;                  // it swells and fades; others are struck
    float At = 0, Every = 0, Gain = 1, Pan = 0, Attack = 0.004f;

    /// Calls `hear` for each time that it sounds within some seconds, with its age at their start.
    void ForEach(double from, double to, auto hear) const;
    float Loudness(double age) const;
    /// From that age on.
    void Add(double age, std::span<vec2> moments) const;
  };
  std::vector<Tone> Tones;
  float Length = 0, Loop = 0;  // seconds; 0: it ends

  static constexpr int Rate = 48000;  // moments a second
  /// Adds what the left and the right ear hear from a time on.
  void Add(double seconds, std::span<vec2> moments) const;
  /// Makes all tones together as loud as that.
  void SetLoudest(float gain);
};

/// Null when there is no such sound.
const Sound* FindSound(std::string_view name);
std::vector<std::string_view> SoundNames();
/// Adds the sounds of a file, or of all in a folder, before anything plays. A line that cannot be read is noted in the
/// log and left out.
void ReadSounds(const std::string& path);
