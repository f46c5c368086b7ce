#include "logic/core/guid.h"

#include <doctest/doctest.h>

#include "logic/core/text.h"

TEST_CASE("a GUID reads back from its text, with its first groups turned round in its bytes") {
  const std::string text = "00112233-4455-6677-8899-aabbccddeeff";
  const Guid guid = Guid::FromText(text);
  CHECK((guid.Bytes[0] == 0x33 && guid.Bytes[3] == 0 && guid.Bytes[4] == 0x55 && guid.Bytes[8] == 0x88));
  CHECK(guid.ToText() == text);
  CHECK(Guid::New() != Guid::New());
  for (const char* wrong : {"", "00112233-4455-6677-8899-aabbccddeef", "00112233-4455-6677-8899xaabbccddeeff",
                            "00112233-4455-6677-8899-aabbccddeefg"})
    CHECK_THROWS_AS(Guid::FromText(wrong), DataError);
}
