#include "server/accounts.h"

#include <fcntl.h>
#include <openssl/sha.h>
#include <unistd.h>

#include <fstream>
#include <random>

#include "base/log.h"
#include "logic/core/text.h"

std::string Accounts::GetDigest(std::string_view secret) {
  uint8_t digest[SHA256_DIGEST_LENGTH];
  SHA256(reinterpret_cast<const uint8_t*>(secret.data()), secret.size(), digest);
  std::string text;
  for (const uint8_t byte : digest) text += {"0123456789abcdef"[byte >> 4], "0123456789abcdef"[byte & 15]};
  return text;
}

static std::string GetDigest(const Guid& password) {
  return Accounts::GetDigest({reinterpret_cast<const char*>(password.Bytes.data()), password.Bytes.size()});
}

Accounts::Accounts(std::filesystem::path file) : m_file(std::move(file)) {
  std::filesystem::create_directories(m_file.parent_path());
  std::ifstream lines(m_file);
  if (!lines && std::filesystem::exists(m_file))
    throw DataError("The accounts in ", m_file.string(), " cannot be read.");
  for (std::string line; std::getline(lines, line);) {  // one that a crash has cut counts for nothing
    long long id = 0;
    char digest[65] = "";
    if (std::sscanf(line.c_str(), "%lld %64s", &id, digest) == 2 && digest[63]) m_passwords[id].insert(digest);
  }
}

bool Accounts::IsPassword(int64_t id, const Guid& password) const {
  const auto account = m_passwords.find(id);
  return account != m_passwords.end() && account->second.contains(::GetDigest(password));
}

static std::string MakeLine(int64_t id, std::string_view digest) { return Text("\n", id, " ", digest); }

bool Accounts::Append(std::string_view lines) const {
  const int file = open(m_file.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
  const bool isKept = file >= 0 && write(file, lines.data(), lines.size()) == ssize_t(lines.size()) && fsync(file) == 0;
  if (file >= 0) close(file);
  return isKept;
}

Guid Accounts::AddPassword(int64_t id) {
  const Guid password = Guid::New();
  const std::string digest = ::GetDigest(password);
  if (!Append(MakeLine(id, digest))) throw std::runtime_error("The account cannot be written down.");
  m_passwords[id].insert(digest);
  return password;
}

void Accounts::Io(Wire& a) {
  std::vector<std::pair<int64_t, std::string>> digests;
  for (const auto& [id, passwords] : m_passwords)
    for (const std::string& digest : passwords) digests.emplace_back(id, digest);
  a(digests);
  std::string lost;
  for (const auto& [id, digest] : digests)
    if (m_passwords[id].insert(digest).second) lost += MakeLine(id, digest);
  if (!lost.empty() && !Append(lost)) Warn("accounts that are lost in ", m_file.string(), " cannot be written there");
}

int64_t Accounts::NewId() const {
  std::random_device chance;
  for (;;) {
    const int64_t id = int64_t((uint64_t(chance()) << 32 | chance()) >> 1);
    if (id > 0 && !Exists(id)) return id;
  }
}
