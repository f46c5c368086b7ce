#pragma once

#include "engine/platform/audio.h"
#include "logic/fwd.h"

/// Plays the track of the shown kind of star, and fades from one to the next.
class MusicPlayer {
 public:
  explicit MusicPlayer(Audio& audio) : MusicSources(audio.Music) { Instance = this; }
  ~MusicPlayer() { Instance = nullptr; }
  static inline MusicPlayer* Instance = nullptr;

  void StartMusic() { m_isPlaying = true; }
  void StopMusic();

  void OnLevelChanged(const LogicSolarSystem* ss);  // that one is shown now
  void Update(const LogicSolarSystem* current);     // every frame

  static std::string_view PickCurrentLevelMusic(const LogicSolarSystem* ss);

 private:
  Source* const MusicSources;  // the second one plays what comes, or what was about to come, while they fade
  bool m_isPlaying = false;
  std::string_view m_wanted;
  float m_fade = 0;  // from the first to the second
};
