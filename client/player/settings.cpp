/*
 * Keeps the player's settings in memory as Values, read from the file once in the constructor and
 * written back only when SaveSettings is called. The Io functions give the names of the keys in
 * the file. The settings per star are a small fixed set of entries, which
 * RetrieveOrCreateStarSettings hands out anew by age.
 */
#include "client/player/settings.h"

#include "base/log.h"
#include "logic/core/time.h"

void ClientSettingsManager::PerStarSettings::Io(Json& j) {
  j("StarId", StarId);
  j("LastChatMessageSeenId", LastChatMessageSeenId);
  j("LastUpdatedTimestamp", LastUpdatedTimestamp);
}

void ClientSettingsManager::Settings::Io(Json& j) {
  j("MusicEnabled", MusicEnabled);
  j("SFXEnabled", SFXEnabled);
  j("LastSolarSystemId", LastSolarSystemId);
  j("LastCameraPos", LastCameraPos);
  j("Zoom", Zoom);
  j("LastNewsItemSeen", LastNewsItemSeen);
  j("IsSignedOutOfGameCenter", IsSignedOutOfGameCenter);
  j("BatterySaverMode", BatterySaverMode);
  j("HighQualityRendering", HighQualityRendering);
  j("ShownNotificationInfoDialog", ShownNotificationInfoDialog);
  j("SeenModuleLevels", SeenModuleLevels);
  j("LastRedStarMissionResultsSeen", LastRedStarMissionResultsSeen);
  j("LastBlueStarMissionResultsSeen", LastBlueStarMissionResultsSeen);
  j("ShownPostTutorialHint", ShownPostTutorialHint);
  j("LanguageCode", LanguageCode);
  j("LandscapeMode", LandscapeMode);
  j("WindowWidth", WindowWidth);
  j("WindowHeight", WindowHeight);
  j("IsWindowMaximised", IsWindowMaximised);
  j("PerStarSettings", PerStar);
  j("BomberVizEnabled", BomberVizEnabled);
}

/// What he prefers can be chosen anew: a file that cannot be read keeps nobody from playing.
static std::optional<std::string> ReadFile(const Files& files) try {
  return files.Read("settings.txt");
} catch (const std::exception& problem) {
  Warn(problem.what());
  return {};
}

ClientSettingsManager::ClientSettingsManager(const std::filesystem::path& folder) : m_files(folder) {
  // These values hold for a first start as well as for a file that cannot be read or parsed: sound
  // is on, though the struct itself starts with it off.
  if (const auto text = ReadFile(m_files); !text || !Json::Read(*text, Values)) {
    Values.MusicEnabled = Values.SFXEnabled = true;
    Values.LastSolarSystemId = -1;
  }
  // Whatever the file held, five entries remain: a short list gains empty ones, a long one loses
  // its tail. The search below relies on finding at least one.
  Values.PerStar.resize(MaxStarSettings);
}

void ClientSettingsManager::SaveSettings() const {
  if (!m_files.Write("settings.txt", Json::Write(Values))) Warn("The settings could not be saved");
}

/// Its own entry, else the last empty one, else the one that was used least recently.
ClientSettingsManager::PerStarSettings& ClientSettingsManager::RetrieveOrCreateStarSettings(int64_t starId) {
  const int now = LogicTime::GetCurrentTimestamp();
  PerStarSettings* chosen = nullptr;
  int oldest = INT32_MAX;
  for (PerStarSettings& entry : Values.PerStar) {
    // Asking counts as use, so even reading the last seen message renews the time and keeps the
    // star from being replaced.
    if (entry.StarId == starId) return entry.LastUpdatedTimestamp = now, entry;
    const bool isEmpty = entry.StarId <= 0;
    // An empty entry always passes and sets the mark to 0, so a later used one no longer wins, but
    // a later empty one does. With times 50, 20 and 70 and none empty, 50 is chosen first, then
    // 20, and 70 is skipped.
    if (!isEmpty && entry.LastUpdatedTimestamp >= oldest) continue;
    chosen = &entry;
    oldest = isEmpty ? 0 : entry.LastUpdatedTimestamp;
  }
  return *chosen = {starId, -1, now};
}
