#pragma once

#include <array>
#include <filesystem>
#include <string>

/// Where the server is and how it is spoken to. Client and server read the same file.
struct LinkSettings {
  std::string Key, IV;  // 16 characters each
  /// The production, staging and development servers. A client that is too new for one tries the next.
  std::array<std::string, 3> Hosts{"127.0.0.1", "127.0.0.1", "127.0.0.1"};
  std::array<int, 2> Ports{13990, 29544};
  /// Its pages tell why no server answers.
  std::string WebHost = "http://127.0.0.1";
  int WebPort = 13991;

  static std::filesystem::path GetDefaultFile();
  /// A missing file is written, with keys of its own.
  static LinkSettings Load(const std::filesystem::path& file);
  void Save(const std::filesystem::path& file) const;
};
