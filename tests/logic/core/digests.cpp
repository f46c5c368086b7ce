#include "logic/core/digests.h"

#include <doctest/doctest.h>

#include <utility>

#include "logic/core/config.h"

TEST_CASE("data files are told apart by name and text, whatever their order") {
  struct Files : ITextFileReader {
    explicit Files(std::string text) : m_text(std::move(text)) {}
    std::string readAllText(const std::string& fileName) override { return fileName == "data/csv/a" ? m_text : "B"; }
    std::string m_text;
  };
  const std::string folder = std::exchange(LogicConfig::DataFolder, "data");
  const auto hashes = [](const char* text, std::initializer_list<std::string_view> names) {
    LogicConfig::CustomTextReader = std::make_unique<Files>(text);
    return CsvHashes({names.begin(), names.size()});
  };
  CHECK(MD5Helper::Calculate32BitHash("abc") == -1739587184);
  CHECK(MD5Helper::Calculate32BitHash("iap.csv") == 1948492492);
  CHECK(MD5Helper::Calculate32BitHash("globals.csv") == -999441660);
  CHECK(hashes("A", {"a", "b"}).OverallMD5 == hashes("A", {"b", "a"}).OverallMD5);
  CHECK(hashes("A", {"a", "b"}).OverallMD5 != hashes("a", {"a", "b"}).OverallMD5);
  CHECK(hashes("B", {"a", "b"}).OverallMD5 == Md5{});
  LogicConfig::CustomTextReader = std::make_unique<StreamTextFileReader>();
  LogicConfig::DataFolder = folder;
}
