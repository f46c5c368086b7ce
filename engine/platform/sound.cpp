#include "engine/platform/sound.h"

#include <map>
#include <ranges>
#include <span>

#include "engine/base/lines.h"
#include "engine/draw/number.h"

static constexpr double c_turn = 2 * std::numbers::pi;

/// One that repeats has always done so.
void Sound::Tone::ForEach(double from, double to, auto hear) const {
  double age = to - At;  // since it last began
  if (Every > 0) age -= std::floor(age / Every) * Every;
  if (age < 0) return;
  for (age -= to - from; age < Length; age += Every) {
    hear(age);
    if (Every == 0) return;
  }
}

float Sound::Tone::Loudness(double age) const {
  const float share = float(age / Length), swell = std::sin(share * std::numbers::pi_v<float>);
  return Gain * (IsPad ? swell * swell : std::min(1.f, float(age) / Attack) * std::pow(0.001f, share));
}

/// A sine with a third of its octave. Within a block its angle turns evenly, and its loudness changes so.
void Sound::Tone::Add(double age, std::span<vec2> moments) const {
  constexpr size_t block = 32;
  const vec2 sides{std::min(1.f, 1 - Pan), std::min(1.f, 1 + Pan)};
  if (age < 0) {
    const size_t early = std::min(moments.size(), size_t(std::ceil(-age * Rate)));
    moments = moments.subspan(early);
    age += double(early) / Rate;
  }
  for (float loudness = Loudness(age); !moments.empty() && age < Length;
       moments = moments.subspan(std::min(block, moments.size()))) {
    const double turns = (From + (To - From) * age / (2 * Length)) * age;
    const double angle = (turns - std::floor(turns)) * c_turn;
    const double step = (From + (To - From) * age / Length) * c_turn / Rate;
    age += double(block) / Rate;
    vec2 now(std::cos(angle), std::sin(angle));
    const vec2 turn(std::cos(step), std::sin(step));
    const float next = age < Length ? Loudness(age) : 0, rise = (next - loudness) / block;
    for (vec2& moment : moments.first(std::min(block, moments.size()))) {
      moment = moment + sides * (loudness * now.y * (1 + now.x * 2 / 3));
      now = {now.x * turn.x - now.y * turn.y, now.x * turn.y + now.y * turn.x};
      loudness += rise;
    }
    loudness = next;
  }
}

void Sound::Add(double seconds, std::span<vec2> moments) const {
  for (const Tone& tone : Tones)
    tone.ForEach(seconds, seconds + double(moments.size()) / Rate, [&](double age) { tone.Add(age, moments); });
}

void Sound::SetLoudest(float gain) {
  constexpr float highestSwing = 1.16f;
  const double step = std::max(0.001, Length / 1e4);
  float loudest = 1e-6f;
  for (double t = 0; t < Length; t += step) {
    float sum = 0;
    for (const Tone& tone : Tones) tone.ForEach(t, t, [&](double age) { sum += tone.Loudness(age); });
    loudest = std::max(loudest, sum * highestSwing);
  }
  for (Tone& tone : Tones) tone.Gain *= gain / loudest;
}

static std::map<std::string, Sound, std::less<>> s_sounds;

const Sound* FindSound(std::string_view name) {
  const auto sound = s_sounds.find(name);
  return sound == s_sounds.end() ? nullptr : &sound->second;
}

std::vector<std::string_view> SoundNames() {
  const auto names = std::views::keys(s_sounds);
  return {names.begin(), names.end()};
}

namespace {
/// Several pitches in a line sound one after another.
struct ToneLine : Sound::Tone {
  float Step = 0;  // seconds between them
};
}  // namespace
static const std::map<std::string_view, float ToneLine::*> c_keys = {
    {"at", &ToneLine::At},   {"every", &ToneLine::Every},   {"gain", &ToneLine::Gain},
    {"pan", &ToneLine::Pan}, {"attack", &ToneLine::Attack}, {"step", &ToneLine::Step}};

static float ReadNumber(std::string_view text) { return Number::Read(text, 0).Constant(); }

static void ReadTones(const std::vector<std::string_view>& words, Sound& sound) {
  if (words.size() < 3 || (words[0] != "tone" && words[0] != "pad")) RefuseLine("no tone", words[0]);
  ToneLine tone;
  tone.Length = ReadNumber(words[2]);
  tone.IsPad = words[0] == "pad";
  tone.Every = sound.Loop;
  for (const std::string_view word : std::span(words).subspan(3)) {
    const auto key = c_keys.find(word.substr(0, word.find('=')));
    if (key == c_keys.end() || key->first == word) RefuseLine("unknown word", word);
    tone.*key->second = ReadNumber(word.substr(key->first.size() + 1));
  }
  const bool isForward = tone.At >= 0 && tone.Every >= 0 && tone.Step >= 0;
  if (!(tone.Length > 0 && tone.Attack > 0 && isForward)) RefuseLine("no such time", words[2]);
  if (tone.Every > 0 && tone.Length / tone.Every > 100) RefuseLine("too often", words[0]);
  for (const std::string_view pitch : SplitWords(words[1], ",")) {
    const std::string_view start = pitch.substr(0, pitch.find('>'));
    tone.From = ReadNumber(start);
    tone.To = start == pitch ? tone.From : ReadNumber(pitch.substr(start.size() + 1));
    sound.Tones.push_back(tone);
    if (sound.Loop == 0) sound.Length = std::max(sound.Length, tone.At + tone.Length);
    tone.At += tone.Step;
  }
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
      ReadTones(words, *open.back().first);
    }
  });
  for (const auto& [sound, gain] : open) sound->SetLoudest(gain);
}
