#pragma once

#include "base/files.h"
#include "engine/base/json.h"

/// What the player prefers on this device, and what he has already seen. It lies in "settings.txt".
class ClientSettingsManager {
 public:
  struct PerStarSettings {
    int64_t StarId = -1, LastChatMessageSeenId = -1;
    int LastUpdatedTimestamp = 0;
    void Io(Json& j);
  };
  struct CameraPos {
    float x = 0, y = 0;
    void Io(Json& j) { j("x", x), j("y", y); }
  };
  struct Settings {
    bool MusicEnabled = false, SFXEnabled = false;
    int64_t LastSolarSystemId = 0;
    CameraPos LastCameraPos;
    float Zoom = 0.5f;
    int LastNewsItemSeen = 0;
    bool IsSignedOutOfGameCenter = false, BatterySaverMode = false, HighQualityRendering = true;
    bool ShownNotificationInfoDialog = false;
    std::vector<int> SeenModuleLevels;  // by module, the highest that he has seen waiting for research
    int64_t LastRedStarMissionResultsSeen = 0, LastBlueStarMissionResultsSeen = 0;
    bool ShownPostTutorialHint = false;
    std::string LanguageCode;
    bool LandscapeMode = false;             // for devices that can be turned
    int WindowWidth = 0, WindowHeight = 0;  // before it was maximised. 0: as large as there is room
    bool IsWindowMaximised = false;
    std::vector<PerStarSettings> PerStar;
    bool BomberVizEnabled = false;
    void Io(Json& j);
  };

  static inline ClientSettingsManager* Instance = nullptr;  // those of the running game

  explicit ClientSettingsManager(const std::filesystem::path& folder);

  Settings Values;
  void SaveSettings() const;

  int GetFrameRate() const { return Values.BatterySaverMode ? 24 : 60; }

  /// Which message of a star's chat the player has seen last. The stars that he visited last are remembered.
  int64_t GetLastStarChatSeenId(int64_t starId) { return RetrieveOrCreateStarSettings(starId).LastChatMessageSeenId; }
  void SetLastStarChatSeenId(int64_t starId, int64_t msgId) {
    RetrieveOrCreateStarSettings(starId).LastChatMessageSeenId = msgId;
  }

 private:
  static constexpr size_t MaxStarSettings = 5;
  PerStarSettings& RetrieveOrCreateStarSettings(int64_t starId);

  const Files m_files;
};
