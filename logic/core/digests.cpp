#include "logic/core/digests.h"

#include <openssl/evp.h>

#include <cstring>

#include "logic/core/config.h"
#include "logic/core/text.h"

static std::span<const uint8_t> AsBytes(std::string_view text) {
  return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

Md5 MD5Helper::getMD5Hash(std::span<const uint8_t> bytes) {
  Md5 digest;
  if (!EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_md5(), nullptr))
    throw std::runtime_error("this machine's libcrypto has no MD5");
  return digest;
}

Md5 MD5Helper::getMD5Hash(const std::string& filename) {
  return getMD5Hash(AsBytes(LogicConfig::CustomTextReader->readAllText(filename)));
}

int MD5Helper::Calculate32BitHash(std::string_view input) {
  int key;
  std::memcpy(&key, getMD5Hash(AsBytes(input)).data(), sizeof key);
  return key;
}

Md5 MD5Helper::XOR(Md5 A, const Md5& B) {
  for (size_t i = 0; i < A.size(); ++i) A[i] ^= B[i];
  return A;
}

CsvHashes::CsvHashes(std::span<const std::string_view> csvFilenames) {
  for (const std::string_view name : csvFilenames) {
    const int key = MD5Helper::Calculate32BitHash(name);
    const Md5 digest = MD5Helper::getMD5Hash(LogicConfig::GetFilePath(name));
    FilenameHashToMD5Map[key] = digest;
    FilenameHashToFilenameMap[key] = name;
    OverallMD5 = MD5Helper::XOR(OverallMD5, digest);
  }
}
