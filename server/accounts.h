#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <set>
#include <string>

#include "logic/core/guid.h"
#include "logic/core/wire.h"

/// Who may log in. A file holds a line for each account and device: the id and the digest of the password, which the
/// server itself forgets. What has been added stays, whatever happens next: the saved world holds them, too, so that
/// nobody is locked out when the file is lost.
class Accounts {
 public:
  explicit Accounts(std::filesystem::path file);

  bool Exists(int64_t id) const { return m_passwords.contains(id); }
  bool IsPassword(int64_t id, const Guid& password) const;
  /// Makes another password for an account.
  Guid AddPassword(int64_t id);
  /// What is kept of a secret: enough to know it again.
  static std::string GetDigest(std::string_view secret);
  /// An id that no account has ever had.
  int64_t NewId() const;
  void Io(Wire& a);

 private:
  /// Gives whether it is on the disk.
  bool Append(std::string_view lines) const;

  const std::filesystem::path m_file;
  std::map<int64_t, std::set<std::string>> m_passwords;
};
