#include "logic/world/star.h"

#include "logic/core/random.h"
#include "logic/core/state.h"
#include "logic/players/trade/transportitem.h"
#include "logic/savedata/savefields.h"
#include "logic/world/solarsystem.h"
#include "logic/world/stardata.h"

LogicStar::LogicStar(const LogicStarData& sd) : LogicStaticObject(&sd) {}

const LogicStarData& LogicStar::GetStarData() const { return static_cast<const LogicStarData&>(*m_data); }

int LogicStar::GetSecurityRating() const { return GetStarData().SecurityRating; }

int LogicStar::GetTicksUntilStarExplosion() const { return m_supernovaTimer ? m_supernovaTimer->m_remainingTicks : -1; }

void LogicStar::DelaySupernova(int amountSecondsToDelay) {
  if (amountSecondsToDelay < 1 || !m_supernovaTimer) return;
  m_supernovaTimer->SetRemainingSeconds(m_supernovaTimer->GetRemainingSeconds() + amountSecondsToDelay);
  if (m_solarSystem->Listener) m_solarSystem->Listener->OnRedStarLifeExtended(*m_solarSystem, amountSecondsToDelay);
}

void LogicStar::CheckSupernova() {
  if (!m_supernovaTimer) return;
  const auto& slowedTime = m_solarSystem->m_tickConfig;
  const int seconds = slowedTime ? m_supernovaTimer->m_remainingTicks * slowedTime->TickPeriodInSec
                                 : m_supernovaTimer->GetRemainingSeconds();
  if (seconds > 0) return;
  m_solarSystem->ExplodeStar();
  m_supernovaTimer.reset();
}

void LogicStar::GenerateStarName(LogicRandom& rnd) {
  std::string name;
  for (int i = 0; i < 3; ++i) name += char('A' + rnd.Next(25));  // no Z; every machine has to draw the same
  const std::string number = Text(rnd.Next(1, 10000));
  m_customName = Text(name, "-", std::string(4 - number.size(), '0'), number);
}

void LogicStar::Tick() {
  LogicStaticObject::Tick();
  if (m_supernovaTimer) m_supernovaTimer->Tick();
  CheckSupernova();
}

void LogicStar::FastForwardTime(int numSeconds) {
  LogicStaticObject::FastForwardTime(numSeconds);
  if (m_supernovaTimer) m_supernovaTimer->FastForwardTime(numSeconds);
}

void LogicStar::AddState(StateSink& s) const {
  LogicStaticObject::AddState(s);
  if (m_supernovaTimer) s.Add(m_supernovaTimer->m_remainingTicks, "STAR_SUPERNOVA");
}

void LogicStar::Fields(SaveFields& f, LogicStarSaveDataT& data) {
  f.Table<LogicStaticObject>(*this, data.Baseclass);
  f.Table(m_supernovaTimer, data.SupernovaTimer);
  if (!f.IsLoading() && SolarSystemId == 0 && m_solarSystem) SolarSystemId = m_solarSystem->SolarSystemID;
  f(SolarSystemId, data.Ssid);
  if (!f.IsLoading()) data.DataIdx = m_data->m_dataIndex;  // whoever loads a star has read it to make the star
}
