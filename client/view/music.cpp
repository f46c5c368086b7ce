#include "client/view/music.h"

#include "base/clock.h"
#include "logic/world/solarsystem.h"
#include "logic/world/star.h"

std::string_view MusicPlayer::PickCurrentLevelMusic(const LogicSolarSystem* ss) {
  std::string_view music;
  if (ss && ss->m_star && ss->IsWhiteStar()) music = "WhiteStarMusic";
  else if (ss && ss->m_star && ss->IsBlueStar()) music = "BlueStarMusic";
  else if (ss && ss->m_star && ss->IsRedStar()) music = "RedStarMusic";
  return FindSound(music) ? music : "DefaultMusic";
}

void MusicPlayer::StopMusic() {
  m_isPlaying = false;
  m_currentMusic = m_nextMusic = "";
  for (Source* source = MusicSources; source < MusicSources + 2; ++source) source->playing = false;
}

void MusicPlayer::OnLevelChanged(const LogicSolarSystem* ss) {
  if (m_isPlaying) CrossFade(1, PickCurrentLevelMusic(ss));
}

/// A track begins at once when nothing plays, and also when another one is still fading in.
void MusicPlayer::CrossFade(float speed, std::string_view nextMusic) {
  const bool isFading = !m_nextMusic.empty(), isBack = nextMusic == m_currentMusic;
  if (nextMusic == (isFading ? m_nextMusic : m_currentMusic)) return;
  m_nextMusic = nextMusic;
  m_fade = 0;
  m_fadeSpeed = speed;
  if (isFading || m_currentMusic.empty()) Start(isBack ? MusicSources[0].position : 0);
  else MusicSources[1] = {std::string(nextMusic), 0, 0, true};
}

void MusicPlayer::Start(double position) {
  m_currentMusic = std::exchange(m_nextMusic, "");
  MusicSources[0] = {std::string(m_currentMusic), 1, position, true};
  MusicSources[1] = {};
}

void MusicPlayer::Update(const LogicSolarSystem* current) {
  if (m_isPlaying && m_currentMusic.empty()) CrossFade(0.5f, PickCurrentLevelMusic(current));
  if (m_nextMusic.empty()) return;
  m_fade += Clock::The().Dt * m_fadeSpeed;  // also where the time of the game stands still
  MusicSources[0].volume = 1 - m_fade;
  MusicSources[1].volume = m_fade;
  if (m_fade >= 1) Start(MusicSources[1].position);
}
