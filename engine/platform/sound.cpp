#include "engine/platform/sound.h"

#include <map>
#include <span>

#include "engine/base/lines.h"
#include "engine/draw/number.h"

static constexpr double c_turn = 2 * std::numbers::pi;

/// One that repeats has always done so.
void Sound::Tone::ForEach(double seconds, auto hear) const {
  double age = seconds - At;
  if (Every > 0) age -= std::floor(age / Every) * Every;
  for (; age >= 0 && age<Length; age += Every> 0 ? Every : Length) hear(age);
}

float Sound::Tone::Loudness(double age) const {
  const float share = float(age / Length), swell = std::sin(share * std::numbers::pi_v<float>);
  return Gain * (IsPad ? swell * swell : std::min(1.f, float(age) / Attack) * std::pow(0.001f, share));
}

/// A sine with a third of its octave.
float Sound::Tone::Swing(double age) const {
  const double turns = (From + (To - From) * age / (2 * Length)) * age;
  const float angle = float((turns - std::floor(turns)) * c_turn);
  return std::sin(angle) * (1 + std::cos(angle) * 2 / 3);
}

vec2 Sound::operator()(double seconds) const {
  vec2 heard;
  for (const Tone& tone : Tones)
    tone.ForEach(seconds, [&](double age) {
      const vec2 sides{std::min(1.f, 1 - tone.Pan), std::min(1.f, 1 + tone.Pan)};
      heard = heard + sides * (tone.Loudness(age) * tone.Swing(age));
    });
  constexpr double rise = 2;  // seconds: what repeats begins amid its chords
  return Loop > 0 && seconds < rise ? heard * float(seconds / rise) : heard;
}

void Sound::SetLoudest(float gain) {
  constexpr float highestSwing = 1.16f;
  const double step = std::max(0.001, Length / 1e4);
  float loudest = 1e-6f;
  for (double t = 0; t < Length; t += step) {
    float sum = 0;
    for (const Tone& tone : Tones) tone.ForEach(t, [&](double age) { sum += tone.Loudness(age); });
    loudest = std::max(loudest, sum * highestSwing);
  }
  for (Tone& tone : Tones) tone.Gain *= gain / loudest;
}

static std::map<std::string, Sound, std::less<>> s_sounds;

const Sound* FindSound(std::string_view name) {
  const auto sound = s_sounds.find(name);
  return sound == s_sounds.end() ? nullptr : &sound->second;
}

static const std::map<std::string_view, float Sound::Tone::*> c_keys = {{"at", &Sound::Tone::At},
                                                                        {"every", &Sound::Tone::Every},
                                                                        {"gain", &Sound::Tone::Gain},
                                                                        {"pan", &Sound::Tone::Pan},
                                                                        {"attack", &Sound::Tone::Attack}};

static float ReadNumber(std::string_view text) { return Number::Read(text, 0).Constant(); }

static Sound::Tone ReadTone(const std::vector<std::string_view>& words, float loop) {
  if (words.size() < 3 || (words[0] != "tone" && words[0] != "pad")) RefuseLine("no tone", words[0]);
  const std::string_view pitch = words[1], start = pitch.substr(0, pitch.find('>'));
  const std::string_view end = start == pitch ? start : pitch.substr(start.size() + 1);
  Sound::Tone tone{ReadNumber(start), ReadNumber(end), ReadNumber(words[2]), words[0] == "pad"};
  tone.Every = loop;
  for (const std::string_view word : std::span(words).subspan(3)) {
    const auto key = c_keys.find(word.substr(0, word.find('=')));
    if (key == c_keys.end() || key->first == word) RefuseLine("unknown word", word);
    tone.*key->second = ReadNumber(word.substr(key->first.size() + 1));
  }
  if (!(tone.Length > 0 && tone.Attack > 0 && tone.At >= 0 && tone.Every >= 0)) RefuseLine("no such time", words[2]);
  if (tone.Every > 0 && tone.Length / tone.Every > 100) RefuseLine("too often", words[0]);
  return tone;
}

void ReadSounds(const std::string& path) {
  std::vector<std::pair<Sound*, float>> open;  // with the loudness that each will have
  ReadLines(path, ".tone", [&](std::string_view line, const std::string&) {
    const std::vector<std::string_view> words = SplitWords(line, " \t\r");
    if (words.empty()) return;
    if (words[0].starts_with('[')) {
      Sound& sound = s_sounds[std::string(words[0].substr(1, words[0].find(']') - 1))];
      sound = {};
      open.emplace_back(&sound, 1);
      for (const std::string_view word : std::span(words).subspan(1))
        if (word.starts_with("gain=")) open.back().second = ReadNumber(word.substr(5));
        else if (word.starts_with("loop=")) sound.Length = sound.Loop = ReadNumber(word.substr(5));
        else RefuseLine("unknown word", word);
    } else if (!open.empty()) {
      Sound& sound = *open.back().first;
      const Sound::Tone& tone = sound.Tones.emplace_back(ReadTone(words, sound.Loop));
      if (sound.Loop == 0) sound.Length = std::max(sound.Length, tone.At + tone.Length);
    }
  });
  for (const auto& [sound, gain] : open) sound->SetLoudest(gain);
}
