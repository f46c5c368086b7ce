#include "client/dialogs/chat/emoji.h"

#include <doctest/doctest.h>
#include <openssl/sha.h>

TEST_CASE("emoji are sent as the pictures that every client has") {
  std::set<std::string> names;
  for (const std::u32string& emoji : GetEmojis()) names.insert(GetEmojiClass(emoji));
  CHECK(names.size() == 1820);
  std::string list;
  for (const std::string& name : names) list += (list.empty() ? "" : "\n") + name;
  unsigned char hash[SHA256_DIGEST_LENGTH];
  SHA256(reinterpret_cast<const unsigned char*>(list.data()), list.size(), hash);
  std::string digits;
  for (const unsigned char byte : hash)
    digits += "0123456789abcdef"[byte >> 4], digits += "0123456789abcdef"[byte & 15];
  CHECK(digits == "ebd21071a895f52b9bbc70e0871ff568ef40ecdb367e9ce2cdc627934c4a8945");

  const std::pair<const char*, const char*> texts[] = {
      {"", ""},
      {"hi 😀", "hi <quad class=\"1f600\" />"},
      {"©", "<quad class=\"00a9\" />"},
      {"🇦🇨🇩", "<quad class=\"1f1e6-1f1e8\" /><quad class=\"1f1e9\" />"},
      {"#⃣ # 1", "<quad class=\"0023-20e3\" /> # 1"},
      {"👍🏻", "<quad class=\"1f44d-1f3fb\" />"},
      {"☝🏻", "<quad class=\"261d\" /><quad class=\"1f3fb\" />"},
      {"❤️", "<quad class=\"2764\" />\uFE0F"},
      {"<color=red>", "<color=red>"},
  };
  for (const auto& [typed, sent] : texts) CHECK(ReplaceEmojis(typed) == sent);
}
