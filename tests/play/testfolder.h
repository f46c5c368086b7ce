#pragma once

#include <unistd.h>

#include <filesystem>

/// A folder that goes with its test.
struct TestFolder {
  std::filesystem::path Path = std::filesystem::temp_directory_path() / ("play-" + std::to_string(getpid()));
  TestFolder() { std::filesystem::remove_all(Path); }
  ~TestFolder() { std::filesystem::remove_all(Path); }
};
