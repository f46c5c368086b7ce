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
  m_wanted = "";
  m_fade = 0;
  for (Source* source = MusicSources; source < MusicSources + 2; ++source) source->playing = false;
}

void MusicPlayer::OnLevelChanged(const LogicSolarSystem* ss) {
  if (m_isPlaying) m_wanted = PickCurrentLevelMusic(ss);
}

/// All tracks go on with the time of day: who comes back, or plays for five minutes a day, hears another part of them.
static Source Join(std::string_view track, float volume) {
  constexpr int64_t day = 86'400'000;
  return {std::string(track), volume, double(Clock::The().Utc() % day) / 1000, true};
}

/// What comes fades in as long as it is wanted, and else out again before the next one comes.
void MusicPlayer::Update(const LogicSolarSystem* current) {
  if (!m_isPlaying) return;
  Source &now = MusicSources[0], &next = MusicSources[1];
  if (m_wanted.empty()) m_wanted = PickCurrentLevelMusic(current);
  if (!now.playing) now = Join(m_wanted, 1);
  if (!next.playing && now.sound == m_wanted) return;
  if (!next.playing) next = Join(m_wanted, 0);
  const float step = Clock::The().Dt;  // also where the time of the game stands still
  m_fade = std::clamp(m_fade + (next.sound == m_wanted ? step : -step), 0.f, 1.f);
  now.volume = 1 - m_fade;
  next.volume = m_fade;
  if (m_fade > 0 && m_fade < 1) return;
  if (m_fade == 1) now = next;
  next = {};
  m_fade = 0;
}
