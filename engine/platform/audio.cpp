#include "engine/platform/audio.h"

#include <SDL2/SDL.h>

#include <array>
#include <chrono>
#include <utility>

#include "base/clock.h"
#include "base/log.h"

static constexpr size_t c_mostShots = 16;
static constexpr double c_again = 0.05;  // seconds: sooner than that, the same sound again would only be louder
static constexpr double c_patience = 3;  // seconds until we look for a device again: sound servers start anew in less
static constexpr float c_fade = 0.002f;  // of the way to the wanted volume, in each moment: a jump would click
static constexpr float c_rise = 1.f / Sound::Rate;  // at most: music begins amid its chords

/// A thread of its own looks for the device: where there is none, that takes a tenth of a second.
void Audio::Open() {
  if (!m_opening.valid()) m_opening = std::async(std::launch::async, &Audio::OpenDevice, this);
}

void Audio::Close() {
  if (m_opening.valid()) m_opening.get();
  CloseDevice();
}

void Audio::OpenDevice() {
  const auto fill = [](void* audio, uint8_t* bytes, int size) {
    static_cast<Audio*>(audio)->Mix({reinterpret_cast<vec2*>(bytes), size_t(size) / sizeof(vec2)});
  };
  const SDL_AudioSpec wanted{Sound::Rate, AUDIO_F32SYS, 2, 0, 1024, 0, 0, fill, this};
  const bool isReady = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
  // ALSA complains at length about a device that is not there: once is enough.
  if (isReady && !(m_isTold && SDL_GetNumAudioDevices(false) == 0))
    m_device = SDL_OpenAudioDevice(nullptr, false, &wanted, nullptr, 0);
  if (m_device) BeginAnew(), SDL_PauseAudioDevice(m_device, false);
  else if (!m_isTold) Warn("no sound: ", SDL_GetError());
  m_isTold = !m_device;
  if (isReady && !m_device) SDL_QuitSubSystem(SDL_INIT_AUDIO);
  SDL_TLSCleanup();  // its error text, which it keeps for each thread
}

/// What was to be heard while there was no device is past: it would come all at once. Music rises again.
void Audio::BeginAnew() {
  const std::lock_guard guard(m_lock);
  m_shots.clear();
  for (Voice& music : m_music) music.Volume = 0;
}

/// An open device asks for silence, too, and where there is none SDL goes on looking for one. SDL counts who quits, and
/// one too many would end the window's input.
void Audio::CloseDevice() {
  if (!m_device) return;
  SDL_CloseAudioDevice(m_device.exchange(0));
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

/// SDL's own news of devices end with the sound server, so we look again ourselves.
void Audio::KeepDevice() {
  if (!m_opening.valid() || m_opening.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
  const bool isGone = !m_device || SDL_GetAudioDeviceStatus(m_device) == SDL_AUDIO_STOPPED;
  m_silence = isGone ? m_silence + Clock::The().Dt : 0;
  if (m_silence < c_patience) return;
  m_silence = 0;
  m_opening = std::async(std::launch::async, [this] { CloseDevice(), OpenDevice(); });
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
  KeepDevice();
  const std::lock_guard guard(m_lock);
  const double passed = m_device ? std::exchange(m_mixed, 0) : Clock::The().Dt;
  for (size_t i = 0; i < std::size(Music); ++i) {
    Source& source = Music[i];
    Voice& voice = m_music[i];
    voice.Wanted = source.playing ? source.volume : 0;
    if (const Sound* const sound = FindSound(source.sound); sound != voice.What) {
      // What goes on from another source is as loud at once.
      const Voice* const other = std::ranges::find(m_music, sound, &Voice::What);
      voice.Volume = other == std::end(m_music) ? 0 : other->Volume;
      voice.What = sound;
    }
    if (source.playing) voice.Position = source.position += passed;
  }
}

void Audio::Voice::Add(std::span<vec2> moments) {
  constexpr float audible = 1e-4f;
  if (!What || std::max(Volume, Wanted) < audible) return;
  std::array<vec2, 256> heard;
  while (!moments.empty()) {
    const std::span now(heard.data(), std::min(heard.size(), moments.size()));
    std::ranges::fill(now, vec2());
    What->Add(Position, now);
    for (size_t i = 0; i < now.size(); ++i) {
      Volume += std::min((Wanted - Volume) * c_fade, c_rise);
      moments[i] = moments[i] + now[i] * Volume;
    }
    Position += double(now.size()) / Sound::Rate;
    moments = moments.subspan(now.size());
  }
}

void Audio::Mix(std::span<vec2> moments) {
  const std::lock_guard guard(m_lock);
  std::ranges::fill(moments, vec2());
  for (Voice& music : m_music) music.Add(moments);
  for (Voice& shot : m_shots) shot.Add(moments);
  for (vec2& moment : moments) moment = {std::clamp(moment.x, -1.f, 1.f), std::clamp(moment.y, -1.f, 1.f)};
  std::erase_if(m_shots, [](const Voice& shot) { return shot.Position > shot.What->Length; });
  m_mixed += double(moments.size()) / Sound::Rate;
}
