#pragma once

#include <array>
#include <optional>

#include "base/files.h"
#include "logic/core/guid.h"

/// What to log in with on one of the servers.
struct AccountInfo {
  int64_t Id = 0;
  Guid Password;
  bool operator==(const AccountInfo&) const = default;
};

/// Keeps one account for each server in the file "login.info", which is for this user's eyes only: a line with the
/// format's version and the id, and a line with the password. Nobody else knows a password: before an account leaves
/// the file, a copy is made of it, "login.info.before", or with a number behind it.
class AccountInfoProvider {
 public:
  static constexpr int CURRENT_ACCOUNT_VERSION = 50;

  explicit AccountInfoProvider(const std::filesystem::path& folder);

  const std::optional<AccountInfo>& GetAccountInfo(int serverIndex) const { return m_accounts[serverIndex]; }
  /// None for a server that no longer knows its account. False when the file could not be written. What is not in it is
  /// lost with the program: see Update.
  bool saveAccountInfo(int serverIndex, const std::optional<AccountInfo>& account);
  /// Tries again to write what could not be written, every few seconds.
  void Update(float dt);
  /// The staging server refuses the production server's accounts.
  void FixDuplicates();

 private:
  bool Save();
  bool KeepCopy(std::string_view newText) const;

  const Files m_files;
  std::array<std::optional<AccountInfo>, 3> m_accounts;
  bool m_isSaved = true;
  float m_timeUntilNextTry = 0;
};
