#pragma once

#include <memory>

#include "logic/core/text.h"

/// Where the texts of the data files come from. A host may put its own in front, to prefer newer copies.
struct ITextFileReader {
  virtual ~ITextFileReader() = default;
  /// The whole text in UTF-8, without a byte-order mark. Throws when there is no such file.
  virtual std::string readAllText(const std::string& fileName) = 0;
  /// Deletes the newer copies, because the game does not load with them. False when there were none.
  virtual bool DropNewerCopies() { return false; }
};

/// Reads from the file system.
struct StreamTextFileReader : ITextFileReader {
  std::string readAllText(const std::string& fileName) override;
};

/// What the host sets before it loads the data tables. One process plays one role.
struct LogicConfig {
  static inline bool IsServer = false;
  static inline std::string DataFolder;           // its folder "csv" holds the data files
  static inline std::string LanguageCode = "en";  // the tables put a language here that they have
  static inline std::string DeviceLocale;         // chooses the language when LanguageCode is unknown
  static inline bool OverrideBestFit = false;     // of the chosen language
  static inline bool LoadSteamPrices = false;     // a server always loads them
  static inline bool NamesValues = false;         // every turn's, whatever DebugChecksumMode says: see docs/desync.md
  static inline std::unique_ptr<ITextFileReader> CustomTextReader = std::make_unique<StreamTextFileReader>();

  static void initialize(bool isServer, const std::string& dataFolder) {
    IsServer = isServer;
    DataFolder = dataFolder;
  }

  static std::string GetFilePath(std::string_view file) { return Text(DataFolder, "/csv/", file); }

  /// The lines of a data file, which ends at its first empty one.
  static std::vector<std::string> ReadLines(const std::string& fileName, ITextFileReader& reader = *CustomTextReader);
};
