#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <set>
#include <string>

#include "logic/core/guid.h"

/// Who may log in. A file holds a line for each account and device: the id and the digest of the password, which the
/// server itself forgets. What has been added stays, whatever happens next.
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

 private:
  const std::filesystem::path m_file;
  std::map<int64_t, std::set<std::string>> m_passwords;
};
