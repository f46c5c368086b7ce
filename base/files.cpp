#include "base/files.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cstring>
#include <fstream>
#include <stdexcept>

#include "base/log.h"

namespace fs = std::filesystem;
using namespace std::literals;

static constexpr std::string_view c_unfinished = ".new";

static bool IsAllowed(std::string_view name) {
  if (!name.starts_with('/') && name.find("..") == name.npos && name.find_first_of("\\\0"sv) == name.npos) return true;
  Warn("refused file name: ", name);
  return false;
}

std::optional<std::string> Files::Read(std::string_view name) const {
  if (!IsAllowed(name)) return {};
  const fs::path path = m_root / name;
  std::error_code error;
  if (fs::status(path, error).type() == fs::file_type::not_found) return {};
  const auto size = fs::file_size(path, error);
  std::string bytes(error ? 0 : size, '\0');
  if (!error && std::ifstream(path, std::ios::binary).read(bytes.data(), std::streamsize(size))) return bytes;
  throw std::runtime_error("cannot read " + path.string() + ": " + (error ? error.message() : std::strerror(errno)));
}

/// Writes a new file down to the disk.
static bool WriteNew(const std::string& path, std::string_view bytes, int rights) {
  const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, rights);
  if (file < 0) return false;
  ssize_t written = 0;
  while (!bytes.empty() && (written = write(file, bytes.data(), bytes.size())) > 0)
    bytes.remove_prefix(size_t(written));
  const bool isOnDisk = bytes.empty() && fsync(file) == 0;
  return close(file) == 0 && isOnDisk;
}

bool Files::Write(std::string_view name, std::string_view bytes, bool isSecret) const {
  static std::atomic<int> s_writes;  // two threads may write the same file at once: the later one stays
  if (!IsAllowed(name)) return false;
  const fs::path path = m_root / name;
  const std::string unfinished =
      path.string() + "." + std::to_string(getpid()) + "-" + std::to_string(++s_writes) + std::string(c_unfinished);
  std::error_code error;
  fs::create_directories(path.parent_path(), error);
  if (WriteNew(unfinished, bytes, isSecret ? 0600 : 0666) && rename(unfinished.c_str(), path.c_str()) == 0) return true;
  Warn("cannot write ", path.string(), ": ", std::strerror(errno));
  unlink(unfinished.c_str());
  return false;
}

bool Files::Delete(std::string_view name) const {
  std::error_code error;
  return IsAllowed(name) && fs::is_regular_file(m_root / name, error) && fs::remove(m_root / name, error);
}

std::vector<std::string> Files::List(std::string_view folder) const {
  std::vector<std::string> names;
  if (!IsAllowed(folder)) return names;
  std::error_code error;
  for (fs::directory_iterator entry(m_root / folder, error), end; !error && entry != end; entry.increment(error))
    if (entry->is_regular_file(error) && entry->path().extension() != c_unfinished)
      names.push_back(entry->path().filename());
  std::ranges::sort(names);
  return names;
}

static fs::path GetHome() {
  const char* const home = std::getenv("HOME");
  return home && *home ? home : ".";
}

fs::path GetDataFolder(std::string_view application) {
  const char* const folder = std::getenv("XDG_DATA_HOME");
  return (folder && *folder == '/' ? folder : GetHome() / ".local/share") / application;
}

/// The desktop keeps the name of the folder, which differs by language, in a file of its own.
fs::path GetDocumentsFolder() {
  constexpr std::string_view key = "XDG_DOCUMENTS_DIR=\"", home = "$HOME/";
  std::ifstream settings(GetHome() / ".config/user-dirs.dirs");
  for (std::string line; std::getline(settings, line);) {
    if (!line.starts_with(key)) continue;
    const std::string folder = line.substr(key.size(), line.find('"', key.size()) - key.size());
    return folder.starts_with(home) ? GetHome() / folder.substr(home.size()) : fs::path(folder);
  }
  return GetHome() / "Documents";
}
