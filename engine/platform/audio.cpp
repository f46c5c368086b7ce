#include "engine/platform/audio.h"

#include <SDL2/SDL.h>

#include <utility>

#include "base/clock.h"
#include "base/log.h"

static constexpr int c_rate = 48000;
static constexpr size_t c_mostShots = 16;
static constexpr double c_again = 0.05;  // seconds: sooner than that, the same sound again would only be louder
static constexpr float c_fade = 0.002f;  // of the way to the wanted volume, in each moment: a jump would click

/// A thread of its own looks for the device: where there is none, that takes a tenth of a second.
void Audio::Open() {
  if (m_opening.valid()) return;
  m_opening = std::async(std::launch::async, [this] {
    const auto fill = [](void* audio, uint8_t* bytes, int size) {
      static_cast<Audio*>(audio)->Mix({reinterpret_cast<vec2*>(bytes), size_t(size) / sizeof(vec2)});
    };
    const SDL_AudioSpec wanted{c_rate, AUDIO_F32SYS, 2, 0, 1024, 0, 0, fill, this};
    if (SDL_InitSubSystem(SDL_INIT_AUDIO)) return Warn("no sound: ", SDL_GetError());
    m_device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (m_device) return SDL_PauseAudioDevice(m_device, 0);
    Warn("no sound: ", SDL_GetError());
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    SDL_TLSCleanup();  // its error text, which it keeps for each thread
  });
}

/// An open device asks for silence, too, and where there is none SDL goes on looking for one. SDL counts who quits, and
/// one too many would end the window's input.
void Audio::Close() {
  if (m_opening.valid()) m_opening.get();
  if (!m_device) return;
  SDL_CloseAudioDevice(m_device.exchange(0));
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void Audio::Play(std::string_view name) {
  const Sound* const sound = FindSound(name);
  if (!sound) return Warn("no sound ", name);
  const std::lock_guard guard(m_lock);
  if (std::ranges::any_of(m_shots, [&](const Voice& s) { return s.What == sound && s.Position < c_again; })) return;
  if (m_shots.size() == c_mostShots) m_shots.erase(m_shots.begin());
  m_shots.push_back({sound});
}

void Audio::Update() {
  const std::lock_guard guard(m_lock);
  const double passed = m_device ? std::exchange(m_mixed, 0) : Clock::The().Dt;
  for (size_t i = 0; i < std::size(Music); ++i) {
    Source& source = Music[i];
    Voice& voice = m_music[i];
    voice.Wanted = source.playing ? source.volume : 0;
    // What goes on from another source is as loud at once.
    if (const Sound* const sound = FindSound(source.sound); sound != std::exchange(voice.What, sound))
      voice.Volume = voice.Wanted;
    if (source.playing) voice.Position = source.position += passed;
  }
}

vec2 Audio::Voice::Next() {
  Volume += (Wanted - Volume) * c_fade;
  if (!What || Volume < 1e-4f) return {};
  const vec2 heard = (*What)(Position)*Volume;
  Position += 1. / c_rate;
  return heard;
}

void Audio::Mix(std::span<vec2> moments) {
  const std::lock_guard guard(m_lock);
  for (vec2& moment : moments) {
    moment = m_music[0].Next() + m_music[1].Next();
    for (Voice& shot : m_shots) moment = moment + shot.Next();
    moment = {std::clamp(moment.x, -1.f, 1.f), std::clamp(moment.y, -1.f, 1.f)};
  }
  std::erase_if(m_shots, [](const Voice& shot) { return shot.Position > shot.What->Length; });
  m_mixed += double(moments.size()) / c_rate;
}
