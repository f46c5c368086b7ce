#pragma once

#include <atomic>
#include <future>
#include <mutex>
#include <span>

#include "engine/platform/sound.h"

/// Music under way. Set any of it at any time.
struct Source {
  std::string sound;
  float volume = 1;
  double position = 0;  // seconds
  bool playing = false;
};

/// Mixes what is heard. While it is closed, or finds no device, all goes on in silence. A device that goes away is
/// followed by the next one.
class Audio {
 public:
  ~Audio() { Close(); }
  void Open();
  void Close();

  void Play(std::string_view sound);  // once, over all else
  Source Music[2];

  /// Call it every frame: it hears of the changes, and tells where the music has come to.
  void Update();
  /// The next moments, for the device or a test.
  void Mix(std::span<vec2> moments);

 private:
  struct Voice {
    const Sound* What = nullptr;
    double Position = 0;
    float Volume = 1, Wanted = 1;
    void Add(std::span<vec2> moments);
  };
  void OpenDevice();
  void BeginAnew();
  void CloseDevice();
  void KeepDevice();

  std::mutex m_lock;  // the device asks from a thread of its own
  std::vector<Voice> m_shots;
  Voice m_music[2];
  double m_mixed = 0;  // seconds since the last frame
  std::atomic<uint32_t> m_device = 0;
  std::future<void> m_opening;
  double m_silence = 0;  // seconds without a device
  bool m_isTold = false;
};
