#include "net/client/accountinfo.h"

#include <algorithm>

#include "base/log.h"
#include "logic/core/text.h"

static constexpr std::string_view LoginInfoFile = "login.info";

static std::optional<AccountInfo> ReadAccount(const std::string& line, std::string_view password) {
  int version = 0;
  long long id = 0;
  if (std::sscanf(line.c_str(), "%d!%lld", &version, &id) != 2 ||
      version != AccountInfoProvider::CURRENT_ACCOUNT_VERSION) {
    WriteLog(Severity::Information, "Found old version account, ignoring");
    return {};
  }
  if (id == -1) return {};
  return AccountInfo{id, Guid::FromText(password)};
}

AccountInfoProvider::AccountInfoProvider(const std::filesystem::path& folder) : m_files(folder) {
  const std::string text = m_files.Read(LoginInfoFile).value_or("");
  const std::vector<std::string_view> lines = Split(text, "\n");
  for (size_t i = 0; i < m_accounts.size() && 2 * i + 1 < lines.size(); ++i) try {
      m_accounts[i] = ReadAccount(std::string(lines[2 * i]), lines[2 * i + 1]);
    } catch (const DataError& error) {
      Warn("Unable to read account info: ", error.what());
    }
}

bool AccountInfoProvider::saveAccountInfo(int serverIndex, const std::optional<AccountInfo>& account) {
  if (m_isSaved && m_accounts[serverIndex] == account) return true;
  m_accounts[serverIndex] = account;
  return Save();
}

/// False when the old file holds what the new one lacks, and could not be copied.
bool AccountInfoProvider::KeepCopy(std::string_view newText) const try {
  const std::string text = m_files.Read(LoginInfoFile).value_or("");
  const std::vector<std::string_view> lines = Split(text, "\n"), newLines = Split(newText, "\n");
  const auto isKept = [&](std::string_view line) {
    return line.empty() || line.ends_with("!-1") || std::ranges::count(newLines, line);
  };
  if (std::ranges::all_of(lines, isKept)) return true;
  std::string name = Text(LoginInfoFile, ".before");
  for (int i = 2; const auto copy = m_files.Read(name); ++i) {
    if (copy == text) return true;
    name = Text(LoginInfoFile, ".before", i);
  }
  return m_files.Write(name, text, true);
} catch (const std::exception& error) {
  Warn("No account was replaced: ", error.what());
  return false;
}

bool AccountInfoProvider::Save() {
  std::string text;
  for (const auto& saved : m_accounts)
    text += Text(text.empty() ? "" : "\n", CURRENT_ACCOUNT_VERSION, "!", saved ? saved->Id : -1, "\n",
                 saved ? saved->Password.ToText() : "");
  m_timeUntilNextTry = 5;
  return m_isSaved = KeepCopy(text) && m_files.Write(LoginInfoFile, text, true);
}

void AccountInfoProvider::Update(float dt) {
  if (!m_isSaved && (m_timeUntilNextTry -= dt) < 0) Save();
}

void AccountInfoProvider::FixDuplicates() {
  if (m_accounts[0] && m_accounts[1] && m_accounts[0]->Id == m_accounts[1]->Id) saveAccountInfo(1, {});
}
