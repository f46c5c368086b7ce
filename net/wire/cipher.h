#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

/// Enciphers the messages of one connection: AES-128 in CBC mode with PKCS#7 padding. Every message starts anew from
/// the same key and vector, so any thread may use it.
class LogicEncryption {
 public:
  /// Both texts have 16 characters.
  LogicEncryption(std::string_view passPhrase, std::string_view initVector);

  std::vector<uint8_t> Encrypt(std::span<const uint8_t> plainText) const;
  /// Throws a DataError when the bytes were not made by Encrypt.
  std::vector<uint8_t> Decrypt(std::span<const uint8_t> cipher) const;

 private:
  std::vector<uint8_t> ApplyTransform(std::span<const uint8_t> data, bool encrypt) const;

  const std::vector<uint8_t> Key, IV;
};
