#pragma once

#include <filesystem>

/// Keeps a second server away from a folder. However this one ends, the system lets go of it.
class FolderLock {
 public:
  explicit FolderLock(const std::filesystem::path& folder);
  FolderLock(const FolderLock&) = delete;
  ~FolderLock();

 private:
  const int m_file;
};
