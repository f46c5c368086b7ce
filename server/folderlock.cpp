#include "server/folderlock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "logic/core/text.h"

static int Open(const std::filesystem::path& folder) {
  std::error_code error;
  std::filesystem::create_directories(folder, error);
  return open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
}

FolderLock::FolderLock(const std::filesystem::path& folder) : m_file(Open(folder)) {
  if (m_file < 0) throw DataError("nothing can be written into ", folder.string());
  if (flock(m_file, LOCK_EX | LOCK_NB) == 0) return;
  close(m_file);
  throw DataError("another server runs on ", folder.string());
}

FolderLock::~FolderLock() { close(m_file); }
