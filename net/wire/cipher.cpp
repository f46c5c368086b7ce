#include "net/wire/cipher.h"

#include <openssl/evp.h>

#include <memory>

#include "logic/core/text.h"

static std::vector<uint8_t> ToBlock(std::string_view text) {
  if (text.size() != 16) throw DataError("a key of the connection has ", text.size(), " characters instead of 16");
  return {text.begin(), text.end()};
}

LogicEncryption::LogicEncryption(std::string_view passPhrase, std::string_view initVector)
    : Key(ToBlock(passPhrase)), IV(ToBlock(initVector)) {}

std::vector<uint8_t> LogicEncryption::Encrypt(std::span<const uint8_t> plainText) const {
  return ApplyTransform(plainText, true);
}

std::vector<uint8_t> LogicEncryption::Decrypt(std::span<const uint8_t> cipher) const {
  return ApplyTransform(cipher, false);
}

std::vector<uint8_t> LogicEncryption::ApplyTransform(std::span<const uint8_t> data, bool encrypt) const {
  const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                EVP_CIPHER_CTX_free);
  std::vector<uint8_t> result(data.size() + 16);
  int length = 0, lastLength = 0;
  if (!EVP_CipherInit_ex(context.get(), EVP_aes_128_cbc(), nullptr, Key.data(), IV.data(), encrypt) ||
      !EVP_CipherUpdate(context.get(), result.data(), &length, data.data(), int(data.size())) ||
      !EVP_CipherFinal_ex(context.get(), result.data() + length, &lastLength))
    throw DataError("the data was not enciphered with this key");
  result.resize(length + lastLength);
  return result;
}
